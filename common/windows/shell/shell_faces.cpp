#include "common/windows/shell/shell_faces.h"

#include "common/triggers/trigger_followers.h"

bool UserLock::CheckLock(int) {
    return true;
}
bool UserLock::IsLocked(int) const {
    return false;
}

bool TriggerEditing::EditTrigger(CTriggerSet &, QWidget *) {
    return false;
}
bool TriggerEditing::EditTriggerOnAlt(CTriggerSet &) {
    return false;
}
bool TriggerEditing::TriggerEditAccepted() const {
    return false;
}
TriggerFollowers TriggerEditing::Followers() const {
    return {};
}

void TriggerOutput::SendTriggerOutput(const CTriggerSet &, bool) {}
void TriggerOutput::SendTriggerFlash(const CTriggerSet &) {}
void TriggerOutput::SendTriggerValue(const CTriggerSet &, int, int, int) {}
