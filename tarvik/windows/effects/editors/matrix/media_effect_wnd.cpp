/*
 * Edits an effect that shows a still picture, a GIF animation or pictures recorded from a video.
 * OpenFile derives the kind from the file's suffix, and LoadMedia creates the viewer that belongs
 * to it. Recording is driven by Tick: StartRecording begins it, Record adds a picture whenever a
 * period has passed, and the stop of the player ends it in VideoChanged.
 */
#include "tarvik/windows/effects/editors/matrix/media_effect_wnd.h"

#include "common/widgets/editors/video_pane.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/effect_video_player.h"
#include "common/widgets/pictures/picture_viewer.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"
#include "tarvik/windows/media/video_opt_dlg.h"

namespace {

constexpr int kFastest = 10;
constexpr QSize kLargestPicture(100, 100);

/// Such a scene is computed anew at every start, which takes too long for a video.
bool IsInEffectScene() {
    return GetShow()->Content().editScene->IsEffectScene();
}

}  // namespace

CMediaEffectWnd::CMediaEffectWnd(std::unique_ptr<CEffect> edited)
    : CPictureEffectWnd(std::move(edited)),
      effect(static_cast<CMatrixMediaEffect &>(Effect())),
      speed(NewSpeedSlider(kFastest)) {
    // Turned into an empty picture before LoadMedia looks at the kind, so that no video pane is
    // created in such a scene.
    if (effect.kind == CMatrixMediaEffect::Sequence && IsInEffectScene()) {  // only a file can bring one there
        effect.kind = CMatrixMediaEffect::Picture;
        effect.file.clear();
        effect.pictures.clear();
        effect.part = {};
    }
    LayOut({speed, NewIntensitySlider(), NewSaturationSlider()});
    LoadMedia();
}

void CMediaEffectWnd::LoadMedia() {
    // SetViewer deletes the former viewer, which may be the video pane. The pointer is cleared or
    // replaced before that, so that Tools, which may be asked as soon as toolsChanged is emitted,
    // does not reach a deleted pane.
    video = nullptr;
    if (effect.kind == CMatrixMediaEffect::Sequence) {
        video = new CVideoPane(this);
        SetViewer(video, video->Player(), effect.part);
        connect(video, &CVideoPane::stateChanged, this, &CMediaEffectWnd::VideoChanged);
        video->Open(effect.file);
    } else if (effect.kind == CMatrixMediaEffect::Animation) {
        auto *animation = new CGifViewer(this);
        SetViewer(animation, *animation, effect.part);
        animation->Play(effect.file);
    } else {
        auto *picture = new CPictureViewer(this);
        SetViewer(picture, *picture, effect.part);
        picture->SetPicture(effect.file);
    }
}

void CMediaEffectWnd::OpenFile() {
    static QString folder = QStringLiteral("Media");
    const QString pictures = QStringLiteral("*.jpg *.jpeg *.bmp *.png *.gif *.tif *.tiff");
    const QString filter = IsInEffectScene()
                               ? Translate(Text::Pictures) + " (" + pictures + ')'
                               : Translate(Text::MediaFiles) + " (" + pictures + ' ' + VideoPatterns() + ')';
    const QString file = AskOpenFile(this, Translate(Text::OpenMedia), folder, filter);
    if (file.isEmpty()) {
        return;
    }
    // The filter leaves videos out in such a scene, but it does not bind what the user types into
    // a file dialog, hence this second test.
    if (IsVideoFile(file) && IsInEffectScene()) {
        ShowInformation(this, Translate(Text::Warning), Translate(Text::OnlyForSceneButtons));
        return;
    }
    // The suffix alone decides: clip.GIF becomes an Animation and logo.png a Picture, while
    // film.mp4 is first a Picture and then, by the test below, a Sequence.
    const bool isAnimation = file.endsWith(QLatin1String(".gif"), Qt::CaseInsensitive);
    effect.kind = isAnimation ? CMatrixMediaEffect::Animation : CMatrixMediaEffect::Picture;
    if (IsVideoFile(file)) {
        effect.kind = CMatrixMediaEffect::Sequence;
    }
    effect.file = file;
    // A marked part belongs to the former file, so it is reset before LoadMedia hands it to the
    // new viewer.
    effect.part = {};
    LoadMedia();
    Changed(true);
}

