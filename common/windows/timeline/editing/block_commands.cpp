/*
 * Carries out what menus, bars and keys ask of the selected blocks, and adds new ones. Commands on
 * the selection first pass MayEditSelection, the media ones by way of MediaToEdit, which also
 * picks the current block. They then change the blocks, directly or through the editor, and commit
 * the result. Files chosen in a dialog are handed to the media blocks instead, with no commit
 * here. Scene commands and times work on the whole selection, media settings on the current block
 * alone.
 */
#include "common/windows/timeline/editing/block_commands.h"

#include <QMenu>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/time_dlg.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

// Where the two file dialogs open, for as long as the program runs.
QString openFolder = QStringLiteral("Media");
QString changeFolder = QStringLiteral("Media");

}  // namespace

bool CBlockCommands::MayEditSelection() {
    const CBlockSelection &selection = parts.editor.Selection();
    // The selection is tested again in case MayEdit has changed it; as a reference, it shows the
    // present state. The first test avoids asking for permission when there is nothing to edit.
    return !selection.IsEmpty() && parts.MayEdit() && !selection.IsEmpty();
}

CMediaTimeBlock *CBlockCommands::MediaToEdit() {
    // Null if nothing may be edited or the current block holds no media, so callers need just this
    // one test.
    return MayEditSelection() ? parts.editor.Selection().Current().block->AsMedia() : nullptr;
}

void CBlockCommands::CommitCurrentLine() {
    // For changes made directly in the current block: its line is brought up to date before the
    // commit. There has to be a selection, which MediaToEdit has made sure of for its callers.
    parts.editor.UpdateLine(*parts.editor.Selection().Current().line);
    parts.editor.Commit();
}

// --- The menu

void CBlockCommands::FillMenu(QMenu &menu) {
    const TimeLineLook &look = parts.look;
    const CBlockSelection &selection = parts.editor.Selection();
    // The menu must be filled only while something is selected, as the current block is used
    // without a test.
    CTimeBlock &current = *selection.Current().block;
    menu.addAction(Translate(Text::StartSchedule), [this] { AskTime(false); });
    menu.addAction(Translate(Text::EndSchedule), [this] { AskTime(true); });
    menu.addAction(look.Picture(LinePic::SmallRemove), Translate(Text::Remove), [this] { Remove(); });
    menu.addAction(look.Picture(LinePic::SmallCopy), Translate(Text::Copy), [this] { Copy(); });
    // Coloring covers the selected scenes together, while the media commands reach just the
    // current block. Those are therefore offered only when it is selected alone.
    if (current.kind == CTimeBlock::Scene) {
        parts.blocks.FillSceneMenu(menu);
        menu.addAction(look.Picture(LinePic::SmallColor), Translate(Text::Color), [this] { Recolor(false); });
        menu.addAction(look.Picture(LinePic::SmallDefault), Translate(Text::DefaultColor), [this] { Recolor(true); });
    } else if (current.AsMedia() && selection.Entries().size() == 1) {
        FillMediaMenu(menu, current.AsMedia()->media);
    }
}

void CBlockCommands::FillMediaMenu(QMenu &menu, const TimeMedia &media) {
    const TimeLineLook &look = parts.look;
    menu.addSeparator();
    menu.addAction(look.Picture(LinePic::SmallSize), Translate(Text::SetDefaultSize), [this] { SetDefaultSize(); });
    // Loop and filter are left out where the look has media buttons; both commands are public, so
    // they can be called from elsewhere.
    if (!look.traits.mediaButtons) {
        AddCheck(menu, Translate(Text::Loops), media.loop, [this] { ToggleLoop(); });
    }
    AddCheck(menu, tr("Stereo"), media.stereo, [this] { Toggle(&TimeMedia::stereo); });
    if (!look.traits.mediaButtons) {
        AddCheck(menu, Translate(Text::Filter), media.filter, [this] { EditFilter(); });
    }
    menu.addAction(look.Picture(LinePic::SmallUpdate), Translate(Text::Update), [this] { ChangeFile(); });
}

// --- Any block

void CBlockCommands::AddAtCursor(CTimeLine &line, std::unique_ptr<CTimeBlock> block) {
    block->start = parts.scale.Pos();
    if (block->length <= 0) {
        block->length = parts.editor.NewBlockLength();
    }
    // Only an equal start is refused. With the cursor at 5000 ms, a block that starts at 5000 is
    // in the way, but one that began at 3000 and still runs is not. A refused block is deleted on
    // return, since this method owns it.
    const auto startsThere = [&block](const auto &other) { return other->start == block->start; };
    if (std::any_of(line.blocks.begin(), line.blocks.end(), startsThere)) {
        return WarnOfNoRoom();
    }
    parts.editor.AddBlock(line, std::move(block));
    parts.editor.Commit();
}

void CBlockCommands::WarnOfNoRoom() {
    ShowInformation(&window, Translate(Text::Warning), Translate(Text::NoSpaceForBlock));
}

void CBlockCommands::Remove() {
    if (MayEditSelection()) {
        // A copy, because the editor's own selection may change while blocks are being removed,
        // and the test still has to recognize the chosen ones.
        const CBlockSelection selected = parts.editor.Selection();
        parts.editor.RemoveBlocks([&selected](const CTimeBlock &block) { return selected.Contains(&block); });
        parts.editor.Commit();
    }
}

void CBlockCommands::Copy() {
    if (MayEditSelection()) {
        parts.editor.Copy();
    }
}

