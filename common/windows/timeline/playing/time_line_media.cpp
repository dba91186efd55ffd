/*
 * Keeps a music lane and a video lane in step with their lines. Play, Hold, Pause and Stop record
 * the state and, where it matters, the position; Stand reads both to get the lanes ready and comes
 * back by timer until their files are. Signals of the editor make the lanes let go of blocks that
 * disappear. The video window is made when it is first wanted and then only hidden, so code that
 * touches it checks for null or goes through VideoLine.
 */
#include "common/windows/timeline/playing/time_line_media.h"

#include "common/timeline/media_library.h"
#include "common/widgets/ruler/time_scale.h"
#include "common/widgets/video/video_player.h"
#include "common/windows/timeline/editing/line_editor.h"
#include "common/windows/timeline/time_line_host.h"
#include "common/windows/video/video_dlg.h"

namespace {

// The pause before Stand asks again for a file that isn't ready.
constexpr int kAskAgainMs = 20;

/// Sound and video players answer to the same calls. Which one it is changes with the settings.
template <class BackEnd>
class COutput : public LanePlayer {
public:
    // Takes a function and not the player itself, and calls it anew each time, so no reference to
    // a replaced player is kept.
    explicit COutput(std::function<BackEnd &()> current) : current(std::move(current)) {}

    bool Prepare(const QString &file) override { return current().Prepare(file); }
    bool Load(const QString &file) override {
        if constexpr (std::is_same_v<BackEnd, VideoPlayer>) {
            return current().Load(file, true);
        } else {
            return current().Load(file);
        }
    }
    bool IsReady() const override { return current().IsReady(); }
    void SetPosition(int ms) override { current().SetPosition(ms); }
    void Play() override { current().Play(); }
    void Pause() override { current().Pause(); }
    void Stop() override { current().Stop(); }

private:
    std::function<BackEnd &()> current;
};

}  // namespace

// The two functions are only stored here and called later. The one for video uses the window,
// which doesn't exist yet, so the video lane must get no line before there is one; VideoLine sees
// to that.
CTimeLineMedia::CTimeLineMedia(CTimeScaleCtrl &scale, CLineEditor &editor, CMediaLibrary &library, TimeLineHost &host,
                               const TimeLineLook &look)
    : scale(scale),
      editor(editor),
      library(library),
      host(host),
      look(look),
      musicOutput(std::make_unique<COutput<OLSoundPlayer>>([this]() -> auto & { return soundPlayer.BackEnd(); })),
      videoOutput(
          std::make_unique<COutput<VideoPlayer>>([this]() -> auto & { return videoWindow->Player().BackEnd(); })) {
    soundPlayer.SetPlayerType(host.PlayerType(kSoundTrack));
    music.failed = video.failed = [this](const QString &file) { emit unplayable(file); };
    standTimer.setSingleShot(true);
    connect(&standTimer, &QTimer::timeout, this, &CTimeLineMedia::Stand);

    connect(&editor, &CLineEditor::blockGoing, this, [this](const CTimeBlock &block) {
        for (CMediaLane *lane : {&music, &video}) {
            // The lane points to the block and would be left with a dangling pointer.
            if (lane->Block() == &block) {
                lane->Release();
            }
        }
    });
    connect(&editor, &CLineEditor::replacing, this, [this] {
        music.Release();
        video.Release();
    });
    connect(&editor, &CLineEditor::linesChanged, this, &CTimeLineMedia::FollowVideoLine);
    connect(&editor, &CLineEditor::lineUpdated, this, [this](const CTimeLine &line) {
        if (line.IsMedia()) {
            // With 0 ms it runs once the event loop is reached again, and starting it anew
            // replaces the pending run: many updates in a row cost one Stand.
            standTimer.start(0);
        }
    });
}

// Defined here, where CVideoDlg is a complete type, as the unique_ptr needs it to delete the
// window.
CTimeLineMedia::~CTimeLineMedia() = default;

