/*
 * Animates models from strips of frames and lets the user pick one. C3DViewer paints one frame of
 * its picture and moves on with a timer that runs only between its show and hide events.
 * C3DBrowser fills a grid with such viewers, one per file of a folder; a click keeps that file's
 * path and accepts the dialog.
 */
#include "tarvik/windows/profiles/look/3d_viewer.h"

#include <QCoreApplication>
#include <QDir>
#include <QGridLayout>
#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/pictures/file_pictures.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// A turn takes 15 frames of 100 ms, 1.5 s. A strip has to be 15 * 128 = 1920 pixels wide to fill
// every frame.
constexpr int kSide = 128, kFrames = 15, kFrameMs = 100;
constexpr int kColumns = 3, kGap = 10;

}  // namespace

C3DViewer::C3DViewer(QWidget *parent) : QAbstractButton(parent) {
    setFixedSize(kSide, kSide);
    setFocusPolicy(Qt::NoFocus);
}

void C3DViewer::SetPicture(const QString &path) {
    picturePath = path;
    // A new picture starts at its first frame, wherever the former one had got to.
    frame = 0;
    setToolTip(QFileInfo(path).completeBaseName());
    update();
}

void C3DViewer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    // Moves the source rectangle along the strip: frame 2 takes the pixels from x = 256 to 383.
    painter.drawPixmap(rect(), GetFilePicture(picturePath), rect().translated(frame * kSide, 0));
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame));
}

void C3DViewer::timerEvent(QTimerEvent *event) {
    if (event->timerId() == timer.timerId()) {
        frame = (frame + 1) % kFrames;
        update();
    }
    QAbstractButton::timerEvent(event);
}

void C3DViewer::showEvent(QShowEvent *) {
    timer.start(kFrameMs, this);
}

void C3DViewer::hideEvent(QHideEvent *) {
    timer.stop();
}

C3DBrowser::C3DBrowser(const QString &folder, QWidget *parent) : QDialog(parent, Qt::Tool) {
    setWindowTitle(QStringLiteral("3D"));
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(kGap, kGap, kGap, kGap);
    grid->setSpacing(kGap);
    grid->setSizeConstraint(QLayout::SetFixedSize);
    // The absolute path serves only to list the files. Viewers and GetSelectedName get the path
    // that starts with the given folder.
    const QDir files(QDir(QCoreApplication::applicationDirPath()).filePath(folder));
    for (const QString &file : files.entryList(QDir::Files, QDir::Name | QDir::IgnoreCase)) {
        const QString path = folder + '/' + file;
        auto *viewer = new C3DViewer(this);
        viewer->SetPicture(path);
        // Fills row by row: the fifth file, with count 4, goes to row 1, column 1.
        grid->addWidget(viewer, count / kColumns, count % kColumns);
        ++count;
        connect(viewer, &QAbstractButton::clicked, this, [this, path] {
            selected = path;
            accept();
        });
    }
}
