#pragma once

#include <QObject>
#include <memory>

#include "common/network/sp_server.h"
#include "tarvik/model/fixtures/channel_marks.h"
#include "tarvik/windows/main_wnd.h"

class CDeskWindows;
class CDeviceLinks;
class CMainActions;

/// The remote-control clients: applies what they ask, and tells them the desk's state.
class CRemoteLink : public QObject, public SpStateSource, public SwitchedLink {
    Q_OBJECT

public:
    CRemoteLink(CDeskWindows &windows, CDeviceLinks &links, CMainActions &actions);
    ~CRemoteLink() override;

    void StartSpServer();
    void StopSpServer();
    void OnSpServer();  // one or the other
    bool IsRunning() const override { return isRunning; }
    void SetRunning(bool on) override { on ? StartSpServer() : StopSpServer(); }

    /// Another show is open. It doesn't say who has set its live levels, so clients can release them all.
    void TakeShowLevels();

    // The desk's state changed. Without clients these cost nothing; scenes and buttons go out with the next tick.
    void ScenesChanged() { listOutdated = true; }
    void SendCommands();
    void SendColor();
    void SendTimeLineState(const SpTimeLine &state);
    void Tick();

    QVector<SpScene> Scenes() override;
    QVector<SpScene> Triggers() override;
    SpColor Color() override;
    SpCommand Command() override;
    SpTimeLine TimeLine() override { return timeLine; }
    QVector<SpChannel> HeldChannels() override;
    bool HasPages() override { return true; }

private:
    void Connect();
    bool HasClients() const { return isRunning && server->GetNbClients() > 0; }

    void SwitchScene(int id, int page, bool on);
    void SwitchButton(int id, int page, bool on);
    void SetColor(const SpColor &color);
    void SetCommand(const SpCommand &command);
    void SetChannel(const SpChannel &channel);
    void ShowChannels();
    void RunTimeLine(const SpTimeLine &command);

    CDeskWindows &windows;
    CDeviceLinks &links;
    CMainActions &actions;
    std::unique_ptr<CSpServer> server;
    bool isRunning = false;
    bool listOutdated = false;
    SpTimeLine timeLine;  // for clients that come later
    ChannelMarks held;    // channels that clients set, or may have set
};
