#pragma once

#include <QBuffer>
#include <QFile>
#include <QImage>

/// Stores a photo as phones do: as their chip lies, with a note that it was held upright. Its left side is the top.
inline bool SavePhonePhoto(const QString &path, const QImage &lying) {
    constexpr char kNote[] =
        "\xff\xe1\0\x22"
        "Exif\0\0"
        "II*\0\x08\0\0\0"
        "\x01\0"
        "\x12\x01\x03\0\x01\0\0\0\x06\0\0\0"
        "\0\0\0";
    QBuffer photo;
    if (!lying.save(&photo, "jpg", 95)) {
        return false;
    }
    QByteArray content = photo.data();
    content.insert(2, QByteArray(kNote, sizeof kNote));
    QFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size();
}
