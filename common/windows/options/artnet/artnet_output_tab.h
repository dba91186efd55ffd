#pragma once

#include <optional>

#include "common/network/artnet_node.h"
#include "common/widgets/form.h"
#include "common/windows/options/artnet/artnet_setup.h"

class CArtNetPortRows;
class QListWidget;

/// The nodes that get levels, found or entered by hand, the universe for each of their ports, and how frames are sent.
/// Everything acts at once. Nodes are only known by their row, as the manager's list changes whenever one answers.
class CArtNetOutputTab : public QWidget {
    Q_OBJECT

public:
    CArtNetOutputTab(const ArtNetSetup &setup, QWidget *outputChoice);

    /// The row that was chosen stays so. Nodes that don't answer are listed too: they keep their universes.
    void FillNodeList();
    /// Opens Art-Net anew and looks for nodes. Those that were found before are listed again when they answer.
    void Reconnect();

signals:
    void started();
    void nodesListed(int count);

private:
    QWidget *NewToolBar();
    QGroupBox *NewNodeGroup();
    QGroupBox *NewOptionsGroup();

    QVector<CArtNetNode> Nodes() const;
    std::optional<CArtNetNode> CurrentNode() const;
    void ShowNode(int port);
    void OnNodeDetected();
    void OnUniverseChosen(int port, int universe);

    void AddVirtualNode();
    void EditCurrentNode();
    void RemoveCurrentNode();
    bool RefuseDouble(const CArtNetNode &node, int ownRow);

    const ArtNetSetup setup;
    QListWidget *nodeList;
    QAction *refreshAction = nullptr;
    QAction *removeAction = nullptr;
    QAction *editAction = nullptr;
    QLineEdit *shortName;
    QLineEdit *longName;
    QLineEdit *address;
    QLineEdit *subNet;
    CArtNetPortRows *portRows = nullptr;
};
