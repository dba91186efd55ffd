/*
 * Holds the buttons, colour and commands in two faces: view.told for what the server has said and
 * view.shown for what the panel displays. Messages from the link come in through Receive, which
 * hands a whole state to ReadState, a list without names to ReadStateUpdate, and single changes to
 * SetActive or view.Report. The user's deeds are first queued in the link and change view.shown
 * only when it has accepted them, so a loss of the link can undo them through TakeBack. A whole
 * state sets both faces alike again, but is passed over while the same buttons stand and a deed of
 * the user is still under way.
 */
#include "quorbel/link/live_state.h"

#include <QHash>
#include <algorithm>

#include "common/files/json_node.h"
#include "quorbel/link/panel_link.h"

namespace {

// Below kPrograms, so that Face::List finds no list for it.
constexpr int kNoArea = -2;
constexpr int kOwnArea = 0;     // whose colour and commands the panel has
constexpr int kWholeArea = 0;   // as the id of a scene that ends
constexpr int kGlanceMs = 500;  // from reading a button to pressing it

JsonNode Object(std::initializer_list<JsonNode> members, const QByteArray &name = {}) {
    JsonNode object(JsonNode::Object);
    object.SetName(name);
    for (const JsonNode &member : members) {
        object.AppendChild(member);
    }
    return object;
}

// A missing area and a negative one both become kNoArea. Passed on as it is, a -1 from the network
// would mean the programmes.
int AreaOf(const QJsonObject &scene) {
    const int area = scene["a"].toInt(kNoArea);
    return area < 0 ? kNoArea : area;
}

/// Calls use(area, button) for the scenes and programmes of a state or a list.
template <class Use>
void ForEachButton(const QJsonObject &content, Use use) {
    // A part that the message lacks reads as an empty array, so content with scenes alone or
    // programmes alone will do.
    for (const QJsonValue &entry : content["scn"]["content"].toArray()) {
        use(AreaOf(entry.toObject()), ReadSpScene(entry.toObject()));
    }
    for (const QJsonValue &entry : content["prg"]["content"].toArray()) {
        use(CLiveState::kPrograms, ReadSpScene(entry.toObject()));
    }
}

// The pointer leads into the list itself and holds only until that list is changed in length or
// replaced. The non-const begin() detaches a QVector from its copies, so writing through the
// pointer leaves the other face alone.
template <class Matches>
SceneEntry *Find(SceneList *list, Matches matches) {
    if (!list) {
        return nullptr;
    }
    const auto found = std::find_if(list->begin(), list->end(), matches);
    return found == list->end() ? nullptr : &*found;
}

SceneEntry *FindId(SceneList *list, int id) {
    // Programs number their buttons by place, which spares long lists the search.
    if (list && id >= 1 && id <= list->size() && list->at(id - 1).id == id) {
        return &(*list)[id - 1];
    }
    return Find(list, [id](const SceneEntry &entry) { return entry.id == id; });
}

/// The same buttons once more stay where the user has moved them. False when they are others.
bool KeepPlaces(const SceneList &former, SceneList &list) {
    const auto isSame = [](const SceneEntry &a, const SceneEntry &b) { return a.id == b.id && a.name == b.name; };
    // Lists of different length are unequal here too, so the loop below can index both. The active
    // flags don't count: a scene that has started doesn't make other buttons.
    if (!std::equal(former.begin(), former.end(), list.begin(), list.end(), isSame)) {
        return false;
    }
    for (int i = 0; i < list.size(); ++i) {
        list[i].slot = former[i].slot;
        list[i].sinceOther = former[i].sinceOther;
    }
    return true;
}

/// For taps that mean the button that was there until now.
void MarkNewcomers(const SceneList &former, SceneList &list) {
    // The pointers lead into `former`, which must stay unchanged until the loop below is done.
    QHash<int, const SceneEntry *> places;
    for (const SceneEntry &entry : former) {
        places.insert(entry.slot, &entry);
    }
    for (SceneEntry &entry : list) {
        const SceneEntry *before = places.value(entry.slot);
        // The name decides, not the id: a button that was only renumbered stays pressable, and a
        // wait that already runs goes on instead of starting afresh. A cell that was empty starts
        // none.
        if (before && before->name == entry.name) {
            entry.sinceOther = before->sinceOther;
        } else if (before) {
            entry.sinceOther.start();
        }
    }
}

}  // namespace

