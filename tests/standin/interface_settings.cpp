/*
 * Keeps the set-up of a simulated interface in numbered blocks and handles the requests that read
 * or write them. Reads copy a block into the answer; writes either have a meaning of their own or
 * replace the content of a block. Wireless models take network and node writes in another layout,
 * which fills `wireless` and changes the network block only for a fixed address. A request that
 * doesn't fit adds a complaint and returns false.
 */
#include "tests/standin/interface_settings.h"

#include <QHostAddress>

namespace {

enum Block {
    Description2 = 0x21,
    Description = 0x31,
    Identity = 0x41,
    Timing = 0x51,
    Model = 0x71,
    Light = 0x91,
    Network = 0xA1,
    Name = 0xC1,
    Node = 0xD1,
    Calibration = 0xE1,
};

/// Requests that are no blocks.
enum Request { WriteDmx = 0x10, ReadDmx = 0x11, PortMode = 0x60, Hello = 0x80, Goodbye = 0x82, Reboot = 0xD2 };

constexpr int kJoinBytes = 251, kAccessPointBytes = 112;
constexpr int kTwoPortNodeBytes = 86;

/// Up to the first zero.
QByteArray TextAt(const QByteArray &bytes, int at, int length) {
    // Converting from a plain pointer is what stops at the zero. A field without one ends at
    // `length`, because QByteArray keeps a zero behind its data.
    return bytes.mid(at, length).constData();
}

QByteArray AddressBytes(const QString &address) {
    const quint32 number = QHostAddress(address).toIPv4Address();
    const char bytes[] = {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
    return QByteArray(bytes, sizeof(bytes));
}

}  // namespace

CInterfaceSettings::CInterfaceSettings(const InterfaceModel &model, const QString &address, int serial) : model(model) {
    // Gives exactly `bytes` bytes: short text is filled up with zeros, long text is cut.
    const auto text = [](const QString &line, int bytes) { return line.toLatin1().leftJustified(bytes, 0, true); };
    blocks[Model] = text(model.name, 16);
    blocks[Description] = text("A-B-C-D-E-", 256);
    blocks[Description2] = text("F-G-H-", 256);
    blocks[Identity] = text(QString("C22A00E%1").arg(serial, 5, 10, QChar('0')), 16);
    blocks[Timing] = QByteArray::fromHex("0A550000").leftJustified(16, 0);
    blocks[Light] = QByteArray(2, 0);
    blocks[Name] = text(QString("Interface%1").arg(serial), 64);
    // Two texts of 18 and 64 bytes, two more bytes, then one for each port but at least two: 86
    // bytes with one or two ports, 88 with four.
    blocks[Node] = (text("Short", 18) + text("Long", 64)).leftJustified(84 + qMax(2, model.ports), 0);
    blocks[Calibration] = QByteArray(2, 0);
    // Byte 0 is the DHCP flag and bytes 1 to 4 the address, which Address and SetAddress rely on.
    blocks[Network] = QByteArray(1, 0) + AddressBytes(address) + QByteArray::fromHex("FFFFFF0000000000");
}

QString CInterfaceSettings::Address() const {
    const QByteArray block = Block(Network);
    return QString("%1.%2.%3.%4")
        .arg(quint8(block[1]))
        .arg(quint8(block[2]))
        .arg(quint8(block[3]))
        .arg(quint8(block[4]));
}

void CInterfaceSettings::SetAddress(const QString &address) {
    blocks[Network].replace(1, 4, AddressBytes(address));
}

bool CInterfaceSettings::IsInput(int port) const {
    if (port > 1) {
        return false;
    }
    // A port mode set by a desk outranks dmx[0]. Mode 0x43 makes both ports inputs, 0x42 only the
    // first and 0x41 only the second; in dmx[0] these are 36, 34 and 35.
    if (portMode >= 0) {
        return port == 0 ? portMode == 0x43 || portMode == 0x42 || portMode == 0x31
                         : portMode == 0x43 || portMode == 0x41;
    }
    return dmx[0] == 36 || dmx[0] == (port == 0 ? 34 : 35);
}

bool CInterfaceSettings::Take(const Wire::Packet &request, Wire::Packet &answer, QStringList &complaints) {
    const int number = request.Command();
    const int bytes = request.payload.size();
    const auto refuse = [&] {
        complaints << QString("settings: request 0x%1 with %2 bytes").arg(number, 0, 16).arg(bytes);
        return false;
    };
    if (request.Class() == Wire::Read) {
        if (number == ReadDmx) {
            // These three bytes travel in the head, not as a block in the payload.
            std::copy(dmx.begin(), dmx.end(), answer.head.begin() + 16);
            return true;
        }
        answer.payload = Block(number);
        return blocks.contains(number) && bytes == 0 ? true : refuse();
    }
    switch (number) {
        case WriteDmx:
            std::copy_n(request.head.begin() + 16, dmx.size(), dmx.begin());
            return bytes == 0 ? true : refuse();
        case PortMode:
            portMode = request.head[16];
            portChannels = request.payload;
            // Only wired models get four bytes of input channels along with the mode.
            return bytes == (model.isWireless ? 0 : 4) ? true : refuse();
        case Hello:
        case Goodbye:
        case Reboot:
            return bytes == 0 ? true : refuse();
        default:
            break;
    }
    // Clearing the lowest bit turns a read number into its write number, 0xA1 into 0xA0, and `| 1`
    // leads back to the block.
    if (model.isWireless && (number == (Network & ~1) || number == (Node & ~1))) {
        return TakeWireless(number | 1, request.payload) ? true : refuse();
    }
    const bool isWritable = number == (Timing & ~1) || number == (Network & ~1) || number == (Name & ~1) ||
                            number == (Node & ~1) || number == (Calibration & ~1);
    // A model with four ports has a node block of 88 bytes. The 86 bytes of such a desk replace
    // its beginning, and the last two stay as they were.
    const bool isTwoPorts = number == (Node & ~1) && bytes == kTwoPortNodeBytes;  // from a desk that knows no more
    // A write must be as long as its block, so blocks keep their size. This also has to come
    // before payload[0] is read below.
    if (!isWritable || (bytes != Block(number | 1).size() && !isTwoPorts)) {
        return refuse();
    }
    // With DHCP the network gives it the address that it had.
    const bool isDhcp = number == (Network & ~1) && request.payload[0] == 1;
    const QByteArray taken = isDhcp ? request.payload.left(1) : request.payload;
    blocks[number | 1].replace(0, taken.size(), taken);
    return true;
}

bool CInterfaceSettings::TakeWireless(int number, const QByteArray &bytes) {
    const bool isAccessPoint = number == Node;
    // An access point sends 100 bytes of name, 11 of password and 1 of security, together 112.
    // Joining takes 100 + 100 + 3 single bytes + 3 texts of 16, together 251.
    if (bytes.size() != (isAccessPoint ? kAccessPointBytes : kJoinBytes)) {
        return false;
    }
    // Starts afresh, so that nothing from joining a network remains when it becomes an access
    // point.
    wireless = {};
    wireless.isAccessPoint = isAccessPoint;
    wireless.network = TextAt(bytes, 0, 100);
    wireless.password = TextAt(bytes, 100, isAccessPoint ? 11 : 100);
    wireless.security = bytes[isAccessPoint ? 111 : 200];
    if (!isAccessPoint) {
        // Key index and DHCP come as digits in text, while the security byte above is a plain
        // number.
        wireless.keyIndex = bytes[201] - '0';
        wireless.dhcp = bytes[202] == '1';
        wireless.address = TextAt(bytes, 203, 16);
        wireless.mask = TextAt(bytes, 219, 16);
        wireless.gateway = TextAt(bytes, 235, 16);
        if (!wireless.dhcp) {
            // Keeps Address in step, by which the rack notices that the interface has to move.
            SetAddress(wireless.address);
        }
    }
    return true;
}

QStringList CInterfaceSettings::Describe() const {
    const QByteArray node = Block(Node);
    // A port mode that was never set is -1 inside and shown as 0x0.
    QStringList lines{QString("ports: mode 0x%1, input channels %2")
                          .arg(qMax(portMode, 0), 0, 16)
                          .arg(portChannels.toHex(' ').data()),
                      "timing: " + Block(Timing).left(4).toHex(' ')};
    if (model.isWireless) {
        return lines << QString("%1 \"%2\", security %3, key %4, %5")
                            .arg(wireless.isAccessPoint ? "access point" : "joins", wireless.network)
                            .arg(wireless.security)
                            .arg(wireless.keyIndex)
                            .arg(wireless.dhcp ? "DHCP" : wireless.address.constData());
    }
    return lines << "network: " + Block(Network).toHex(' ') << "name: " + TextAt(Block(Name), 0, 64)
                 << "node: " + TextAt(node, 0, 18) + ", " + TextAt(node, 18, 64) + ", " + node.mid(82).toHex(' ');
}
