#pragma once

#include <QByteArray>
#include <QByteArrayList>
#include <QJsonArray>
#include <QJsonObject>
#include <QString>
#include <QVector>
#include <optional>

#include "common/network/sp_protocol.h"

/// A scene or a trigger button as clients see it.
struct SpScene {
    QString name;
    int id = 0;    ///< from 1, within its page
    int area = 0;  ///< page from 0
    int l = 0;
    bool on = false;
    std::optional<int> dim = {}, speed = {};  ///< percent; a device may tell them with a scene
};

struct SpColor {
    int r = 255, g = 255, b = 255, w = 255;
    bool rgbw = false, on = false;
    int area = 0;
};

struct SpCommand {
    bool blackOut = false, next = false, prev = false, white = false, hold = false;
    int dim = 50, speed = 50;  ///< percent
    int area = 0;
};

struct SpTimeLine {
    bool play = false, pause = false, stop = false, go = false, prev = false, next = false;
};

struct SpChannel {
    int universe = 0, channel = 0, level = 0;
    bool held = false;
};

/// The content of `State`, and without names, colours and commands that of `List`.
struct SpState {
    /// Whether a program's message has come with all its pieces, once each: a program numbers its buttons by their
    /// places. Not for devices, whose numbers have gaps.
    bool IsWhole() const;

    QVector<SpScene> scenes;
    QVector<SpScene> triggers;  ///< to a live panel, its programmes
    bool hasTriggerList = false;
    QVector<SpColor> colors;  ///< of one area or of each
    QVector<SpCommand> commands;
};

/// The answer to a discovery. Programs tell their serial alone.
struct SpAnnouncement {
    QString serial, name;
    bool isMaster = false, signal = false;
};

/// A received message. Members that are missing or of another type have the start values of their struct.
struct SpMessage {
    SpKind kind = SpKind::None;
    bool hasContent = false;
    QJsonObject content;
    QJsonArray entries;  ///< the content of the kinds that carry a list
};
SpMessage ReadSpMessage(const QByteArray &datagram);
SpScene ReadSpScene(const QJsonObject &content);
SpColor ReadSpColor(const QJsonObject &content);
SpCommand ReadSpCommand(const QJsonObject &content);
/// A command repeats the values that it doesn't change, as they were `told`. Whether somebody else has changed one of
/// them since, so that what is `wanted` would take it back.
bool IsSpCommandOutdated(const SpCommand &wanted, const SpCommand &told, const SpCommand &present);
SpTimeLine ReadSpTimeLine(const QJsonObject &content);
SpState ReadSpState(const QJsonObject &content);
SpAnnouncement ReadSpAnnouncement(const QJsonObject &content);
/// Of `Channels`; -1 without one.
int ReadSpUniverse(const QJsonObject &content);
/// Both only give channels that a universe has.
QVector<SpChannel> ReadSpChannel(const QJsonObject &content);
QVector<SpChannel> ReadSpChannels(const QJsonObject &content);

/// The writers put "typ" first, as some clients read the members in order. `content` is JSON text.
QByteArray SpText(SpKind kind, const QByteArray &content = {});
/// Quotes the text. Braces are escaped, since clients count them to find a message's end.
QByteArray SpString(const QString &text);
QByteArray SpMember(const char *name, int value);
QByteArray SpMember(const char *name, bool value);
QByteArray SpMember(const char *name, const QString &text);
/// Keeps the members in their order.
QByteArray SpObject(const QByteArrayList &members);
QByteArray SpSceneContent(const SpScene &scene, bool withName);
QByteArray SpColorContent(const SpColor &color);
QByteArray SpCommandContent(const SpCommand &command);
QByteArray SpTimeLineContent(const SpTimeLine &timeLine);
QByteArray SpChannelContent(const SpChannel &channel);
/// The held channels of one universe.
QByteArray SpChannelsContent(int universe, const QVector<SpChannel> &channels);

/// The datagrams of a message that goes out in pieces. Lists are cut between their entries, so that a lost piece
/// never joins the name of one to the number of another.
QVector<QByteArray> SpPieces(const QByteArray &message);
