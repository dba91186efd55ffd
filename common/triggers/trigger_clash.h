#pragma once

#include <QVector>

class CTriggerSet;

/// Takes back the triggers that the set has got since `before` and that one of the others has already. False when there
/// are none. The set itself may be among the rivals.
bool ResetSharedTriggers(CTriggerSet &set, const CTriggerSet &before, const QVector<CTriggerSet *> &rivals);
