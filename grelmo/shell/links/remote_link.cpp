/*
 * Carries out what remote-control clients ask for and keeps them in step with the project.
 * Requests arrive as signals from one server, which Connect wires once to the methods that change
 * scenes, colour, dimmer or time line. TimerTick goes the other way: it compares the present
 * command and colour with those last told to the clients and sends what differs. Both directions
 * share the told values and the hidden dimmer, so a request updates them, or its own effect would
 * go back as news. SetPlayers has to come before the first start, because requests use its two
 * pointers without a test.
 */
#include "grelmo/shell/links/remote_link.h"

#include <QScopedValueRollback>

#include "common/base/texts.h"
#include "common/windows/devices/network_links.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/frame/main_actions.h"
#include "grelmo/shell/links/status_icons.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/triggers/trigger_button_player.h"

namespace {

/// On the current selection, where a client's tap acts.
bool IsOn(const CMatrixScene &scene) {
    // A scene that has no playback item counts as off.
    const CSceneRenderer *item = GetProject()->playback.ItemOf(scene);
    return item && item->state == CSceneRenderer::State::Playing;
}

// The first one in project order stands for the clients' single colour. Null when the project has
// none.
CMatrixScene *FirstColorControl() {
    for (const auto &scene : GetProject()->content.scenes) {
        if (scene->IsColorControl()) {
            return scene.get();
        }
    }
    return nullptr;
}

// Compares just the members that Color fills in, so the area doesn't count.
bool IsSame(const SpColor &one, const SpColor &other) {
    return std::tie(one.r, one.g, one.b, one.on) == std::tie(other.r, other.g, other.b, other.on);
}

// White, hold and speed are left out, because Command doesn't set them.
bool IsSame(const SpCommand &one, const SpCommand &other) {
    return std::tie(one.blackOut, one.dim) == std::tie(other.blackOut, other.dim);
}

/// The middle of a client's dimmer changes nothing, as with the desk; here it can't get any brighter.
constexpr int kNeutralDimmer = 50;

// A dimmer of 25 gives half of the full intensity; 50 and 80 both give all of it.
int BrightnessOf(int dimmer) {
    return std::min(dimmer, kNeutralDimmer) * kFullIntensity / kNeutralDimmer;
}

/// Numbered from 1.
template <class Item, class IsOn>
QVector<SpScene> List(const OwnedList<Item> &items, IsOn isOn) {
    // The callback gets the index from 0, the client an id that is one higher: the item at index 2
    // has the id 3.
    QVector<SpScene> list(items.Count());
    for (int i = 0; i < items.Count(); ++i) {
        list[i].name = items.At(i)->name;
        list[i].id = i + 1;
        list[i].on = isOn(i);
    }
    return list;
}

}  // namespace

CRemoteLink::CRemoteLink(CNetworkLinks &links, CMainActions &commands, CStatusIcons &icons)
    : links(links), commands(commands), icons(icons) {}

void CRemoteLink::SetPlayers(CDockScenesWnd &scenesDock, CTriggerButtonPlayer &buttonPlayer) {
    scenes = &scenesDock;
    buttons = &buttonPlayer;
}

// --- The server

void CRemoteLink::SetRunning(bool on) {
    // Start runs only while the server isn't open. Switching off also works on a closed one, so
    // that the error of a failed start goes away.
    if (on && !IsRunning()) {
        Start();
    } else if (!on && server) {
        links.StopFollowing(Connection::RemoteServer);
        server->SetRelay({});
        server->Close();
        icons.Error(Connection::RemoteServer, false);
    }
    // Start can fail, so the icon and the command's text follow the server's state and not what
    // was asked for.
    icons.SetRunning(Connection::RemoteServer, IsRunning());
    commands.SetText(::Command::RemoteServer, IsRunning() ? Text::StopSmartphonesServer : Text::StartSmartphonesServer);
}

