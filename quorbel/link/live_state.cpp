#include "quorbel/link/live_state.h"

#include <algorithm>

#include "common/files/json_node.h"
#include "quorbel/link/panel_link.h"

namespace {

constexpr int kNoArea = -2;

JsonNode Object(std::initializer_list<JsonNode> members, const QByteArray &name = {}) {
    JsonNode object(JsonNode::Object);
    object.SetName(name);
    for (const JsonNode &member : members) {
        object.AppendChild(member);
    }
    return object;
}

int AreaOf(const QJsonObject &scene) {
    const int area = scene["a"].toInt(kNoArea);
    return area < 0 ? kNoArea : area;
}

/// Calls use(area, button) for the scenes and programmes of a state or a list.
template <class Use>
void ForEachButton(const QJsonObject &content, Use use) {
    for (const QJsonValue &entry : content["scn"]["content"].toArray()) {
        use(AreaOf(entry.toObject()), ReadSpScene(entry.toObject()));
    }
    for (const QJsonValue &entry : content["prg"]["content"].toArray()) {
        use(CLiveState::kPrograms, ReadSpScene(entry.toObject()));
    }
}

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

/// The same buttons once more stay where the user has moved them.
void KeepPlaces(const SceneList &former, SceneList &list) {
    const auto isSame = [](const SceneEntry &a, const SceneEntry &b) { return a.id == b.id && a.name == b.name; };
    if (std::equal(former.begin(), former.end(), list.begin(), list.end(), isSame)) {
        for (int i = 0; i < list.size(); ++i) {
            list[i].slot = former[i].slot;
        }
    }
}

}  // namespace

CLiveState::CLiveState(CPanelLink &panelLink) : link(panelLink) {
    connect(&link, &CPanelLink::received, this, &CLiveState::Receive);
}

int CLiveState::AreaCount() const {
    int count = kAreas;
    while (count > 0 && Buttons(count - 1).isEmpty()) {
        count--;
    }
    return count;
}

SceneList *CLiveState::List(int area) {
    return area >= kPrograms && area < kAreas ? &lists[size_t(area - kPrograms)] : nullptr;
}

// --- What the desk tells

void CLiveState::Receive(const SpMessage &message) {
    const QJsonObject &content = message.content;
    switch (message.kind) {
        case SpKind::State:
            return ReadState(content);
        case SpKind::List:
            return ReadStateUpdate(content);
        case SpKind::Scene:
        case SpKind::Trigger: {
            const SpScene button = ReadSpScene(content);
            return SetActive(message.kind == SpKind::Scene ? AreaOf(content) : kPrograms, button.id, button.on);
        }
        case SpKind::Color:
            color = ReadSpColor(content);
            return emit colorReceived();
        case SpKind::Command:
            commands = ReadSpCommand(content);
            return emit commandsChanged();
        default:
            return;
    }
}

void CLiveState::ReadState(const QJsonObject &content) {
    const auto former = std::exchange(lists, {});
    ignoreNextUpdate = false;
    ForEachButton(content, [this](int area, const SpScene &button) {
        if (SceneList *list = List(area)) {
            list->append({button.name, button.id, list->size(), button.on});
        }
    });
    for (size_t i = 0; i < lists.size(); ++i) {
        KeepPlaces(former[i], lists[i]);
    }
    if (const QJsonValue told = content["clr"]["content"]; told.isObject()) {
        color = ReadSpColor(told.toObject());
    }
    if (const QJsonValue told = content["cmd"]["content"]; told.isObject()) {
        commands = ReadSpCommand(told.toObject());
    }
    emit listsReplaced();
    emit colorReceived();
    emit commandsChanged();
}

/// It has no names.
void CLiveState::ReadStateUpdate(const QJsonObject &content) {
    if (std::exchange(ignoreNextUpdate, false)) {
        return;
    }
    ForEachButton(content, [this](int area, const SpScene &button) {
        if (SceneEntry *entry = FindId(List(area), button.id)) {
            entry->active = button.on;
        }
    });
    emit buttonsChanged();
}

