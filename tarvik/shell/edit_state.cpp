#include "tarvik/shell/edit_state.h"

void CEditState::SetEditMode(bool, bool) {}
void CEditState::ToggleDmxEnable() {}
void CEditState::RefreshPresetControls() {}
void CEditState::StartDmxRecording() {}
void CEditState::StopDmxRecording() {}
void CEditState::ViewsOutdated(Views) {}
void CEditState::StepsEdited(int, const QString &) {}
void CEditState::RefreshAfterLoad() {}