EffectTools CMediaEffectWnd::Tools() const {
    EffectTools tools = CPictureEffectWnd::Tools();
    if (video) {
        tools.push_back({EffectTool::Options});
        tools.push_back({EffectTool::Record, recording.has_value()});
    }
    return tools;
}

void CMediaEffectWnd::UseTool(EffectTool tool) {
    if (tool == EffectTool::Record) {
        StartRecording();
    } else if (tool == EffectTool::Options) {
        const CModalGuard guard;
        CVideoOptDlg(this).exec();
    } else {
        CPictureEffectWnd::UseTool(tool);
    }
}

int CMediaEffectWnd::Tick(int elapsedMs) {
    CPictureEffectWnd::Tick(elapsedMs);
    if (recording) {
        Record(elapsedMs);
    }
    return video ? video->FollowPosition() : -1;
}

void CMediaEffectWnd::Finish() {
    // Stopped before the base class finishes, so that VideoChanged can still close a running
    // recording.
    if (video) {
        video->Stop();
    }
    CPictureEffectWnd::Finish();
}

// --- Recording

void CMediaEffectWnd::StartRecording() {
    // Needs a video, which holds because Tools offers Record only with one. A video that is not
    // started is started first, and recording begins only if that worked. During a recording a
    // further call leaves the pictures alone.
    if (!video->IsStarted()) {
        video->PlayPause();
    }
    if (!recording && video->IsStarted()) {
        effect.pictures.clear();
        effect.modified = true;
        recording = Recording();
    }
}

void CMediaEffectWnd::Record(int elapsedMs) {
    CEffectVideoPlayer &player = video->Player();
    if (player.Video().GetFrame().isNull()) {
        return;  // the file is still being opened
    }
    const int period = GetOptions()->videoRecording.period;
    // Neither time grows before there is a first frame, so the opening of the file does not count
    // towards the limit in seconds.
    recording->time += elapsedMs;
    recording->sinceFrame += elapsedMs;
    if (recording->sinceFrame >= period) {
        // The remainder is carried over instead of dropped: with a period of 40 and ticks of 25
        // ms, the second tick reaches 50, takes a picture and leaves 10. One tick takes at most
        // one picture.
        recording->sinceFrame -= period;
        // No larger than the matrix can show: there are thousands, and they are saved with the show.
        const QSize size = QSize(effect.columns, effect.rows).boundedTo(kLargestPicture);
        // Each side is limited by itself: a matrix of 150 columns and 40 rows asks for an image of
        // 100 by 40.
        effect.pictures.append(player.SelectedImage(size));
    }
    if (IsRecordingComplete()) {
        // VideoChanged may reset the recording during this call, so nothing after it may use
        // `recording`.
        video->Stop();
    }
}

bool CMediaEffectWnd::IsRecordingComplete() const {
    const auto &limits = GetOptions()->videoRecording;
    // The fixed limit holds whatever the options say. After it, a limit in time takes precedence
    // over one in pictures; with neither, recording goes on until this limit or until the player
    // stops.
    if (effect.pictures.size() >= CMatrixMediaEffect::kMostPictures) {
        return true;
    }
    if (limits.stopAfterTime) {
        // Widened to 64 bits before the multiplication, so that many seconds do not overflow an
        // int.
        return recording->time >= qint64(limits.seconds) * 1000;
    }
    return limits.stopAfterCount && effect.pictures.size() >= limits.count;
}

void CMediaEffectWnd::VideoChanged() {
    // Runs at each change of the player's state. Only a stop during a recording ends it, whether
    // the limit, the user or the end of the video caused it.
    if (recording && !video->IsStarted()) {
        recording.reset();
        speed->SetValue(kFastest, false);
        SetFrameTime(kShortestFrameMs);
        Changed(true);
    }
    emit toolsChanged();
}
