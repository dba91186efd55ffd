#pragma once

#include <QObject>
#include <memory>

#include "common/network/sp_server.h"
#include "tarvik/model/forward.h"

class CDeskWindows;
class CDeviceLinks;
class CMainActions;

/// The remote-control clients: applies what they ask, and tells them the desk's state.
class CRemoteLink : public QObject, public SpStateSource {
    Q_OBJECT

public:
    CRemoteLink(CDeskWindows &windows, CDeviceLinks &links, CMainActions &actions, QWidget &window);
    ~CRemoteLink() override;

    void StartSpServer();
    void StopSpServer();
    void OnSpServer();  // one or the other

    // The desk's state changed. Without clients these cost nothing; scenes and buttons go out with the next tick.
    void ScenesChanged() { listOutdated = true; }
    void SendCommands();
    void SendColor();
    void Tick();

    QVector<SpScene> Scenes() override;
    QVector<SpScene> Triggers() override;
    SpColor Color() override;
    SpCommand Command() override;
    QVector<SpChannel> HeldChannels() override;
    bool HasPages() override;

private:
    CDeskWindows &windows;
    CDeviceLinks &links;
    CMainActions &actions;
    QWidget &window;
    std::unique_ptr<CSpServer> server;
    bool listOutdated = false;
};
