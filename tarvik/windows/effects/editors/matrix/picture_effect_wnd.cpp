/*
 * Holds what the editors of a user's file share: a row of tiles, room for a viewer, and the tools
 * that open, mark and play. A derived class calls LayOut once, and then SetViewer for each file it
 * loads. A marked area goes through TakeArea into the effect's PictureArea, from which SetViewer
 * restores it in the next viewer.
 */
#include "tarvik/windows/effects/editors/matrix/picture_effect_wnd.h"

#include <QFileInfo>

#include "common/widgets/editors/video_pane.h"
#include "common/widgets/pictures/select_area.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"

namespace {

constexpr int kViewerMargin = 4;
constexpr QSize kLeastViewer(160, 120);

}  // namespace

void CPictureEffectWnd::LayOut(std::initializer_list<QWidget *> tiles) {
    QBoxLayout *row = NewEffectRow(tiles);
    row->insertStretch(0);
    row->addStretch();
    viewerPlace = NewEffectColumn({}, kViewerMargin);
    SetPanes(NewEffectPane(NewEffectRow({NewEffectBox(Text::Parameters, row), Cursor()}, 0)),
             NewEffectPane(viewerPlace));
}

void CPictureEffectWnd::SetViewer(QWidget *widget, CSelectAreaCtrl &area, PictureArea &part) {
    // On the first call the former viewer is null, and deleting that does nothing.
    delete std::exchange(viewer, widget);
    viewer->setMinimumSize(kLeastViewer);
    viewerPlace->addWidget(viewer, 1);
    selection = &area;
    marked = &part;
    // Restored before the signal is connected, so that this does not count as a change by the
    // user.
    if (part.on) {
        area.SetArea(part.area, part.display);
    }
    connect(&area, &CSelectAreaCtrl::areaChanged, this, &CPictureEffectWnd::TakeArea);
    emit toolsChanged();
}

void CPictureEffectWnd::ToggleSelecting() {
    selection->SetSelecting(!selection->IsSelecting());
    // Stored at once, without waiting for areaChanged.
    TakeArea();
}

void CPictureEffectWnd::TakeArea() {
    *marked = selection->Part();
    Changed(true);
}

EffectTools CPictureEffectWnd::Tools() const {
    const bool isStarted = video && video->IsStarted();
    // A viewer must have been set before the tools are asked for, as `selection` is null until
    // then.
    EffectTools tools{{EffectTool::Open, false, !isStarted}, {EffectTool::Select, selection->IsSelecting()}};
    if (video) {
        tools.push_back({EffectTool::Play, false, true, video->IsRunning() ? Icon24::Pause : Icon24::Play});
        tools.push_back({EffectTool::Stop, false, isStarted});
    }
    return tools;
}

void CPictureEffectWnd::UseTool(EffectTool tool) {
    if (tool == EffectTool::Open) {
        OpenFile();
    } else if (tool == EffectTool::Select) {
        ToggleSelecting();
    } else if (tool == EffectTool::Play) {
        video->PlayPause();
    } else if (tool == EffectTool::Stop) {
        video->Stop();
    }
}

QString CPictureEffectWnd::VideoPatterns() {
    return QStringLiteral("*.avi *.m4v *.mov *.mp4 *.mpg *.vob *.wmv *.dvx *.divx *.mkv *.mpeg *.xvid *.flv *.swf");
}

bool CPictureEffectWnd::IsVideoFile(const QString &file) {
    // Only what follows the last dot counts, in either case: Clip.Final.MP4 is compared as *.MP4.
    // A name without a suffix gives "*." and matches nothing.
    return VideoPatterns().split(' ').contains("*." + QFileInfo(file).suffix(), Qt::CaseInsensitive);
}
