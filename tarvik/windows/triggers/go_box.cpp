/*
 * Lets the user choose a time, a marker or neither, with or without a pause, and writes the choice
 * to the button in Store. Ticking the time unticks the marker and the other way round, and the two
 * handlers fill and enable the fields beside the ticks. The constructor copies the shown markers
 * and notes the opening values, against which changes are measured. When the marker's link has to
 * be rewritten, StoreMarker searches the time line as it is by then for the copied marker.
 */
#include "tarvik/windows/triggers/go_box.h"

#include "common/widgets/form.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/time_line_window.h"

namespace {

constexpr int kGap = 14, kMarkerLetters = 8;

QVector<CTimeMarker *> ShownMarkers() {
    const CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine;
    return timeLine ? timeLine->Markers() : QVector<CTimeMarker *>();
}

}  // namespace

CGoBox::CGoBox(CTriggerButtonData &button)
    : button(button),
      timeLine(GetShow()->Content().timeLineSet.currentTab),
      rows(new QBoxLayout(QBoxLayout::TopToBottom)),
      toTime(Form::CheckBox(Form::CCaption(Text::Time).WithColon(), button.go)),
      // The marker of a time line that isn't shown is known only by its numbers.
      toMarker(Form::CheckBox(Form::CCaption(Text::Marker).WithColon(),
                              !button.go && (button.timeMarker || button.timeLineIndex >= 0))),
      pause(Form::CheckBox(Text::Pause, button.pause)),
      time(new CHMSMsTimeEdit),
      markerList(Form::List({QString()})) {
    for (const CTimeMarker *marker : ShownMarkers()) {
        markers.push_back(*marker);
        markerList->addItem(marker->GetLabel());
        if (marker == button.timeMarker) {
            // Entry 0 of the list is the empty one, so the size after the push is the marker's
            // entry: the first marker has entry 1.
            ownEntry = int(markers.size());
        }
    }
    // A ticked box whose marker isn't in the list keeps entry 0 and stays enabled, so that the
    // tick can be taken away. An unticked one can be ticked only if there are markers to choose.
    if (!toMarker->isChecked()) {
        ownEntry = markers.empty() ? 0 : 1;
        toMarker->setEnabled(!markers.empty());
    }
    markerList->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    markerList->setMinimumContentsLength(kMarkerLetters);

    QHBoxLayout *timeRow = Form::Row({toTime, time, nullptr}), *markerRow = Form::Row({toMarker});
    timeRow->addSpacing(kGap);
    markerRow->addWidget(markerList, 1);
    markerRow->addSpacing(kGap);
    markerRow->addWidget(pause);
    rows->addLayout(timeRow);
    rows->addLayout(markerRow);
    Form::MakeGroup(this, "Go", rows);

    // The boxes got their ticks before they were connected, so the handlers run once by hand. The
    // opening values are read after that, or the fields filled here would count as changes.
    OnTimeTicked(toTime->isChecked());
    OnMarkerTicked(toMarker->isChecked());
    connect(toTime, &QCheckBox::toggled, this, &CGoBox::OnTimeTicked);
    connect(toMarker, &QCheckBox::toggled, this, &CGoBox::OnMarkerTicked);
    opening = Shown();
    openingMarker = ChosenMarker();
}

void CGoBox::SetWide(bool isWide) {
    rows->setDirection(isWide ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
}

void CGoBox::OnTimeTicked(bool on) {
    // Without a tick the field shows 0, but button.goTime stays as it is, so a new tick brings the
    // stored time back.
    time->SetTime(on ? button.goTime : 0);
    time->setEnabled(on);
    if (on) {
        // The other box answers with its own handler and false, which ticks nothing, so the two
        // can't call each other for ever.
        toMarker->setChecked(false);
    }
}

void CGoBox::OnMarkerTicked(bool on) {
    markerList->setCurrentIndex(on ? ownEntry : 0);
    markerList->setEnabled(on);
    if (on) {
        toTime->setChecked(false);
    }
}

int CGoBox::ChosenMarker() const {
    return toMarker->isChecked() ? markerList->currentIndex() : kUnticked;
}

CGoBox::Values CGoBox::Shown() const {
    return {toTime->isChecked(), time->GetTime(), ChosenMarker(), pause->isChecked()};
}

void CGoBox::Store() {
    button.go = toTime->isChecked();
    if (button.go) {
        button.goTime = time->GetTime();
    }
    button.pause = pause->isChecked();
    // A marker that the user left alone stays, whichever time line is shown.
    if (button.go || ChosenMarker() != openingMarker) {
        // With a time chosen the marker box is unticked, so StoreMarker just clears the link.
        StoreMarker();
    }
    // What was stored becomes the new opening state: IsChanged turns false, and another Store
    // leaves the marker alone until the choice changes.
    openingMarker = ChosenMarker();
    opening = Shown();
}

void CGoBox::StoreMarker() {
    button.timeMarker = nullptr;
    button.timeLineIndex = button.markerIndex = -1;
    // Both kUnticked and the empty entry 0 end here, with the link cleared.
    if (ChosenMarker() < 1) {
        return;
    }
    // The empty entry shifts the index by one: entry 3 is markers[2].
    const CTimeMarker &chosen = markers[size_t(ChosenMarker() - 1)];
    const CTimeLineSet &set = GetShow()->Content().timeLineSet;
    const auto looksSame = [&chosen](const CTimeMarkerData &marker) {
        return marker.time == chosen.time && marker.name == chosen.name;
    };
    // The marker itself is looked for first, and one with the same time and name only as a second
    // choice, since two markers may look alike.
    const QVector<CTimeMarker *> shown = ShownMarkers();
    auto found = std::find_if(shown.begin(), shown.end(), [&](const auto *marker) { return marker->IsSame(chosen); });
    if (found == shown.end() && timeLine == set.currentTab) {  // left and shown again: its markers were made anew
        found = std::find_if(shown.begin(), shown.end(), [&](const auto *marker) { return looksSame(*marker); });
    }
    if (found != shown.end()) {
        button.timeMarker = *found;
        button.timeLineIndex = set.currentTab;
        button.markerIndex = int(found - shown.begin());
    } else if (timeLine != set.currentTab && timeLine < int(set.timeLines.size())) {
        // The time line of the copies is no longer the shown one, so only its stored records can
        // be searched. The link then consists of the two numbers, and timeMarker stays null. If
        // nothing matches, the link stays cleared.
        const auto &stored = set.timeLines[size_t(timeLine)].markers;
        const auto record = std::find_if(stored.begin(), stored.end(), looksSame);
        if (record != stored.end()) {
            button.timeLineIndex = timeLine;
            button.markerIndex = int(record - stored.begin());
        }
    }
}
