#pragma once

#include <QObject>
#include <QThread>
#include <vector>

#include "common/files/settings_records.h"
#include "common/platform/serial_port.h"

class CRS232Worker;

/// A serial port of the machine, "COM%1" for the user.
struct Rs232Port {
    int number = 0;
    bool enabled = true;
    bool open = false;
    bool lost = false;  ///< it should be open, and is opened as soon as it can be
    bool hasWorked = false;
};

/// Texts in and out over the serial ports, for triggers. All calls return at once.
class CRS232Manager : public QObject {
    Q_OBJECT

public:
    explicit CRS232Manager(QObject *parent = nullptr, SerialPorts &system = SystemSerialPorts());
    ~CRS232Manager() override;

    /// Opens the machine's ports with the settings, but for those that aren't enabled, and lists them. `portsChanged`
    /// tells when it is done, and when one comes or goes.
    void Start();
    void Stop(bool clearList = false);
    /// To every open port.
    void Write(const QByteArray &block);
    bool IsOpen() const;
    bool HasLost() const;

    // The ports that the user has switched off, from and for the program's settings.
    void Take(const std::vector<NamedSwitch> &switches);
    std::vector<NamedSwitch> Switches() const;

    SerialSettings settings;  ///< used from the next start on
    QVector<Rs232Port> ports;

signals:
    void message(const QString &str);
    void portsChanged();

private:
    void OnDone(const QVector<int> &here, const QVector<int> &open);
    void OnChanged(const QVector<int> &here, const QVector<int> &open);
    void Add(int number, const QVector<int> &here);

    SerialPorts &system;
    QThread *thread = nullptr;
    CRS232Worker *worker = nullptr;  ///< lives on the thread and ends with it
    int starts = 0;                  ///< whose answers are still to come
};
