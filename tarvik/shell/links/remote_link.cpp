/*
 * Runs the server for remote-control clients and carries state both ways. Requests arrive as
 * server signals, and Connect routes each to a method that changes the show, the live controls or
 * the time line. While that method runs, remoteMessage is set and the desk's Send methods stay
 * quiet. The other way, scene and button changes only mark the list as outdated until Tick sends
 * it, while commands, colour and time line state go out at once. The overrides at the end read the
 * current state from the show.
 */
#include "tarvik/shell/links/remote_link.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/links/device_links.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/live/commands/common_commands.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"

namespace {

constexpr int kShownPages = 5;  // clients have no more

}  // namespace

CRemoteLink::CRemoteLink(CDeskWindows &deskWindows, CDeviceLinks &deviceLinks, CMainActions &mainActions)
    : windows(deskWindows), links(deviceLinks), actions(mainActions) {}

CRemoteLink::~CRemoteLink() = default;

// --- The server

void CRemoteLink::OnSpServer() {
    isRunning ? StopSpServer() : StartSpServer();
}

void CRemoteLink::StartSpServer() {
    if (isRunning) {
        return;
    }
    COptionsStore &options = *GetOptions();
    const auto serverPort = quint16(options.remoteServer.serverPort),
               clientPort = quint16(options.remoteServer.clientPort);
    // The server is made once and kept after a stop. A later start only gives it the ports from
    // the options; connecting again would run each request twice.
    if (server) {
        server->SetPorts(serverPort, clientPort);
    } else {
        server = std::make_unique<CSpServer>(*this, serverPort, clientPort);
        Connect();
    }
    // Any state but Open leaves isRunning false, and the menu text stays as it was. The second
    // callback comes back to this method when the link is reported open, which is why a running
    // server returns at the top.
    isRunning =
        links.network.Open({Connection::RemoteServer, options.localAddresses.remoteServer,
                            options.linkCards[Connection::RemoteServer], Translate(Text::StartSmartphonesServer),
                            [this](const QString &address) { return server->Open(address); },
                            [this](bool isOpen) { isOpen ? StartSpServer() : void(); }, serverPort}) == LinkState::Open;
    if (isRunning) {
        actions.SetText(Command::RemoteServer, Text::StopSmartphonesServer);
    }
}

void CRemoteLink::StopSpServer() {
    // Done even when nothing runs, because a start that didn't open leaves isRunning false
    // although its callbacks were handed to the network links.
    links.network.StopFollowing(Connection::RemoteServer);
    if (isRunning) {
        isRunning = false;
        server->Close();
        actions.SetText(Command::RemoteServer, Text::StartSmartphonesServer);
    }
}

void CRemoteLink::Connect() {
    // What a client asked for isn't told to it again: the server has passed the request on to the others.
    const auto handle = [this](auto signal, auto action) {
        // The flag gets its earlier value back when the action returns, by whatever path, so
        // changes made at the desk afterwards are sent again.
        connect(server.get(), signal, this, [this, action](const auto &...arguments) {
            const QScopedValueRollback<bool> remote(GetDesk().state.remoteMessage, true);
            (this->*action)(arguments...);
        });
    };
    handle(&CSpServer::sceneRequested, &CRemoteLink::SwitchScene);
    handle(&CSpServer::triggerRequested, &CRemoteLink::SwitchButton);
    handle(&CSpServer::colorRequested, &CRemoteLink::SetColor);
    handle(&CSpServer::commandRequested, &CRemoteLink::SetCommand);
    handle(&CSpServer::channelRequested, &CRemoteLink::SetChannel);
    handle(&CSpServer::channelsDone, &CRemoteLink::ShowChannels);
    handle(&CSpServer::timeLineRequested, &CRemoteLink::RunTimeLine);
}

// --- What clients ask for

