#pragma once

#include <QByteArray>
#include <QStringList>

/// The part of an interface that can replace its firmware. It speaks in frames of its own: length, sum, command, data.
class CBootLoader {
public:
    explicit CBootLoader(quint8 type) : type(type) {}

    /// Returns what it answers, if anything.
    QByteArray Take(const QByteArray &frame, QStringList &complaints);

    /// A whole image has arrived and was told to start.
    bool HasFirmware() const { return hasFirmware; }
    const QByteArray &Image() const { return image; }
    quint32 Address() const { return address; }
    int Prepares() const { return prepares; }

private:
    QByteArray StartDownload(const QByteArray &data, QStringList &complaints);
    QByteArray TakePage(const QByteArray &page, QStringList &complaints);

    quint8 type;
    QByteArray image;
    quint32 address = 0;
    int announced = -1;  ///< bytes of the image; -1 before a download
    int prepares = 0;
    bool hasFirmware = false;
};
