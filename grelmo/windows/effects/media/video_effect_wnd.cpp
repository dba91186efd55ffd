/*
 * Plays the chosen video in one player, whose frames serve both the view and the effect. LoadVideo
 * starts the opening and sets isOpening; a later Tick finds the file open and calls TakeLength,
 * which sets up the slider and its marks. From then on Tick copies frames and the position while
 * the video runs. The marks are changed on the slider or in the time field, which belongs to the
 * mark that was moved last.
 */
#include "grelmo/windows/effects/media/video_effect_wnd.h"

#include <QAction>
#include <QLabel>
#include <QToolBar>

#include "common/widgets/pictures/effect_video_player.h"
#include "common/widgets/times/duration_edit.h"
#include "grelmo/widgets/sliders/video_slider.h"
#include "grelmo/windows/effects/media/media_files.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kEmptyRangeMs = 60'000;
constexpr int kSpacing = 2, kTopMargin = 10;
constexpr char kPatterns[] =
    " (*.avi *.m4v *.mov *.mp4 *.mpg *.vob *.wmv *.dvx *.divx *.mkv *.mpeg *.xvid *.flv *.swf)";

}  // namespace

CVideoEffectWnd::CVideoEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Video, source, parent),
      player(new CEffectVideoPlayer(this)),
      video(player->Video()),
      slider(new CVideoSlider(this)),
      timeEdit(new CHMSMsTimeEdit(this, TimeEditSize::Small)) {
    using namespace Editor;
    QToolBar *bar = ToolBar();
    AddAction(*bar, Icon32::Open, Text::Open, [this] { Open(); });
    AddAction(*bar, Icon32::SelectArea, Text::Select, [this] {
        player->SetSelecting(!player->IsSelecting());
        effect.part = player->Part();
    });
    fileLabel = AddLabel(*bar);
    timeAction = bar->addWidget(timeEdit);
    SetContent(Column({bar, slider, {player, 1}}, kSpacing, {kGap, kTopMargin, kGap, 0}));

    connect(timeEdit, &CDurationEdit::timeChanged, this, &CVideoEffectWnd::OnTimeChanged);
    connect(player, &CSelectAreaCtrl::areaChanged, this, [this] { effect.part = player->Part(); });
    // A video that has ended goes on from the start mark, not from 0.
    connect(&video, &CAvVideoManager::finished, this, [this] {
        video.Play();
        video.Seek(effect.start);
    });
    ConnectSlider();
    LoadVideo();
    Restart();
}

void CVideoEffectWnd::ConnectSlider() {
    // The video pauses while the handle is held. Tick then leaves the slider alone, so it doesn't
    // pull the handle away from the user.
    connect(slider, &CVideoSlider::sliderPressed, &video, &CAvVideoManager::Pause);
    connect(slider, &CVideoSlider::sliderReleased, &video, &CAvVideoManager::Play);
    connect(slider, &CVideoSlider::sliderMoved, &video, &CAvVideoManager::Seek);
    connect(slider, &CVideoSlider::startChanged, this, [this](int ms) {
        effect.start = ms;
        // The other mark limits what can be typed, so the two can't cross. With marks at 2000 and
        // 5000 in a video of 9000 ms, the start accepts 0 to 5000 and the stop 2000 to 9000.
        ShowMarkTime(effect.start, 0, effect.stop);
    });
    connect(slider, &CVideoSlider::stopChanged, this, [this](int ms) {
        effect.stop = ms;
        ShowMarkTime(effect.stop, effect.start, effect.videoLength);
    });
}

void CVideoEffectWnd::Restart() {
    CEffectWnd::Restart();
    effect.Stop();  // it needs its image, but no decoder of its own
}

void CVideoEffectWnd::Open() {
    static QString folder = kMediaFolder;
    const QString file = AskOpenFile(this, Translate(Text::OpenVideo), folder, Translate(Text::VideoFiles) + kPatterns);
    if (file.isEmpty()) {
        return;
    }
    effect.file = file;
    // A stop of 0 means that none is chosen yet; TakeLength turns it into the full length.
    effect.videoLength = effect.start = effect.stop = 0;
    effect.part = {};
    LoadVideo();
}

void CVideoEffectWnd::LoadVideo() {
    effect.file = LocateMedia(effect.file);
    fileLabel->setText(effect.file);
    ShowPart(*player, effect.part);
    timeAction->setVisible(false);
    // No mark has been moved in this video, so the hidden time field must not write to one.
    editedMark = nullptr;
    isOpening = !effect.file.isEmpty();
    // The length isn't known while the file opens, so the range stays empty until TakeLength.
    // Without a file the disabled slider just gets some scale.
    slider->SetRange(0, isOpening ? 0 : kEmptyRangeMs);
    slider->setEnabled(false);
    if (isOpening) {
        video.PlayFile(effect.file);
    }
}

void CVideoEffectWnd::TakeLength() {
    isOpening = false;
    effect.videoLength = video.GetDurationMs();
    if (effect.stop <= 0) {
        effect.stop = effect.videoLength;
    }
    slider->SetRange(0, effect.videoLength);
    slider->SetStartMark(effect.start);
    // The file may be shorter than the stored stop: 9000 in a video of 6000 ms puts the mark at
    // 6000.
    slider->SetStopMark(std::min(effect.stop, effect.videoLength));
    slider->setEnabled(true);
    video.Seek(effect.start);
}

void CVideoEffectWnd::ShowMarkTime(int &mark, int earliest, int latest) {
    editedMark = &mark;
    timeEdit->SetRange(earliest, latest);
    timeEdit->SetTime(mark);
    timeAction->setVisible(true);
}

void CVideoEffectWnd::OnTimeChanged(int ms) {
    if (editedMark) {
        *editedMark = ms;
        slider->SetStartMark(effect.start);
        slider->SetStopMark(std::min(effect.stop, effect.videoLength));
    }
}

// The base method isn't called, as the effect doesn't play by itself: its frame comes from the
// player. While that is paused, the last frame is painted again.
void CVideoEffectWnd::Tick(int) {
    if (isOpening && video.IsOpen()) {
        TakeLength();
    }
    if (video.IsPlaying() && !video.IsPaused()) {
        effect.UpdateFrame(video);
        slider->SetValue(video.GetPosition(), false);
    }
    RenderPreview();
}

void CVideoEffectWnd::Complete() {
    // Without its length a new video would stand still.
    if (isOpening && effect.stop <= 0 && video.Open(effect.file, false)) {
        TakeLength();
    }
}

// Replaces the base method, which would store nothing for a video anyway. The player is closed
// whether the edit is kept or not.
void CVideoEffectWnd::OnLeave(bool) {
    video.StopAndClose();
}