CLiveState::CLiveState(CPanelLink &panelLink) : link(panelLink) {
    connect(&link, &CPanelLink::received, this, &CLiveState::Receive);
    // The link reports its status often while it is down, so TakeBack may run many times in a row.
    connect(&link, &CPanelLink::statusChanged, this, [this] {
        if (!link.IsConnected()) {
            TakeBack();
        }
    });
}

// Empty areas between used ones count: with scenes in areas 0 and 2 alone the answer is 3, without
// any scene 0.
int CLiveState::AreaCount() const {
    int count = kAreas;
    while (count > 0 && Buttons(count - 1).isEmpty()) {
        count--;
    }
    return count;
}

// The programmes' -1 gives index 0 and area 4 gives index 5; -2 and 5 give null.
SceneList *CLiveState::Face::List(int area) {
    return area >= kPrograms && area < kAreas ? &lists[size_t(area - kPrograms)] : nullptr;
}

void CLiveState::Face::SetActive(int area, int id, bool on) {
    if (area >= 0 && id == kWholeArea && !on && List(area)) {
        for (SceneEntry &scene : *List(area)) {
            scene.active = false;
        }
        return;
    }
    // An unknown id leaves before anything is cleared, so the scene that was active stays so.
    SceneEntry *entry = FindId(List(area), id);
    if (!entry) {
        return;
    }
    // This clears the wanted entry as well, so its own flag has to be set afterwards.
    if (on && area != kPrograms) {
        for (SceneEntry &other : *List(area)) {
            other.active = false;
        }
    }
    entry->active = on;
}

// --- What the desk tells

void CLiveState::Receive(const SpMessage &message) {
    const QJsonObject &content = message.content;
    // A colour or command without "a" reads as area 0 and is taken, unlike a scene without one,
    // which AreaOf sends nowhere.
    const bool isLive = message.kind == SpKind::Color || message.kind == SpKind::Command;
    if (isLive && content["a"].toInt() != kOwnArea) {
        return;
    }
    switch (message.kind) {
        case SpKind::State:
            return ReadState(content);
        case SpKind::List:
            return ReadStateUpdate(content);
        case SpKind::Scene:
        case SpKind::Trigger: {
            const SpScene button = ReadSpScene(content);
            return SetActive(message.kind == SpKind::Scene ? AreaOf(content) : kPrograms, button.id, button.on, true);
        }
        case SpKind::Color:
            view.Report([color = ReadSpColor(content)](Face &face) { face.color = color; });
            return emit colorReceived();
        case SpKind::Command:
            view.Report([commands = ReadSpCommand(content)](Face &face) { face.commands = commands; });
            return emit commandsChanged();
        default:
            return;
    }
}

