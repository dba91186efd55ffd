/*
 * Converts between the manager's Art-Net nodes and texts, one for one and in the same order, by
 * the node's own text constructor and ToText.
 */
#include "common/network/stored_nodes.h"

#include "common/network/artnet_manager.h"

void TakeStoredNodes(CArtNetManager &manager, const QStringList &texts, int universesThen) {
    QVector<CArtNetNode> nodes;
    for (const QString &text : texts) {
        nodes << CArtNetNode(text);
    }
    // No texts still means a call, with an empty list.
    manager.SetNodes(nodes, universesThen);
}

QStringList StoredNodes(const CArtNetManager &manager) {
    QStringList texts;
    for (const CArtNetNode &node : manager.Nodes()) {
        texts += node.ToText();
    }
    return texts;
}
