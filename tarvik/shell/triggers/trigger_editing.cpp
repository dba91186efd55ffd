#include "tarvik/shell/triggers/trigger_editing.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"

QVector<CTriggerSet *> CTriggerEditing::RivalsOf(const CTriggerSet &set, bool byAlt) const {
    COptionsStore &options = *GetOptions();
    for (int i = 0; i < COptionsStore::kCommands && !byAlt; ++i) {
        if (&options.commandTriggers[size_t(i)] == &set) {
            return options.TriggerGroup(COptionsStore::Command(i));
        }
    }
    return {};
}

void CTriggerEditing::OnTriggersChanged() {
    CControlTriggers &triggers = GetShow()->triggers;
    triggers.UpdateTriggerFlags();
    triggers.UpdateChannelTriggerFlags();
    GetDesk().state.showChanges.Add();
}
