#pragma once

#include <QWidget>

class CInterfaceCombo;

/// Which of the computer's network interfaces a link uses. A choice is stored at once; the link takes it when it next
/// starts.
class CInterfaceRow : public QWidget {
    Q_OBJECT

public:
    /// The address lies in the program's settings. `beside` follows the list: a status icon, or a button.
    CInterfaceRow(QString &address, QWidget *beside);

    void Refresh();

signals:
    void addressChosen();

private:
    QString &address;
    CInterfaceCombo *interfaces;
};
