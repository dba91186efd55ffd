#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

/// Six large buttons that drive the time line of a program.
class CTimeLineTab : public QWidget {
    Q_OBJECT

public:
    CTimeLineTab(CRemote &remote, QWidget *parent);
};

}  // namespace sorvane
