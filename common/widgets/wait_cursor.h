#pragma once

#include <QCursor>
#include <QGuiApplication>

#include "common/widgets/program/end_signals.h"

/// The pointer says that the program works, for as long as this lives.
class CWaitCursor {
public:
    CWaitCursor() {
        if (isShown) {
            QGuiApplication::setOverrideCursor(Qt::WaitCursor);
        }
    }
    ~CWaitCursor() {
        if (isShown) {
            QGuiApplication::restoreOverrideCursor();
        }
    }
    Q_DISABLE_COPY(CWaitCursor)

private:
    const bool isShown = !IsRescuing();  // a new shape would end a program whose screen has gone
};
