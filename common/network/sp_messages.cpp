/*
 * Turns datagrams of the remote-control protocol into structs, and structs into JSON text.
 * ReadSpMessage takes a datagram apart, and the other readers then pick their struct out of its
 * content; instead of reporting errors they use start values, limit numbers or leave entries out.
 * The writers nest SpMember, SpObject and SpText in each other, and SpPieces cuts a finished
 * message into datagrams.
 */
#include "common/network/sp_messages.h"

#include <QJsonDocument>
#include <QSet>
#include <algorithm>

#include "common/base/universe.h"

namespace {

/// Whether an object names a member again whose value was an object or a list. Qt's parser never frees that value, so
/// a stream of such messages would fill the memory. An escape in a name could hide one, and no peer writes it.
bool ReplacesMembers(const QByteArray &json) {
    const QByteArray blanks(" \t\r\n");
    const auto skipBlanks = [&](int at) {
        while (at < json.size() && blanks.contains(json[at])) {
            at++;
        }
        return at;
    };
    // One set of names per open object or list, the innermost last; only names whose value was an
    // object or a list go in. So {"a":1,"a":2} passes, but {"a":{},"a":1} is refused at the second
    // name, whatever its value.
    QVector<QSet<QByteArray>> open;
    for (int i = 0; i < json.size(); ++i) {
        if (json[i] == '{' || json[i] == '[') {
            open.append(QSet<QByteArray>());
        } else if ((json[i] == '}' || json[i] == ']') && !open.isEmpty()) {
            open.removeLast();
        } else if (json[i] == '"') {
            const int start = i + 1;
            for (i = start; i < json.size() && json[i] != '"'; ++i) {
                // Skips the letter after a backslash too, so that an escaped quote doesn't end the
                // string.
                i += json[i] == '\\';
            }
            const int colon = skipBlanks(i + 1);
            if (open.isEmpty() || colon >= json.size() || json[colon] != ':') {
                continue;
            }
            const QByteArray name = json.mid(start, i - start);
            if (name.contains('\\') || open.last().contains(name)) {
                return true;
            }
            const QByteArray value = json.mid(skipBlanks(colon + 1), 1);
            if (value == "{" || value == "[") {
                open.last().insert(name);
            }
        }
    }
    return false;
}

}  // namespace

// Only what comes before the first zero byte counts; without one, indexOf gives -1, which mid
// takes for the whole rest. Text that Qt can't parse gives the kind None, like a refused one.
// Numbers that SpKind doesn't name are kept, so a switch over the kind needs a default.
SpMessage ReadSpMessage(const QByteArray &datagram) {
    // Interfaces cut long names, maybe within a letter, and Qt refuses a text with half a letter.
    const QByteArray json = QString::fromUtf8(datagram.mid(0, datagram.indexOf('\0'))).toUtf8();
    if (ReplacesMembers(json)) {
        return {};
    }
    const QJsonObject object = QJsonDocument::fromJson(json).object();
    SpMessage message;
    message.kind = SpKind(object["typ"].toInt());
    message.hasContent = object["content"].isObject();
    message.content = object["content"].toObject();
    message.entries = object["content"].toArray();
    return message;
}

namespace {

// `missing` stands in for whatever is no number. Reading a double keeps fractions, which toInt
// would replace by its default: 99.7 becomes 99. The limits come before the cast, as a huge number
// wouldn't fit an int: with 255 as the highest, 1e12 becomes 255.
int Limited(const QJsonValue &value, int missing, int highest) {
    return int(std::clamp(value.toDouble(missing), 0.0, double(highest)));
}

}  // namespace

SpScene ReadSpScene(const QJsonObject &content) {
    SpScene scene;
    scene.name = content["n"].toString();
    scene.id = std::max(content["id"].toInt(), 0);  // they count from 1; receivers take that off
    scene.area = content["a"].toInt();
    scene.l = content["l"].toInt();
    scene.on = content["s"].toBool();
    if (content["dim"].isDouble()) {
        scene.dim = Limited(content["dim"], 50, 100);
    }
    if (content["speed"].isDouble()) {
        scene.speed = Limited(content["speed"], 50, 100);
    }
    return scene;
}

SpColor ReadSpColor(const QJsonObject &content) {
    const QJsonObject parts = content["color"].toObject();
    SpColor color;
    color.r = Limited(parts["r"], 255, 255);
    color.g = Limited(parts["g"], 255, 255);
    color.b = Limited(parts["b"], 255, 255);
    color.w = Limited(parts["w"], 255, 255);
    color.rgbw = content["rgbw"].toBool();
    color.on = content["s"].toBool();
    color.area = content["a"].toInt();
    return color;
}

SpCommand ReadSpCommand(const QJsonObject &content) {
    SpCommand command;
    command.blackOut = content["bo"].toBool();
    command.next = content["next"].toBool();
    command.prev = content["prev"].toBool();
    command.white = content["white"].toBool();
    command.hold = content["hold"].toBool();
    command.dim = Limited(content["dim"], 50, 100);
    command.speed = Limited(content["speed"], 50, 100);
    command.area = content["a"].toInt();
    return command;
}