void CLiveState::ReadState(const QJsonObject &content) {
    // Taken from what is shown, for there the user's moves are. Colour and commands start from it
    // too and stay when the message has none.
    const Face former = view.shown;
    Face face = former;
    face.lists = {};
    ForEachButton(content, [&face](int area, const SpScene &button) {
        if (SceneList *list = face.List(area)) {
            // The cell is at first the place within its own area: the third scene of an area gets
            // slot 2. KeepPlaces may replace it.
            list->append({button.name, button.id, list->size(), button.on});
        }
    });
    bool areSame = true;
    for (size_t i = 0; i < face.lists.size(); ++i) {
        // Each area is compared by itself, so the buttons of unchanged areas stay where they were
        // moved even when another area has new ones.
        if (!KeepPlaces(former.lists[i], face.lists[i])) {
            MarkNewcomers(former.lists[i], face.lists[i]);
            areSame = false;
        }
    }
    const QJsonValue commands = content["cmd"]["content"];
    // This has to come before IsAhead is asked: a withdrawn command is no longer pending, and the
    // state may then be taken at once.
    if (commands.isObject() &&
        IsSpCommandOutdated(former.commands, view.told.commands, ReadSpCommand(commands.toObject()))) {
        link.WithdrawCommand();
    }
    // Taken now, it could undo on the panel what the user has just done. With other buttons it is
    // taken all the same, as the old ones are gone.
    if (areSame && link.IsAhead()) {
        return;  // the next one comes soon
    }
    ignoreNextUpdate = false;
    if (const QJsonValue told = content["clr"]["content"]; told.isObject()) {
        const SpColor color = ReadSpColor(told.toObject());
        // A device forgets the colour that a scene has ended. The user may want to go on with it.
        const bool isOff = !color.on && !face.color.on && color.rgbw == face.color.rgbw;
        // Example: red 200 was shown when a scene ended it, which cleared only `on`. The device
        // now tells off with red 0 and the same rgbw, and the 200 stays.
        face.color = areSame && link.IsDevice() && isOff ? face.color : color;
    }
    if (commands.isObject()) {
        face.commands = ReadSpCommand(commands.toObject());
    }
    view = {face, face};
    if (areSame) {
        emit buttonsChanged();
    } else {
        link.WithdrawPress();  // it meant a button of the old lists
        emit listsReplaced();
    }
    // Told the same once more, the wheel would forget the hue of a black.
    if (!areSame || SpColorContent(face.color) != SpColorContent(former.color)) {
        emit colorReceived();
    }
    emit commandsChanged();
}

/// It has no names.
void CLiveState::ReadStateUpdate(const QJsonObject &content) {
    const auto read = [&content](Face &face) {
        ForEachButton(content, [&face](int area, const SpScene &button) {
            if (SceneEntry *entry = FindId(face.List(area), button.id)) {
                entry->active = button.on;
            }
        });
    };
    // The told face gets each update, the shown one misses the first after a press. If scene 3 was
    // just pressed and a list still has it off, the button stays lit; the list after that counts
    // again.
    read(view.told);
    if (!std::exchange(ignoreNextUpdate, false)) {
        read(view.shown);
        emit buttonsChanged();
    }
}

void CLiveState::TakeBack() {
    // Kept before the step back, because Color() refers to the shown face, which changes with it.
    const QByteArray color = SpColorContent(Color());
    view.TakeBack();
    ignoreNextUpdate = false;
    emit buttonsChanged();
    emit commandsChanged();
    if (SpColorContent(Color()) != color) {
        emit colorReceived();
    }
}

void CLiveState::SetActive(int area, int id, bool on, bool isTold) {
    // A device does so by itself when a scene starts there; programs keep them.
    const bool releases = on && link.IsDevice() && (area == kOwnArea || area == kPrograms);
    const auto change = [=](Face &face) {
        face.SetActive(area, id, on);
        if (releases) {
            // Only the switches go off. The levels of the colour, the dimmer and the speed stay as
            // they were.
            face.color.on = face.commands.blackOut = face.commands.white = face.commands.hold = false;
        }
    };
    // A wish of the user leaves the told face as it is, which gives TakeBack something to return
    // to.
    isTold ? view.Report(change) : change(view.shown);
    if (releases && isTold && !link.IsAhead()) {
        link.RequestState();  // the dimmer and the speed may be others, too
    }
    if (releases) {
        emit colorReleased();
        emit commandsChanged();
    }
    emit buttonsChanged();
}

// --- What the user does

void CLiveState::Switch(int area, int id, bool on) {
    const SceneEntry *entry = FindId(view.shown.List(area), id);
    // A timer that was never started is invalid and blocks nothing. A tap 300 ms after the change
    // is dropped, one after 600 ms is sent.
    if (!entry || (entry->sinceOther.isValid() && !entry->sinceOther.hasExpired(kGlanceMs))) {
        return;
    }
    JsonNode content =
        area == kPrograms ? Object({{"id", id}, {"s", on}}) : Object({{"id", id}, {"a", area}, {"s", on}});
    if (!link.IsDevice()) {  // programs number by places: another button may stand there by now
        content.AppendChild({"n", entry->name.toUtf8(), false});
    }
    // Without a link Queue refuses, and the button stays as it was.
    if (link.Queue(area == kPrograms ? SpKind::Trigger : SpKind::Scene, content)) {
        SetActive(area, id, on, false);
        ignoreNextUpdate = true;
    }
}

