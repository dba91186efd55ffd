/*
 * Arranges fixtures of one profile in a grid and translates between fixtures, beams and cells.
 * Rectangles are held in pixels, and dividing by the cell edge gives cell coordinates.
 * UpdateFixtureOrder derives each entry's key from its rectangle and sorts by it; FindCell
 * searches by that key, so the order has to be updated after fixtures were added. Selected cells
 * lead to a second, smaller matrix with keys of its own over the same fixtures.
 */
#include "tarvik/effects/matrix.h"

#include <algorithm>
#include <utility>

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

constexpr int kCell = CMatrix::kCellSize;

/// Where a beam lies in its fixture, pixels.
QPoint BeamOffset(const CFixtureProfileData &profile, size_t beam) {
    // Fractions of a cell survive as whole pixels: a beam at 1.5 lies 30 pixels in.
    return {int(kCell * profile.beams[beam].x()), int(kCell * profile.beams[beam].y())};
}

/// Only profiles with several beams spread a fixture over several cells.
bool HasCells(const CFixtureProfileData *profile) {
    return profile && profile->beams.size() > 1;
}

bool HasSelectedCell(const CFixture &fixture) {
    return fixture.selectedCells.contains(true);
}

}  // namespace

CMatrix::CMatrix(CFixtureProfileData *profile, int id, int columns, int rows)
    : id(id), columns(columns), rows(rows), profile(profile) {
    UpdateSize();
}

CMatrix::CMatrix(const CMatrix &other)
    : CGroupItem(),
      id(other.id),
      columns(other.columns),
      rows(other.rows),
      width(other.width),
      height(other.height),
      profile(other.profile),
      fixtures(other.fixtures),
      lowAddress(other.lowAddress),
      lowUniverse(other.lowUniverse),
      highAddress(other.highAddress),
      highUniverse(other.highUniverse) {}

void CMatrix::AddFixture(CFixture *fixture, const QRect &rect) {
    fixtures.push_back({fixture, rect, 0});
}

void CMatrix::RemoveFixtures(const QSet<const CFixture *> &leaving) {
    // The lowest and highest channel keep their old values until UpdateFixtureOrder runs again.
    EraseIf(fixtures, [&leaving](const Entry &entry) { return leaving.contains(entry.fixture); });
}

QVector<CFixture *> CMatrix::Fixtures() const {
    QVector<CFixture *> list;
    for (const Entry &entry : fixtures) {
        list.append(entry.fixture);
    }
    return list;
}

QSize CMatrix::FixtureSize(const CFixtureProfileData *profile) {
    if (!HasCells(profile)) {
        return {kCell, kCell};
    }
    // The extent is the offset of the farthest beam, so one more cell is added for the beam
    // itself: an extent of 3 gives 80 pixels. At least 1 pixel remains because FindCell and
    // CreateSelectionMatrix divide by this size.
    return {std::max(int((profile->beamExtentX + 1) * kCell), 1), std::max(int((profile->beamExtentY + 1) * kCell), 1)};
}

void CMatrix::UpdateSize() {
    constexpr int kMaxSide = 32768;  // whatever a file says, the number of cells stays a number
    // Beams may lie between the cells: two decimals count.
    const auto getCells = [this](int places, float extent) {
        // Multiplying before dividing keeps the part cells: 4 fixtures with an extent of 1.5 give
        // 4 * 250 / 100 = 10 cells. The product is taken in 64 bits so that large counts can't
        // overflow before the clamp.
        const int hundredths = HasCells(profile) ? int((extent + 1) * 100) : 100;
        return int(qBound<qint64>(0, qint64(places) * hundredths / 100, kMaxSide));
    };
    width = getCells(columns, profile ? profile->beamExtentX : 0);
    height = getCells(rows, profile ? profile->beamExtentY : 0);
}

void CMatrix::UpdateFixtureOrder() {
    if (fixtures.empty()) {
        return;
    }
    using Place = std::pair<int, int>;
    // Both start at the opposite end, so the first fixture replaces them. Pairs compare the
    // universe first, and the address only decides within one universe.
    Place low(GetShow()->UniverseCount(), kUniverseChannels), high(0, 0);
    for (size_t i = 0; i < fixtures.size(); ++i) {
        const CFixture &fixture = *fixtures[i].fixture;
        fixtures[i].key = FixtureCellIndex(int(i));
        low = std::min(low, Place(fixture.Universe(), fixture.Address()));
        high = std::max(high, Place(fixture.Universe(), fixture.Address() + fixture.ChannelCount() - 1));
    }
    std::tie(lowUniverse, lowAddress) = low;
    std::tie(highUniverse, highAddress) = high;
    // Sorting changes the indices of the fixtures, so an index taken earlier may now mean another
    // one. Entries with equal keys stay in the order in which they were added, and FindCell finds
    // the first of them.
    std::stable_sort(fixtures.begin(), fixtures.end(), [](const Entry &a, const Entry &b) { return a.key < b.key; });
}

// --- Cells

