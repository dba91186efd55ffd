#pragma once

#include <QImage>
#include <QRect>

class CVNFile;

/// The part of a picture that is mapped onto a matrix, in the coordinates of the rectangle in which the editor showed
/// it: as large as fits, and centred.
struct PictureArea {
    bool on = false;
    QRect area;
    QRect display;

    bool IsValid() const;  // on, and the area isn't turned inside out

    /// Fills `target`, which has 32 bits a pixel and keeps its size and format, with the nearest pixels of the part, or
    /// of the whole picture when there is none. What lies beside the picture is transparent, or black. Allocates
    /// nothing for a source that is RGB888, RGB32 or of the target's format. False, and nothing is written, when there
    /// is nothing to show.
    bool Sample(const QImage &source, QImage &target) const;
    /// The same into a new picture; null when there is nothing to show.
    QImage Fit(const QImage &source, const QSize &cells) const;

    void ReadXml(const CVNFile &file);
    void WriteXml(CVNFile &file) const;
};