void CRemoteLink::SwitchScene(int id, int pageIndex, bool on) {
    listOutdated = true;  // clients wait for one list after each of their own commands
    CPage *page = GetShow()->Content().pages.At(pageIndex);
    // Ids count from 1, as List gives them out: id 3 is the scene at index 2. A request for a page
    // or scene that isn't there changes nothing, but the list still goes out.
    if (CScene *scene = page ? page->scenes.At(id - 1) : nullptr) {
        page->ToggleScene(*scene, on, !on);
    }
}

void CRemoteLink::SwitchButton(int id, int pageIndex, bool on) {
    listOutdated = true;
    CPage *page = GetShow()->Content().pages.At(pageIndex);
    CTriggerButtonData *button = page ? page->buttons.At(id - 1) : nullptr;
    if (!button) {
        return;
    }
    // With the pages window open the button runs through it; without the window the page runs the
    // command itself.
    if (windows.pages) {
        windows.pages->RunButton(*page, *button, on, true);
    } else {
        page->RunCommand(*button, on, false);
    }
}

void CRemoteLink::SetColor(const SpColor &color) {
    if (color.area) {
        return;
    }
    // Switching off leaves the colour values of the message unused.
    if (color.on) {
        GetMainWnd().Live().SetLiveColor(color.r, color.g, color.b);
        GetMainWnd().Live().SetLiveWhite(color.w);
    } else {
        GetMainWnd().Live().SetLiveColorOn(false);
    }
}

// A message carries the state of all controls, not just the one that was moved, so each value is
// compared with the show and only differences are applied. If the desk has dimmer 100 and the
// message says 80 with all else equal, only the dimmer is set.
void CRemoteLink::SetCommand(const SpCommand &command) {
    if (command.area) {
        return;
    }
    LiveControls &controls = GetMainWnd().Live();
    const CLiveCommands &live = GetShow()->live;
    if (command.blackOut != live.blackOut) {
        controls.SetBlackOut(command.blackOut, true);
    }
    if (command.white != live.beamOn) {
        controls.SetBeamOn(command.white, true);
    }
    if (command.hold != live.paused) {
        controls.SetPause(command.hold, true);
    }
    // A request rather than a state: there is nothing to compare it with, so it runs each time it
    // is set.
    if (command.next) {
        PlayNextScenes();
    }
    if (command.dim != live.dimmer) {
        controls.SetDimmer(command.dim, true);
    }
    if (command.speed != live.speed) {
        controls.SetSpeed(command.speed, true);
    }
}

void CRemoteLink::SetChannel(const SpChannel &channel) {
    // Channels that the show doesn't have are ignored, which also keeps them out of the held
    // marks.
    if (GetShow()->Content().IsChannel(channel.universe, channel.channel)) {
        GetShow()->live.SetPhoneLiveLevel(channel.universe, channel.channel, quint8(channel.level), channel.held);
        held.Set(channel.universe, channel.channel, channel.held);
    }
}

// Follows a series of SetChannel calls, which only store levels. Output and views are thus brought
// up to date once for the series, not for each channel.
void CRemoteLink::ShowChannels() {
    GetShow()->output.RefreshOutput();
    GetDesk().ViewsOutdated(View::EditMarks);
    GetDesk().state.levelsChanged = true;
}

void CRemoteLink::TakeShowLevels() {
    // Without this, channels held in the show before would still count as held by clients.
    held.Clear();
    const Layer &marks = GetShow()->layers.liveMarks;
    for (int universe = 0; universe < int(marks.size()); ++universe) {
        for (int address = 0; address < kUniverseChannels; ++address) {
            if (marks[size_t(universe)][size_t(address)]) {
                held.Set(universe, address);
            }
        }
    }
}

void CRemoteLink::RunTimeLine(const SpTimeLine &command) {
    if (windows.timeLine) {
        windows.timeLine->OnRemoteCommand(command);
    }
    // The window reports its new state through SendTimeLineState while it acts, so timeLine is up
    // to date here if it did start. The answer goes straight to the server, because
    // SendTimeLineState would hold it back during a client's request.
    if ((command.play || command.go) && !timeLine.play) {
        server->SendTimeLineState(timeLine);  // it is locked or has no such marker, but clients show it as playing
    }
}

