#pragma once

#include <QDialog>
#include <QVector>

#include "common/network/network_addresses.h"

class QComboBox;

/// A network in which the panel can look for desks.
struct NetworkChoice {
    QString label;
    QString address;  ///< to bind to; empty for all
    QString broadcast;
};

/// "Auto" first, which searches the first of the networks that lighting uses, and this computer itself last.
QVector<NetworkChoice> ListNetworkChoices(const QVector<NetworkInterface> &interfaces);

/// Asks through which network the panel looks for desks, and takes the present one when nobody answers.
class CGetNiDlg : public QDialog {
public:
    CGetNiDlg(const QVector<NetworkInterface> &interfaces, const QString &address, QWidget *parent = nullptr);

    const NetworkChoice &Chosen() const;

private:
    QVector<NetworkChoice> choices;
    QComboBox *list;
};
