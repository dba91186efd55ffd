/*
 * Translates between settings structs and the byte blocks that an interface stores. Readers fetch
 * a block through Read and pick fields at fixed offsets; writers build a payload of the same
 * layout and send it under the block's even number. Changes that can move or restart an interface
 * on the network end in ExpectRestart, so that the link is ready to lose it. The functions at the
 * end copy settings between a struct and the record in memory, without any traffic.
 */
#include "common/devices/device_config.h"

#include <QTextCodec>
#include <QtEndian>

#include "common/base/text_encoding.h"
#include "common/network/network_addresses.h"

enum ConfigBlock : quint8 {  // written; the next odd number reads it
    kDmxTiming = 0x50,
    kPortMode = 0x60,
    kLightSensor = 0x90,
    kNetworkConfig = 0xA0,
    kDeviceName = 0xC0,
    kNodeNames = 0xD0,
    kReboot = 0xD2,
    kRtcCalibration = 0xE0,
};

namespace {

constexpr int kMinMarkCode = 85;
constexpr int kNameLength = 64;
constexpr int kShortNodeName = 18;
constexpr int kLongNodeName = 64;
constexpr int kWifiTextLength = 99;

// The callers index the payload without looking at its size, so neededPayload must cover the last
// byte that they use unchecked.
std::optional<QByteArray> Read(CDeviceLink &link, quint8 block, int neededPayload) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupConfig, block + 1, neededPayload);
    return answer ? std::optional(answer->payload) : std::nullopt;
}

// Interfaces that were named by older programs hold Latin-1.
QString TextFrom(QByteArray bytes) {
    if (const int end = bytes.indexOf('\0'); end >= 0) {
        bytes.truncate(end);
    }
    // One invalid or unfinished UTF-8 sequence makes the whole name Latin-1: "Bühne" with the
    // single byte FC for its "ü" is no valid UTF-8 and is read that way.
    QTextCodec::ConverterState state;
    const QString text = QTextCodec::codecForName("UTF-8")->toUnicode(bytes.constData(), bytes.size(), &state);
    return state.invalidChars == 0 && state.remainingChars == 0 ? text : QString::fromLatin1(bytes);
}

// The result has exactly this length: shorter bytes are filled up with zeros, longer ones are cut.
QByteArray Padded(const QByteArray &bytes, int length) {
    return bytes.leftJustified(length, '\0', true);
}

std::optional<QByteArray> AddressBytes(const QString &text) {
    const std::optional<quint32> address = ParseIpv4(text.trimmed());
    if (!address) {
        return std::nullopt;
    }
    QByteArray bytes(sizeof *address, '\0');
    qToBigEndian(*address, bytes.data());
    return bytes;
}

// Needs four bytes from this position on. The casts make arg() write numbers; a plain char would
// be put in as a character.
QString AddressText(const QByteArray &bytes, int at) {
    return QStringLiteral("%1.%2.%3.%4")
        .arg(quint8(bytes[at]))
        .arg(quint8(bytes[at + 1]))
        .arg(quint8(bytes[at + 2]))
        .arg(quint8(bytes[at + 3]));
}

// An interface that takes another address may do so before it answers, so silence is no failure.
bool SendAndFollow(CDeviceLink &link, quint8 block, const QByteArray &payload, const DeviceNetworkConfig &config) {
    if (!link.Record().IsOpen()) {
        return false;
    }
    const bool isAnswered = link.SendCommand(kGroupConfig, block, payload);
    if (!isAnswered && link.Record().IsOpen()) {
        return false;  // it refuses
    }
    // With DHCP the next address can't be known beforehand, so an empty QHostAddress is handed
    // over, as it is for a text that doesn't parse.
    const std::optional<quint32> address = config.dhcp ? std::nullopt : ParseIpv4(config.ip.trimmed());
    link.ExpectRestart(address ? QHostAddress(*address) : QHostAddress());
    return true;
}

}  // namespace