bool IsSpCommandOutdated(const SpCommand &wanted, const SpCommand &told, const SpCommand &present) {
    const auto isOneOutdated = [&](auto... values) {
        // For each value: left as told by the user, but different at present. With dim told as 50,
        // a command for dim 50 and speed 70 is outdated once dim stands at 80; one for dim 60
        // isn't. Taps such as `next`, and the area, aren't compared.
        return ((wanted.*values == told.*values && present.*values != told.*values) || ...);
    };
    return isOneOutdated(&SpCommand::blackOut, &SpCommand::white, &SpCommand::hold, &SpCommand::dim, &SpCommand::speed);
}

SpTimeLine ReadSpTimeLine(const QJsonObject &content) {
    SpTimeLine timeLine;
    timeLine.play = content["play"].toBool();
    timeLine.pause = content["pause"].toBool();
    timeLine.stop = content["stop"].toBool();
    timeLine.go = content["go"].toBool();
    timeLine.prev = content["prev"].toBool();
    timeLine.next = content["next"].toBool();
    return timeLine;
}

namespace {

/// The members of a state are messages themselves, with one entry or a list of them as their content.
template <class Entry>
QVector<Entry> ReadEntries(const QJsonValue &member, Entry (*read)(const QJsonObject &)) {
    const QJsonValue content = member["content"];
    QVector<Entry> entries;
    // A lone object is treated as a list of one; entries that are no objects are left out, and
    // anything else gives an empty list.
    for (const QJsonValue &entry : content.isObject() ? QJsonArray{content} : content.toArray()) {
        if (entry.isObject()) {
            entries.append(read(entry.toObject()));
        }
    }
    return entries;
}

// Compares neighbours: within a page each number is one higher, and a later page starts at 1.
// Written as page/number, 0/1, 0/2, 2/1 passes, as a page may be empty; 0/1, 0/3 and a doubled
// 0/2, 0/2 don't. The first entry isn't checked here.
bool IsNumberedByPlace(const QVector<SpScene> &list) {
    const auto isGap = [](const SpScene &before, const SpScene &entry) {
        return entry.area == before.area ? qint64(entry.id) - before.id != 1
                                         : entry.area < before.area || entry.id != 1;
    };
    return std::adjacent_find(list.begin(), list.end(), isGap) == list.end();
}

// Drops an entry whose universe is negative or whose channel isn't a whole number from 0 to
// kUniverseChannels - 1; toInt(-1) makes a missing one fail too. The level is limited instead: 300
// becomes 255.
void Append(QVector<SpChannel> &channels, int universe, const QJsonValue &channel, const QJsonValue &level,
            const QJsonValue &held) {
    const int number = channel.toInt(-1);
    if (universe >= 0 && number >= 0 && number < kUniverseChannels) {
        channels.append({universe, number, Limited(level, 0, 255), held.toBool()});
    }
}

}  // namespace

// The server writes the scenes before the triggers, so a lost piece that held the seam runs both
// lists together, and the trigger member is missing. A first trigger above 1 shows that entries
// before it are lost.
bool SpState::IsWhole() const {
    return hasTriggerList && IsNumberedByPlace(scenes) && IsNumberedByPlace(triggers) &&
           (triggers.isEmpty() || triggers.first().id <= 1);
}

SpState ReadSpState(const QJsonObject &content) {
    const auto either = [&content](const char *first, const char *second) {
        return content[content.contains(first) ? first : second];
    };
    SpState state;
    state.scenes = ReadEntries(content["scn"], ReadSpScene);
    state.triggers = ReadEntries(either("trg", "prg"), ReadSpScene);
    // Asks for the member and not for entries, as a program may have no triggers at all.
    state.hasTriggerList = either("trg", "prg").isObject();
    state.colors = ReadEntries(either("clrlist", "clr"), ReadSpColor);
    state.commands = ReadEntries(either("cmdlist", "cmd"), ReadSpCommand);
    return state;
}

SpAnnouncement ReadSpAnnouncement(const QJsonObject &content) {
    return {content["serial"].toString(), content["name"].toString(), content["msstate"].toBool(),
            content["signal"].toBool()};
}

int ReadSpUniverse(const QJsonObject &content) {
    return content["universe"].toInt(-1);
}

QVector<SpChannel> ReadSpChannel(const QJsonObject &content) {
    QVector<SpChannel> channels;
    Append(channels, content["univ"].toInt(-1), content["chan"], content["level"], content["s"]);
    return channels;
}

QVector<SpChannel> ReadSpChannels(const QJsonObject &content) {
    QVector<SpChannel> channels;
    const int universe = ReadSpUniverse(content);
    for (const QJsonValue &entry : content["channels"].toArray()) {
        Append(channels, universe, entry["c"], entry["l"], entry["s"]);
    }
    return channels;
}

