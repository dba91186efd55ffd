#pragma once

#include <QDialog>
#include <array>

#include "common/triggers/trigger_followers.h"
#include "common/widgets/dialog_copy.h"
#include "common/windows/triggers/fader_watch.h"
#include "common/windows/triggers/trigger_surroundings.h"

class CShortCutTab;
class CTimeTriggerTab;
class CTriggerInputTab;
class CTriggerOutputTab;
class CTriggerSet;
class QCheckBox;
class QSpinBox;
class QTabWidget;

/// The dialog in which the user gives a control its triggers. While it runs, the program hands it what comes in from
/// outside, and it takes that for the tab that is open. The set, and its calendar trigger, change with Ok.
class CTriggerDlg : public QDialog {
    Q_OBJECT

public:
    CTriggerDlg(CTriggerSet &set, const TriggerSurroundings &surroundings, QWidget *parent = nullptr);

    /// As in CMidiTrigger; the value is 0 for a note that ends.
    void OnMidiReceived(int kind, int channel, int number, int value);
    void OnRS232Received(const QString &text);
    /// The levels are read from the surroundings.
    void OnDmxInReceived(int universe);
    /// The numbers of a stand-alone device's button, remote key and contact; 0 for none.
    void OnShortcutReceived(const std::array<quint8, 3> &numbers);

    /// For the fader of a channel; else nothing.
    TriggerFollowers Followers() const;

    void accept() override;
    void reject() override;

    QTabWidget *tabs;
    CShortCutTab *shortcutTab;
    CTriggerInputTab *inputTab;
    CTriggerOutputTab *outputTab = nullptr;  ///< for a set that sends something
    CTimeTriggerTab *timeTab = nullptr;      ///< for a set with a calendar trigger

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void AddTabs();
    QLayout *MakeOptions();
    void CheckAutoClose();
    void RememberPlace();

    CTriggerSet &triggers;
    const TriggerSurroundings program;
    CFaderWatch controllers;
    QSpinBox *value;
    QCheckBox *autoRelease, *onOff, *closesItself;
    CFieldsCopy copy{*this};
};
