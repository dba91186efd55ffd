#pragma once

#include <QByteArray>
#include <QImage>
#include <QString>

/// Writes a looping GIF; Qt only reads them.
class CGif {
public:
    CGif(int width, int height);
    void AddFrame(const QImage &frame, int milliseconds);
    void Save(const QString &path);

private:
    QByteArray bytes;
};
