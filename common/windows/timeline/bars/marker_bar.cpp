/*
 * Lists the markers of the time scale, edits the current one and jumps between them. Edits fetch
 * the current marker from the scale at the moment of the click, check that they are allowed,
 * change it and commit. The bar keeps no copy of a marker: signals of the scale refresh it, and
 * ShowState reads the markers and options again. The rows of the list must stay in the order of
 * the markers, because a chosen row is passed to the scale as an index.
 */
#include "common/windows/timeline/bars/marker_bar.h"

#include <QComboBox>
#include <QToolButton>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/time_dlg.h"
#include "common/windows/timeline/time_line_parts.h"
#include "common/windows/triggers/trigger_summary.h"

namespace {

constexpr int kListHeight = 18;

}  // namespace

CMarkerBar::CMarkerBar(TimeLineParts &parts)
    : CTimeLineBar(parts), list(new QComboBox(this)), summary(new CTriggerSummary(this)) {
    TimeLineOptions &options = parts.editor.options;
    AddButton(0, 0, LinePic::Add, Text::Add, [this] { AddMarker(); });
    remove = AddButton(0, 1, LinePic::Remove, Text::Remove, [this] { RemoveMarkers(); });
    lock = AddSwitch(0, 2, LinePic::LockMarkers, Text::LockMarkers, [this, &options] { Toggle(options.lockMarker); });
    moveBlocks = AddSwitch(0, 3, LinePic::MoveWithMarkers, Text::MoveBlocksWithMarkers,
                           [this, &options] { Toggle(options.moveMarker); });
    // Goes through EditMarker, which asks for the right to edit but not whether the transport is
    // editable, so a pause can be switched while the other marker buttons are disabled.
    pause = AddSwitch(0, 4, LinePic::PauseMarker, Text::Pause, [this] {
        EditMarker([](CTimeMarker &marker) {
            marker.pause = !marker.pause;
            return true;
        });
    });
    AddJump(0, LinePic::Go, {}, TimeLineCommand::Go, &CTransport::GoMarker)->setToolTip(QStringLiteral("Go"));
    AddJump(1, LinePic::Previous, Text::Previous, TimeLineCommand::Previous, &CTransport::PrevMarker);
    AddJump(2, LinePic::Next, Text::Next, TimeLineCommand::Next, &CTransport::NextMarker);
    triggers = AddButton(1, 3, LinePic::Triggers, Text::Triggers, [this] {
        // The constructor's parameter hides the member of the same name and isn't captured, hence
        // this->parts.
        EditMarker([this](CTimeMarker &marker) { return this->parts.host.EditTrigger(marker.triggers, this); });
    });
    rename = AddButton(1, 4, LinePic::Rename, Text::Rename,
                       [this] { EditMarker([this](CTimeMarker &marker) { return Rename(marker); }); });

    AddFieldBox(5);
    list->setFixedHeight(kListHeight);
    list->setFocusPolicy(Qt::NoFocus);
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    AddField(Text::Marker, list);
    time = AddTimeField(Text::Time, [this](int ms) { SetTime(ms); });
    AddField(Text::Triggers, summary);

    // QComboBox emits activated only when the user picks a row, so the setCurrentIndex in FillList
    // doesn't select a marker again.
    connect(list, qOverload<int>(&QComboBox::activated), &parts.scale, &CTimeScaleCtrl::SelectMarkerAt);
    connect(&parts.scale, &CTimeScaleCtrl::selChanged, this, &CMarkerBar::Refresh);
    connect(&parts.scale, &CTimeScaleCtrl::markerChanged, this, &CMarkerBar::Refresh);
    Retranslate();
}

// The jump is left out when the host reports that it took the click for editing the command's
// trigger.
QToolButton *CMarkerBar::AddJump(int column, LinePic picture, std::optional<Text> tip, TimeLineCommand command,
                                 void (CTransport::*jump)()) {
    return AddButton(1, column, picture, tip, [this, command, jump] {
        if (!parts.host.EditTriggerOnAlt(command)) {
            std::invoke(jump, parts.transport);  // GCC 12 miscompiles ".*" here when it adds the sanitizers
        }
    });
}

