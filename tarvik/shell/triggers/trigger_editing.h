#pragma once

#include "common/windows/shell/trigger_editor.h"

/// The desk's side of the trigger dialog: commands of one group share no trigger, and the show hears of every change.
class CTriggerEditing : public CTriggerEditor {
public:
    using CTriggerEditor::CTriggerEditor;

protected:
    QVector<CTriggerSet *> RivalsOf(const CTriggerSet &set, bool byAlt) const override;
    void OnTriggersChanged() override;
};
