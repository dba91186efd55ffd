/*
 * Scales a part of a picture, or all of it, to the pixels of a target by picking one source pixel
 * for each. Sample works out the rectangles and makes one Axis for the columns and one for the
 * rows; CopyPixels looks up the pixels through them. Fit supplies the target itself, and the XML
 * methods store the setting.
 */
#include "common/effects/picture_area.h"

#include <QVarLengthArray>
#include <algorithm>
#include <cmath>

#include "common/files/vn_file.h"
#include "common/media/picture_place.h"

namespace {

constexpr int kBeside = -1;
constexpr int kWidestMatrix = 2048;

/// Which of the source's columns or rows each of the target's shows. All lengths but the source's are the display's.
struct Axis {
    int areaStart, areaLength, shownLength, sourceLength, targetLength;

    int operator[](int index) const {
        // The middle of the target's pixel, carried over to the source: 100 columns shown whole on
        // 4 give 12.5 for the first, which is column 12.
        const double middle = (areaStart + (index + 0.5) * areaLength / targetLength) * sourceLength / shownLength;
        // Rounding up and subtracting one keeps a middle right on the far edge in the last pixel:
        // 100 of 100 gives 99.
        return middle > 0 && middle <= sourceLength ? int(std::ceil(middle)) - 1 : kBeside;
    }
};

template <class PixelOf>
void CopyPixels(const QImage &source, QImage &target, const Axis &across, const Axis &down, PixelOf pixelOf) {
    const QRgb nothing = target.hasAlphaChannel() ? 0 : qRgb(0, 0, 0);
    const int width = target.width();
    // The columns are the same for each row, so they are computed once. Up to kWidestMatrix of
    // them fit on the stack.
    QVarLengthArray<int, kWidestMatrix> table(width);
    int *const columns = table.data();
    for (int x = 0; x < width; ++x) {
        columns[x] = across[x];
    }
    for (int y = 0; y < target.height(); ++y) {
        auto *const to = reinterpret_cast<QRgb *>(target.scanLine(y));
        const int row = down[y];
        if (row == kBeside) {
            std::fill_n(to, width, nothing);
            continue;
        }
        const uchar *const from = source.constScanLine(row);
        for (int x = 0; x < width; ++x) {
            to[x] = columns[x] == kBeside ? nothing : pixelOf(from, columns[x]);
        }
    }
}

}  // namespace

bool PictureArea::IsValid() const {
    return on && area.isValid();
}

bool PictureArea::Sample(const QImage &source, QImage &target) const {
    if (source.isNull() || target.depth() != 32) {
        return false;
    }
    QRect shown = source.rect(), part = shown;
    if (IsValid()) {
        shown = PlacePicture(QRect(QPoint(), display.size()), source.size(), kKeepRatio);
        // Now relative to the corner of the shown picture. It may start below 0 or reach past the
        // end; Axis marks those places as beside.
        part = area.translated(-shown.topLeft());
    }
    // The shown lengths are divisors in Axis.
    if (shown.isEmpty()) {
        return false;
    }
    const Axis across{part.x(), part.width(), shown.width(), source.width(), target.width()};
    const Axis down{part.y(), part.height(), shown.height(), source.height(), target.height()};
    if (source.format() == QImage::Format_RGB888) {
        CopyPixels(source, target, across, down,
                   [](const uchar *row, int x) { return qRgb(row[3 * x], row[3 * x + 1], row[3 * x + 2]); });
    } else {
        // RGB32 can be read as QRgb directly, and its alpha byte is opaque. Other formats are
        // converted to the target's, so that the pixels can be copied unchanged.
        const bool fits = source.format() == QImage::Format_RGB32;
        CopyPixels(fits ? source : source.convertToFormat(target.format()), target, across, down,
                   [](const uchar *row, int x) { return reinterpret_cast<const QRgb *>(row)[x]; });
    }
    return true;
}

QImage PictureArea::Fit(const QImage &source, const QSize &cells) const {
    // The pixels are uninitialised here; they are returned only when Sample has filled them.
    QImage fitted(cells, source.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32);
    return Sample(source, fitted) ? fitted : QImage();
}

void PictureArea::ReadXml(const CVNFile &file) {
    file.ReadBool("VNEArea", on);
    if (!on) {
        return;
    }
    file.ReadRect("VNERcArea", area);
    file.ReadRect("VNERcDisplay", display);
}

void PictureArea::WriteXml(CVNFile &file) const {
    file.WriteBool("VNEArea", on);
    // The rectangles of an area that is off aren't stored.
    if (!on) {
        return;
    }
    file.WriteRect("VNERcArea", area);
    file.WriteRect("VNERcDisplay", display);
}
