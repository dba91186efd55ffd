/*
 * Turns elapsed time into frame numbers and has the pictures drawn through a mailbox, so a picture
 * is written on a later tick than the one that ordered it.
 */
#include "grelmo/windows/views/view_recorder.h"

bool CViewRecorder::Start(const QString &file, const QSize &size, const QSize &view, int framesPerSecond) {
    mailbox.Drop();
    videoSize = size.isEmpty() ? view : size;
    rate = framesPerSecond;
    timeMs = 0;
    ordered = -1;
    return manager.Start(file, videoSize, rate);
}

void CViewRecorder::Tick(int elapsedMs, const std::function<CViewPainter::Order()> &makeOrder) {
    if (!IsRecording()) {
        return;
    }
    // Rounded down: at 25 frames per second, 130 ms belong to frame 3.
    const qint64 frame = timeMs * rate / 1000;
    timeMs += elapsedMs;
    if (mailbox.IsBusy()) {
        return;
    }
    // The picture belongs to the previous order, so it must be written before ordered moves on.
    if (QImage picture; mailbox.Take(picture)) {
        manager.WriteFrame(picture, ordered);
    }
    if (frame > ordered) {
        ordered = frame;
        const CViewPainter::Order order = makeOrder();
        mailbox.Post<CViewPainter>(order.camera.size.scaled(videoSize, Qt::KeepAspectRatio).expandedTo({1, 1}), order);
    }
}