// --- What clients hear

void CRemoteLink::Tick() {
    if (!listOutdated) {
        return;
    }
    // Cleared also when there are no clients. Several changes between two ticks make one list.
    listOutdated = false;
    if (HasClients()) {
        server->SendList();
    }
}

void CRemoteLink::SendCommands() {
    if (HasClients() && !GetDesk().state.remoteMessage) {
        server->SendCommands();
    }
}

void CRemoteLink::SendTimeLineState(const SpTimeLine &state) {
    // Kept before the check, since RunTimeLine and clients that come later need the state even
    // when nothing is sent now. Only play and pause are kept.
    timeLine.play = state.play;
    timeLine.pause = state.pause;
    if (HasClients() && !GetDesk().state.remoteMessage) {
        server->SendTimeLineState(state);
    }
}

void CRemoteLink::SendColor() {
    if (HasClients() && !GetDesk().state.remoteMessage) {
        server->SendColor();
    }
}

namespace {

/// Lists `items` of the first pages, numbered from 1 on each.
template <class Items, class IsOn>
QVector<SpScene> List(Items items, IsOn isOn) {
    QVector<SpScene> list;
    const auto &pages = GetShow()->Content().pages;
    for (int i = 0; i < std::min(pages.Count(), kShownPages); ++i) {
        const CPage &page = *pages.At(i);
        int id = 0;
        for (const auto &item : page.*items) {
            SpScene entry;
            entry.name = item->name;
            // Must match how SwitchScene and SwitchButton look items up. The second scene of the
            // third page gets id 2 and area 2, and comes back as index 1 on page index 2.
            entry.id = ++id;
            entry.area = i;
            entry.on = isOn(page, *item);
            list.append(entry);
        }
    }
    return list;
}

}  // namespace

QVector<SpScene> CRemoteLink::Scenes() {
    return List(&CPage::scenes, [](const CPage &page, const CScene &scene) {
        // A scene that is fading towards its end already counts as off, while one armed for the
        // beat counts as on before it has an entry.
        return scene.beatArmed || (page.FindEntry(&scene) && !page.IsEnding(scene));
    });
}

QVector<SpScene> CRemoteLink::Triggers() {
    // Buttons are found by their address, so the very object in the page's list has to be the one
    // in buttonsOn.
    return List(&CPage::buttons,
                [](const CPage &page, CTriggerButtonData &button) { return page.buttonsOn.contains(&button); });
}

SpColor CRemoteLink::Color() {
    const CLiveCommands &live = GetShow()->live;
    SpColor color;
    color.r = live.liveColor.red;
    color.g = live.liveColor.green;
    color.b = live.liveColor.blue;
    color.w = live.liveColor.white;
    // Depends on the fixtures of the show, not on the colour: it is set when the group of all
    // fixtures has white heads, even if white is 0.
    color.rgbw = GetShow()->Content().allFixturesGroup->HasWhiteHeads();
    color.on = live.liveColorOn;
    return color;
}

// Fills the values that SetCommand compares. The request for the next scenes has no state and
// keeps its default.
SpCommand CRemoteLink::Command() {
    const CLiveCommands &live = GetShow()->live;
    SpCommand command;
    command.blackOut = live.blackOut;
    command.white = live.beamOn;
    command.hold = live.paused;
    command.dim = live.dimmer;
    command.speed = live.speed;
    return command;
}

QVector<SpChannel> CRemoteLink::HeldChannels() {
    const CLevelLayers &layers = GetShow()->layers;
    QVector<SpChannel> channels;
    for (const int universe : held.Universes()) {
        for (int address = 0; address < kUniverseChannels; ++address) {
            // The desk may have released it since, or begun a new show.
            if (held.Test(universe, address) && layers.liveMarks[size_t(universe)][size_t(address)]) {
                channels.append({universe, address, layers.liveLevels[size_t(universe)][size_t(address)], true});
            }
        }
    }
    return channels;
}
