/*
 * Builds the dialog around a trigger set and turns the input that the program and the keyboard
 * hand it into triggers. The constructor fills the tabs, and the options below them, from the set.
 * The receiving methods choose a field by the tab that is open, and what is learned goes on to
 * CheckAutoClose, which may accept the dialog. accept collects everything from the tabs into the
 * set. However the dialog ends, RememberPlace gives its tab and place back to the program.
 */
#include "common/windows/triggers/trigger_dlg.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/triggers/time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/triggers/calendar/time_trigger_tab.h"
#include "common/windows/triggers/dmx_trigger_box.h"
#include "common/windows/triggers/following_box.h"
#include "common/windows/triggers/midi_trigger_box.h"
#include "common/windows/triggers/serial_text_box.h"
#include "common/windows/triggers/shortcut_tab.h"
#include "common/windows/triggers/trigger_input_tab.h"
#include "common/windows/triggers/trigger_kind_box.h"
#include "common/windows/triggers/trigger_output_tab.h"

// They size the fader watch, 16 * 128 = 2048 controllers, and bound what OnMidiReceived takes, so
// that no index leaves that range.
constexpr int kMidiChannels = 16, kControllers = 128;

CTriggerDlg::CTriggerDlg(CTriggerSet &set, const TriggerSurroundings &surroundings, QWidget *parent)
    : QDialog(parent),
      tabs(new QTabWidget),
      triggers(set),
      program(surroundings),
      controllers(kMidiChannels * kControllers),
      value(new CNumberBox(this)) {
    setWindowTitle(Translate(Text::Triggers));
    tabs->setDocumentMode(true);  // the ground of the others takes the contrast from dark skins
    value->setRange(set.valueMin, set.valueMax);
    value->setValue(set.value);
    // A set without a value trigger puts the box into no layout, so it stays hidden as a loose
    // child of the dialog. accept reads it all the same.
    value->setVisible(set.valueTrigger);
    AddTabs();

    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {4, 0, 4, 4});
    connect(buttons->okButton, &QPushButton::pressed, this, &CTriggerDlg::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &CTriggerDlg::reject);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(tabs);
    column->addLayout(MakeOptions());
    column->addWidget(buttons);
    tabs->currentWidget()->setFocus();

    if (program.place.isValid()) {
        // The position is that of the last dialog, but the size comes from the contents, as tabs
        // and options vary with the set.
        CWindowPlaces::Restore(*this, {program.place.topLeft(), sizeHint()});
    }
}

void CTriggerDlg::AddTabs() {
    // The value box has one place: in the shortcut tab, or among the options if it counts for all
    // triggers. MakeOptions tests for the other case.
    const bool isValueInTab = triggers.valueTrigger && !program.hasDefaultValue;
    shortcutTab = new CShortCutTab(triggers, program, isValueInTab ? value : nullptr);
    inputTab = new CTriggerInputTab(triggers, program);
    tabs->addTab(shortcutTab, Translate(Text::Shortcuts));
    tabs->addTab(inputTab, Translate(Text::Input));
    if (triggers.hasOutput) {
        outputTab = new CTriggerOutputTab(triggers);
        tabs->addTab(outputTab, Translate(Text::Output));
        // Checking feedback locks the MIDI output against editing; OnMidiReceived leaves it alone
        // then as well.
        connect(inputTab->midi->feedBack, &QCheckBox::toggled, outputTab,
                [this](bool on) { outputTab->midi->SetEditable(!on); });
    }
    if (triggers.timeTrigger) {
        timeTab = new CTimeTriggerTab(*triggers.timeTrigger, program.calendar);
        tabs->addTab(timeTab, Translate(Text::Time));
    }
    // Keys are heard without a click into a field.
    connect(tabs, &QTabWidget::currentChanged, this, [this] { tabs->currentWidget()->setFocus(); });
    connect(shortcutTab, &CShortCutTab::keyLearned, this, &CTriggerDlg::CheckAutoClose);
    // The remembered tab may not exist here: 3, from a dialog with all four tabs, falls back to 1,
    // the input tab, in one with fewer. As the connection is made before, a change of tab here
    // moves the focus too.
    tabs->setCurrentIndex(program.tab >= 0 && program.tab < tabs->count() ? program.tab : 1);
}

QLayout *CTriggerDlg::MakeOptions() {
    const auto newCheck = [this](const QString &text, bool isOffered, bool isChecked) {
        auto *check = new QCheckBox(text, this);
        check->setFocusPolicy(Qt::TabFocus);
        // A choice that isn't offered is hidden and unchecked, so accept stores false for an auto
        // release that the set can't have.
        check->setChecked(isOffered && isChecked);
        check->setVisible(isOffered);
        return check;
    };
    autoRelease = newCheck(Translate(Text::AutoRelease), triggers.canAutoRelease, triggers.autoRelease);
    onOff = program.asksStartOnly ? newCheck(Translate(Text::StartOnly), triggers.canOnOff, !triggers.onOff)
                                  : newCheck(Translate(Text::OnOff), triggers.canOnOff, triggers.onOff);
    closesItself = newCheck(Translate(Text::CloseOnTrigger), true, program.closesItself);

    auto *column = new QVBoxLayout;
    column->setContentsMargins(4, 4, 4, 4);
    if (triggers.valueTrigger && program.hasDefaultValue) {
        auto *row = new QHBoxLayout;
        row->addWidget(NewTriggerLabel(Text::DefaultValue));
        row->addWidget(value, 1);
        column->addLayout(row);
    }
    auto *row = new QHBoxLayout;
    row->addWidget(autoRelease);
    row->addStretch();
    row->addWidget(onOff);
    column->addLayout(row);
    column->addWidget(closesItself);
    return column;
}