void CRemoteLink::Start() {
    COptionsStore &options = *GetOptions();
    const auto &settings = options.remoteServer;
    // The server object is kept after closing. Connecting it anew at each start would carry out
    // each request twice.
    if (!server) {
        server = std::make_unique<CSpServer>(*this, kSpServerPort, kSpClientPort);
        Connect();
    }
    // Set at each start and before the socket opens, so that options changed in the meantime
    // count.
    server->SetPorts(quint16(settings.serverPort), quint16(settings.clientPort));
    server->SetSerial(settings.relaySerial);
    const auto open = [this](const QString &address) { return server->Open(address); };
    // Close has to come first, because SetRunning starts only a server that isn't open.
    const auto changed = [this](bool isOpen) {
        server->Close();
        if (isOpen) {
            SetRunning(true);  // with its relay
        }
    };
    // The relay is set only once the socket is open, and only if there is a serial for it.
    if (links.Open({Connection::RemoteServer, options.localAddresses.remoteServer,
                    options.linkCards[Connection::RemoteServer], Translate(Text::StartSmartphonesServer), open, changed,
                    settings.serverPort}) == LinkState::Open &&
        !settings.relaySerial.isEmpty()) {
        server->SetRelay(settings.relayAddress);
    }
}

void CRemoteLink::Connect() {
    // Puts the same rules around each action: while the main window is busy the request is
    // dropped; otherwise isAnswering is true for as long as the action runs, which keeps
    // TimeLineState silent, and goes back however the action ends.
    const auto handle = [this](auto signal, auto action) {
        connect(server.get(), signal, this, [this, action](const auto &...arguments) {
            GetMapper().state.playStateChanged = true;  // clients wait for a list, also when nothing comes of it
            if (!GetMainWnd().IsBusy()) {
                const QScopedValueRollback<bool> answering(isAnswering, true);
                (this->*action)(arguments...);
            }
        });
    };
    handle(&CSpServer::sceneRequested, &CRemoteLink::SwitchScene);
    handle(&CSpServer::triggerRequested, &CRemoteLink::PlayButton);
    handle(&CSpServer::colorRequested, &CRemoteLink::SetColor);
    handle(&CSpServer::commandRequested, &CRemoteLink::SetCommand);
    handle(&CSpServer::timeLineRequested, &CRemoteLink::RunTimeLine);
    // All channels belong to the pixels. Clients show one as held until they hear that it isn't.
    connect(server.get(), &CSpServer::channelRequested, this,
            [this](const SpChannel &channel) { refusedUniverse = channel.universe; });
    // The answer waits until the client's channels are done, instead of following each one.
    connect(server.get(), &CSpServer::channelsDone, this, [this] { server->SendUniverse(refusedUniverse); });
}

// --- What clients ask for

void CRemoteLink::SwitchScene(int number, int, bool on) {
    scenes->OnRemoteScene(number, on);
}

void CRemoteLink::PlayButton(int number, int, bool) {
    // Buttons are counted from 0 here: a client's number 3 is index 2. Scenes are passed on with
    // the client's number as it is.
    buttons->ActivateTriggerButton(number - 1, true);
}

void CRemoteLink::SetColor(const SpColor &color) {
    // The mapper has one colour for all, that of area 0.
    if (color.area != 0) {
        return;
    }
    CMatrixScene *control = FirstColorControl();
    if (!control) {
        return server->SendColor();  // clients show at once what they ask for, and nothing came of it
    }
    const QColor chosen(color.r, color.g, color.b);
    CProject &project = *GetProject();
    if (color.on) {  // else it is black with some clients
        scenes->Panel().SetControlColor(*control, chosen);
        project.choices.SetLiveColor(*control, chosen);
    }
    // After the colour, so that a scene that is switched on here already has the new one.
    project.playback.SwitchScene(project.content.scenes.IndexOf(control), color.on);
    // Read back from the project after the change, so that the next tick finds nothing new to
    // send.
    toldColor = Color();
}

void CRemoteLink::SetCommand(const SpCommand &command) {
    if (command.area != 0) {
        return;
    }
    // Clients send all members each time; the rounded dimmer that they were told must not change the light.
    const int brightness = command.dim == Command().dim ? Brightness() : BrightnessOf(command.dim);
    // A black-out at full light hides the full value here and sets the master to 0. The next
    // command with the same dimmer and no black-out gets that value from Brightness and puts it
    // back.
    hiddenDimmer = command.blackOut ? std::optional(brightness) : std::nullopt;
    GetProject()->masterDimmer = command.blackOut ? 0 : brightness;
    // Has to be stored before Command is called below, which keeps the told dimmer if it still
    // fits the light.
    toldCommand = command;
    // The mapper has but these two, so the rest has to go off again.
    const SpCommand now = Command();
    if (std::tie(command.white, command.hold, command.speed) != std::tie(now.white, now.hold, now.speed)) {
        server->SendCommands();
    }
}

