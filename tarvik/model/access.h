#pragma once

#include <QtCore/QtGlobal>

class CShow;
class COptionsStore;
class CDesk;

CShow *GetShow();  // null while none is published
COptionsStore *GetOptions();
CDesk &GetDesk();  // a silent desk while none is published

/// Publishes the three for as long as it lives.
class CPublished {
public:
    CPublished(CShow &show, COptionsStore &options, CDesk &desk);
    ~CPublished();
    Q_DISABLE_COPY(CPublished)
};
