#pragma once

#include <QByteArray>
#include <QString>
#include <QVector>
#include <functional>
#include <memory>

/// The line settings of all serial ports, as the program's settings hold them.
struct SerialSettings {
    int baud = 9600;
    int dataBits = 8;
    int parity = 0;    ///< none, odd, even, mark, space
    int stopBits = 0;  ///< one, one and a half, two
};

/// An open port, used on the thread that opened it, which has to run an event loop. No call waits.
class SerialPort {
public:
    virtual ~SerialPort() = default;
    /// All that has arrived already.
    virtual QByteArray Read() = 0;
    /// Drops the block when the device has taken nothing for long.
    virtual void Write(const QByteArray &block) = 0;
    /// False once the device is gone. The port is to be closed soon then: it keeps its thread busy.
    virtual bool IsConnected() const = 0;

    std::function<void()> arrived;  ///< there is something to read
};

/// The serial ports of the machine, for one thread. Users know them by number: "COM3".
class SerialPorts {
public:
    virtual ~SerialPorts() = default;
    /// Those that are here now. It is cheap to ask again and again.
    virtual QVector<int> List() = 0;
    /// Null when the port is gone or in use, or refuses the settings.
    virtual std::unique_ptr<SerialPort> Open(int number, const SerialSettings &settings) = 0;
};

/// The real ones.
SerialPorts &SystemSerialPorts();
std::unique_ptr<SerialPort> OpenSerialPort(const QString &device, const SerialSettings &settings);

/// The number that a device has for the user: a built-in port comes first, then adapters. 0 for other names.
int SerialPortNumber(const QString &deviceName);
QString SerialDeviceName(int number);  ///< the way back
/// 0 for the computer's own sockets, others for the kinds of adapters.
int SerialPortFamily(int number);