/// Without a client's black-out.
int CRemoteLink::Brightness() const {
    // With the master at 0, a hidden value wins; without one the light really is at 0.
    const int dimmer = GetProject()->masterDimmer;
    return dimmer == 0 ? hiddenDimmer.value_or(dimmer) : dimmer;
}

void CRemoteLink::RunTimeLine(const SpTimeLine &command) {
    if (TimeLineFace *timeLine = GetMainWnd().timeLine) {
        timeLine->OnRemoteCommand(command);
    }
    if ((command.play || command.go) && !TimeLine().play) {
        server->SendTimeLineState(TimeLine());  // it is locked or has no such marker, but clients show it as playing
    }
}

// --- What clients hear

void CRemoteLink::TimerTick(int) {
    // Read and cleared even without clients, so that old changes don't pile up for the next one.
    const bool hasChanged = std::exchange(GetMapper().state.playStateChanged, false);
    // Once the master is up again the black-out is over. A hidden value left behind would make a
    // later 0 from the mapper's own dimmer look like a client's black-out.
    if (GetProject()->masterDimmer > 0) {
        hiddenDimmer.reset();
    }
    if (!HasClients()) {
        return;
    }
    if (hasChanged) {
        server->SendList();
    }
    // Command still sees the old told value here, as it is called before the exchange.
    if (const SpCommand command = Command(); !IsSame(std::exchange(toldCommand, command), command)) {
        server->SendCommands();
    }
    if (const SpColor color = Color(); !IsSame(std::exchange(toldColor, color), color)) {
        server->SendColor();
    }
}

void CRemoteLink::SceneState(CMatrixScene &scene, bool on) {
    if (HasClients()) {
        // The same numbers as in the list from Scenes, counted from 1.
        server->SendSceneState(GetProject()->content.scenes.IndexOf(&scene) + 1, 0, on);
    }
}

void CRemoteLink::TriggerButtonState(int index, bool on) {
    if (HasClients()) {
        server->SendTriggerState(index + 1, 0, on);
    }
}

void CRemoteLink::TimeLineState(const SpTimeLine &state) {
    // During a request RunTimeLine itself tells the clients if nothing started.
    if (HasClients() && !isAnswering) {
        server->SendTimeLineState(state);
    }
}

QVector<SpScene> CRemoteLink::Scenes() {
    const OwnedList<CMatrixScene> &list = GetProject()->content.scenes;
    QVector<SpScene> told = List(list, [&list](int i) { return IsOn(*list.At(i)); });
    for (SpScene &scene : told) {
        if (scene.name.isEmpty() && list.At(scene.id - 1)->IsColorControl()) {
            scene.name = Translate(Text::Color);  // here its wheel is name enough
        }
    }
    return told;
}

QVector<SpScene> CRemoteLink::Triggers() {
    return List(GetProject()->content.triggerButtons, [this](int i) { return buttons->IsFlashing(i); });
}

SpColor CRemoteLink::Color() {
    SpColor color;
    const CMatrixScene *control = FirstColorControl();
    // Without a colour control, or if its first layer is no colour effect, the default colour goes
    // out.
    if (const auto *layer = control ? dynamic_cast<const CColorEffect *>(control->layers.First()) : nullptr) {
        layer->color.getRgb(&color.r, &color.g, &color.b);
        color.on = IsOn(*control);
    }
    return color;
}

SpCommand CRemoteLink::Command() {
    SpCommand command;
    command.blackOut = hiddenDimmer && GetProject()->masterDimmer == 0;  // the mapper's own dimmer ends it
    // A told dimmer of 80 stays 80 at full light, where the calculation would give 50 and move the
    // client's fader. Any other brightness is rounded to the nearest step, as half of the full
    // intensity is added before dividing: half light gives 25.
    const int brightness = Brightness();
    command.dim = BrightnessOf(toldCommand.dim) == brightness
                      ? toldCommand.dim  // a client's fader stays where it was put
                      : (brightness * kNeutralDimmer + kFullIntensity / 2) / kFullIntensity;
    return command;
}

SpTimeLine CRemoteLink::TimeLine() {
    return GetMainWnd().timeLine ? GetMainWnd().timeLine->RemoteState() : SpTimeLine();
}
