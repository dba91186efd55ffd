/*
 * Tells the shared trigger editor which trigger sets the desk has, those of the commands in the
 * options and those on the pages of the show, and brings the show up to date after an edit.
 */
#include "tarvik/shell/triggers/trigger_editing.h"

#include "tarvik/document/show.h"
#include "tarvik/document/structure/page_trigger_sets.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"

QVector<CTriggerSet *> CTriggerEditing::CommandSets() const {
    return GetOptions()->CommandSets();
}

QVector<CTriggerSet *> CTriggerEditing::ControlSets() const {
    QVector<CTriggerSet *> sets;
    // The pointers lead into the show's content, so they mustn't be kept once that content changes
    // or goes away.
    ForEachPageTrigger(GetShow()->Content(), [&sets](CTriggerSet &set) { sets.append(&set); });
    return sets;
}

void CTriggerEditing::OnTriggersChanged() {
    CControlTriggers &triggers = GetShow()->triggers;
    triggers.UpdateTriggerFlags();
    triggers.UpdateChannelTriggerFlags();
    GetDesk().state.showChanges.Add();
}
