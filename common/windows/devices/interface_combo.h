#pragma once

#include <QComboBox>

/// A list of this computer's network interfaces to choose from.
class CInterfaceCombo : public QComboBox {
    Q_OBJECT

public:
    explicit CInterfaceCombo(QWidget *parent = nullptr);

    /// Asks the computer anew, and shows the interface with this address; none if the computer doesn't have it.
    void Fill(const QString &address);
    QString Address() const { return currentData().toString(); }  ///< empty while nothing is chosen

signals:
    void addressChosen(const QString &address);  ///< by the user
};