// `content` goes in unchecked; empty text leaves the member out, so a bare ping is {"typ":1}.
QByteArray SpText(SpKind kind, const QByteArray &content) {
    const QByteArray head = "{\"typ\":" + QByteArray::number(int(kind));
    return content.isEmpty() ? head + "}" : head + ",\"content\":" + content + "}";
}

QByteArray SpString(const QString &text) {
    QByteArray quoted = "\"";
    for (const char letter : text.toUtf8()) {
        // Where char is signed, the bytes of letters beyond ASCII are negative and would pass for
        // control characters; as quint8 they are 0x80 or more and go out unchanged.
        const quint8 code = quint8(letter);
        if (letter == '"' || letter == '\\') {
            quoted += '\\';
            quoted += letter;
        } else if (code < 0x20 || code == 0x7F || letter == '{' || letter == '}') {
            quoted += "\\u00" + QByteArray(1, letter).toHex().toUpper();
        } else {
            quoted += letter;
        }
    }
    return quoted + "\"";
}

namespace {

QByteArray JsonMember(const char *name, const QByteArray &json) {
    return QByteArray("\"") + name + "\":" + json;
}

}  // namespace

QByteArray SpMember(const char *name, int value) {
    return JsonMember(name, QByteArray::number(value));
}

// A string literal as value would come here, since a pointer turns into a bool sooner than into a
// QString: texts must be given as QString.
QByteArray SpMember(const char *name, bool value) {
    return JsonMember(name, value ? "true" : "false");
}

QByteArray SpMember(const char *name, const QString &text) {
    return JsonMember(name, SpString(text));
}

QByteArray SpObject(const QByteArrayList &members) {
    return "{" + members.join(',') + "}";
}

QByteArray SpSceneContent(const SpScene &scene, bool withName) {
    QByteArrayList members;
    if (withName) {
        members << SpMember("n", scene.name);
    }
    members << SpMember("id", scene.id) << SpMember("a", scene.area);
    if (withName) {
        members << SpMember("l", scene.l);
    }
    return SpObject(members << SpMember("s", scene.on));
}

QByteArray SpColorContent(const SpColor &color) {
    const QByteArray parts =
        SpObject({SpMember("r", color.r), SpMember("g", color.g), SpMember("b", color.b), SpMember("w", color.w)});
    return SpObject(
        {JsonMember("color", parts), SpMember("rgbw", color.rgbw), SpMember("s", color.on), SpMember("a", color.area)});
}

QByteArray SpCommandContent(const SpCommand &command) {
    return SpObject({SpMember("bo", command.blackOut), SpMember("next", command.next), SpMember("prev", command.prev),
                     SpMember("white", command.white), SpMember("hold", command.hold), SpMember("dim", command.dim),
                     SpMember("speed", command.speed), SpMember("a", command.area)});
}

QByteArray SpTimeLineContent(const SpTimeLine &timeLine) {
    return SpObject({SpMember("play", timeLine.play), SpMember("pause", timeLine.pause),
                     SpMember("stop", timeLine.stop), SpMember("go", timeLine.go), SpMember("prev", timeLine.prev),
                     SpMember("next", timeLine.next)});
}

QByteArray SpChannelContent(const SpChannel &channel) {
    return SpObject({SpMember("chan", channel.channel), SpMember("univ", channel.universe),
                     SpMember("level", channel.level), SpMember("s", channel.held)});
}

QByteArray SpChannelsContent(int universe, const QVector<SpChannel> &channels) {
    QByteArrayList entries;
    for (const SpChannel &channel : channels) {
        entries << SpObject(
            {SpMember("c", channel.channel), SpMember("l", channel.level), SpMember("s", channel.held)});
    }
    return SpObject({SpMember("universe", universe), JsonMember("channels", "[" + entries.join(',') + "]")});
}

// Each piece gets the mark, also the only one of a short message; an empty message gives none.
// Text of 2500 bytes without a list goes out as 1000, 1000 and 500 bytes, plus the mark each.
QVector<QByteArray> SpPieces(const QByteArray &message) {
    QVector<QByteArray> pieces;
    for (int from = 0; from < message.size();) {
        int to = std::min(from + kSpPieceBytes, message.size());
        // Finds the last entry that ends within the piece. With its brace at 960 the piece has 961
        // bytes, and the next one begins with the comma, by which a receiver knows a doubled
        // piece. A rest that fits isn't cut.
        const int entryEnd = to < message.size() ? message.lastIndexOf("},{", to - 1) : -1;
        if (entryEnd >= from) {
            to = entryEnd + 1;
        }
        // Clients take a piece that begins with an object for a new message.
        while (to < message.size() && to > from + 1 && message[to] == '{') {
            to--;
        }
        pieces << message.mid(from, to - from) + kSpPieceMark;
        from = to;
    }
    return pieces;
}
