/*
 * Lets a QMediaPlayer draw into a QVideoWidget that fills this widget, on black. Its change to the
 * stopped state is passed on as finished().
 */
#include "common/widgets/video/qt_video_player.h"

#include <QFileInfo>
#include <QUrl>
#include <QVBoxLayout>

CQtVideoPlayer::CQtVideoPlayer(QWidget *parent) : OLVideoPlayer(parent), player(nullptr, QMediaPlayer::VideoSurface) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    // The layout makes screen a child, but as a member it is destroyed before the base class
    // deletes children.
    column->addWidget(&screen);
    setPalette(QPalette(Qt::black));
    setAutoFillBackground(true);
    player.setVideoOutput(&screen);
    connect(&player, &QMediaPlayer::stateChanged, this, [this](QMediaPlayer::State state) {
        if (state == QMediaPlayer::StoppedState) {
            emit finished();
        }
    });
}

bool CQtVideoPlayer::Load(const QString &file, bool withSound) {
    player.setMedia(QUrl::fromLocalFile(QFileInfo(file).absoluteFilePath()));
    // Sound switched off earlier stays off for the new file.
    player.setMuted(!withSound || !soundWanted);
    // Says only that loading was started, not that the file can be played.
    return true;
}

void CQtVideoPlayer::EnableSound(bool on) {
    soundWanted = on;
    player.setMuted(!on);
}

void CQtVideoPlayer::SetDisplayMode(int mode) {
    screen.setAspectRatioMode(mode == kStretch     ? Qt::IgnoreAspectRatio
                              : mode == kKeepRatio ? Qt::KeepAspectRatio
                                                   : Qt::KeepAspectRatioByExpanding);
}