int CMatrix::FixtureCellIndex(int fixture) const {
    const QRect &rect = fixtures[size_t(fixture)].rect;
    // With 4 columns and fixtures of 20 by 20 pixels, a corner at x 60, y 40 gives 4 * 40 / 20 +
    // 60 / 20 = 11, which is row 2, column 3.
    return int(qint64(columns) * rect.top() / std::max(rect.height(), 1)) + rect.left() / std::max(rect.width(), 1);
}

QPoint CMatrix::GetFixturePos(const CFixture *fixture) const {
    const auto found = std::find_if(fixtures.begin(), fixtures.end(),
                                    [fixture](const Entry &entry) { return entry.fixture == fixture; });
    // An unknown fixture gives the point 0, 0, which a caller can't tell from the top left place.
    return found == fixtures.end() ? QPoint() : found->rect.topLeft();
}

QPoint CMatrix::GetFixturePixelPos(int fixture, int beam) const {
    QPoint corner = fixtures[size_t(fixture)].rect.topLeft();
    // A beam that doesn't exist, such as -1, leaves the fixture's own corner.
    if (HasCells(profile) && beam >= 0 && size_t(beam) < profile->beams.size()) {
        corner += BeamOffset(*profile, size_t(beam));
    }
    return {corner.x() / kCell, corner.y() / kCell};
}

int CMatrix::GetChannelCell(int fixture, const CProfileChannel &channel) const {
    const int last = std::max(width * height - 1, 0);
    if (!HasCells(profile)) {
        // Here a fixture covers exactly one cell, so its key is already the cell's index.
        return std::clamp(fixtures[size_t(fixture)].key, 0, last);
    }
    const int beam = channel.beams.empty() ? 0 : channel.beams.front();
    const bool exists = beam >= 0 && size_t(beam) < profile->beams.size();
    const QPoint cell = GetFixturePixelPos(fixture, exists ? beam : 0);
    // Limiting x and y on their own keeps a beam beyond the right edge in its row; limiting only
    // the index would move it into the next one.
    return std::clamp(width * std::min(cell.y(), height - 1) + std::min(cell.x(), width - 1), 0, last);
}

CMatrix::Cell CMatrix::FindCell(int x, int y) const {
    const QPoint pixel(x * kCell, y * kCell);
    const QSize size = FixtureSize(profile);
    const int column = pixel.x() / size.width(), key = pixel.y() / size.height() * columns + column;
    const auto entry = std::lower_bound(fixtures.begin(), fixtures.end(), key,
                                        [](const Entry &other, int wanted) { return other.key < wanted; });
    // Without the test on the column, a cell right of the grid would get the key of a fixture in
    // the next row. Negative positions need their own test because division rounds towards zero:
    // -20 / 80 would pass as column 0.
    if (x < 0 || y < 0 || column >= columns || entry == fixtures.end() || entry->key != key) {
        return {};
    }
    // Beam 0 ends the loop below before its first pass, which matters because the profile may be
    // null here. With several beams, -1 remains if the cell lies in a gap between them.
    Cell cell{int(entry - fixtures.begin()), HasCells(profile) ? -1 : 0};
    for (size_t beam = 0; cell.beam < 0 && beam < profile->beams.size(); ++beam) {
        if (QRect(entry->rect.topLeft() + BeamOffset(*profile, beam), QSize(kCell, kCell)).contains(pixel)) {
            cell.beam = int(beam);
        }
    }
    return cell;
}

// --- Selection

bool CMatrix::IsWholeSelected() const {
    // A fixture with no cell flags has no false one, so it counts as selected here, though
    // HasSelectedCell wouldn't count it.
    return std::none_of(fixtures.begin(), fixtures.end(),
                        [](const Entry &entry) { return entry.fixture->selectedCells.contains(false); });
}

std::unique_ptr<CMatrix> CMatrix::CreateSelectionMatrix() const {
    QRect corners;
    for (const Entry &entry : fixtures) {
        if (HasSelectedCell(*entry.fixture)) {
            // One pixel per corner makes the united rectangle span from the first to the last
            // corner, whatever the fixtures' size.
            corners |= QRect(entry.rect.topLeft(), QSize(1, 1));
        }
    }
    if (corners.isNull() || IsWholeSelected()) {
        return nullptr;
    }
    const QSize pitch = FixtureSize(profile);
    // Corners 80 pixels apart make a width of 81; at a pitch of 40 that is 80 / 40 + 1 = 3
    // columns.
    auto selection = std::make_unique<CMatrix>(profile, id, (corners.width() - 1) / pitch.width() + 1,
                                               (corners.height() - 1) / pitch.height() + 1);
    const QRect around = corners.adjusted(0, 0, 2, 2);
    for (const Entry &entry : fixtures) {
        // Fixtures without a selected cell come along if their corner lies within the span.
        if (around.contains(entry.rect.topLeft())) {
            // Moving the span's corner to 0, 0 lets the keys of the new matrix start at its own
            // first place.
            selection->AddFixture(entry.fixture, entry.rect.translated(-corners.topLeft()));
        }
    }
    selection->UpdateFixtureOrder();
    return selection;
}
