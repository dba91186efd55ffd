#pragma once

#include <QStringList>

class CArtNetManager;

// Art-Net nodes go with a show or project, as one text each, also those that aren't there.

/// In place of all that the manager lists; `universesThen` as for CArtNetManager::SetNodes.
void TakeStoredNodes(CArtNetManager &manager, const QStringList &texts, int universesThen);
QStringList StoredNodes(const CArtNetManager &manager);
