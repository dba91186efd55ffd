#pragma once

#include <QListWidget>

class CSaSession;

/// Lists the interfaces of a session, and chooses the one that is prepared.
class CSaDeviceList : public QListWidget {
public:
    explicit CSaDeviceList(CSaSession &session);
    ~CSaDeviceList() override;

private:
    void ShowDevices();

    CSaSession &session;
};
