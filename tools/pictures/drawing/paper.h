#pragma once

#include <QImage>
#include <QPainter>

/// A transparent picture to draw on with smooth edges.
class CPaper {
public:
    /// A scale of 2 gives twice the pixels for the same drawing.
    explicit CPaper(int width, int height, int scale = 1);
    /// Makes the folder too. Ends the program when the file can't be written, since the build must not go on without
    /// it.
    void Save(const QString &path);
    /// What was drawn so far.
    const QImage &Picture() const { return image; }

private:
    QImage image;

public:
    QPainter painter;
};

/// What the programs look for on a fine screen, or on others.
inline QString FileEnding(int scale) {
    return scale == 2 ? QStringLiteral("@2x.png") : QStringLiteral(".png");
}
