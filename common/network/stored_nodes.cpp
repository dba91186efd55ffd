#include "common/network/stored_nodes.h"

#include "common/network/artnet_manager.h"

void TakeStoredNodes(CArtNetManager &manager, const QStringList &texts) {
    manager.RemoveAllNodes();
    manager.ClearSavedNodes();
    for (const QString &text : texts) {
        const CArtNetNode node(text);
        if (node.isVirtual) {
            manager.AddNode(node);
        } else {
            manager.AddSavedNode(node);
        }
    }
}

void StoreNodes(const CArtNetManager &manager, QStringList &texts) {
    if (manager.GetNbNodes() == 0) {
        return;
    }
    texts.clear();
    for (const CArtNetNode &node : manager.Nodes()) {
        texts.append(node.ToText());
    }
}
