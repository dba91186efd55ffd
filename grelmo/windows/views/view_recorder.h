#pragma once

#include "grelmo/effects/gl/gl_mailbox.h"
#include "grelmo/engine/record_manager.h"
#include "grelmo/windows/views/view_painter.h"

/// Records what a matrix view would show. It has its pictures drawn for itself, so the view may be hidden.
class CViewRecorder {
public:
    /// The pictures have the proportions of the view; without a valid size, its size too.
    bool Start(const QString &file, const QSize &size, const QSize &view, int framesPerSecond);
    void Stop() { manager.Stop(); }
    bool IsRecording() const { return manager.IsRecording(); }
    QString TakeError() { return manager.TakeError(); }

    void Tick(int elapsedMs, const std::function<CViewPainter::Order()> &makeOrder);

private:
    CRecordManager manager;
    CGlMailbox mailbox{CGlThread::ForViews()};
    QSize videoSize;
    int rate = 1;
    qint64 timeMs = 0;
    qint64 ordered = -1;  // the frame
};
