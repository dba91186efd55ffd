#pragma once

#include "common/windows/options/option_page.h"

class CInterfaceRow;
class QTabWidget;

/// The page of a network protocol: the computer's interface that it uses, a button to connect, and a tab each for
/// output and input.
class CProtocolPage : public COptionPage {
    Q_OBJECT

public:
    /// The address lies in the program's settings.
    explicit CProtocolPage(QString &address);

    void SetTabs(QWidget *output, QWidget *input);
    void Refresh() override;

signals:
    void addressChosen();
    void connectWanted();

private:
    CInterfaceRow *interfaceRow;
    QTabWidget *tabs;
};