std::optional<DmxTiming> ReadDmxTiming(CDeviceLink &link) {
    const std::optional<QByteArray> bytes = Read(link, kDmxTiming, 4);
    if (!bytes) {
        return std::nullopt;
    }
    // The inner cast comes before the comparison: a stored 200 would be -56 as a signed char and
    // wrongly be raised to 85. A stored 10 does become 85.
    return DmxTiming{quint8(bytes->at(0)), quint8(qMax<int>(quint8(bytes->at(1)), kMinMarkCode)), quint8(bytes->at(2)),
                     quint8(bytes->at(3))};
}

// Four codes and twelve zeros, 16 bytes in all.
bool WriteDmxTiming(CDeviceLink &link, const DmxTiming &timing) {
    const char bytes[] = {char(timing.breakCode), char(timing.markCode), char(timing.periodCode), char(timing.mode)};
    return link.SendCommand(kGroupConfig, kDmxTiming, Padded(QByteArray(bytes, sizeof bytes), 16));
}

std::optional<DeviceNetworkConfig> ReadNetworkConfig(CDeviceLink &link) {
    // One byte for DHCP and three addresses of four bytes make 13; the addresses start at 1, 5 and
    // 9.
    const std::optional<QByteArray> bytes = Read(link, kNetworkConfig, 13);
    if (!bytes) {
        return std::nullopt;
    }
    return DeviceNetworkConfig{bytes->at(0) == 1, AddressText(*bytes, 1), AddressText(*bytes, 5),
                               AddressText(*bytes, 9)};
}

bool WriteNetworkConfig(CDeviceLink &link, const DeviceNetworkConfig &config) {
    QByteArray payload(1, char(config.dhcp));
    for (const QString &text : {config.ip, config.mask, config.gateway}) {
        const std::optional<QByteArray> bytes = AddressBytes(text);
        // With DHCP a text that is no address is sent as four zeros, which keeps the fields behind
        // it in place. Without DHCP it ends the call before anything is sent.
        if (!bytes && !config.dhcp) {
            return false;
        }
        payload += bytes.value_or(QByteArray(4, '\0'));
    }
    // On a network link this change can cut the connection that carries it, so silence has to be
    // judged there; on other links a missing answer is a plain failure.
    if (link.Record().IsNetwork()) {
        return SendAndFollow(link, kNetworkConfig, payload, config);
    }
    return link.SendCommand(kGroupConfig, kNetworkConfig, payload);
}

std::optional<DeviceNodeConfig> ReadNodeNames(CDeviceLink &link) {
    // The names take 18 and 64 bytes, so the mode stands at 82, the option at 83 and the port
    // values from 84 on. Just the first 84 bytes are required: an answer of 86 fills two ports and
    // leaves the others 0.
    constexpr int kOptions = kShortNodeName + kLongNodeName;
    const std::optional<QByteArray> bytes = Read(link, kNodeNames, kOptions + 2);
    if (!bytes) {
        return std::nullopt;
    }
    DeviceNodeConfig config;
    config.shortName = TextFrom(bytes->left(kShortNodeName));
    config.longName = TextFrom(bytes->mid(kShortNodeName, kLongNodeName));
    config.mode = quint8(bytes->at(kOptions));
    config.option = quint8(bytes->at(kOptions + 1));
    for (int port = 0; port < int(config.portValues.size()) && kOptions + 2 + port < bytes->size(); ++port) {
        config.portValues[size_t(port)] = quint8(bytes->at(kOptions + 2 + port));
    }
    return config;
}

bool WriteNodeNames(CDeviceLink &link, const DeviceNodeConfig &config, int portCount) {
    // CutUtf8 comes first because Padded would cut in the middle of a character. A name that fills
    // its field has no zero behind it.
    QByteArray payload = Padded(CutUtf8(config.shortName, kShortNodeName), kShortNodeName) +
                         Padded(CutUtf8(config.longName, kLongNodeName), kLongNodeName);
    payload += char(config.mode);
    payload += char(config.option);
    // Two to four port values are sent, whatever the count says: 1 sends two, 8 sends four.
    for (int port = 0; port < qBound(2, portCount, int(config.portValues.size())); ++port) {
        payload += char(config.portValues[size_t(port)]);
    }
    return link.SendCommand(kGroupConfig, kNodeNames, payload);
}

