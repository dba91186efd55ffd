/*
 * Steers a decoding thread by a clock, runs the sound beside it and keeps the picture that is on
 * show. Open waits for the file, while PlayFile leaves the opening to the thread and starts in
 * OnOpened. Play and Pause set their flags first, because SetClock reads them to start or halt the
 * clock, which then goes to the thread through Begin or Follow. Pictures come back through
 * OnPicture, and the end through OnEnd.
 */
#include "common/media/video_manager.h"

#include <algorithm>

#include "common/media/players/sound_thread.h"
#include "common/media/players/video_thread.h"

namespace {

constexpr int kNormalSpeed = 50;

/// Speed of the clock in percent of real time
int PercentOf(int speed) {
    if (speed == kNormalSpeed) {
        return 100;
    }
    // In whole numbers, 100 gives 10 * 100 - 400 = 600 and 51 gives 110; below normal, 49 gives 93
    // + 5 = 98 and 0 gives 5, so the clock never stands still.
    return speed > kNormalSpeed ? 10 * speed - 400 : speed * 95 / 50 + 5;
}

}  // namespace

CAvVideoManager::CAvVideoManager(QObject *parent) : QObject(parent) {}

CAvVideoManager::~CAvVideoManager() = default;

bool CAvVideoManager::Open(const QString &file, bool soundToo) {
    // A file that is open without its sound has to be opened anew to get it, and the other way
    // round.
    if (IsOpen() && file == fileName && soundToo == withSound) {
        Seek(0);
        return true;
    }
    Close();
    MakeThread();
    VideoPicture picture;
    if (!video->Open(file, picture, durationMs)) {
        return false;
    }
    // Set only after success, so a failed Open leaves IsOpen() false.
    fileName = file;
    first = picture.image;
    withSound = soundToo;
    if (withSound) {
        LoadSound(file);
    }
    return true;
}

bool CAvVideoManager::Prepare(const QString &file) {
    if (file == fileName && withSound) {
        return true;
    }
    MakeThread();
    // Called on its own line, so that the sound is prepared too while the picture isn't ready; a
    // picture call in front of && could skip it.
    const bool hasPicture = video->Prepare(file);
    return Sound().Prepare(file) && hasPicture;
}

void CAvVideoManager::PlayFile(const QString &file) {
    if (IsOpen() && file == fileName && !withSound) {
        // For a running video Seek alone restarts it and Play returns at once; a stopped or paused
        // one is started by Play.
        Seek(0);
        Play();
        return;
    }
    Close();
    MakeThread();
    opening = file;
    video->OpenLater(file);
}

void CAvVideoManager::MakeThread() {
    if (video) {
        return;
    }
    video = std::make_unique<CVideoThread>();
    connect(video.get(), &CVideoThread::opened, this, &CAvVideoManager::OnOpened);
    connect(video.get(), &CVideoThread::pictureReady, this, &CAvVideoManager::OnPicture);
    connect(video.get(), &CVideoThread::ended, this, &CAvVideoManager::OnEnd);
}

void CAvVideoManager::OnOpened() {
    // Nothing is there when the notice belongs to a file that was closed or replaced meanwhile.
    if (opening.isEmpty() || !video->TakeOpened(first, durationMs)) {
        return;
    }
    // Emptied here, so that another notice for the same file does nothing.
    fileName = std::exchange(opening, QString());
    withSound = false;
    Play();
}

CSoundThread &CAvVideoManager::Sound() {
    if (!sound) {
        sound = std::make_unique<CSoundThread>();
    }
    sound->SetOutputDevice(outputDevice);
    return *sound;
}

void CAvVideoManager::LoadSound(const QString &file) {
    unsigned length = 0;
    Sound().SetVolume(volume / 100.0f);
    soundLoaded = sound->Load(file, length);
}

void CAvVideoManager::Close() {
    // A file that is still being opened has no fileName yet, so the check below would return
    // without calling it off.
    if (!opening.isEmpty()) {
        opening.clear();
        video->Close();
    }
    if (!IsOpen()) {
        return;
    }
    // Has to come before the fields are cleared, as it looks at fileName and soundLoaded to know
    // what to stop.
    Stop();
    video->Close();
    if (sound) {
        sound->Unload();
    }
    soundLoaded = false;
    fileName.clear();
    first = QImage();
    durationMs = 0;
}