void CMarkerBar::AddMarker() {
    if (!parts.host.Allow(TimeLineRight::Edit)) {
        return;
    }
    // While the transport isn't editable, the marker is set at its position without a question.
    // Otherwise a dialog proposes the scale's position, within 0 and the length of the view.
    if (!parts.transport.IsEditable()) {
        return parts.scale.AddMarker(WholeTimeSteps(parts.transport.Position()));
    }
    CTimeDlg dialog(parts.scale.Pos(), 0, parts.scale.View().Length(), this);
    // Declared in the if statement, the guard lives until the marker has been added, not just
    // while the dialog is open.
    if (const CModalGuard guard; dialog.exec() == QDialog::Accepted) {
        parts.scale.AddMarker(dialog.GetTime());
    }
}

void CMarkerBar::RemoveMarkers() {
    if (parts.scale.Markers().Current() && parts.MayEdit()) {
        parts.scale.RemoveSelectedMarkers();
    }
}

// The change runs last, and its result decides: false, as from a rename without a name, skips both
// the repaint and the commit.
void CMarkerBar::EditMarker(const std::function<bool(CTimeMarker &)> &change) {
    CTimeMarker *const marker = parts.scale.Markers().Current();
    if (marker && parts.host.Allow(TimeLineRight::Edit) && change(*marker)) {
        parts.scale.update();
        parts.editor.Commit();
    }
}

bool CMarkerBar::Rename(CTimeMarker &marker) {
    const QString name = AskText(this, Translate(Text::Rename), Translate(Text::Name) + " :", marker.GetLabel());
    if (!name.isEmpty()) {
        marker.name = name;
    }
    return !name.isEmpty();
}

void CMarkerBar::SetTime(int ms) {
    if (parts.transport.IsEditable() && parts.scale.Markers().Current()) {
        parts.scale.SetCurrentMarkerTime(ms);
        // A new time can carry the marker past others: with markers at 1000, 2000 and 3000, moving
        // the first to 2500 makes it the second. Sorting comes before the commit, so the new order
        // is what gets committed.
        parts.scale.SortMarkers();
        parts.editor.Commit();
    }
}

/// Only what differs: a pause marker refreshes the bar within the tick.
void CMarkerBar::FillList() {
    const CMarkerList &markers = parts.scale.Markers();
    int index = 0;
    // Rows are reused by position. With A, B, C listed and markers A, X, row 1 is renamed to X and
    // the loop ends with index 2, from where the surplus C is removed.
    for (const auto &marker : markers.markers) {
        const QString label = marker->GetLabel();
        if (index == list->count()) {
            list->addItem(label);
        } else if (list->itemText(index) != label) {
            list->setItemText(index, label);
        }
        ++index;
    }
    list->model()->removeRows(index, list->count() - index);
    // Comes after the rows are settled, since the index must refer to an existing row.
    list->setCurrentIndex(markers.IndexOf(markers.Current()));
}

void CMarkerBar::ShowState() {
    const CTimeMarker *const marker = parts.scale.Markers().Current();
    const TimeLineOptions &options = parts.editor.options;
    const bool isEditable = marker && parts.transport.IsEditable();
    lock->setChecked(options.lockMarker);
    moveBlocks->setChecked(options.moveMarker);
    pause->setChecked(marker && marker->pause);
    pause->setEnabled(marker);  // also on the way there
    for (QToolButton *button : {remove, triggers, rename}) {
        button->setEnabled(isEditable);
    }
    FillList();
    time->SetRange(0, parts.scale.View().Length());
    ShowTime(*time, marker ? marker->time : 0);
    // Locked markers keep their time visible but not editable, while removing and renaming stay
    // possible.
    time->setEnabled(isEditable && !options.lockMarker);
    summary->SetTriggerSet(marker ? &marker->triggers : nullptr);
}