/// Null while it isn't to be heard.
const CTimeLine *CTimeLineMedia::MusicLine() const {
    const CTimeLine *const line = editor.LineOfKind(kSoundTrack);
    return line && line->sound ? line : nullptr;
}

/// Null while it isn't to be seen.
const CTimeLine *CTimeLineMedia::VideoLine() const {
    return videoWindow && videoWindow->isVisible() ? editor.LineOfKind(kVideoTrack) : nullptr;
}

// --- Playing

void CTimeLineMedia::Play(int ms) {
    // Read before position is overwritten. Running at 1000 and called with 1040, it searches 1000
    // to 1040 for beats; on a fresh start both ends are the same, so nothing before the start is
    // searched.
    const int from = state == State::Running ? position : ms;
    state = State::Running;
    position = ms;
    music.Play(MusicLine(), ms, scale.View().Length());
    video.Play(VideoLine(), ms, scale.View().Length());
    // After the lanes have moved, because the search goes by the block that each of them holds
    // now.
    FindBeat(music, from, ms);
    FindBeat(video, from, ms);
}

void CTimeLineMedia::FindBeat(const CMediaLane &lane, int from, int to) {
    const CMediaTimeBlock *const block = lane.Block();
    const MediaWave *const wave = block && block->media.beats ? library.Wave(block->media) : nullptr;
    // Times in the wave count from the start of the block: for one that starts at 900, the span
    // 1000 to 1040 becomes 100 to 140.
    if (wave && wave->HasBeat(block->media, from - block->start, to - block->start)) {
        emit beat();
    }
}

void CTimeLineMedia::Hold(int ms) {
    // Set before Stand, which returns at once while the state is Running.
    state = State::Held;
    position = ms;
    Stand();
}

void CTimeLineMedia::Pause() {
    // Only what runs becomes held. A stopped time line stays stopped, and Stand goes on following
    // the cursor.
    state = state == State::Running ? State::Held : state;
    music.Pause();
    video.Pause();
}

void CTimeLineMedia::Stop() {
    state = State::Stopped;
    music.Release();
    video.Pause();
}

void CTimeLineMedia::Stand() {
    if (state == State::Running) {
        return;
    }
    if (state == State::Stopped) {
        // Stopped media follow the cursor, held ones keep the place where they were halted.
        position = scale.Pos();
    }
    const int limit = scale.View().Length();
    bool isReady = video.Hold(VideoLine(), position, limit);
    if (state == State::Held) {
        // "&=" calls Hold even if the video isn't ready, so the music doesn't have to wait its
        // turn. When stopped, music is merely prepared and not waited for.
        isReady &= music.Hold(MusicLine(), position, limit);
    } else {
        music.Prepare(MusicLine(), position);
    }
    if (!isReady) {
        // If playing starts meanwhile, the next call returns at the top and the asking ends.
        standTimer.start(kAskAgainMs);
    }
}

// --- Settings

void CTimeLineMedia::SetVolume(int percent) {
    // Kept for a window that is made later; MakeVideoWindow hands it on, as it does the device.
    volume = percent;
    soundPlayer.SetVolume(percent);
    if (videoWindow) {
        videoWindow->Player().SetVolume(percent);
    }
}

void CTimeLineMedia::SetAudioDevice(const QAudioDeviceInfo &newDevice) {
    // Without this, choosing the same device again would reload the files and interrupt what
    // plays.
    if (newDevice == device) {
        return;
    }
    device = newDevice;
    soundPlayer.SetOutputDevice(device);
    if (videoWindow) {
        videoWindow->Player().SetOutputDevice(device);
    }
    Reload();
}

void CTimeLineMedia::TakePlayerTypes() {
    const int soundType = host.PlayerType(kSoundTrack), videoType = host.PlayerType(kVideoTrack);
    if (soundType == soundPlayer.GetPlayerType() &&
        (!videoWindow || videoType == videoWindow->Player().GetPlayerType())) {
        return;
    }
    soundPlayer.SetPlayerType(soundType);
    if (videoWindow) {
        videoWindow->Player().SetPlayerType(videoType);
    }
    Reload();
}

