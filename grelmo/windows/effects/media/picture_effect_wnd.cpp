/*
 * Lets the user choose a picture file and the part of it to show. The viewer doesn't read the file
 * itself: Await asks for the shared content, and each Tick polls for it before the effect plays
 * on. A change of the selected area goes from the viewer into the effect, which then loads its
 * file again.
 */
#include "grelmo/windows/effects/media/picture_effect_wnd.h"

#include <QLabel>
#include <QToolBar>

#include "common/widgets/pictures/picture_viewer.h"
#include "grelmo/effects/pictures/picture_file.h"
#include "grelmo/windows/effects/media/media_files.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kBarGap = 10;
/// A larger picture is shown at this size, so that dragging the area over it stays quick.
constexpr QSize kLargestShown(1280, 800);

}  // namespace

/// Shows what the effect's worker reads, so nothing waits for the file.
class CPictureEffectWnd::CViewer : public CPictureViewer {
public:
    using CPictureViewer::CPictureViewer;

    void Await(const QString &path) {
        awaited = CPictureFile::Still(path);
        // Clears the old picture at once, so it isn't taken for the new file while that is
        // loading.
        Show({});
    }

    void Poll() {
        const CPictureFile::Content *content = awaited ? awaited->Get() : nullptr;
        if (!content) {
            return;
        }
        if (!content->frames.empty()) {
            const QImage &image = content->frames.front();
            // Large pictures shrink and small ones keep their size: 2560 x 1600 becomes 1280 x
            // 800, while 640 x 400 would be scaled up but is bounded to itself again.
            QImage shown(image.size().boundedTo(image.size().scaled(kLargestShown, Qt::KeepAspectRatio)), kImageFormat);
            PictureArea().Sample(image, shown);
            Show(QPixmap::fromImage(std::move(shown)));
        }
        // Ends the polling, also for content without frames, which leaves the viewer empty.
        awaited.reset();
    }

private:
    std::shared_ptr<CPictureFile> awaited;
};

CPictureEffectWnd::CPictureEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Picture, source, parent), viewer(new CViewer(this)) {
    using namespace Editor;
    QToolBar *bar = ToolBar();
    AddAction(*bar, Icon32::Open, Text::Open, [this] { Open(); });
    AddAction(*bar, Icon32::SelectArea, Text::Select, [this] {
        viewer->SetSelecting(!viewer->IsSelecting());
        // Switching the selection on or off takes the same path as dragging, so the effect follows
        // at once.
        OnSelectedAreaChanged();
    });
    fileLabel = AddLabel(*bar);
    connect(viewer, &CSelectAreaCtrl::areaChanged, this, &CPictureEffectWnd::OnSelectedAreaChanged);
    SetContent(Column({bar, {viewer, 1}}, kBarGap, {kGap, kBarGap, kGap, 0}));
    ShowPart(*viewer, effect.part);
    ShowFile();
    Restart();
}

void CPictureEffectWnd::Tick(int elapsedMs) {
    viewer->Poll();
    CEffectWnd::Tick(elapsedMs);
}

void CPictureEffectWnd::ShowFile() {
    fileLabel->setText(effect.file);
    viewer->Await(effect.file);
}

void CPictureEffectWnd::Open() {
    static QString folder = kMediaFolder;
    const QString file = AskPictureFile(this, folder);
    if (!file.isEmpty()) {
        effect.SetFile(file);
        ShowFile();
    }
}

void CPictureEffectWnd::OnSelectedAreaChanged() {
    // The part has to be set first, so that loading finds the new one.
    effect.part = viewer->Part();
    effect.LoadFile();
}
