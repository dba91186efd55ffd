#pragma once

#include <QObject>
#include <QTimer>
#include <vector>

#include "common/platform/serial_port.h"

/// Holds the open serial ports and reads them ten times a second. Lives on a thread of its own, since a serial device
/// can hold up whoever opens or closes it.
class CRS232Worker : public QObject {
    Q_OBJECT

public:
    explicit CRS232Worker(SerialPorts &system);

    /// Closes what is open first.
    void Open(const QVector<int> &numbers, const SerialSettings &settings);
    void Close();
    void Write(const QByteArray &block);

signals:
    void opened(const QVector<int> &numbers);
    /// All that one read gave, up to its first zero byte.
    void message(const QString &text);

private:
    void Read();

    SerialPorts &system;
    std::vector<std::unique_ptr<SerialPort>> ports;
    QTimer timer;
};
