#pragma once

#include <QByteArray>
#include <QImage>
#include <QString>

/// Writes a looping GIF; Qt only reads them.
class CGif {
public:
    /// What becomes of the pixels that are more than half transparent.
    enum Ground { Black, Transparent };

    CGif(int width, int height, Ground ground = Black);
    void AddFrame(const QImage &frame, int milliseconds);
    void Save(const QString &path);

private:
    const Ground ground;
    QByteArray bytes;
};