// Learning

void CTriggerDlg::OnMidiReceived(int kind, int channel, int number, int level) {
    CMidiTriggerBox *box = nullptr;
    // The open tab decides which box learns, and the output box does so only without feedback. On
    // the other tabs the message is dropped.
    if (tabs->currentWidget() == inputTab) {
        box = inputTab->midi;
    } else if (outputTab && tabs->currentWidget() == outputTab && !inputTab->midi->feedBack->isChecked()) {
        box = outputTab->midi;
    }
    const bool isKnown = channel >= 0 && channel < kMidiChannels && number >= 0 && number < kControllers;
    if (!box || !isKnown) {
        return;
    }
    if (kind == CMidiTrigger::Controller) {
        // Each channel has 128 places in a row: controller 7 of channel 2 is 2 * 128 + 7 = 263. A
        // movement that the watch doesn't take as meant neither changes the box nor closes the
        // dialog.
        if (!controllers.IsMeant(channel * kControllers + number, level)) {
            return;
        }
    } else {
        if (kind == CMidiTrigger::Note && level == 0) {
            return;  // the release of a key, maybe of one before the last
        }
        controllers.LetGo();
    }
    box->Learn(kind, channel, number);
    CheckAutoClose();
}

void CTriggerDlg::OnRS232Received(const QString &text) {
    // The serial fields are hidden for a set with a value trigger, so no text may fill them
    // unseen.
    if (triggers.valueTrigger) {
        return;
    }
    if (tabs->currentWidget() == inputTab) {
        inputTab->serial->text->setText(text);
    } else if (outputTab && tabs->currentWidget() == outputTab) {
        outputTab->serial->text->setText(text);
    } else {
        return;
    }
    CheckAutoClose();
}

void CTriggerDlg::OnDmxInReceived(int universe) {
    // With learning off, or on another tab, the box just follows the universe. The dialog can
    // close itself only after a Learn that returns true.
    if (!program.learnsDmx || tabs->currentWidget() != inputTab) {
        inputTab->dmx->Follow(universe);
    } else if (inputTab->dmx->Learn(universe)) {
        CheckAutoClose();
    }
}

void CTriggerDlg::OnShortcutReceived(const std::array<quint8, 3> &numbers) {
    if (tabs->currentWidget() == shortcutTab && !triggers.valueTrigger) {
        shortcutTab->SetStandAloneInputs(numbers);
        CheckAutoClose();
    }
}

void CTriggerDlg::keyPressEvent(QKeyEvent *event) {
    // Return and Escape come first, so they end the dialog and can't be learned here. Other keys
    // go no further than the shortcut tab, as the handler of QDialog isn't called.
    if (event->key() == Qt::Key_Return) {
        accept();
    } else if (event->key() == Qt::Key_Escape) {
        reject();
    } else if (tabs->currentWidget() == shortcutTab && shortcutTab->LearnKey(*event)) {
        CheckAutoClose();
    }
}

void CTriggerDlg::CheckAutoClose() {
    if (closesItself->isChecked()) {
        accept();
    }
}

// The end

TriggerFollowers CTriggerDlg::Followers() const {
    // A null box, as for a set without an output tab, gives an empty choice. The order below is
    // MIDI in, MIDI out, DMX in.
    const auto read = [](const CFollowingBox *box) -> TriggerFollowers::Choice {
        if (!box) {
            return {};
        }
        return {box->ChannelList(), box->HasFollowingValues(), box->HasFollowingChannels()};
    };
    return {read(inputTab->midi->following), read(outputTab ? outputTab->midi->following : nullptr),
            read(inputTab->dmx->following)};
}

void CTriggerDlg::accept() {
    tabs->setFocus();  // a time that is being typed is complete, though the Ok button takes no focus
    triggers.autoRelease = autoRelease->isChecked();
    if (triggers.canOnOff) {
        // A check that asks for start only means the opposite of onOff: checked gives true !=
        // true, so false, and unchecked gives true. One that asks for on and off is stored as it
        // is. Where the set has no choice, a dialog of the first sort sets onOff, and the other
        // sort leaves it.
        triggers.onOff = onOff->isChecked() != program.asksStartOnly;
    } else if (program.asksStartOnly) {
        triggers.onOff = true;
    }
    triggers.value = value->value();
    program.closesItself = closesItself->isChecked();
    shortcutTab->Apply(triggers);
    inputTab->Apply(triggers);
    if (outputTab) {
        outputTab->Apply(triggers);
    }
    // The calendar tab edits a copy, which replaces the set's trigger only here, so cancelling
    // leaves that trigger as it was.
    if (timeTab) {
        *triggers.timeTrigger = timeTab->trigger;
    }
    RememberPlace();
    QDialog::accept();
}

void CTriggerDlg::reject() {
    RememberPlace();
    QDialog::reject();
}

// Called before QDialog closes the window, so the place is read while the dialog is still open.
// The surroundings are const, but these two are references, so the program's own settings change.
void CTriggerDlg::RememberPlace() {
    program.tab = tabs->currentIndex();
    program.place = CWindowPlaces::PlaceOf(*this);
}
