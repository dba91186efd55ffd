#pragma once

#include <QDialog>
#include <QVector>

#include "common/network/network_addresses.h"

class QComboBox;

/// Asks through which network the panel looks for desks.
class CGetNiDlg : public QDialog {
public:
    struct Choice {
        QString label;
        QString address;  ///< to bind to; empty for all
        QString broadcast;
    };

    explicit CGetNiDlg(const QVector<NetworkInterface> &interfaces, QWidget *parent = nullptr);

    const Choice &Chosen() const;

private:
    QVector<Choice> choices;
    QComboBox *list;
};
