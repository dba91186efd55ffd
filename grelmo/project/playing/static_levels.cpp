/*
 * Finds the channels that carry no pixel for the fixtures a selection covers, and blends their
 * levels into a bank. FindStaticLevels has FindCoverage mark, by matrix, the places that the
 * selection's parts and the mask take in; then it walks the patch and gives the fixtures there the
 * levels from StaticLevelsOf. LayStaticLevels writes such a list by absolute channel, so a list
 * holds good just as long as the patch it was found with.
 */
#include "grelmo/project/playing/static_levels.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "grelmo/project/playing/area_picture.h"
#include "grelmo/project/project.h"

namespace {

constexpr int kHalfOpaque = 128;
constexpr quint8 kOpen = 255;

/// Which places of a matrix lie in one of many parts. Strips have fixtures between the cells, which are inside only
/// when one part holds the cells on both sides; so the grid has a line for each cell and one for each gap.
class CCoverage {
public:
    explicit CCoverage(QSize size) : grid(QPoint(), size * 2), covered(size_t(grid.width()) * size_t(grid.height())) {}

    /// shape: of the area's picture, in which the part begins at `place`; null cuts nothing.
    void Add(const CMatrixArea &part, const QImage &shape, QPoint place) {
        const QRect rect = QRect(QPoint(part.left, part.top) * 2, QPoint(part.right, part.bottom) * 2) & grid;
        const QPoint offset = place - QPoint(part.left, part.top);
        const auto isIn = [&](int x, int y) { return qAlpha(shape.pixel(QPoint(x, y) + offset)) >= kHalfOpaque; };
        for (int y = rect.top(); y <= rect.bottom(); ++y) {
            const auto row = covered.begin() + ptrdiff_t(y) * grid.width();
            if (shape.isNull()) {
                std::fill_n(row + rect.left(), rect.width(), true);
                continue;
            }
            for (int x = rect.left(); x <= rect.right(); ++x) {
                row[x] = row[x] || (isIn(x / 2, y / 2) && isIn((x + 1) / 2, (y + 1) / 2));
            }
        }
    }

    bool Contains(const PatchEntry &entry) const {
        const QPoint place(Line(entry.x), Line(entry.y));
        // A place off the grid has no index, so it is tested first and counts as not covered.
        return grid.contains(place) && covered[size_t(place.y()) * size_t(grid.width()) + size_t(place.x())];
    }

private:
    static int Line(float position) { return int(std::floor(position) + std::ceil(position)); }

    QRect grid;
    std::vector<bool> covered;
};

/// By matrix.
std::map<int, CCoverage> FindCoverage(const CMatrixSelection &selection, const QImage &mask, const CProject &project) {
    std::map<int, CCoverage> coverages;
    for (int area = 0; area < selection.AreaCount(); ++area) {
        const QImage shape = mask.isNull() ? mask : mask.scaled(selection.areaSizes[size_t(area)]);
        const AreaParts &parts = selection.areaLists[size_t(area)];
        for (const CMatrixArea &part : parts) {
            const CMatrix *matrix = project.Layout().matrices.At(part.matrix);
            if (matrix && !matrix->patch.empty()) {
                coverages.try_emplace(part.matrix, matrix->Size())
                    .first->second.Add(part, shape, PlaceInPicture(parts, part).topLeft());
            }
        }
    }
    return coverages;
}

}  // namespace

FixtureLevels StaticLevelsOf(const CMatrixScene &scene, int index, const CMatrixLayout &layout) {
    FixtureLevels levels{};
    const CMatrix &matrix = *layout.matrices.At(index);
    if (matrix.outputKind != OutputKind::Dimmer) {
        for (const int channel : matrix.dimmerOffsets) {
            levels[size_t(channel)] = kOpen;
        }
    }
    if (size_t(index) < scene.staticLevels.size()) {
        const QByteArray &own = scene.staticLevels[size_t(index)];
        // A short list replaces just the first channels, and an empty one leaves the defaults.
        std::copy_n(own.begin(), std::min(own.size(), kUniverseChannels), levels.begin());
    }
    return levels;
}

StaticLevels FindStaticLevels(const CMatrixScene &scene, const CMatrixSelection &selection, const QImage &mask,
                              const CProject &project) {
    const CMatrixLayout &layout = project.Layout();
    StaticLevels found;
    const auto add = [&](int index, const FixtureLevels &levels, const CCoverage *coverage) {
        const CMatrix &matrix = *layout.matrices.At(index);
        // Changes with a covered beam alone, so a fixture whose first beam lies outside still gets
        // in by a later one.
        int last = -1;
        for (const PatchEntry &entry : matrix.patch) {
            const int first = entry.universe * kUniverseChannels + entry.address;
            if (!IsChannel(entry.universe, entry.address) || first == last ||
                (coverage && !coverage->Contains(entry))) {
                continue;
            }
            last = first;  // the beams of one fixture follow each other
            // A fixture at the end of a universe is cut there instead of running into the next
            // one.
            const int count = std::min(matrix.GetChannelCount(), kUniverseChannels - entry.address);
            for (int i = 0; i < count; ++i) {
                if (!project.Patch().CarriesPixel(first + i)) {
                    found.push_back({first + i, levels[size_t(i)]});
                }
            }
        }
    };
    if (layout.is3D) {
        for (int stage = 0; stage < layout.matrices.Count(); ++stage) {
            add(stage, StaticLevelsOf(scene, 0, layout), nullptr);  // the stages are alike
        }
        return found;
    }
    for (const auto &[index, coverage] : FindCoverage(selection, mask, project)) {
        add(index, StaticLevelsOf(scene, index, layout), &coverage);
    }
    return found;
}

void LayStaticLevels(const StaticLevels &levels, float share, LevelBank &target) {
    if (share >= 1) {
        for (const StaticLevel own : levels) {
            target[size_t(own.channel)] = own.level;
        }
        return;
    }
    // A channel that keeps its level must not twitch, so what comes and what goes are rounded alike.
    std::array<quint8, 256> part;
    // With a share of 0.5, a level of 201 gives up 100 and gets 100 back, so it stays 201; towards
    // 101 it becomes 201 - 100 + 50 = 151. For shares from 0 to 1 the sum stays within 0 to 255.
    for (size_t level = 0; level < part.size(); ++level) {
        part[level] = quint8(share * float(level));
    }
    for (const StaticLevel own : levels) {
        quint8 &level = target[size_t(own.channel)];
        level = quint8(level - part[level] + part[own.level]);
    }
}
