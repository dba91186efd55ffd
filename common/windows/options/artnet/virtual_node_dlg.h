#pragma once

#include <optional>

#include "common/network/artnet_node.h"
#include "common/widgets/bars/entry_dlg.h"

class CAddressEdit;
class QComboBox;
class QLineEdit;

/// Describes an Art-Net receiver that doesn't answer polls. It can't be accepted without a proper address.
class CVirtualNodeDlg : public CEntryDlg {
public:
    /// Starts with the values of the node, if there is one.
    CVirtualNodeDlg(const std::optional<CArtNetNode> &node, QWidget *parent);

    /// Once accepted. Its ports follow each other within the subnet, and have the universes that their numbers suggest.
    CArtNetNode Node(int universeCount) const;

    void accept() override;

private:
    void ShowFirstPort(int portAddress);

    QLineEdit *name;
    CAddressEdit *address;
    QComboBox *portCounts;
    QComboBox *subNets;
    QComboBox *universes;
    QComboBox *numbers;  // subnet and universe in one
};
