#pragma once

#include <QWidget>

class QSpinBox;

/// The two UDP ports of the remote-control server, which it uses from its next start on.
class CServerPorts : public QWidget {
public:
    /// Both lie in the program's settings.
    CServerPorts(int &serverPort, int &clientPort, int highestPort);

    void Apply();

private:
    void UseDefaults();

    int &serverPort;
    int &clientPort;
    QSpinBox *portIn;
    QSpinBox *portOut;
};
