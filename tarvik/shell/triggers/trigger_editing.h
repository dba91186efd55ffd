#pragma once

#include "common/windows/shell/trigger_editor.h"

/// The desk's side of the trigger dialog; the show hears of every change.
class CTriggerEditing : public CTriggerEditor {
public:
    using CTriggerEditor::CTriggerEditor;

protected:
    QVector<CTriggerSet *> CommandSets() const override;
    QVector<CTriggerSet *> ControlSets() const override;
    void OnTriggersChanged() override;
};