std::optional<QString> ReadDeviceName(CDeviceLink &link) {
    // No payload is demanded, so an empty answer gives an empty name, while no answer gives
    // nullopt.
    const std::optional<QByteArray> bytes = Read(link, kDeviceName, 0);
    return bytes ? std::optional(TextFrom(bytes->left(kNameLength))) : std::nullopt;
}

bool WriteDeviceName(CDeviceLink &link, const QString &name) {
    // Blanks are dropped from the name: "Stage Left 2" is stored as "StageLeft2".
    const QString withoutBlanks = QString(name).remove(QLatin1Char(' '));
    return link.SendCommand(kGroupConfig, kDeviceName, Padded(CutUtf8(withoutBlanks, kNameLength), kNameLength));
}

bool WriteWifiConfig(CDeviceLink &link, const WifiClientConfig &config) {
    const bool isKeyed = config.security == 1;
    // Each text gets at most 99 bytes in a field of 100, so a zero ends it even at full length.
    QByteArray payload = Padded(CutUtf8(config.networkName, kWifiTextLength), kWifiTextLength + 1);
    payload +=
        Padded(config.security == 0 ? QByteArray() : CutUtf8(config.passPhrase, kWifiTextLength), kWifiTextLength + 1);
    // The security goes out as a raw byte, but the key index and the DHCP flag behind it as
    // digits: index 3 is sent as '3', 12 is held to '9'.
    payload += char(config.security);
    payload += isKeyed ? char('0' + qBound(0, config.keyIndex, 9)) : '0';
    payload += config.address.dhcp ? '1' : '0';
    for (const QString &text : {config.address.ip, config.address.mask, config.address.gateway}) {
        if (!config.address.dhcp && !AddressBytes(text)) {
            return false;
        }
        // Addresses travel as text here, unlike in WriteNetworkConfig: up to 15 characters and a
        // closing zero make 16 bytes.
        payload += Padded(config.address.dhcp ? QByteArray("000.000.000.000") : text.trimmed().toLatin1(), 16);
    }
    return SendAndFollow(link, kNetworkConfig, payload, config.address);
}

// Uses the block number of WriteNodeNames with a layout of its own: 100 bytes of network name, 11
// of key and one flag. The key is cut to 10 bytes, which leaves room for its zero.
bool WriteWifiAccessPoint(CDeviceLink &link, const QString &networkName, bool secured, const QString &key) {
    QByteArray payload = Padded(CutUtf8(networkName, kWifiTextLength), kWifiTextLength + 1);
    payload += Padded(secured ? CutUtf8(key, 10) : QByteArray(), 11);
    payload += char(secured);
    return SendAndFollow(link, kNodeNames, payload, {});
}

std::optional<int> ReadLightSensor(CDeviceLink &link) {
    const std::optional<QByteArray> bytes = Read(link, kLightSensor, 2);
    // Low byte first: 2C 01 is 44 + 256 = 300.
    return bytes ? std::optional(quint8(bytes->at(0)) | quint8(bytes->at(1)) << 8) : std::nullopt;
}

std::optional<int> ReadRtcCalibration(CDeviceLink &link) {
    const std::optional<QByteArray> bytes = Read(link, kRtcCalibration, 2);
    if (!bytes) {
        return std::nullopt;
    }
    // The first byte is the sign and the second the size: 01 05 is -5.
    const int magnitude = quint8(bytes->at(1));
    return bytes->at(0) ? -magnitude : magnitude;
}

