#pragma once

#include <QTemporaryDir>

/// A temporary folder that vanishes with its owner. Those of killed tests are removed by the next test.
class CTestFolder : public QTemporaryDir {
public:
    CTestFolder();
};
