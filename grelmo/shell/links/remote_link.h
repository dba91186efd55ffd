#pragma once

#include <QColor>
#include <memory>
#include <optional>

#include "common/network/sp_server.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/options/options_host.h"

class CDockScenesWnd;
class CMainActions;
class CNetworkLinks;
class CStatusIcons;
class CTriggerButtonPlayer;

/// The remote-control clients: applies what they ask, and tells them the mapper's state.
class CRemoteLink : public QObject, public SpStateSource, public RemoteServer, public CMapperWindow {
public:
    CRemoteLink(CNetworkLinks &links, CMainActions &commands, CStatusIcons &icons);

    /// Before it is started.
    void SetPlayers(CDockScenesWnd &scenesDock, CTriggerButtonPlayer &buttonPlayer);
    bool IsRunning() const override { return server && server->IsOpen(); }
    /// May ask for another network interface.
    void SetRunning(bool on) override;

    void TimerTick(int elapsedMs) override;
    void SceneState(CMatrixScene &scene, bool on) override;
    void TriggerButtonState(int index, bool on) override;
    void TimeLineState(const SpTimeLine &state) override;

    QVector<SpScene> Scenes() override;
    QVector<SpScene> Triggers() override;
    SpColor Color() override;
    SpCommand Command() override;
    SpTimeLine TimeLine() override;
    QVector<SpChannel> HeldChannels() override { return {}; }
    bool HasPages() override { return false; }

private:
    void Start();
    void Connect();
    bool HasClients() const { return IsRunning() && server->GetNbClients() > 0; }
    void SwitchScene(int number, int page, bool on);
    void PlayButton(int number, int page, bool on);
    void SetColor(const SpColor &color);
    void SetCommand(const SpCommand &command);
    void RunTimeLine(const SpTimeLine &command);
    int Brightness() const;

    CNetworkLinks &links;
    CMainActions &commands;
    CStatusIcons &icons;
    CDockScenesWnd *scenes = nullptr;
    CTriggerButtonPlayer *buttons = nullptr;
    std::unique_ptr<CSpServer> server;
    bool isAnswering = false;  // what a client asked for has gone to the others already
    // As the clients know them: they send them back with their next command.
    SpCommand toldCommand;
    SpColor toldColor;
    std::optional<int> hiddenDimmer;  // what the master dimmer gets back after a client's black-out
    int refusedUniverse = -1;
};
