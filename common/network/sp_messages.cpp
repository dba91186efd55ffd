#include "common/network/sp_messages.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <algorithm>

SpMessage ReadSpMessage(const QByteArray &datagram) {
    const QJsonObject object = QJsonDocument::fromJson(datagram.mid(0, datagram.indexOf('\0'))).object();
    SpMessage message;
    message.kind = SpKind(object["typ"].toInt());
    message.hasContent = object["content"].isObject();
    message.content = object["content"].toObject();
    return message;
}

namespace {

int Limited(const QJsonValue &value, int missing, int highest) {
    return int(std::clamp(value.toDouble(missing), 0.0, double(highest)));
}

}  // namespace

SpScene ReadSpScene(const QJsonObject &content) {
    SpScene scene;
    scene.name = content["n"].toString();
    scene.id = content["id"].toInt();
    scene.area = content["a"].toInt();
    scene.l = content["l"].toInt();
    scene.on = content["s"].toBool();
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

void Append(QVector<SpChannel> &channels, int universe, const QJsonValue &channel, const QJsonValue &level,
            const QJsonValue &held) {
    const int number = channel.toInt(-1);
    if (universe >= 0 && number >= 0 && number < 512) {
        channels.append({universe, number, Limited(level, 0, 255), held.toBool()});
    }
}

}  // namespace

QVector<SpChannel> ReadSpChannel(const QJsonObject &content) {
    QVector<SpChannel> channels;
    Append(channels, content["univ"].toInt(-1), content["chan"], content["level"], content["s"]);
    return channels;
}

QVector<SpChannel> ReadSpChannels(const QJsonObject &content) {
    QVector<SpChannel> channels;
    const int universe = content["universe"].toInt(-1);
    for (const QJsonValue &entry : content["channels"].toArray()) {
        Append(channels, universe, entry["c"], entry["l"], entry["s"]);
    }
    return channels;
}

QByteArray SpText(SpKind kind, const QByteArray &content) {
    const QByteArray head = "{\"typ\":" + QByteArray::number(int(kind));
    return content.isEmpty() ? head + "}" : head + ",\"content\":" + content + "}";
}

QByteArray SpString(const QString &text) {
    QByteArray quoted = "\"";
    for (const char letter : text.toUtf8()) {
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

QByteArray Member(const char *name, const QByteArray &value) {
    return QByteArray("\"") + name + "\":" + value;
}

QByteArray Member(const char *name, int value) {
    return Member(name, QByteArray::number(value));
}

QByteArray Member(const char *name, bool value) {
    return Member(name, QByteArray(value ? "true" : "false"));
}

QByteArray Object(const QByteArrayList &members) {
    return "{" + members.join(',') + "}";
}

}  // namespace

QByteArray SpSceneContent(const SpScene &scene, bool withName) {
    QByteArrayList members;
    if (withName) {
        members << Member("n", SpString(scene.name));
    }
    members << Member("id", scene.id) << Member("a", scene.area);
    if (withName) {
        members << Member("l", scene.l);
    }
    return Object(members << Member("s", scene.on));
}

QByteArray SpColorContent(const SpColor &color) {
    const QByteArray parts =
        Object({Member("r", color.r), Member("g", color.g), Member("b", color.b), Member("w", color.w)});
    return Object({Member("color", parts), Member("rgbw", color.rgbw), Member("s", color.on)});
}

QByteArray SpCommandContent(const SpCommand &command) {
    return Object({Member("bo", command.blackOut), Member("next", command.next), Member("prev", command.prev),
                   Member("white", command.white), Member("hold", command.hold), Member("dim", command.dim),
                   Member("speed", command.speed)});
}

QByteArray SpTimeLineContent(const SpTimeLine &timeLine) {
    return Object({Member("play", timeLine.play), Member("pause", timeLine.pause), Member("stop", timeLine.stop),
                   Member("go", timeLine.go), Member("prev", timeLine.prev), Member("next", timeLine.next)});
}

QByteArray SpChannelsContent(int universe, const QVector<SpChannel> &channels) {
    QByteArrayList entries;
    for (const SpChannel &channel : channels) {
        entries << Object({Member("c", channel.channel), Member("l", channel.level), Member("s", channel.held)});
    }
    return Object({Member("universe", universe), Member("channels", "[" + entries.join(',') + "]")});
}

QVector<QByteArray> SpPieces(const QByteArray &message) {
    QVector<QByteArray> pieces;
    for (int from = 0; from < message.size();) {
        int to = std::min(from + kSpPieceBytes, message.size());
        // Clients take a piece that begins with an object for a new message.
        while (to < message.size() && to > from + 1 && message[to] == '{') {
            to--;
        }
        pieces << message.mid(from, to - from) + kSpPieceMark;
        from = to;
    }
    return pieces;
}
