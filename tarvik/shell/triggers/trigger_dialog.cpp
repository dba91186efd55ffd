#include "tarvik/shell/triggers/trigger_dialog.h"

#include "common/windows/triggers/trigger_dlg.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"

namespace {

TriggerSurroundings Surroundings() {
    COptionsStore &options = *GetOptions();
    const Layer &levels = GetShow()->layers.inputLevels;
    const StandAloneValues &devices = GetShow()->standAlone;
    return {options.triggerDlgTab,
            options.dialogRects[COptionsStore::TriggerDialog],
            options.triggerWindowCloses,
            options.learnsDmxTriggers,
            options.saTriggers,
            int(levels.size()),
            [&levels](int universe) { return levels[size_t(universe)].data(); },
            devices.buttonTriggers,
            devices.remoteTriggers,
            devices.contactTriggers};
}

class CDeskTriggerDialog : public TriggerDialog {
public:
    CDeskTriggerDialog(CTriggerSet &set, QWidget *parent) : dialog(set, Surroundings(), parent) {}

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
                if (!event.released) {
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

std::unique_ptr<TriggerDialog> MakeTriggerDialog(CTriggerSet &set, QWidget *parent) {
    return std::make_unique<CDeskTriggerDialog>(set, parent);
}