void CAvVideoManager::StopAndClose() {
    Close();
}

void CAvVideoManager::SetClock(double ms) {
    if (IsRunning()) {
        clock.Start(ms, PercentOf(speed));
    } else {
        clock.Halt(ms);
    }
}

void CAvVideoManager::Play() {
    if (!IsOpen() || IsRunning()) {
        return;
    }
    playing = true;
    paused = false;
    const double position = clock.Position();
    // Starts the clock where it was halted, now that the flags say it runs.
    SetClock(position);
    PlaySound();
    // A picture on show means that the thread was only paused and can go on in place. Without one
    // it has to search from the clock's position.
    if (!frame.isNull()) {
        video->Follow(clock);
        return;
    }
    // The first picture is kept from the opening, so it's shown here at once and the thread is
    // told not to send it again.
    const bool fromStart = position <= 0;
    video->Begin(clock, fromStart);
    if (fromStart) {
        frame = first;
        emit frameChanged();
    }
}

void CAvVideoManager::PlaySound() {
    if (!soundLoaded || !soundWanted) {
        return;
    }
    // Set at every start, because the clock goes on while the sound is switched off.
    sound->SetPosition(unsigned(GetPosition()));
    sound->Play();
}

void CAvVideoManager::Pause() {
    if (!IsOpen() || paused) {
        return;
    }
    paused = true;
    SetClock(clock.Position());
    // A stopped video can be paused too; its thread is at rest then and has no clock to follow.
    if (playing) {
        video->Follow(clock);
    }
    if (soundLoaded) {
        sound->SetPaused(true);
    }
}

void CAvVideoManager::Stop() {
    opening.clear();
    playing = false;
    paused = false;
    clock.Halt(0);
    // Without a picture the next Play calls Begin instead of Follow.
    frame = QImage();
    if (IsOpen()) {
        video->Rest();
    }
    if (soundLoaded) {
        sound->Stop();
    }
}

void CAvVideoManager::Seek(int ms) {
    if (!IsOpen()) {
        return;
    }
    SetClock(std::max(ms, 0));
    if (playing || paused) {
        // False even for position 0, since the picture on show may be from another time. When
        // paused, the clock is halted and just the found picture appears.
        video->Begin(clock, false);
    }
    if (soundLoaded) {
        sound->SetPosition(unsigned(std::max(ms, 0)));
    }
}

void CAvVideoManager::SetSpeed(int newSpeed) {
    speed = std::clamp(newSpeed, 0, 100);
    if (IsRunning()) {
        // Restarted at its own position, the clock keeps its place and changes only its pace.
        // While halted it needs nothing, as Play passes the new speed on.
        SetClock(clock.Position());
        video->Follow(clock);
    }
}

void CAvVideoManager::SetVolume(int percent) {
    volume = std::clamp(percent, 0, 100);
    if (sound) {
        sound->SetVolume(volume / 100.0f);
    }
}

void CAvVideoManager::EnableSound(bool on) {
    soundWanted = on;
    if (!soundLoaded || !IsRunning()) {
        return;
    }
    if (on) {
        PlaySound();
    } else {
        sound->Stop();
    }
}

int CAvVideoManager::GetPosition() const {
    const double position = clock.Position();
    // The clock can run past the end before OnEnd is called, so the length limits it; an unknown
    // length of 0 doesn't.
    return int(durationMs > 0 ? std::min<double>(position, durationMs) : position);
}

void CAvVideoManager::OnPicture() {
    const QImage picture = video->TakePicture();
    // Null when Stop or Seek dropped the picture after its signal was sent; the frame then stays
    // as it is.
    if (!picture.isNull()) {
        frame = picture;
        emit frameChanged();
    }
}

void CAvVideoManager::OnEnd() {
    // The notice may have waited while the video was stopped or moved, which clears the mark; it's
    // ignored then.
    if (video->HasEnded()) {
        Stop();
        emit finished();
    }
}
