#pragma once

#include <QtGui/QImage>
#include <vector>

#include "common/base/change_count.h"

/// The shapes that cut a selection or a step's drawing, white on transparent: the built-in ones, then the user's.
/// Selections name them by their index, in all projects: it never changes, and that of a removed one isn't used again.
/// 0 is the rectangle, which cuts nothing.
class CShapes {
public:
    static constexpr int kBuiltIn = 20;
    static constexpr const char *kFolder = "Projects/Shapes";

    CShapes();

    int Count() const { return int(pictures.size()); }
    /// Null for an index outside the list and for a shape that was removed.
    QImage At(int index) const;
    /// The same, but null for the rectangle too.
    QImage Mask(int index) const { return index > 0 ? At(index) : QImage(); }

    /// Returns its index.
    int Append(const QImage &shape);
    /// Only custom shapes can go.
    bool Remove(int index);

    /// What is appended and removed; loading counts as saving.
    CChangeCount changes;

    void LoadCustomShapes(const QString &folder = kFolder);
    /// Afterwards the folder holds no other PNG file; but when one can't be written, none is removed.
    bool SaveCustomShapes(const QString &folder = kFolder) const;

private:
    std::vector<QImage> pictures;
};

/// The shape that a picture shows: all that differs from the key colour by more than the tolerance (percent), or,
/// without a valid key, all that isn't transparent. Null when the file can't be read.
QImage MakeShapeMask(const QString &path, const QColor &key, int tolerance);
QImage MakeShapeMask(const QImage &picture, const QColor &key, int tolerance);
