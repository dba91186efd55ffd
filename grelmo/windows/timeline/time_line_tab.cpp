/*
 * Ties one time line's pane to the project. The constructor connects the pane's signals; after
 * that, ticks come in through AdvanceTime and starts and stops through OnStateChanged, which hand
 * the blocks to blocks.player. When something leaves the project, the Detach methods clear the
 * pointers to it in every copy of a block and then refresh the looks. A renderer calls
 * SuspendEditing, then SeekBlocks for each position, then ResumeEditing.
 */
#include "grelmo/windows/timeline/time_line_tab.h"

#include <QMenu>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "common/windows/timeline/lines/time_line_header.h"
#include "grelmo/project/access.h"
#include "grelmo/windows/timeline/scene_recorder.h"

// Members are built in the order of their declaration, so blocks gets a reference to a pane that
// does not exist yet and may only keep it while it is constructed. The project has to exist by
// now, since its pointer is dereferenced.
CTimeLineTab::CTimeLineTab(const OpenTimeLines &all, QWidget *mainWindow)
    : host(all, mainWindow), blocks(*GetProject(), pane) {
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(&pane);
    // The lambda keeps a reference to all, which therefore has to outlive this tab's player.
    blocks.player.isHeldElsewhere = [&all](PlayItemId item) { return all.Holds(item); };

    connect(&pane.parts.editor, &CLineEditor::lineUpdated, this, LinkBlocks);
    connect(&Transport(), &CTransport::stateChanged, this, &CTimeLineTab::OnStateChanged);
    connect(pane.lines, &CTimeLineCtrl::blockPicked, this, [this](bool forMenu) {
        if (!forMenu) {  // its "Update" needs the selection that the user has chosen
            blocks.ShowAreas();
        }
    });
    connect(pane.header, &CTimeLineHeader::menuOpening, this, [this](QMenu &menu) {
        menu.addAction(skin.Picture(LinePic::SmallAdd), Translate(Text::AddStandAloneLine), this,
                       [this] { AddSaLine(); });
    });
    connect(pane.lines, &CTimeLineCtrl::lineMenuOpening, this, [this](QMenu &menu, const CTimeLine *line, int ms) {
        if (line && line->kind == kStandAloneTrack) {
            menu.addAction(skin.Picture(LinePic::SmallAdd), Translate(Text::Add) + " SA Block", this,
                           [this, ms] { AddSaBlock(ms); });
        }
    });
}

void CTimeLineTab::LoadTimeLine(const CTimeLineData &data, const VideoWindowData &videoWindow) {
    host.VideoWindow() = videoWindow;
    pane.Load(data, MakeTimeLine);
}

// The host keeps the window's data whether or not there is a video line; the line alone decides if
// it is handed out, so removing the line is enough to make this null.
const VideoWindowData *CTimeLineTab::VideoWindow() {
    return pane.parts.editor.LineOfKind(kVideoTrack) ? &host.VideoWindow() : nullptr;
}

// --- Playing

void CTimeLineTab::AdvanceTime(int elapsedMs) {
    // Without time code the tick itself moves the transport. With it the position comes from
    // outside, and a tick only moves the transitions on to the transport's present position.
    if (!host.FollowsTimeCode()) {
        Transport().AdvanceTime(elapsedMs, false);
    } else if (Transport().IsRunning()) {
        blocks.player.MoveTransitions(Transport().PositionNow());  // time code comes less often than ticks
    }
}

void CTimeLineTab::OnStateChanged() {
    const bool isPlaying = Transport().IsPlaying();
    // The signal also comes for changes that leave playing as it was. Only a real change passes: a
    // second signal while stopped swaps false for false and returns, so blocks are not released
    // twice.
    if (std::exchange(wasPlaying, isPlaying) == isPlaying) {
        return;
    }
    if (isPlaying) {
        pane.parts.media.RaiseVideo();
    } else {
        blocks.player.Release(Lines());
    }
}

void CTimeLineTab::RecordSceneEvent(CMatrixScene &scene, bool started) {
    if (Transport().RecordsScenes()) {
        CSceneRecorder recorder(pane.parts, *GetProject());
        started ? recorder.RecordStart(scene) : recorder.RecordStop(scene);
    }
}

void CTimeLineTab::SuspendEditing() {
    Transport().StopPlaying();
    setEnabled(false);
}

void CTimeLineTab::SeekBlocks(int ms) {
    blocks.Play(Lines(), {ms, ms, pane.parts.scale.View().Length(), true});
}

// The transport stays stopped; rendering does not resume what played before it.
void CTimeLineTab::ResumeEditing() {
    SeekBlocks(-1);  // before all blocks
    setEnabled(true);
}

// --- The project

void CTimeLineTab::DetachScene(const CMatrixScene &scene) {
    // Copies in undo points and the clipboard are cleared as well, or undoing or pasting would
    // bring back a block that points to a scene the project no longer has.
    pane.parts.editor.ForEachCopy([&scene](CTimeBlock &any) {
        if (CSceneTimeBlock *block = CSceneTimeBlock::From(any); block && block->scene == &scene) {
            block->scene = nullptr;
            block->Reset();
        }
    });
    UpdateLooks();
}

void CTimeLineTab::DetachTransition(const CTransition &transition) {
    pane.parts.editor.ForEachCopy([&transition](CTimeBlock &any) {
        if (CTransitionTimeBlock *block = CTransitionTimeBlock::From(any); block && block->transition == &transition) {
            block->transition = nullptr;
        }
    });
    UpdateLooks();
}

void CTimeLineTab::ForEachSelection(const std::function<void(CMatrixSelection &)> &act) {
    QSet<CMatrixSelection *> selections;  // copies of a block share one
    pane.parts.editor.ForEachCopy([&selections](CTimeBlock &any) {
        if (const CSceneTimeBlock *block = CSceneTimeBlock::From(any)) {
            selections.insert(&block->Selection());
        }
    });
    // Runs after the walk is over and once for each selection, in no particular order, so act must
    // not rely on the order of the blocks.
    for (CMatrixSelection *selection : qAsConst(selections)) {
        act(*selection);
    }
}

void CTimeLineTab::UpdateLooks() {
    ForEachBlock(Lines(), [](CTimeBlock &block) { block.UpdateText(); });
    pane.parts.editor.events.Resort();
    pane.lines->update();
}

// --- The stand-alone line

void CTimeLineTab::AddSaLine() {
    CLineEditor &editor = pane.parts.editor;
    // There is one stand-alone line at most: a second call changes nothing and makes no commit.
    if (!editor.LineOfKind(kStandAloneTrack)) {
        editor.InsertLine(0, std::make_unique<CTimeLine>(QStringLiteral("Stand Alone"), kStandAloneTrack));
        editor.Commit();
    }
}

void CTimeLineTab::AddSaBlock(int ms) {
    CLineEditor &editor = pane.parts.editor;
    // Null stands for both a time line that may not be edited and one without a stand-alone line.
    if (CTimeLine *line = pane.parts.MayEdit() ? editor.LineOfKind(kStandAloneTrack) : nullptr) {
        // With three blocks on the line the new one is called "SA Block #4".
        const QString name = QStringLiteral("SA Block #%1").arg(line->blocks.size() + 1);
        editor.AddBlock(*line,
                        std::make_unique<CSaTimeBlock>(name, TimeBlockData{ms, -1, editor.NewBlockLength(), {}}));
        editor.Commit();
    }
}
