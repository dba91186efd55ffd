#pragma once

#include <QObject>
#include <QTimer>
#include <vector>

#include "common/platform/serial_port.h"

/// Holds the serial ports of the machine open, also those that come later or return. Lives on a thread of its own,
/// since a serial device can hold up whoever opens or closes it.
class CRS232Worker : public QObject {
    Q_OBJECT

public:
    explicit CRS232Worker(SerialPorts &system);
    ~CRS232Worker() override;

    /// Closes what is open first.
    void Open(const QVector<int> &unwanted, const SerialSettings &settings);
    void Close();
    void Write(const QByteArray &block);

signals:
    void done(const QVector<int> &here, const QVector<int> &open);     ///< after each `Open` and `Close`
    void changed(const QVector<int> &here, const QVector<int> &open);  ///< by itself
    void message(const QString &text);

private:
    struct Line;

    void OpenLine(int number);
    void Read(Line &line);
    void Follow();
    void Watch();
    QVector<int> OpenNumbers() const;

    SerialPorts &system;
    SerialSettings settings;
    QVector<int> unwanted, here;
    std::vector<std::unique_ptr<Line>> lines;
    QTimer watch;
};
