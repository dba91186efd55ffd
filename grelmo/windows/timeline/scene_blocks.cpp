/*
 * Gives the blocks of one pane's scene lines their behaviour in the mapper. Playing goes through
 * `player`, while dropped buttons and new areas are looked up in the current project. Changes of
 * areas run through the pane's editor and end in a commit. Colours are written straight into the
 * scenes, which the blocks only point to.
 */
#include "grelmo/windows/timeline/scene_blocks.h"

#include <QDropEvent>
#include <QMenu>
#include <QMimeData>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "common/windows/timeline/time_line_pane.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/timeline/bpm_dlg.h"
#include "grelmo/windows/transitions/transitions_wnd.h"

void CSceneBlocks::Stop(const TimeLines &lines, CTimeBlock &block) {
    if (CSceneTimeBlock *scene = CSceneTimeBlock::From(block)) {
        player.Stop(lines, *scene);
    }
}

std::unique_ptr<CTimeBlock> CSceneBlocks::FromDrag(const QDropEvent &event) {
    // The mime data tells only the kind of thing dragged; its number is read from the panel the
    // drag started in. A drag from another program has no source widget, so `button` becomes -1.
    const auto *panel = dynamic_cast<const CButtonPanel *>(event.source());
    const int button = panel ? panel->Selected() : -1;
    CProject &project = *GetProject();
    if (event.mimeData()->hasFormat(CScenesWnd::kDragFormat) && project.content.scenes.IsValid(button)) {
        // A scene dropped on an empty block takes over the areas of that block. If there is no
        // such block, or it has no areas, the project's current selection is used.
        const CTimeBlock *const empty = pane.lines->EmptyBlockAt(event.pos(), CTimeBlock::Scene);
        const CMatrixSelection *const areas = empty ? &CSceneTimeBlock::From(*empty)->Selection() : nullptr;
        return std::make_unique<CSceneTimeBlock>(project.content.scenes.At(button),
                                                 areas && areas->HasArea() ? *areas : project.choices.Selection());
    }
    if (event.mimeData()->hasFormat(CTransitionsWnd::kDragFormat) && project.content.transitions.IsValid(button)) {
        return std::make_unique<CTransitionTimeBlock>(project.content.transitions.At(button));
    }
    return nullptr;
}

// --- Where a scene plays

void CSceneBlocks::FillSceneMenu(QMenu &menu) {
    menu.addAction(CSkinManager::Picture(Icon16::Refresh), Translate(Text::Update), &pane, [this] { TakeAreas(); });
}

void CSceneBlocks::TakeAreas() {
    if (!pane.parts.MayEdit()) {
        return;
    }
    CLineEditor &editor = pane.parts.editor;
    bool wasPlaying = false;
    for (const CBlockSelection::Entry &entry : editor.Selection().Entries()) {
        if (CSceneTimeBlock *block = CSceneTimeBlock::From(*entry.block)) {
            // Read before Stop, which may clear it. Stop in turn comes before SetAreas, so that
            // the block is ended while it still has the areas it was started on.
            wasPlaying |= block->playing;
            player.Stop(editor.Lines(), *block);
            block->SetAreas(GetProject()->choices.Selection());
        }
    }
    // Done only when all chosen blocks have their new areas, so no line is linked halfway through
    // the change.
    for (CTimeLine *line : editor.Selection().Lines()) {
        LinkBlocks(*line);
    }
    if (wasPlaying) {  // it goes on at the new place
        player.PlayAgain(editor.Lines());
    }
    editor.Commit();
}

void CSceneBlocks::ShowAreas() const {
    const CTimeBlock *const current = pane.parts.editor.Selection().Current().block;
    const CSceneTimeBlock *const block = current ? CSceneTimeBlock::From(*current) : nullptr;
    // A block without areas leaves the project's selection as it is.
    if (block && block->Selection().HasArea()) {
        ChooseAreas(block->Selection());
    }
}

// --- Colours and filters

QColor CSceneBlocks::ColorOf(const CTimeBlock &block) const {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    // An invalid QColor stands for "no colour of its own": another kind of block, or one without a
    // scene.
    return sceneBlock && sceneBlock->scene ? sceneBlock->scene->look.color : QColor();
}

void CSceneBlocks::SetColors(const BlockColors &colors) {
    for (const BlockColor &color : colors) {
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(*color.block);
        if (block && block->scene) {
            // The colour belongs to the scene, so all its blocks change with it. If two entries
            // name blocks of the same scene, the later one wins.
            block->scene->look.color = color.after;
        }
    }
    GetMapper().ViewsOutdated(View::Scenes);
}

QColor CSceneBlocks::UsualColor() const {
    return CSkinManager::Color(SkinColor::NewScene);
}

QColor CSceneBlocks::AskColor(const QColor &present, QWidget *parent) {
    // The `::` is needed because this method hides the free function of the same name. Without an
    // answer the result is an invalid colour.
    return ::AskColor(parent, present, UsualColor()).value_or(QColor());
}

bool CSceneBlocks::EditFilter(TimeMedia &media, QWidget *parent) {
    const CModalGuard guard;
    CBpmDlg dialog(media, parent);
    // Repaints the lines while the dialog is still open, at each change it reports.
    QObject::connect(&dialog, &CBpmDlg::changed, pane.lines, qOverload<>(&QWidget::update));
    return dialog.exec() == QDialog::Accepted;
}
