#include "grelmo/shell/triggers/trigger_editing.h"

#include "common/windows/triggers/trigger_surroundings.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

void CTriggerEditing::SetInput(const UniverseBank &input) {
    makeDialog = [this, &input](CTriggerSet &set, QWidget *parent) {
        COptionsStore &options = *GetOptions();
        const auto levelsOf = [this, &input](int universe) {
            input.Get(universe, levels.data());
            return levels.data();
        };
        return NewTriggerDialog(
            set,
            {options.triggerDlgTab, options.dialogRects[COptionsStore::TriggerDialog], options.triggerWindowCloses,
             options.learnsDmxTriggers, options.dmx.saTriggers, input.Count(), levelsOf},
            parent);
    };
}

QVector<CTriggerSet *> CTriggerEditing::RivalsOf(const CTriggerSet &, bool) const {
    return GetOptions()->CommandTriggers();
}

void CTriggerEditing::OnTriggersChanged() {
    GetMainWnd().SetModified();
}
