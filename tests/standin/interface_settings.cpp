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

}  // namespace

CInterfaceSettings::CInterfaceSettings(const InterfaceModel &model, const QString &address, int serial) : model(model) {
    const auto text = [](const QString &line, int bytes) { return line.toLatin1().leftJustified(bytes, 0, true); };
    blocks[Model] = text(model.name, 16);
    blocks[Description] = text("A-B-C-D-E-", 256);
    blocks[Description2] = text("F-G-H-", 256);
    blocks[Identity] = text(QString("C22A00E%1").arg(serial, 5, 10, QChar('0')), 16);
    blocks[Timing] = QByteArray::fromHex("0A550000").leftJustified(16, 0);
    blocks[Light] = QByteArray(2, 0);
    blocks[Name] = text(QString("Interface%1").arg(serial), 64);
    blocks[Node] = (text("Short", 18) + text("Long", 64)).leftJustified(84 + qMax(2, model.ports), 0);
    blocks[Calibration] = QByteArray(2, 0);
    const quint32 own = QHostAddress(address).toIPv4Address();
    const char addresses[] = {0, char(own >> 24), char(own >> 16), char(own >> 8), char(own)};
    blocks[Network] = QByteArray(addresses, sizeof(addresses)) + QByteArray::fromHex("FFFFFF0000000000");
}

QString CInterfaceSettings::Address() const {
    const QByteArray block = Block(Network);
    return QString("%1.%2.%3.%4")
        .arg(quint8(block[1]))
        .arg(quint8(block[2]))
        .arg(quint8(block[3]))
        .arg(quint8(block[4]));
}

bool CInterfaceSettings::IsInput(int port) const {
    if (port > 1) {
        return false;
    }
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
            return bytes == 4 ? true : refuse();
        case Hello:
        case Goodbye:
        case Reboot:
            return bytes == 0 ? true : refuse();
        default:
            break;
    }
    const bool isWritable = number == (Timing & ~1) || number == (Network & ~1) || number == (Name & ~1) ||
                            number == (Node & ~1) || number == (Calibration & ~1);
    if (!isWritable || bytes != Block(number | 1).size()) {
        return refuse();
    }
    blocks[number | 1] = request.payload;
    return true;
}
