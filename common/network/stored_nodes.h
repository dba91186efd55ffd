#pragma once

#include <QStringList>

class CArtNetManager;

// Art-Net nodes go with a show or project, as one text each.

/// In place of all that the manager knows: virtual nodes are listed at once, the others when they are found again.
void TakeStoredNodes(CArtNetManager &manager, const QStringList &texts);
/// The texts stay while no node is listed: a show that is edited away from its network keeps its nodes.
void StoreNodes(const CArtNetManager &manager, QStringList &texts);
