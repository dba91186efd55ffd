/*
 * Shows and edits the times of the current block and offers buttons that act through the block
 * commands. An edited time is written straight into the block, after which its line is updated and
 * the change committed. In the other direction, a new selection or an update of the current line
 * refreshes the bar, and ShowState sets ranges, values and enabled states from the block.
 */
#include "common/windows/timeline/bars/block_bar.h"

#include <QToolButton>

#include "common/widgets/times/duration_edit.h"
#include "common/windows/timeline/editing/block_commands.h"
#include "common/windows/timeline/time_line_parts.h"

CBlockBar::CBlockBar(TimeLineParts &parts, CBlockCommands &commands) : CTimeLineBar(parts) {
    remove = AddButton(0, 0, LinePic::Remove, Text::Remove, [&commands] { commands.Remove(); });
    color = AddButton(1, 0, LinePic::Color, Text::Color, [&commands] { commands.Recolor(false); });
    // Otherwise both pointers stay null, which ShowState tests before it touches them.
    if (parts.look.traits.mediaButtons) {
        beats = AddButton(0, 1, LinePic::BeatsOff, Text::Bpm, [&commands] { commands.EditFilter(); });
        loop = AddButton(1, 1, LinePic::LoopOff, Text::Loops, [&commands] { commands.ToggleLoop(); });
    }
    AddFieldBox(2);
    start = AddBlockTime(Text::Start, [](CTimeBlock &block, int ms) { block.start = ms; });
    // A block stores its start and length, so an end is converted: start 2000 and end 5000 give
    // length 3000. Setting the start keeps the length and thereby moves the end too.
    end = AddBlockTime(Text::End, [](CTimeBlock &block, int ms) { block.length = ms - block.start; });
    length = AddBlockTime(Text::Duration, [](CTimeBlock &block, int ms) { block.length = ms; });

    connect(&parts.editor, &CLineEditor::selectionChanged, this, &CBlockBar::Refresh);
    connect(&parts.editor, &CLineEditor::lineUpdated, this, [this](const CTimeLine &line) {
        if (&line == this->parts.editor.Selection().Current().line) {
            Refresh();
        }
    });
    Retranslate();
}

// The current block is looked up at each edit, not when the field is made, so one field serves
// whichever block is selected. As set is a plain function pointer, the lambdas passed in can't
// capture anything.
CHMSMsTimeEdit *CBlockBar::AddBlockTime(Text label, void (*set)(CTimeBlock &, int)) {
    return AddTimeField(label, [this, set](int ms) {
        const auto [block, line] = parts.editor.Selection().Current();
        if (block && parts.transport.IsEditable()) {
            set(*block, ms);
            parts.editor.UpdateLine(*line);
            parts.editor.Commit();
        }
    });
}

// No block, or one that isn't media, leaves both buttons disabled with their "off" pictures.
void CBlockBar::ShowMediaButtons(const CTimeBlock *block, bool isEditable) {
    const CMediaTimeBlock *const media = block ? block->AsMedia() : nullptr;
    beats->setEnabled(media && isEditable);
    loop->setEnabled(media && isEditable);
    ShowPicture(*beats, media && media->media.beats ? LinePic::BeatsOn : LinePic::BeatsOff);
    ShowPicture(*loop, media && media->media.loop ? LinePic::LoopOn : LinePic::LoopOff);
}

void CBlockBar::ShowState() {
    const auto [block, line] = parts.editor.Selection().Current();
    // True only with a block, so the line is dereferenced below only when there is one.
    const bool isEditable = block && parts.transport.IsEditable();
    remove->setEnabled(isEditable);
    color->setEnabled(isEditable && line->kind == kSceneTrack);
    if (beats) {
        ShowMediaButtons(block, isEditable);
    }
    if (block) {
        const int limit = parts.scale.View().Length();
        const int earliest = line->EarliestStart(*block), latest = line->LatestEnd(*block, limit);
        start->SetRange(earliest, block->LatestStart(limit));
        // The maximum is raised to at least the minimum: with start and latest both 5000, the
        // range is the single value 5000 + kTimeStepMs.
        end->SetRange(block->start + kTimeStepMs, std::max(latest, block->start + kTimeStepMs));
        length->SetRange(kTimeStepMs, std::max(latest - earliest, kTimeStepMs));
        ShowTime(*start, block->start);
        ShowTime(*end, block->EndOr(limit));
        ShowTime(*length, std::max(block->EndOr(limit) - block->start, 0));
    }
    // Without a block the fields keep their last values but are disabled.
    for (CHMSMsTimeEdit *field : {start, end, length}) {
        field->setEnabled(isEditable && !parts.AreTimesLocked());
    }
}
