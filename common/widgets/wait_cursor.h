#pragma once

#include <QCursor>
#include <QGuiApplication>

/// The pointer says that the program works, for as long as this lives.
class CWaitCursor {
public:
    CWaitCursor() { QGuiApplication::setOverrideCursor(Qt::WaitCursor); }
    ~CWaitCursor() { QGuiApplication::restoreOverrideCursor(); }
    Q_DISABLE_COPY(CWaitCursor)
};
