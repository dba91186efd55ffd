#pragma once

#include <QtCore/QRect>
#include <QtCore/QSize>
#include <QtGui/QImage>

class CEffectsFile;

/// The part of a picture that is mapped onto a matrix, in the coordinates of the rectangle in which the editor showed
/// it.
struct PictureArea {
    bool on = false;
    QRect area;
    QRect display;

    bool IsValid() const;  // on, and the area isn't turned inside out

    /// The picture, or its part, scaled to the cells of a matrix.
    QImage Fit(const QImage &source, const QSize &cells) const;

    void ReadXml(CEffectsFile &file);
    void WriteXml(CEffectsFile &file) const;
};
