/*
 * Answers false to each request to edit a trigger, without touching the set or the dialog pointer.
 */
#include "tarvik/shell/trigger_editing.h"

bool CTriggerEditing::EditTrigger(CTriggerSet &, QWidget *) {
    return {};
}
bool CTriggerEditing::EditTriggerOnAlt(CTriggerSet &) {
    return {};
}
bool CTriggerEditing::TriggerEditAccepted() const {
    return {};
}
bool CTriggerEditing::Run(CTriggerSet &, QWidget *) {
    return {};
}
