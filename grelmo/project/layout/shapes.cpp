/*
 * Keeps the pictures that serve as masks. The constructor puts the built-in ones first,
 * LoadCustomShapes appends the user's behind them, and SaveCustomShapes writes these back as
 * numbered PNG files. A removed shape stays as a null image in memory and as one transparent pixel
 * on disk, so the indexes behind it don't move. Loading appends to what is there, so a second call
 * would add the same shapes again.
 */
#include "grelmo/project/layout/shapes.h"

#include <QtCore/QBuffer>
#include <QtCore/QDir>
#include <algorithm>

#include "common/base/safe_file.h"
#include "common/media/read_picture.h"

namespace {

// The place in this list is the shape's index, so a name that is moved or inserted changes what
// the selections refer to.
constexpr const char *kBuiltInNames[CShapes::kBuiltIn] = {
    "Rect", "Circle", "Triangle", "Diamond", "Hexa",  "Plus",  "Cross", "X",   "Star",   "Sun",
    "Flag", "Moon",   "Flower",   "Stain",   "Cloud", "Heart", "Hand",  "Paw", "Puzzle", "Leaf"};
constexpr QRgb kWhite = 0xffffffff;

QImage LoadShape(const QString &path) {
    return QImage(path).convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

/// Keeps the number of a removed shape in the folder.
QImage NoShape() {
    QImage none(1, 1, QImage::Format_ARGB32_Premultiplied);
    // The pixels of a new QImage are uninitialised. Without the fill, the comparison in
    // LoadCustomShapes wouldn't recognise this image.
    none.fill(0);
    return none;
}

QStringList ListPictures(const QDir &folder) {
    return folder.entryList({"*.png"}, QDir::Files | QDir::NoSymLinks, QDir::Name);
}

/// Files that bear no number come last.
uint NumberOf(const QString &file) {
    bool ok = false;
    // "CustomShape#12.png" gives "12.png" and then 12. Sorting by name alone would put 10 before
    // 2, and the shapes would come back under other indexes.
    const uint number = file.section('#', -1).section('.', 0, 0).toUInt(&ok);
    return ok ? number : ~0u;
}

bool IsNear(int value, int key, int tolerance) {
    // The tolerance is a share of the key's own level: key 200 with tolerance 10 takes 180 to 220,
    // while key 0 takes nothing but 0.
    return value >= (100 - tolerance) * key / 100 && value <= key * (100 + tolerance) / 100;
}

bool IsBackground(QRgb pixel, const QColor &key, int tolerance) {
    if (!key.isValid()) {
        return qAlpha(pixel) == 0;
    }
    if (tolerance == 0) {
        // QColor::rgb() is opaque, so a pixel has to be opaque as well to match here.
        return pixel == key.rgb();
    }
    return IsNear(qRed(pixel), key.red(), tolerance) && IsNear(qGreen(pixel), key.green(), tolerance) &&
           IsNear(qBlue(pixel), key.blue(), tolerance);
}

}  // namespace

CShapes::CShapes() {
    for (const char *name : kBuiltInNames) {
        pictures.push_back(LoadShape(QStringLiteral(":/Grelmo/Images/Common/Shapes/%1.png").arg(name)));
    }
}

QImage CShapes::At(int index) const {
    return index >= 0 && index < Count() ? pictures[size_t(index)] : QImage();
}

int CShapes::Append(const QImage &shape) {
    pictures.push_back(shape);
    changes.Add();
    return Count() - 1;
}

bool CShapes::Remove(int index) {
    if (index < kBuiltIn || index >= Count() || pictures[size_t(index)].isNull()) {
        return false;
    }
    // The slot is emptied, not erased, as erasing would shift the index of each later shape.
    pictures[size_t(index)] = {};
    changes.Add();
    return true;
}

void CShapes::LoadCustomShapes(const QString &path) {
    const QDir folder(path);
    QStringList files = ListPictures(folder);
    std::stable_sort(files.begin(), files.end(),
                     [](const QString &a, const QString &b) { return NumberOf(a) < NumberOf(b); });
    for (const QString &file : qAsConst(files)) {
        const QImage shape = LoadShape(folder.filePath(file));
        Append(shape == NoShape() ? QImage() : shape);
    }
    changes.SetSaved();
}

bool CShapes::SaveCustomShapes(const QString &path) const {
    QDir().mkpath(path);
    QDir folder(path);
    QStringList leftOver = ListPictures(folder);
    bool allWritten = true;
    for (int index = kBuiltIn; index < Count(); ++index) {
        const QString file = QStringLiteral("CustomShape#%1.png").arg(index - kBuiltIn + 1);
        QBuffer png;
        // The picture is encoded in memory first, so the file is replaced only after that has
        // worked. A failure is remembered, but the remaining shapes are still written.
        allWritten &= (At(index).isNull() ? NoShape() : At(index)).save(&png, "PNG") &&
                      ReplaceFile(folder.filePath(file), png.data());
        leftOver.removeAll(file);
    }
    if (allWritten) {
        for (const QString &file : qAsConst(leftOver)) {
            folder.remove(file);
        }
    }
    return allWritten;
}

QImage MakeShapeMask(const QString &path, const QColor &key, int tolerance) {
    return MakeShapeMask(ReadPicture(path), key, tolerance);
}

QImage MakeShapeMask(const QImage &picture, const QColor &key, int tolerance) {
    // Without premultiplication the levels are those of the colour itself. Otherwise half
    // transparent pixels would look darker to IsBackground than the key.
    QImage shape = picture.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < shape.height(); ++y) {
        auto *row = reinterpret_cast<QRgb *>(shape.scanLine(y));
        std::transform(row, row + shape.width(), row,
                       [&](QRgb pixel) { return IsBackground(pixel, key, tolerance) ? 0 : kWhite; });
    }
    return shape.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}
