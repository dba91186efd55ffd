#pragma once

#include <QtCore/QtGlobal>

class CMapper;
class CProject;

CProject *GetProject();  // null while none is published
CMapper &GetMapper();    // a silent one while none is published

/// Publishes the two for as long as it lives.
class CPublished {
public:
    CPublished(CProject &project, CMapper &mapper);
    ~CPublished();
    Q_DISABLE_COPY(CPublished)
};
