/*
 * Passes playback to QMediaPlayer and reports its change to the stopped state as finished().
 */
#include "common/media/players/qt_sound_player.h"

#include <QFileInfo>
#include <QUrl>

CQtSoundPlayer::CQtSoundPlayer() {
    connect(&player, &QMediaPlayer::stateChanged, this, [this](QMediaPlayer::State state) {
        if (state == QMediaPlayer::StoppedState) {
            emit finished();
        }
    });
}

bool CQtSoundPlayer::Load(const QString &file) {
    player.setMedia(QUrl::fromLocalFile(QFileInfo(file).absoluteFilePath()));
    // Says nothing about success, which shows later in IsReady.
    return true;
}
