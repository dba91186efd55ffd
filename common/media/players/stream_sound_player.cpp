/*
 * Plays one file through the library object and polls it with a timer to notice the end. The
 * running timer doubles as the playing state: Play starts it if the library agrees, while Pause,
 * Stop and Close halt it. When a tick finds the library silent, OnTimer stops the player and emits
 * finished().
 */
#include "common/media/players/stream_sound_player.h"

#include <algorithm>

/// How late the end of a sound can be noticed
constexpr int kPollMs = 20;

CStreamSoundPlayer::CStreamSoundPlayer(std::unique_ptr<StreamAudio> library) : audio(std::move(library)) {
    timer.setTimerType(Qt::PreciseTimer);
    timer.setInterval(kPollMs);
    connect(&timer, &QTimer::timeout, this, &CStreamSoundPlayer::OnTimer);
}

bool CStreamSoundPlayer::Load(const QString &file) {
    // An empty name must not match the empty fileName that means none is loaded.
    if (!file.isEmpty() && file == fileName) {
        audio->SetPosition(0);
        return true;
    }
    Close();
    if (!audio->Load(file, length)) {
        return false;
    }
    fileName = file;
    return true;
}

void CStreamSoundPlayer::Close() {
    timer.stop();
    audio->Unload();
    fileName.clear();
    length = 0;
}

void CStreamSoundPlayer::Play() {
    if (audio->Play()) {
        timer.start();
    }
}

void CStreamSoundPlayer::Stop() {
    timer.stop();
    audio->Stop();
}

void CStreamSoundPlayer::Pause() {
    // A second Pause, or one after the end, finds the timer halted and leaves the library alone.
    if (timer.isActive()) {
        timer.stop();
        audio->SetPaused(true);
    }
}

void CStreamSoundPlayer::SetPosition(int ms) {
    audio->SetPosition(unsigned(std::max(ms, 0)));
}

void CStreamSoundPlayer::SetVolume(int percent) {
    audio->SetVolume(std::clamp(percent, 0, 100) / 100.0f);
}

void CStreamSoundPlayer::OnTimer() {
    if (!audio->IsPlaying()) {
        // Stops before the signal, so that a slot may start the next sound without having it
        // halted afterwards.
        Stop();
        emit finished();
    }
}
