/*
 * Paints a still picture or the current frame of a film in the place that the base class works
 * out, with the marked area over it. Both ways end in Show, which tells the base class the size
 * before the repaint, so that area and picture agree.
 */
#include "common/widgets/pictures/picture_viewer.h"

#include <QPainter>

#include "common/media/read_picture.h"
#include "common/widgets/frame.h"

CPictureViewer::CPictureViewer(QWidget *parent) : CSelectAreaCtrl(parent) {}

void CPictureViewer::SetPicture(const QString &newFile) {
    file = newFile;
    Show(QPixmap::fromImage(ReadPicture(file)));
}

void CPictureViewer::Show(const QPixmap &newPicture) {
    picture = newPicture;
    SetPictureSize(picture.size());
    update();
}

void CPictureViewer::paintEvent(QPaintEvent *) {
    const QColor ground = palette().color(QPalette::Base);
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(rect(), ground);
    painter.drawPixmap(PicturePlace(), picture);
    PaintArea(painter);
    DrawFrame(painter, rect(), ground);
}

CGifViewer::CGifViewer(QWidget *parent) : CPictureViewer(parent) {
    connect(&movie, &QMovie::frameChanged, this, [this] { Show(movie.currentPixmap()); });
}

void CGifViewer::Play(const QString &newFile) {
    file = newFile;
    movie.stop();
    movie.setFileName(file);
    // Takes away the last frame of the film before, which would stay if the new file yields none.
    Show({});
    movie.start();
}

void CGifViewer::Stop() {
    movie.stop();
}
