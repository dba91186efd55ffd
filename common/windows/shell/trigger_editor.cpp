/*
 * Runs the dialog that edits the triggers of one control and settles what follows from it. Both
 * ways in, the plain one and that by Alt+click, end in Run, which opens the dialog, keeps its
 * followers, checks for triggers shared with other sets and then tells the program of the change.
 * The dialog pointer doubles as the mark that one is open, so a second one can't start from within
 * the first.
 */
#include "common/windows/shell/trigger_editor.h"

#include <QAbstractButton>
#include <QGuiApplication>

#include "common/base/texts.h"
#include "common/triggers/trigger_clash.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/triggers/trigger_dlg.h"

namespace {

class CLearningDialog : public TriggerDialog {
public:
    CLearningDialog(CTriggerSet &set, const TriggerSurroundings &surroundings, QWidget *parent)
        : dialog(set, surroundings, parent) {}

    bool Run() override { return dialog.exec() == QDialog::Accepted; }
    TriggerFollowers Followers() const override { return dialog.Followers(); }

    void Learn(const TriggerEvent &event) override {
        switch (event.kind) {
            case TriggerEvent::Midi:
                dialog.OnMidiReceived(event.midiKind, event.midiChannel, event.midiNumber, event.midiValue);
                break;
            case TriggerEvent::Text:
                dialog.OnRS232Received(event.text);
                break;
            case TriggerEvent::DmxInput:
                dialog.OnDmxInReceived(event.universe);
                break;
            case TriggerEvent::Buttons:
                // Only presses are learned; letting go of a button would otherwise reach the
                // dialog as a shortcut too.
                if (!event.letGo) {
                    dialog.OnShortcutReceived(event.buttons);
                }
                break;
            case TriggerEvent::KeyPress:
            case TriggerEvent::KeyRelease:
                break;  // the dialog hears its keys itself
        }
    }

private:
    CTriggerDlg dialog;
};

}  // namespace

std::unique_ptr<TriggerDialog> NewTriggerDialog(CTriggerSet &set, const TriggerSurroundings &surroundings,
                                                QWidget *parent) {
    return std::make_unique<CLearningDialog>(set, surroundings, parent);
}

bool CTriggerEditor::EditTrigger(CTriggerSet &set, QWidget *parent) {
    return !dialog && makeDialog && Run(set, parent);
}

bool CTriggerEditor::EditTriggerOnAlt(CTriggerSet &set) {
    // With a dialog already open the press counts as used up, and wasAccepted stays as it was.
    if (dialog) {
        return true;
    }
    // Most window managers keep Alt+click for themselves, but let Shift+Alt+click through.
    if (!makeDialog || !QGuiApplication::keyboardModifiers().testFlag(Qt::AltModifier)) {
        return false;
    }
    // The return value only says that the press was used up, even when the user cancelled or
    // wasn't allowed; TriggerEditAccepted tells the outcome.
    wasAccepted = MayEditOnAlt() && Run(set, &window);
    // The mouse was let go over the dialog, so the button below would look pressed from now on.
    const QList<QAbstractButton *> buttons = window.findChildren<QAbstractButton *>();
    for (QAbstractButton *button : buttons) {
        button->setDown(false);
    }
    return true;
}

bool CTriggerEditor::Run(CTriggerSet &set, QWidget *parent) {
    const CModalGuard guard;
    // Copied before the dialog can write to the set, so that the check below has the old triggers
    // to compare with.
    const CTriggerSet before = set;
    dialog = makeDialog(set, parent);
    const bool isAccepted = dialog->Run();
    // Must be read before the reset, which destroys the dialog.
    followers = dialog->Followers();
    dialog.reset();
    if (!isAccepted) {
        return false;
    }
    const QVector<CTriggerSet *> commands = CommandSets();
    // A command is checked against commands and controls, a control against commands only, so two
    // controls may share a trigger.
    const bool isCommand = commands.contains(&set);
    if (ResetSharedTriggers(set, before, isCommand ? commands + ControlSets() : commands)) {
        ShowWarning(parent, Translate(Text::Warning), Translate(Text::TriggerNotAvailable));
    }
    OnTriggersChanged();
    return true;
}
