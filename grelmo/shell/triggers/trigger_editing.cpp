/*
 * Ties the common trigger editor to the mapper's project, options and main window. SetInput stores
 * the function that builds a dialog, and that function reads the options afresh for each dialog.
 * The remaining methods answer the base class: whether editing is allowed, which trigger sets
 * there are, and what a change leads to.
 */
#include "grelmo/shell/triggers/trigger_editing.h"

#include "common/windows/triggers/trigger_surroundings.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/calendar/calendar_discs.h"
#include "grelmo/windows/main_wnd.h"

namespace {

// The most that a stand-alone device has.
constexpr int kDeviceButtons = 80, kRemoteKeys = 10, kContactCodes = 127;

}  // namespace

void CTriggerEditing::SetInput(const UniverseBank &input) {
    // The function keeps a reference to the bank, not a copy, so the bank has to live as long as a
    // dialog can be made or can ask for levels.
    makeDialog = [this, &input](CTriggerSet &set, QWidget *parent) {
        COptionsStore &options = *GetOptions();
        // Returns a bare pointer, hence the member as buffer: a local array would be gone on
        // return. Each call overwrites the last, so the levels of universe 0 are lost once
        // universe 1 is asked for.
        const auto levelsOf = [this, &input](int universe) {
            input.Get(universe, levels.data());
            return levels.data();
        };
        TriggerSurroundings mapper{options.triggerDlgTab,
                                   options.dialogRects[COptionsStore::TriggerDialog],
                                   options.triggerWindowCloses,
                                   options.learnsDmxTriggers,
                                   options.dmx.saTriggers,
                                   input.Count(),
                                   levelsOf};
        mapper.deviceButtons = kDeviceButtons;
        mapper.remoteKeys = kRemoteKeys;
        mapper.contacts = kContactCodes;
        mapper.asksStartOnly = false;
        mapper.hasDefaultValue = true;
        mapper.calendar = MapperCalendarLook();
        return NewTriggerDialog(set, mapper, parent);
    };
}

bool CTriggerEditing::MayEditOnAlt() {
    return GetMainWnd().Lock().CheckLock(kLockEditButtons);
}

QVector<CTriggerSet *> CTriggerEditing::CommandSets() const {
    return GetOptions()->CommandTriggers();
}

// The pointers lead into the project's own items and are good only as long as those items exist.
QVector<CTriggerSet *> CTriggerEditing::ControlSets() const {
    const ProjectContent &content = GetProject()->content;
    QVector<CTriggerSet *> sets;
    const auto add = [&sets](const auto &items) {
        for (const auto &item : items) {
            sets.append(&item->triggers);
        }
    };
    add(content.scenes);
    add(content.triggerButtons);
    add(content.selections);
    add(content.transitions);
    return sets;
}

void CTriggerEditing::OnTriggersChanged() {
    GetMainWnd().SetModified();
}
