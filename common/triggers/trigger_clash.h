#pragma once

#include <QVector>

class CTriggerSet;

/// Takes back the first trigger of the set that one of the others has already. False when there is none. The set itself
/// may be among the rivals.
bool ResetSharedTrigger(CTriggerSet &set, const QVector<CTriggerSet *> &rivals);