/// Players take another device only with the next file.
void CTimeLineMedia::Reload() {
    // The lanes let go before their players are closed. While the state is Running, Stand does
    // nothing and the lanes get their lines with the next Play.
    music.Release();
    video.Release();
    soundPlayer.BackEnd().Close();
    if (videoWindow) {
        videoWindow->Player().BackEnd().Close();
    }
    Stand();
}

void CTimeLineMedia::TakeSound() {
    if (!MusicLine()) {
        // Muted music is released, but a muted video only loses its sound, since its picture is
        // still wanted.
        music.Release();
    }
    const CTimeLine *const line = editor.LineOfKind(kVideoTrack);
    if (line && videoWindow) {
        videoWindow->SetSound(line->sound);
    }
    emit switchesChanged();
}

// --- The video window

void CTimeLineMedia::SetVideoVisible(bool visible, bool atDefaultPlace) {
    VideoWindowData &data = host.VideoWindow();
    // The stored place must be cleared before FollowVideoLine shows the window. On hiding, the
    // flag has no effect.
    if (visible && atDefaultPlace) {
        data.maximized = false;
        data.videoRect = {};
    }
    data.visible = visible;
    host.MarkModified();
    FollowVideoLine();
    Stand();
}

/// The window is there while there is a video line and the user wants to see it.
void CTimeLineMedia::FollowVideoLine() {
    const CTimeLine *const line = editor.LineOfKind(kVideoTrack);
    if (line && host.VideoWindow().visible) {
        MakeVideoWindow();
        videoWindow->SetDisplay(line->display);
        // Only on the way from hidden to visible, so that an edit of the lines doesn't move a
        // window that is already open.
        if (!videoWindow->isVisible()) {
            videoWindow->ApplyMaximized();
        }
    } else if (videoWindow) {
        video.Release();
        // Before hiding, while the window still stands where the user put it.
        StoreVideoPlace();
        videoWindow->hide();
    }
    TakeSound();
}

void CTimeLineMedia::MakeVideoWindow() {
    if (videoWindow) {
        return;
    }
    videoWindow = std::make_unique<CVideoDlg>(host, look);
    videoWindow->Player().SetOutputDevice(device);
    videoWindow->Player().SetVolume(volume);
    // Looks the line up when the signal comes, as the one from the time of connecting may have
    // been replaced. Without a video line the change is dropped.
    const auto changeLine = [this](auto change) {
        if (CTimeLine *line = editor.LineOfKind(kVideoTrack)) {
            change(*line);
            editor.Commit();
            TakeSound();
        }
    };
    connect(videoWindow.get(), &CVideoDlg::soundChanged, this,
            [changeLine](bool on) { changeLine([on](CTimeLine &line) { line.sound = on; }); });
    connect(videoWindow.get(), &CVideoDlg::displayChanged, this,
            [changeLine](int mode) { changeLine([mode](CTimeLine &line) { line.display = mode; }); });
    connect(videoWindow.get(), &CVideoDlg::closed, this, [this] {
        // Otherwise the next change of the lines would make FollowVideoLine open the window again.
        host.VideoWindow().visible = false;
        host.MarkModified();
        video.Release();
        emit switchesChanged();
    });
}

void CTimeLineMedia::StoreVideoPlace() {
    if (videoWindow) {
        videoWindow->StoreGeometry();
    }
}

void CTimeLineMedia::RaiseVideo() {
    // A line from VideoLine also means that the window exists and is visible, so it needs no check
    // of its own.
    if (VideoLine()) {
        videoWindow->raise();
    }
}

void CTimeLineMedia::SuspendVideoOnTop() {
    if (videoWindow) {
        videoWindow->SuspendOnTop();
    }
}

void CTimeLineMedia::ResumeVideoOnTop() {
    if (videoWindow) {
        videoWindow->ResumeOnTop();
    }
}
