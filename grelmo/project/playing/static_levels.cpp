#include "grelmo/project/playing/static_levels.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "grelmo/effects/matrix_selection.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

/// Which places of a matrix lie in one of many parts. Strips have fixtures between the cells, which are inside only
/// when one part holds the cells on both sides; so the grid has a line for each cell and one for each gap.
class CCoverage {
public:
    explicit CCoverage(QSize size) : grid(QPoint(), size * 2), covered(size_t(grid.width()) * size_t(grid.height())) {}

    void Add(const CMatrixArea &part) {
        const QRect rect = QRect(QPoint(part.left, part.top) * 2, QPoint(part.right, part.bottom) * 2) & grid;
        for (int y = rect.top(); y <= rect.bottom(); ++y) {
            std::fill_n(covered.begin() + ptrdiff_t(y) * grid.width() + rect.left(), rect.width(), true);
        }
    }

    bool Contains(const PatchEntry &entry) const {
        const QPoint place(Line(entry.x), Line(entry.y));
        return grid.contains(place) && covered[size_t(place.y()) * size_t(grid.width()) + size_t(place.x())];
    }

private:
    static int Line(float position) { return int(std::floor(position) + std::ceil(position)); }

    QRect grid;
    std::vector<bool> covered;
};

template <class Write>
void ForEachChannel(const std::vector<int> &firstChannels, int count, Write write) {
    for (const int first : firstChannels) {
        const int fitting = std::min(count, kUniverseChannels - int(unsigned(first) % kUniverseChannels));
        for (int i = 0; i < fitting; ++i) {
            write(first + i, i);
        }
    }
}

}  // namespace

CStaticLevels::CStaticLevels(bool canFade) : snapshot(canFade ? std::make_unique<LevelBank>() : nullptr) {}

void CStaticLevels::TakeSnapshot(const LevelBank &levels) {
    if (snapshot) {
        *snapshot = levels;
    }
}

std::vector<CStaticLevels::MatrixFixtures> CStaticLevels::FindFixtures(const CMatrixSelection &selection,
                                                                       const CMatrixLayout &layout) {
    std::map<int, CCoverage> coverages;  // by matrix
    for (const AreaParts &parts : selection.areaLists) {
        for (const CMatrixArea &part : parts) {
            const CMatrix *matrix = layout.matrices.At(part.matrix);
            if (matrix && !matrix->patch.empty()) {
                coverages.try_emplace(part.matrix, matrix->Size()).first->second.Add(part);
            }
        }
    }
    std::vector<MatrixFixtures> found;
    for (const auto &[index, coverage] : coverages) {
        const CMatrix &matrix = *layout.matrices.At(index);
        std::vector<int> channels;
        for (const PatchEntry &entry : matrix.patch) {
            if (IsChannel(entry.universe, entry.address) && coverage.Contains(entry)) {
                channels.push_back(entry.universe * kUniverseChannels + entry.address);
            }
        }
        channels.erase(std::unique(channels.begin(), channels.end()), channels.end());  // the beams of one fixture
        found.push_back({index, matrix.GetChannelCount(), std::move(channels)});
    }
    return found;
}

void CStaticLevels::Apply(const std::vector<QByteArray> &sceneLevels, float factor, const CMatrixSelection &selection,
                          const CMatrixLayout &layout, LevelBank &levels) {
    if (!fixtures) {
        fixtures = FindFixtures(selection, layout);
    }
    const bool fades = snapshot && factor != 1;
    const float share = fades ? std::clamp(factor, 0.f, 1.f) : 1;
    // Of each level of the snapshot. A channel that keeps its level must not twitch, so it is what the share leaves.
    std::array<quint8, 256> left;
    for (size_t level = 0; level < left.size(); ++level) {
        left[level] = quint8(level - size_t(share * float(level)));
    }

    quint8 *to = levels.data();
    std::array<quint8, kUniverseChannels> own;
    for (const MatrixFixtures &group : *fixtures) {
        const QByteArray *wanted =
            size_t(group.matrix) < sceneLevels.size() ? &sceneLevels[size_t(group.matrix)] : nullptr;
        const int count = std::min(wanted ? wanted->size() : group.channelCount, kUniverseChannels);
        for (int i = 0; i < count; ++i) {
            own[size_t(i)] = wanted ? quint8(share * quint8(wanted->at(i))) : 0;
        }
        if (fades) {
            ForEachChannel(group.firstChannels, count, [&own, &left, to, from = snapshot->data()](int channel, int i) {
                to[channel] = quint8(left[from[channel]] + own[size_t(i)]);
            });
        } else {
            ForEachChannel(group.firstChannels, count,
                           [&own, to](int channel, int i) { to[channel] = own[size_t(i)]; });
        }
    }
}
