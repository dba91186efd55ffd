#pragma once

#include <QObject>
#include <QThread>

#include "common/platform/serial_port.h"

class CRS232Worker;

/// A serial port of the machine, "COM%1" for the user.
struct Rs232Port {
    int number = 0;
    bool enabled = true;
    bool open = false;
    bool lost = false;  ///< it worked, and is opened again when it returns
};

/// Texts in and out over the serial ports, for triggers. All calls return at once.
class CRS232Manager : public QObject {
    Q_OBJECT

public:
    explicit CRS232Manager(QObject *parent = nullptr, SerialPorts &system = SystemSerialPorts());
    ~CRS232Manager() override;

    /// Adds the machine's ports that aren't listed yet.
    void ScanPorts();
    /// Opens the enabled ports with the settings. Ports that don't open stay closed; `portsChanged` tells when it is
    /// done, and when one vanishes or returns.
    void Start();
    void Stop(bool clearList = false);
    /// To every open port.
    void Write(const QByteArray &block);
    bool IsOpen() const;
    bool HasLost() const;

    SerialSettings settings;  ///< used from the next start on
    QVector<Rs232Port> ports;

signals:
    void message(const QString &str);
    void portsChanged();

private:
    void OnOpened(const QVector<int> &numbers, const QVector<int> &lost);
    void OnChanged(const QVector<int> &numbers, const QVector<int> &lost);

    SerialPorts &system;
    QThread *thread = nullptr;
    CRS232Worker *worker = nullptr;  ///< lives on the thread and ends with it
    int starts = 0;                  ///< whose answers are still to come
};
