/*
 * Builds the trigger dialog from the set to edit and from what surrounds it: the stored options,
 * the input levels and the stand-alone triggers of the current show.
 */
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
    // The callback reads the show's input levels through a reference and checks no range. It needs
    // a universe from 0 to one below the size passed just before it, and a show that outlives it.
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

}  // namespace

std::unique_ptr<TriggerDialog> MakeTriggerDialog(CTriggerSet &set, QWidget *parent) {
    return NewTriggerDialog(set, Surroundings(), parent);
}
