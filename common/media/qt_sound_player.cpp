/*
 * Plays a local file with QMediaPlayer and passes its change to the stopped state on as
 * finished(). Load only hands the file over, as setMedia returns before the media is loaded.
 */
#include "common/media/qt_sound_player.h"

#include <QUrl>

CQtSoundPlayer::CQtSoundPlayer() {
    connect(&player, &QMediaPlayer::stateChanged, this, [this](QMediaPlayer::State state) {
        if (state == QMediaPlayer::StoppedState) {
            emit finished();
        }
    });
}

bool CQtSoundPlayer::Load(const QString &file) {
    player.setMedia(QUrl::fromLocalFile(file));
    return true;
}