// The size has one byte, so the value has to lie between -255 and 255.
bool WriteRtcCalibration(CDeviceLink &link, int value) {
    const char bytes[] = {char(value < 0), char(qAbs(value))};
    return link.SendCommand(kGroupConfig, kRtcCalibration, QByteArray(bytes, sizeof bytes));
}

bool RebootDevice(CDeviceLink &link) {
    if (!link.Record().IsOpen()) {
        return false;
    }
    // The result is left aside, since a rebooting interface may go silent before it answers; true
    // means that the link was open for the attempt.
    link.SendCommand(kGroupConfig, kReboot);
    link.ExpectRestart();
    return true;
}

namespace {

// Port A counts as an output unless it is an input. The mode of B picks the pair of codes: two
// inputs give 0x43, an output A with an input B gives 0x41.
quint8 PortModeCode(const DevicePort &a, const DevicePort &b) {
    const bool inputA = a.mode == kPortInput;
    switch (b.mode) {
        case kPortInput:
            return inputA ? 0x43 : 0x41;
        case kPortOutput:
            return inputA ? 0x42 : 0x40;
        default:
            return inputA ? 0x31 : 0x30;
    }
}

}  // namespace

bool SendPortMode(CDeviceLink &link) {
    return SendPortMode(link, link.Record().ports[0], link.Record().ports[1]);
}

bool SendPortMode(CDeviceLink &link, const DevicePort &a, const DevicePort &b) {
    return link.SendCommand(PortModeRequest(link.Record(), a, b));
}

DeviceRequest PortModeRequest(const CDeviceRecord &record, const DevicePort &a, const DevicePort &b) {
    DeviceRequest request = {MakeHead(kWriteRequest, kGroupConfig, kPortMode)};
    request.head.par[1] = PortModeCode(a, b);
    const int level = record.featureLevel;
    // These feature levels, 14 not among them, get the channel counts of both ports as well, high
    // byte first: 512 is 02 00. For other levels the payload stays empty.
    if ((level >= 7 && level <= 13) || level == 15) {
        for (const int count : {int(a.channelCount), int(b.channelCount)}) {
            request.payload += char(count >> 8);
            request.payload += char(count);
        }
    }
    return request;
}

DeviceRequest InputStreamRequest(bool on) {
    return {MakeHead(kWriteRequest, kGroupInputStream), QByteArray(1, char(on))};
}

bool HasInputStream(const CDeviceRecord &record) {
    return !record.separatePorts && record.HasInput();
}

bool SetInputStream(CDeviceLink &link, bool on) {
    // True without sending anything when the interface has no such stream, so callers needn't ask
    // first.
    return !HasInputStream(link.Record()) || link.SendCommand(InputStreamRequest(on));
}

DeviceNetworkConfig NetworkConfigOf(const CDeviceRecord &record) {
    return {record.dhcp, record.ipAddress, record.ipMask, record.ipGateway};
}

void KeepNetworkConfig(CDeviceRecord &record, const DeviceNetworkConfig &config) {
    record.dhcp = config.dhcp;
    record.ipAddress = config.ip;
    record.ipMask = config.mask;
    record.ipGateway = config.gateway;
}

DeviceNodeConfig NodeConfigOf(const CDeviceRecord &record) {
    DeviceNodeConfig config{record.nodeShortName, record.nodeLongName, record.nodeMode, record.nodeOption};
    // Runs over the ports of the record, which must not outnumber the four portValues;
    // KeepNodeConfig relies on the same.
    for (size_t port = 0; port < record.ports.size(); ++port) {
        config.portValues[port] = record.ports[port].nodeValue;
    }
    return config;
}

void KeepNodeConfig(CDeviceRecord &record, const DeviceNodeConfig &config) {
    record.nodeShortName = config.shortName;
    record.nodeLongName = config.longName;
    record.nodeMode = config.mode;
    record.nodeOption = config.option;
    for (size_t port = 0; port < record.ports.size(); ++port) {
        record.ports[port].nodeValue = config.portValues[port];
    }
}
