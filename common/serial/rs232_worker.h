#pragma once

#include <QObject>
#include <QTimer>
#include <vector>

#include "common/platform/serial_port.h"

/// Holds the open serial ports. One that vanishes is opened again when it returns. Lives on a thread of its own, since
/// a serial device can hold up whoever opens or closes it.
class CRS232Worker : public QObject {
    Q_OBJECT

public:
    explicit CRS232Worker(SerialPorts &system);
    ~CRS232Worker() override;

    /// Closes what is open first.
    void Open(const QVector<int> &numbers, const SerialSettings &settings);
    void Write(const QByteArray &block);

signals:
    void opened(const QVector<int> &numbers, const QVector<int> &lost);   ///< after each `Open`
    void changed(const QVector<int> &numbers, const QVector<int> &lost);  ///< by itself
    void message(const QString &text);

private:
    struct Line;

    bool OpenLine(int number);
    void Read(Line &line);
    void Watch();
    QVector<int> OpenNumbers() const;

    SerialPorts &system;
    SerialSettings settings;
    std::vector<std::unique_ptr<Line>> lines;
    QVector<int> lost;  // they worked, and are to work again
    QTimer watch;
};