void CBlockCommands::Recolor(bool useDefault) {
    const auto hasScene = [](const CTimeBlock &block) { return block.kind == CTimeBlock::Scene && !block.IsEmpty(); };
    // The current block decides whether there is anything to color; further selected blocks
    // without a scene are passed over below.
    if (!MayEditSelection() || !hasScene(*parts.editor.Selection().Current().block)) {
        return;
    }
    const QColor present = parts.blocks.ColorOf(*parts.editor.Selection().Current().block);
    const QColor color = useDefault ? parts.blocks.UsualColor() : parts.blocks.AskColor(present, &window);
    if (!color.isValid()) {
        return;
    }
    BlockColors colors;
    // Old and new colors are gathered before SetColors, after which ColorOf could no longer tell
    // the old ones, and before Select empties the selection that is walked here.
    for (const CBlockSelection::Entry &entry : parts.editor.Selection().Entries()) {
        if (hasScene(*entry.block)) {
            colors.push_back({entry.block, parts.blocks.ColorOf(*entry.block), color});
        }
    }
    parts.blocks.SetColors(colors);
    parts.editor.Select({});
    parts.editor.Refresh();
    parts.editor.CommitColors(colors);
}

void CBlockCommands::AskTime(bool isEnd) {
    if (!MayEditSelection()) {
        return;
    }
    const CBlockSelection &selection = parts.editor.Selection();
    const auto [current, line] = selection.Current();
    const int limit = parts.scale.View().Length();
    // An end may lie from one step after the start up to where the line has room. A start may lie
    // from the earliest free place up to the end of the time line. Both limits are those of the
    // current block.
    CTimeDlg dialog(isEnd ? current->EndOr(limit) : current->start,
                    isEnd ? current->start + kTimeStepMs : line->EarliestStart(*current),
                    isEnd ? line->LatestEnd(*current, limit) : limit, &window);
    // The guard lives as long as this statement, so it covers the dialog and is gone before the
    // blocks are changed.
    if (const CModalGuard guard; dialog.exec() != QDialog::Accepted) {
        return;
    }
    const int ms = dialog.GetTime();
    if (isEnd) {
        for (const CBlockSelection::Entry &entry : selection.Entries()) {
            // The dialog's limits don't hold for the other blocks. With an end of 10000, a block
            // from 4000 gets a length of 6000, and one from 12000 gets a single step instead of
            // -2000.
            entry.block->length = std::max(ms - entry.block->start, kTimeStepMs);
        }
    } else {
        for (const CTimeLine *each : selection.Lines()) {
            SetStart(*each, ms);
        }
    }
    parts.editor.Refresh();
    parts.editor.Commit();
}

/// The others of the line keep their distances, or they would hide each other.
void CBlockCommands::SetStart(const CTimeLine &line, int ms) {
    std::vector<CTimeBlock *> blocks;
    for (const CBlockSelection::Entry &entry : parts.editor.Selection().Entries()) {
        if (entry.line == &line) {
            blocks.push_back(entry.block);
        }
    }
    // The line must contain a selected block, or there is no last one. Example: blocks start at
    // 2000 and 5000, the latter picked last, and `ms` is 6000. The way is 1000, which leads to
    // 3000 and 6000; a shift of 500 would make it 3500 and 6500.
    const int way = ms - blocks.back()->start;  // of the one that was picked last
    std::vector<MovingBlock> moving;
    for (const CTimeBlock *block : blocks) {
        moving.push_back({&line, block, block->start + way});
    }
    const int shift = ShiftToFreePlace(moving, parts.scale.View().Length(), kTimeStepMs);
    for (CTimeBlock *block : blocks) {
        block->start += way + shift;
    }
}

// --- Media blocks

void CBlockCommands::OpenMedia() {
    // Needs no selection, so permission to edit is all that is asked for.
    if (!parts.MayEdit()) {
        return;
    }
    const QString filter = QString(Translate(Text::MediaFiles) + " (%1 %2)")
                               .arg(CMediaBlocks::Patterns(kSoundTrack), CMediaBlocks::Patterns(kVideoTrack));
    const QString file = AskOpenFile(&window, Translate(Text::OpenMedia), openFolder, filter);
    if (!file.isEmpty()) {
        parts.mediaBlocks.AddFile(file);
    }
}

void CBlockCommands::Toggle(bool TimeMedia::*setting) {
    if (CMediaTimeBlock *block = MediaToEdit()) {
        block->media.*setting = !(block->media.*setting);
        CommitCurrentLine();
    }
}

void CBlockCommands::ToggleLoop() {
    Toggle(&TimeMedia::loop);
}

void CBlockCommands::EditFilter() {
    CMediaTimeBlock *const block = MediaToEdit();
    // The filter is edited in the block's own media, and the line is committed only on a true
    // result.
    if (block && parts.blocks.EditFilter(block->media, &window)) {
        CommitCurrentLine();
    }
}

void CBlockCommands::SetDefaultSize() {
    CMediaTimeBlock *const block = MediaToEdit();
    // A media length of zero or less gives no size to take over.
    if (!block || block->media.length <= 0) {
        return;
    }
    const CTimeLine &line = *parts.editor.Selection().Current().line;
    const int room = line.LatestEnd(*block, parts.scale.View().Length()) - line.EarliestStart(*block);
    block->length = std::min(room, block->media.length);
    CommitCurrentLine();
}

void CBlockCommands::ChangeFile() {
    CMediaTimeBlock *const block = MediaToEdit();
    if (!block) {
        return;
    }
    CTimeLine &line = *parts.editor.Selection().Current().line;
    // The kind of the line chooses both the wording and the patterns; whatever is not a video line
    // is offered music files.
    const QString filter = Translate(line.kind == kVideoTrack ? Text::VideoFiles : Text::MusicFiles) + " (%1)";
    const QString file =
        AskOpenFile(&window, block->label, changeFolder, filter.arg(CMediaBlocks::Patterns(line.kind)));
    if (!file.isEmpty()) {
        parts.mediaBlocks.ChangeFile(line, *block, file);
    }
}
