/*
 * Joins the sliders of one channel to the buttons for its triggers and its state. What the user
 * does leaves as signals for the owner, while levels, turns and states from outside come in
 * through the Show methods, which only alter the display. An effect's lock overrides both ways:
 * sliders are disabled and any level shown becomes 0. The triggers belong to the show and are
 * looked up by place at each use, be it for marks, feedback or editing.
 */
#include "tarvik/windows/presets/preset_fader.h"

#include <QBoxLayout>

#include "common/widgets/popup_menu.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/main_wnd.h"

CPresetFader::CPresetFader(const QString &caption, const QString &fineCaption, const TriggerPlace &place,
                           QWidget *parent)
    : QWidget(parent),
      place(place),
      slider(new CProSlider(caption, false, this)),
      triggerButton(new CSliderTriggerCtrl(this)),
      mode(new CPresetModeCtrl(this)),
      sliderRow(new QHBoxLayout) {
    setObjectName(caption);
    slider->setObjectName("coarse");
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addLayout(sliderRow, 1);
    column->addSpacing(kSpacing);
    column->addWidget(triggerButton);
    column->addWidget(mode);

    auto *sliders = new QVBoxLayout;
    sliderRow->setSpacing(kSpacing);
    sliderRow->addLayout(sliders);
    sliders->addWidget(slider);
    if (!fineCaption.isEmpty()) {
        fineSlider = new CProSlider(fineCaption, false, this);
        fineSlider->setObjectName("fine");
        fineSlider->hide();
        sliders->addWidget(fineSlider);
        connect(fineSlider, &CProSlider::sliderMoved, this, &CPresetFader::fineMoved);
        connect(fineSlider, &CProSlider::editTrigger, this, [this] { EditTriggers(true); });
    }

    connect(slider, &CProSlider::sliderMoved, this, &CPresetFader::levelMoved);
    connect(slider, &CProSlider::editTrigger, this, [this] { EditTriggers(false); });
    connect(triggerButton, &CSliderTriggerCtrl::pressed, this, &CPresetFader::OnTriggerPressed);
    connect(mode, &CPresetModeCtrl::modeChanged, this, &CPresetFader::modeChanged);
}

void CPresetFader::AddBeside(QWidget *widget) {
    // Goes in at the far left, so of several widgets the last one added stands outermost.
    sliderRow->insertWidget(0, widget);
}

void CPresetFader::SetFineShown(bool on) {
    if (fineSlider) {
        fineSlider->setVisible(on);
    }
}

void CPresetFader::SetSliderEnabled(bool on) {
    isSliderEnabled = on;
    EnableSliders();
}

void CPresetFader::SetLocked(bool on) {
    isLocked = on;
    EnableSliders();
    if (on) {
        // isLocked is set already, so later calls with other levels also show 0. This call brings
        // the range back to 0 to 255 too. Unlocking restores nothing: the sliders stay at 0 until
        // someone shows a level again.
        ShowLevel(0);
        ShowFine(0);
    }
}

void CPresetFader::EnableSliders() {
    // The two reasons are kept apart so that the end of an effect doesn't enable a slider that
    // SetSliderEnabled has turned off. The fine slider follows the lock alone.
    slider->setEnabled(isSliderEnabled && !isLocked);
    if (fineSlider) {
        fineSlider->setEnabled(!isLocked);
    }
}

void CPresetFader::ShowLevel(int level, int minimum, int maximum) {
    const int shown = isLocked ? 0 : level;
    // The range counts as well as the value: a level of 128 that stays the same must still be
    // passed on when its limits change from 0 to 255 to, say, 100 to 200. The range goes first, so
    // that the value is set within the new limits.
    if (shown != slider->Value() || minimum != slider->Minimum() || maximum != slider->Maximum()) {
        slider->SetRange(minimum, maximum);
        slider->SetValue(shown, false);
    }
}

void CPresetFader::ShowFine(int fine) {
    const int shown = isLocked ? 0 : fine;
    if (fineSlider && shown != fineSlider->Value()) {
        fineSlider->SetValue(shown, false);
    }
}

void CPresetFader::ShowEdited() {
    if (State() != PresetState::Effect) {
        ShowState(GetStateAfterEdit());
    }
}

// --- Triggers

const CTriggerSet *CPresetFader::FindTriggers(bool fine) const {
    // The type is an index into presetTriggers, so one that is negative or too high has to stop
    // here. A fader without a fine slider has no fine triggers. Callers must expect null.
    if (place.channelType < 0 || place.channelType >= kPresetTriggerTypes || (fine && !HasFine())) {
        return nullptr;
    }
    return GetShow()->triggers.presetTriggers[fine][size_t(place.channelType)].At(place.index);
}

void CPresetFader::ShowTriggerMarks() {
    bool hasMidi = false, hasDmx = false;
    for (const bool fine : {false, true}) {
        // One mark stands for both halves: a MIDI trigger on the fine half alone is enough. A
        // place that isn't editable leaves both flags false, which clears the marks.
        if (const CTriggerSet *triggers = place.isEditable ? FindTriggers(fine) : nullptr) {
            hasMidi |= triggers->midiIn.kind != CMidiTrigger::None;
            hasDmx |= triggers->dmxIn.kind != CDmxTrigger::None;
        }
    }
    triggerButton->ShowMarks(hasMidi, hasDmx);
}

bool CPresetFader::Hears(const PresetTurn &turn) const {
    return place.isEditable && !isLocked && turn.channelType == place.channelType && turn.index == place.index &&
           (!turn.fine || HasFine());
}

void CPresetFader::ShowTurn(const PresetTurn &turn) {
    // A light that only plays at that level isn't set yet.
    const bool isSet = State() != PresetState::Off && (turn.fine ? Fine() : Level()) == turn.value;
    // With a toggling turn of 200, a fader that is On at 200 goes to 0, and the next such turn
    // takes it back to 200. If it is Off at 200, it is shown at 200. Without toggles the value is
    // taken as it comes.
    const int value = turn.toggles && isSet ? 0 : turn.value;
    if (turn.fine) {
        ShowFine(value);
    } else {
        ShowLevel(value);
    }
}

void CPresetFader::Send(bool fine, int value) const {
    if (const CTriggerSet *triggers = FindTriggers(fine)) {
        GetMainWnd().Feedback().SendTriggerValue(*triggers, value, 0, 255);
    }
}

void CPresetFader::SendFine() const {
    Send(true, Fine());
}

void CPresetFader::SendBoth() const {
    // Works for a fader without a fine slider too: FindTriggers then gives null for the fine half
    // and nothing is sent for it.
    SendLevel(Level());
    SendFine();
}

void CPresetFader::OnTriggerPressed() {
    // A choice between the halves is offered only if there are two to edit. For a place that isn't
    // editable, EditTriggers does nothing, so no menu opens there either.
    if (!place.isEditable || !HasFine()) {
        EditTriggers(false);
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(QStringLiteral("MSB"), this, [this] { EditTriggers(false); });
    menu->addAction(QStringLiteral("LSB"), this, [this] { EditTriggers(true); });
    PopUpBeside(*menu, QCursor::pos());
}

void CPresetFader::EditTriggers(bool fine) {
    CControlTriggers &all = GetShow()->triggers;
    CTriggerSet *triggers = place.isEditable ? all.GetPresetTrigger(place.channelType, place.index, fine) : nullptr;
    // The change is recorded and the marks are renewed only if the editor returns true.
    if (triggers && GetMainWnd().Triggers().EditTrigger(*triggers, window())) {
        GetDesk().state.triggerChanges.Add();
        ShowTriggerMarks();
    }
}