void CLiveState::MoveButton(int area, int id, int slot) {
    // Goes through Report like news from the desk: a move is never sent, so a lost link must not
    // undo it.
    view.Report([=](Face &face) {
        SceneEntry *moved = FindId(face.List(area), id);
        if (!moved) {
            return;
        }
        // The other button gets the old cell before it is overwritten: moving from 2 to 5 puts the
        // one in 5 into 2. With nobody there, the button just moves.
        if (SceneEntry *other = Find(face.List(area), [slot](const SceneEntry &entry) { return entry.slot == slot; })) {
            other->slot = moved->slot;
        }
        moved->slot = slot;
    });
    emit buttonsChanged();
}

void CLiveState::SetColor(const Rgbw &levels, bool on) {
    // Switching off sends zeros whatever the levels are, while rgbw keeps its shown value.
    const Rgbw sent = on ? levels : Rgbw{0, 0, 0, 0};
    const SpColor wanted{sent.red, sent.green, sent.blue, sent.white, Color().rgbw, on};
    if (link.Queue(SpKind::Color,
                   Object({Object({{"r", wanted.r}, {"g", wanted.g}, {"b", wanted.b}, {"w", wanted.w}}, "color"),
                           {"rgbw", wanted.rgbw},
                           {"s", on}}))) {
        view.shown.color = wanted;
    } else {
        emit colorReceived();  // the control goes back
    }
}

void CLiveState::SetBlackOut(bool on) {
    SpCommand wanted = Commands();
    wanted.blackOut = on;
    // Blackout and full white exclude each other: switching one on ends the other, switching it
    // off leaves the other alone.
    wanted.white = wanted.white && !on;
    Set(wanted);
}

void CLiveState::SetFullWhite(bool on) {
    SpCommand wanted = Commands();
    wanted.white = on;
    wanted.blackOut = wanted.blackOut && !on;
    Set(wanted);
}

void CLiveState::SetPause(bool on) {
    SpCommand wanted = Commands();
    wanted.hold = on;
    Set(wanted);
}

void CLiveState::SetDimmer(int percent) {
    SpCommand wanted = Commands();
    wanted.dim = percent;
    Set(wanted);
}

void CLiveState::SetSpeed(int percent) {
    SpCommand wanted = Commands();
    wanted.speed = percent;
    Set(wanted);
}

void CLiveState::Next() {
    if (!SendCommands(Commands(), true)) {
        return;
    }
    SceneList &first = *view.shown.List(0);
    // A guess at what the desk will do, by the order of the list and not by the cells: after the
    // last scene comes the first. Without an active scene nothing moves.
    if (SceneEntry *playing = Find(&first, [](const SceneEntry &entry) { return entry.active; })) {
        // Cleared before the next is set, since with a single scene both are the same entry.
        playing->active = false;
        (playing == &first.last() ? first.first() : playing[1]).active = true;
        emit buttonsChanged();
    }
}

// The signal comes even when the link has refused, so that a control returns to the value that
// still holds.
void CLiveState::Set(const SpCommand &wanted) {
    if (SendCommands(wanted)) {
        view.shown.commands = wanted;
    }
    emit commandsChanged();
}

/// "next" and "prev" are deeds, not states: one that another client has sent is never sent again.
bool CLiveState::SendCommands(const SpCommand &wanted, bool next) {
    // The whole set goes out each time. Since Set starts from the shown values, a blackout that
    // replaces an unsent dimmer change to 40 still carries the 40.
    return link.Queue(SpKind::Command, Object({{"bo", wanted.blackOut},
                                               {"next", next},
                                               {"prev", false},
                                               {"white", wanted.white},
                                               {"hold", wanted.hold},
                                               {"dim", wanted.dim},
                                               {"speed", wanted.speed}}));
}