void CLiveState::SetActive(int area, int id, bool on) {
    if (on) {
        ReleaseLiveCommands();
    }
    SceneEntry *entry = FindId(List(area), id);
    if (!entry) {
        return;
    }
    if (on && area != kPrograms) {
        for (SceneEntry &other : *List(area)) {
            other.active = false;
        }
    }
    entry->active = on;
    emit buttonsChanged();
}

/// As a device does by itself when a scene starts. A program keeps them, and says so right afterwards.
void CLiveState::ReleaseLiveCommands() {
    color.on = commands.blackOut = commands.white = commands.hold = false;
    emit colorReleased();
    emit commandsChanged();
}

// --- What the user does

void CLiveState::Switch(int area, int id, bool on) {
    const bool isSent = area == kPrograms ? link.Queue(SpKind::Trigger, Object({{"id", id}, {"s", on}}))
                                          : link.Queue(SpKind::Scene, Object({{"id", id}, {"a", area}, {"s", on}}));
    if (isSent) {
        SetActive(area, id, on);
        ignoreNextUpdate = true;
    }
}

void CLiveState::MoveButton(int area, int id, int slot) {
    SceneEntry *moved = FindId(List(area), id);
    if (!moved) {
        return;
    }
    if (SceneEntry *other = Find(List(area), [slot](const SceneEntry &entry) { return entry.slot == slot; })) {
        other->slot = moved->slot;
    }
    moved->slot = slot;
    emit buttonsChanged();
}

void CLiveState::SetColor(const Rgbw &levels, bool on) {
    const Rgbw sent = on ? levels : Rgbw{0, 0, 0, 0};
    const SpColor wanted{sent.red, sent.green, sent.blue, sent.white, color.rgbw, on};
    if (link.Queue(SpKind::Color,
                   Object({Object({{"r", wanted.r}, {"g", wanted.g}, {"b", wanted.b}, {"w", wanted.w}}, "color"),
                           {"rgbw", wanted.rgbw},
                           {"s", on}}))) {
        color = wanted;
    } else {
        emit colorReceived();  // the control goes back
    }
}

void CLiveState::SetBlackOut(bool on) {
    SpCommand wanted = commands;
    wanted.blackOut = on;
    wanted.white = wanted.white && !on;
    Set(wanted);
}

void CLiveState::SetFullWhite(bool on) {
    SpCommand wanted = commands;
    wanted.white = on;
    wanted.blackOut = wanted.blackOut && !on;
    Set(wanted);
}

void CLiveState::SetPause(bool on) {
    SpCommand wanted = commands;
    wanted.hold = on;
    Set(wanted);
}

void CLiveState::SetDimmer(int percent) {
    SpCommand wanted = commands;
    wanted.dim = percent;
    Set(wanted);
}

void CLiveState::SetSpeed(int percent) {
    SpCommand wanted = commands;
    wanted.speed = percent;
    Set(wanted);
}

void CLiveState::Next() {
    if (!SendCommands(commands, true)) {
        return;
    }
    SceneList &first = *List(0);
    if (SceneEntry *playing = Find(&first, [](const SceneEntry &entry) { return entry.active; })) {
        playing->active = false;
        (playing == &first.last() ? first.first() : playing[1]).active = true;
        emit buttonsChanged();
    }
}

void CLiveState::Set(const SpCommand &wanted) {
    if (SendCommands(wanted)) {
        commands = wanted;
    }
    emit commandsChanged();
}

/// "next" and "prev" are deeds, not states: one that another client has sent is never sent again.
bool CLiveState::SendCommands(const SpCommand &wanted, bool next) {
    return link.Queue(SpKind::Command, Object({{"bo", wanted.blackOut},
                                               {"next", next},
                                               {"prev", false},
                                               {"white", wanted.white},
                                               {"hold", wanted.hold},
                                               {"dim", wanted.dim},
                                               {"speed", wanted.speed}}));
}
