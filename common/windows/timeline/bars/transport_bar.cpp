/*
 * Drives playing, recording, undo and the options of a time line, and shows its length and cursor
 * time. Clicks go to the transport, the editor, the host or the block commands, or leave as
 * signals; the base class then refreshes, and ShowState works out anew what is shown and enabled.
 * Two flags set from outside, for the events and for scene editing, join in there. The cursor time
 * has a shorter path of its own: cursorMoved updates that one field while the bar is visible, and
 * showEvent makes up for what was skipped while it was hidden.
 */
#include "common/windows/timeline/bars/transport_bar.h"

#include <QMenu>
#include <QToolButton>

#include "common/widgets/times/duration_edit.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/editing/block_commands.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr double kPagePart = 0.9;

// Ties a menu text to a member of the options, so that another row in kOptions is enough for
// another entry in the menu.
struct Option {
    Text text;
    bool TimeLineOptions::*value;
};
constexpr Option kOptions[] = {
    {Text::LoopPlaying, &TimeLineOptions::loop},
    {Text::StopAtLastBlock, &TimeLineOptions::playLength},
    {Text::PlayFromCurrentPosition, &TimeLineOptions::playFrom},
    {Text::KeepPlayingAfterStop, &TimeLineOptions::keepPlaying},
};

}  // namespace

CTransportBar::CTransportBar(TimeLineParts &parts, CBlockCommands &commands) : CTimeLineBar(parts) {
    // Play and record get no fixed tip, because ShowState words theirs after the state of the
    // transport.
    play = AddButton(0, 0, LinePic::Play, {}, [this] { PlayStop(); });
    record = AddSwitch(0, 1, LinePic::Record, {}, [this] { Record(); });
    pause = AddSwitch(0, 2, LinePic::Pause, Text::Pause,
                      [&parts] { parts.transport.SetPaused(!parts.transport.IsPaused()); });
    undo = AddButton(0, 3, LinePic::Undo, Text::Undo, [this] { Undo(); });
    redo = AddButton(0, 4, LinePic::Redo, Text::Redo, [this] { Redo(); });
    events = AddSwitch(0, 5, LinePic::LiveRecord, Text::LiveRecord, [this] { emit eventsToggled(); });
    open = AddButton(1, 0, LinePic::Open, Text::Open, [&commands] { commands.OpenMedia(); });
    import = AddButton(1, 1, LinePic::Import, Text::Import, [this] { emit importWanted(); });
    AddButton(1, 2, LinePic::Previous, Text::Previous, [&parts] { parts.scale.Page(-kPagePart); });
    AddButton(1, 3, LinePic::Next, Text::Next, [&parts] { parts.scale.Page(kPagePart); });
    lock = AddSwitch(1, 4, LinePic::Unlocked, Text::Lock, [this, &parts] { Toggle(parts.editor.options.lock); });
    options = AddButton(1, 5, LinePic::Options, Text::Options, [this] { ShowOptions(); });

    AddFieldBox(6);
    length = AddTimeField(Text::Duration, [this](int ms) { SetLength(ms); });
    length->SetRange(0, kLongestTimeLineMs);
    time = AddTimeField(Text::Time, [&parts](int ms) {
        // A time typed while playing is dropped, and the Refresh that follows in AddTimeField
        // shows the running time again.
        if (!parts.transport.IsPlaying()) {
            parts.scale.SetPos(ms, true);
            parts.scale.ShowTime(ms);
        }
    });
    connect(&parts.scale, &CTimeScaleCtrl::cursorMoved, this, [this] {
        if (isVisible()) {
            ShowCursor();
        }
    });
    // Has to come last: it leads to ShowState, which uses the buttons and fields created above.
    Retranslate();
}

bool CTransportBar::EditsTriggers() {
    // Asks for the command that a click on play would carry out now: Stop while playing, else
    // Play. On true the callers leave the transport alone.
    return parts.host.EditTriggerOnAlt(parts.transport.IsPlaying() ? TimeLineCommand::Stop : TimeLineCommand::Play);
}

void CTransportBar::PlayStop() {
    if (!EditsTriggers()) {
        parts.transport.IsPlaying() ? parts.transport.StopPlaying() : parts.transport.StartPlaying();
    }
}

void CTransportBar::Record() {
    if (!EditsTriggers()) {
        parts.transport.Record();
    }
}

void CTransportBar::Undo() {
    // Asked here as well, since a disabled button doesn't keep other callers of this public method
    // out.
    if (parts.MayEdit()) {
        parts.editor.Undo();
    }
}

void CTransportBar::Redo() {
    if (parts.MayEdit()) {
        parts.editor.Redo();
    }
}

void CTransportBar::SetEventsShown(bool shown) {
    eventsShown = shown;
    Refresh();
}

void CTransportBar::SetSceneEditing(bool editing) {
    sceneEditing = editing;
    Refresh();
}

void CTransportBar::SetLength(int ms) {
    if (!parts.transport.IsPlaying()) {
        parts.scale.SetLength(ms);
        parts.editor.Commit();
    }
}

void CTransportBar::ShowOptions() {
    QMenu &menu = *NewPopupMenu(this);
    for (const Option &option : kOptions) {
        // Refers to the option inside the editor, not to a local copy. The entry's action may
        // therefore keep it by reference, although popup returns at once and the action runs after
        // this method has ended.
        bool &value = parts.editor.options.*option.value;
        AddCheck(menu, Translate(option.text), value, [this, &value] { Toggle(value); });
    }
    menu.popup(options->mapToGlobal(options->rect().bottomLeft()));
}

void CTransportBar::ShowCursor() {
    const int ms = parts.scale.Pos();
    // At rest the exact position is passed on, because AddTimeField compares it with what the
    // field reports later.
    ShowTime(*time, parts.transport.IsPlaying() ? WholeTimeSteps(ms) : ms);
}

void CTransportBar::showEvent(QShowEvent *event) {
    CTimeLineBar::showEvent(event);
    ShowCursor();
}

void CTransportBar::ShowState() {
    const CTransport &transport = parts.transport;
    const bool isStopped = !transport.IsPlaying();
    const LinePic start = parts.host.FollowsTimeCode() ? LinePic::PlayTimeCode : LinePic::Play;
    ShowPicture(*play, isStopped ? start : LinePic::Stop);
    play->setToolTip(Translate(isStopped ? Text::Play : Text::Stop));
    // A running recording keeps the button enabled, whatever else holds, so that it can be pressed
    // again. To start one, the transport must be stopped and no scene may be under editing.
    record->setEnabled(transport.IsRecording() || (isStopped && !sceneEditing));
    record->setChecked(transport.IsRecording());
    record->setToolTip(Translate(transport.IsRecording() ? Text::Recording : Text::Record));
    pause->setEnabled(!isStopped);
    pause->setChecked(transport.IsPaused());
    undo->setEnabled(transport.IsEditable() && parts.editor.CanUndo());
    redo->setEnabled(transport.IsEditable() && parts.editor.CanRedo());
    open->setEnabled(transport.IsEditable());
    import->setEnabled(isStopped && !sceneEditing);
    events->setChecked(eventsShown);
    lock->setChecked(parts.editor.options.lock);
    ShowPicture(*lock, parts.editor.options.lock ? LinePic::Locked : LinePic::Unlocked);

    ShowTime(*length, parts.scale.View().Length());
    length->setEnabled(isStopped && !parts.AreTimesLocked());
    // Set before the cursor time, so that this time meets the range of the present length and not
    // of the previous one.
    time->SetRange(0, parts.scale.View().Length());
    ShowCursor();
    time->setEnabled(isStopped);
}
