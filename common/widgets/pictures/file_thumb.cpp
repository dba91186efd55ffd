/*
 * Plays a file through QMovie, scaled to fit inside a frame, and repaints at each new frame of the
 * movie. A press selects the thumbnail before picked() goes out; deselecting is left to the owner.
 */
#include "common/widgets/pictures/file_thumb.h"

#include <QPainter>

#include "common/widgets/frame.h"

namespace {

constexpr int kFrame = 2;

}  // namespace

CFileThumb::CFileThumb(const QString &file, const ThumbLook &look, QWidget *parent)
    : QWidget(parent), movie(file), framesAll(look.framesAll) {
    setFixedSize(look.size);
    connect(&movie, &QMovie::frameChanged, this, QOverload<>::of(&QWidget::update));
    // The movie has to be started first: setPaused(true) does nothing to one that isn't running.
    movie.start();
    movie.setPaused(true);  // on its first frame
}

void CFileThumb::SetSelected(bool on) {
    selected = on;
    movie.setPaused(!on);
    update();
}

void CFileThumb::mousePressEvent(QMouseEvent *) {
    if (!selected) {
        SetSelected(true);
        emit picked();
    }
}

void CFileThumb::mouseDoubleClickEvent(QMouseEvent *) {
    emit dblClicked();
}

void CFileThumb::enterEvent(QEvent *) {
    movie.setPaused(false);
}

void CFileThumb::leaveEvent(QEvent *) {
    // A selected one plays on after the mouse has left.
    movie.setPaused(!selected);
}

void CFileThumb::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    const QRect inner = rect().adjusted(kFrame, kFrame, -kFrame, -kFrame);
    const QPixmap picture = movie.currentPixmap();
    // In a thumbnail of 64 by 84 the inside is 60 by 80, so a picture of 200 by 100 is drawn at 60
    // by 30, centred.
    QRect place(QPoint(), picture.size().scaled(inner.size(), Qt::KeepAspectRatio));
    place.moveCenter(inner.center());
    painter.drawPixmap(place, picture);
    if (selected || framesAll) {
        DrawFrame(painter, rect(), selected ? QColor(Qt::red) : QColor(50, 50, 50), kFrame);
    }
}
