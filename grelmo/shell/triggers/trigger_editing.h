#pragma once

#include "common/base/universe.h"
#include "common/dmx/universe_bank.h"
#include "common/windows/shell/trigger_editor.h"

/// The trigger dialog in the mapper.
class CTriggerEditing : public CTriggerEditor {
public:
    using CTriggerEditor::CTriggerEditor;

    /// From then on triggers can be edited. The dialog learns DMX triggers from these levels.
    void SetInput(const UniverseBank &input);

protected:
    bool MayEditOnAlt() override;
    QVector<CTriggerSet *> CommandSets() const override;
    QVector<CTriggerSet *> ControlSets() const override;
    void OnTriggersChanged() override;

private:
    std::array<quint8, kUniverseChannels> levels{};  // that the dialog asked for last
};
