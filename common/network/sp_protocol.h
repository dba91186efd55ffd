#pragma once

#include <QByteArray>
#include <QtGlobal>

/// The remote-control protocol between the desk programs and their clients: one JSON object per message, with the
/// member "typ" and, for most kinds, "content".
enum class SpKind {
    None = 0,
    Ping = 1,
    Full = 2,  ///< the server takes no more clients
    Leave = 3,
    Register = 6,
    State = 7,
    Scene = 8,
    Trigger = 9,
    Color = 10,
    Command = 11,
    Channel = 12,
    Channels = 13,
    DiscoverPanel = 14,
    Announce = 15,
    Colors = 16,
    List = 18,
    HeldChannels = 20,
    ColorList = 21,
    CommandList = 22,
    TimeLine = 23,
    Tab = 24,  ///< the page that a remote controller shows
    DiscoverRemote = 25,
    Options = 29,

    // Settings of stand-alone devices.
    SetClock = 26,
    GetClock = 27,
    SetNode = 30,
    GetNode = 31,
    Clock = 32,
    Node = 33,
    Reboot = 34,
    SwitchMasterSignal = 35,
    SetName = 36,
    GetName = 37,
    Name = 38,

    // The relay's. It replies to a request on an account with the same kind.
    CheckAccount = 100,
    RelayPeer = 101,
    RelayDevice = 102,
    CreateAccount = 103,
    RemoveAccount = 105,
    AddSerial = 107,
    RemoveSerial = 108,
    PasswordLost = 110
};

constexpr quint16 kSpServerPort = 8093, kSpClientPort = 8094;
constexpr quint16 kSpDevicePort = 8011, kSpDeviceClientPort = 8012;
constexpr quint16 kSpRelayPort = 8020;

/// Ends every datagram that is a piece of a message; all others hold a whole one.
constexpr char kSpPieceMark[] = "!#(";
constexpr int kSpPieceBytes = 1000;
