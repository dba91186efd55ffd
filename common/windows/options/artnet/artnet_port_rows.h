#pragma once

#include "common/network/artnet_node.h"
#include "common/widgets/form.h"

struct ArtNetSetup;

/// The rows of a form in which the user picks a port of a node, sees its Art-Net universe, and chooses the universe of
/// the show that belongs to it.
class CArtNetPortRows : public QObject {
    Q_OBJECT

public:
    /// Adds its rows to the grid.
    CArtNetPortRows(const ArtNetSetup &setup, QGridLayout *grid, QObject *parent);

    void ShowPorts(const QVector<CArtNetPort> &ports, int current = 0);
    int CurrentPort() const { return std::max(portList->currentIndex(), 0); }

signals:
    void universeChosen(int port, int universe);

private:
    void ShowPort();

    QVector<CArtNetPort> ports;
    QComboBox *portList;
    QLineEdit *universeField = nullptr;  // both null where the list says it all
    QLineEdit *numberField = nullptr;
    QComboBox *showUniverses;
};
