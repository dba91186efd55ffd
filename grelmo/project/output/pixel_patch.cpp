/*
 * Translates the patches into index tables once, so that each frame is just a walk through them.
 * Build makes one table for each matrix, in the layout's order, and notes which universes and
 * channels are in use. Render pairs the tables with the images by index and has Write put the
 * dimmed levels into the bank.
 */
#include "grelmo/project/output/pixel_patch.h"

#include <algorithm>

#include "grelmo/project/layout/matrix_layout.h"

void CPixelPatch::Build(const CMatrixLayout &layout) {
    tables.clear();
    used.fill(false);
    pixelChannels.assign(kAllChannels, false);
    for (const auto &matrix : layout.matrices) {
        const Table &table = tables.emplace_back(MakeTable(*matrix, layout.is3D));
        for (const RgbPoint &point : table.rgb) {
            pixelChannels[size_t(point.red)] = pixelChannels[size_t(point.green)] = pixelChannels[size_t(point.blue)] =
                true;
        }
        for (const SinglePoint &point : table.singles) {
            pixelChannels[size_t(point.channel)] = true;
        }
        for (const PatchEntry &entry : matrix->patch) {
            // Channel 0 always exists, so this tests the universe alone. It counts as used even if
            // the entry lies outside the picture or its output kind carries no pixels.
            if (IsChannel(entry.universe, 0)) {
                used[size_t(entry.universe)] = true;
            }
        }
    }
}

CPixelPatch::Table CPixelPatch::MakeTable(const CMatrix &matrix, bool fromBottom) {
    Table table{matrix.Size(), {}, {}};
    for (const PatchEntry &entry : matrix.patch) {
        // The conversion to int cuts towards zero, so -0.5 still means pixel 0, hence the bound of
        // -1. Written as a negation, the test also drops positions that are NaN.
        if (!(entry.x > -1 && entry.x < float(matrix.width) && entry.y > -1 && entry.y < float(matrix.height))) {
            continue;
        }
        // In a picture of 20 by 10, the entry at x = 3, y = 0 is pixel 3, or 9 * 20 + 3 = 183 when
        // y counts from the bottom.
        const int pixel = (fromBottom ? matrix.height - 1 - int(entry.y) : int(entry.y)) * matrix.width + int(entry.x);
        const auto exists = [&entry](int channel) { return IsChannel(entry.universe, channel); };
        const auto absolute = [&entry](int channel) { return entry.universe * kUniverseChannels + channel; };
        const auto addSingle = [&](int channel, Part part) {
            if (exists(channel)) {
                table.singles.push_back({pixel, absolute(channel), part});
            }
        };

        if (matrix.outputKind == OutputKind::Dimmer) {
            addSingle(entry.dimmerChannel, Part::Mean);
        } else if (matrix.outputKind != OutputKind::Rgb) {
            continue;
        } else if (exists(entry.redChannel) && exists(entry.greenChannel) && exists(entry.blueChannel)) {
            // A fixture goes here only with all three colours inside its universe. With red at
            // 510, green at 511 and blue at 512, red and green become single points and blue is
            // dropped.
            table.rgb.push_back(
                {pixel, absolute(entry.redChannel), absolute(entry.greenChannel), absolute(entry.blueChannel)});
        } else {
            addSingle(entry.redChannel, Part::Red);
            addSingle(entry.greenChannel, Part::Green);
            addSingle(entry.blueChannel, Part::Blue);
        }
    }
    return table;
}

// Nothing is checked here: the pixels must have the size for which the table was made. Where two
// points share a channel, the later one wins, and singles come after the RGB points.
template <class Dim>
void CPixelPatch::Write(const Table &table, const QRgb *pixels, quint8 *levels, Dim dim) {
    // Points are taken by value: a byte that is written may alias anything, and they would be read again and again.
    for (const RgbPoint point : table.rgb) {
        const QRgb pixel = pixels[point.pixel];
        levels[point.red] = dim(qRed(pixel));
        levels[point.green] = dim(qGreen(pixel));
        levels[point.blue] = dim(qBlue(pixel));
    }
    for (const SinglePoint point : table.singles) {
        const QRgb pixel = pixels[point.pixel];
        const int red = dim(qRed(pixel)), green = dim(qGreen(pixel)), blue = dim(qBlue(pixel));
        // The order has to match the enum Part, which serves as the index. The mean is taken of
        // the dimmed levels: pure red at full gives 85.
        const int parts[] = {red, green, blue, (red + green + blue) / 3};
        levels[point.channel] = quint8(parts[int(point.part)]);
    }
}

void CPixelPatch::Render(const MatrixImages &images, int masterDimmer, LevelBank &levels) const {
    const DimTable dimmed = MakeDimTable(masterDimmer);
    for (size_t i = 0; i < std::min(tables.size(), images.size()); ++i) {
        // An image of another size than at the last Build is skipped, as the table's indexes could
        // point beyond its end. Its channels keep their levels.
        if (images[i].size() != tables[i].size) {
            continue;
        }
        const auto *pixels = reinterpret_cast<const QRgb *>(images[i].constBits());
        // At full intensity the levels go out as they are, without a look into the table.
        if (masterDimmer >= kFullIntensity) {
            Write(tables[i], pixels, levels.data(), [](int level) { return quint8(level); });
        } else {
            Write(tables[i], pixels, levels.data(), [&dimmed](int level) { return dimmed[size_t(level)]; });
        }
    }
}
