/*
 * Reaches serial ports through Qt, and turns device names into the numbers that users see, and
 * back. QtPorts looks into /dev, remembers the path for each number, and hands the path to
 * OpenSerialPort, which gives out a QtPort only when opening and all line settings have succeeded.
 * The functions for names and numbers share one table of families, so both directions agree: ttyS0
 * is 1 and ttyUSB3 is 104.
 */
#include "common/platform/serial_port.h"

#include <poll.h>

#include <QDir>
#include <QSerialPort>
#include <QSerialPortInfo>
#include <map>
#include <optional>

namespace {

constexpr int kReadBuffer = 4096;
constexpr int kMaxUnsentBytes = 64 * 1024;

struct DeviceFamily {
    const char *prefix;
    int firstNumber;
};
// In the order of their numbers.
constexpr DeviceFamily kFamilies[] = {{"ttyS", 1}, {"ttyUSB", 101}, {"ttyACM", 201}};
// The first numbers in the table must stay this far apart, as SerialPortFamily divides by it.
constexpr int kNumbersPerFamily = 100;

/// Devices have one and a half stop bits only with five data bits, where they take it for two.
bool SetStopBits(QSerialPort &port, const SerialSettings &settings) {
    // The setting counts from 0, so 1 is one and a half. With eight data bits it is refused, and
    // the port doesn't open.
    if (settings.stopBits == 1) {
        return settings.dataBits == 5 && port.setStopBits(QSerialPort::TwoStop);
    }
    return port.setStopBits(settings.stopBits == 2 ? QSerialPort::TwoStop : QSerialPort::OneStop);
}

bool Configure(QSerialPort &port, const SerialSettings &settings) {
    static constexpr QSerialPort::Parity kParities[] = {QSerialPort::NoParity, QSerialPort::OddParity,
                                                        QSerialPort::EvenParity, QSerialPort::MarkParity,
                                                        QSerialPort::SpaceParity};
    // The ranges are tested first, since the parity is an index and the data bits are cast to an
    // enum.
    return settings.baud > 0 && settings.dataBits >= 5 && settings.dataBits <= 8 && settings.parity >= 0 &&
           settings.parity < int(std::size(kParities)) && port.setBaudRate(settings.baud) &&
           port.setDataBits(QSerialPort::DataBits(settings.dataBits)) && port.setParity(kParities[settings.parity]) &&
           SetStopBits(port, settings);
}

class QtPort : public SerialPort {
public:
    explicit QtPort(const QString &device) {
        port.setPortName(device);
        // Qt stops reading from the device at this size, so memory stays bounded when nobody calls
        // Read.
        port.setReadBufferSize(kReadBuffer);
        // The callback is looked up at each signal, so it may be set after the port was opened.
        QObject::connect(&port, &QSerialPort::readyRead, &port, [this] {
            if (arrived) {
                arrived();
            }
        });
    }
    // The settings come after opening: only then do the setters tell whether the device took them.
    bool Open(const SerialSettings &settings) { return port.open(QIODevice::ReadWrite) && Configure(port, settings); }
    QByteArray Read() override { return port.readAll(); }
    void Write(const QByteArray &block) override {
        // A block is taken whole or not at all: with 65000 bytes unsent, 500 more still go in, but
        // 600 are dropped.
        if (port.bytesToWrite() + block.size() <= kMaxUnsentBytes) {
            port.write(block);
        }
    }
    /// Qt reads on and on from a device that has hung up, and says nothing.
    bool IsConnected() const override {
        // No events are asked for, so only errors and a hang-up are reported, which poll tells
        // unasked. Zero means that there was neither.
        pollfd device{port.handle(), 0, 0};
        return poll(&device, 1, 0) == 0;
    }

private:
    QSerialPort port;
};

class QtPorts : public SerialPorts {
public:
    QVector<int> List() override {
        // To ask for all of them takes long, so it is done only when one has come or gone.
        const QStringList devices = QDir(QStringLiteral("/dev")).entryList({QStringLiteral("tty[A-Z]*")}, QDir::System);
        // Both lists are sorted by name, so they differ only when a device file has come or gone.
        // The first call has nothing to compare and asks.
        if (!known || *known != devices) {
            known = devices;
            Ask();
        }
        QVector<int> numbers;
        for (const auto &[number, place] : places) {
            numbers << number;
        }
        return numbers;
    }

    std::unique_ptr<SerialPort> Open(int number, const SerialSettings &settings) override {
        // Goes by what the last List found; before the first one, no number is known.
        const auto place = places.find(number);
        return place == places.end() ? nullptr : OpenSerialPort(place->second, settings);
    }

private:
    void Ask() {
        places.clear();
        for (const QSerialPortInfo &info : QSerialPortInfo::availablePorts()) {
            // 0 stands for names outside the families, and those ports aren't offered.
            if (const int number = SerialPortNumber(info.portName())) {
                places[number] = info.systemLocation();
            }
        }
    }

    std::optional<QStringList> known;  // device files
    std::map<int, QString> places;     // by number
};

}  // namespace

SerialPorts &SystemSerialPorts() {
    static QtPorts ports;
    return ports;
}

std::unique_ptr<SerialPort> OpenSerialPort(const QString &device, const SerialSettings &settings) {
    auto port = std::make_unique<QtPort>(device);
    return port->Open(settings) ? std::move(port) : nullptr;
}

int SerialPortNumber(const QString &deviceName) {
    for (const DeviceFamily &family : kFamilies) {
        if (!deviceName.startsWith(family.prefix)) {
            continue;
        }
        // The first family that fits decides: "ttyS7" gives 8, "ttyUSB100" gives 0 because its
        // index is too high, and "ttySAC0" gives 0 because "AC0" is no number.
        bool isNumber = false;
        const int index = deviceName.mid(int(qstrlen(family.prefix))).toInt(&isNumber);
        return isNumber && index >= 0 && index < kNumbersPerFamily ? family.firstNumber + index : 0;
    }
    return 0;
}

int SerialPortFamily(int number) {
    // 1 to 100 give 0, 101 to 200 give 1. The invalid number 0 gives 0 as well, as the division
    // rounds towards zero.
    return (number - 1) / kNumbersPerFamily;
}

QString SerialDeviceName(int number) {
    for (const DeviceFamily &family : kFamilies) {
        // For 104 the first family gives 103, which is too high, and the second gives 3, so the
        // name is "ttyUSB3".
        const int index = number - family.firstNumber;
        if (index >= 0 && index < kNumbersPerFamily) {
            return family.prefix + QString::number(index);
        }
    }
    return {};
}
