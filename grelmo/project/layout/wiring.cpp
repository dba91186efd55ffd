/*
 * Works out which channel and which cell each fixture gets, and fills the matrices' patches from
 * that. WireFixtures follows the cable: CellOf turns each step into a cell, and a CAddressSequence
 * hands out the channels. PatchMatrix does this for one flat matrix, Patch3DMatrices for all
 * stages at once. Both clear the old patch first and update the channel map last, when the entries
 * are complete.
 */
#include "grelmo/project/layout/wiring.h"

#include <algorithm>

#include "common/profiles/profile.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/output/universe_store.h"

namespace {

/// The cell at a place of a line, which is a row or a column.
QPoint CellOf(const Wiring &wiring, int line, int place) {
    const bool byColumns = wiring.xyWay & kByColumns;
    const bool turned = (wiring.xyWay & kSnake) && line % 2 == 1;
    const bool fromRight = bool(wiring.xyWay & kFromRight) != (turned && !byColumns);
    const bool fromBottom = bool(wiring.xyWay & kFromBottom) != (turned && byColumns);
    const int x = byColumns ? line : place, y = byColumns ? place : line;
    return {fromRight ? wiring.columns - 1 - x : x, fromBottom ? wiring.rows - 1 - y : y};
}

Wiring WiringOf(const CMatrix &matrix, int startChannel) {
    Wiring wiring;
    wiring.startChannel = startChannel;
    wiring.firstAddress = matrix.firstAddress;
    wiring.lastAddress = matrix.lastAddress;
    wiring.channels = matrix.GetChannelCount();
    return wiring;
}

}  // namespace

// A start at kAllChannels is allowed: it lies beyond the last universe, and WireFixtures then
// returns no fixtures.
CAddressSequence::CAddressSequence(int startChannel, int first, int last, int channelsOfOne)
    : channel(std::clamp(startChannel, 0, kAllChannels)),
      firstAddress(std::clamp(first, 0, kUniverseChannels - 1)),
      lastAddress(std::clamp(last, 0, kUniverseChannels - 1)),
      channels(std::max(1, channelsOfOne)) {
    const int address = channel % kUniverseChannels;
    // A start below the range moves up to the first address, but only if one fixture fits into the
    // range.
    if (address < firstAddress && firstAddress + channels - 1 <= lastAddress) {
        channel += firstAddress - address;
    }
    // A start too near the end moves on: 3 channels from 511 would end at 513, so the run begins
    // at 512, which is address 0 of the next universe.
    MakeRoom(1);
}

void CAddressSequence::Next() {
    const int address = channel % kUniverseChannels;
    // The sum is the last address of the following fixture. With 3 channels and the range 0 to
    // 511, the fixture at 507 is the last, since the next would end at 512; 510 and 511 stay
    // unused.
    if (address + 2 * channels - 1 <= lastAddress) {
        channel += channels;
    } else {
        channel += kUniverseChannels - address + firstAddress;
    }
}

void CAddressSequence::MakeRoom(int fixtures) {
    const int address = channel % kUniverseChannels;
    // What doesn't fit from the first address on won't fit into the next universe either.
    if (address != firstAddress && address + qint64(fixtures) * channels - 1 > lastAddress) {
        // Leads to the first address of the next universe: from address 500, with 0 as the first
        // address, 12 is added.
        channel += kUniverseChannels - address + firstAddress;
    }
}

std::vector<WiredFixture> WireFixtures(const Wiring &wiring) {
    const bool byColumns = wiring.xyWay & kByColumns;
    const int lines = byColumns ? wiring.columns : wiring.rows, places = byColumns ? wiring.rows : wiring.columns;
    const int stages = std::max(1, wiring.stages);
    const bool zSnake = wiring.zWay == kZSnakeForward || wiring.zWay == kZSnakeBackward;
    const bool zBackward = wiring.zWay == kZBackward || wiring.zWay == kZSnakeBackward;

    CAddressSequence addresses(wiring.startChannel, wiring.firstAddress, wiring.lastAddress, wiring.channels);
    std::vector<WiredFixture> fixtures;
    for (int line = 0; line < lines; ++line) {
        for (int place = 0; place < places; ++place) {
            const QPoint cell = CellOf(wiring, line, place);
            const bool comesBack = zSnake && place % 2 == 1;
            // In a snake, the run back follows directly on the run out, so room for both is made
            // before the run out and not asked for again. With 4 stages that is room for 8
            // fixtures.
            if (wiring.jumpUniverse && stages > 1 && !comesBack) {
                addresses.MakeRoom(zSnake ? 2 * stages : stages);
            }
            for (int i = 0; i < stages; ++i, addresses.Next()) {
                // Channels only grow, so once a fixture passes the end, no later one can fit and
                // the walk may stop.
                if (addresses.Channel() + std::max(1, wiring.channels) > kAllChannels) {
                    return fixtures;
                }
                // The run back reverses the stage order: with 4 stages, kZSnakeForward visits 0,
                // 1, 2, 3 at place 0 and 3, 2, 1, 0 at place 1.
                fixtures.push_back(
                    {addresses.Channel(), cell.x(), cell.y(), zBackward != comesBack ? stages - 1 - i : i});
            }
        }
    }
    return fixtures;
}

PatchEntry EntryAt(int channel, QPointF position) {
    return {channel / kUniverseChannels, channel % kUniverseChannels, float(position.x()), float(position.y())};
}

// The cell is scaled to pixels, and the beams' offsets are added to that corner. All entries of a
// fixture carry the same start channel. With more than one cell for each fixture, the profile must
// be set and have as many beams.
void AppendFixture(CMatrix &matrix, int channel, QPoint cell) {
    const QPointF corner(cell.x() * matrix.cellWidth, cell.y() * matrix.cellHeight);
    for (int beam = 0; beam < matrix.cellsPerFixture; ++beam) {
        matrix.AppendPatchEntry(
            EntryAt(channel, matrix.cellsPerFixture > 1 ? corner + matrix.profile->beams[size_t(beam)] : corner));
    }
}

void PatchMatrix(CMatrix &matrix, int startChannel) {
    Wiring wiring = WiringOf(matrix, startChannel);
    // Pixels that don't fill a whole cell get no fixture: a width of 10 with cells of 4 gives 2
    // columns. The cell size must not be 0.
    wiring.columns = matrix.width / matrix.cellWidth;
    wiring.rows = matrix.height / matrix.cellHeight;
    wiring.xyWay = matrix.wiringWay;

    matrix.patch.clear();
    for (const WiredFixture &fixture : WireFixtures(wiring)) {
        AppendFixture(matrix, fixture.channel, {fixture.x, fixture.y});
    }
    matrix.UpdateChannelMap(CMatrix::kEveryCell);
}

void Patch3DMatrices(CMatrixLayout &layout, int startChannel) {
    const CMatrix *first = layout.matrices.At(0);
    if (!first) {
        return;
    }
    const int cells = first->cellsPerFixture;
    Wiring wiring = WiringOf(*first, startChannel);
    wiring.columns = first->width;
    wiring.rows = first->height;
    // Each beam has a matrix of its own in each stage, so 8 matrices with 2 cells for each fixture
    // make 4 stages.
    wiring.stages = layout.matrices.Count() / cells;
    wiring.xyWay = layout.xyWay;
    wiring.zWay = layout.zWay;
    wiring.jumpUniverse = first->jumpUniverse;

    for (const auto &matrix : layout.matrices) {
        matrix->patch.clear();
    }
    for (const WiredFixture &fixture : WireFixtures(wiring)) {
        for (int cell = 0; cell < cells; ++cell) {
            if (CMatrix *matrix = layout.matrices.At(fixture.z * cells + cell)) {
                // Entries of a volume count y from the bottom, the wiring from the top. With 10
                // rows, the top one is stored as 9, and CPixelPatch turns it back when it builds
                // its tables.
                matrix->AppendPatchEntry(EntryAt(fixture.channel, QPointF(fixture.x, wiring.rows - 1 - fixture.y)));
            }
        }
    }
    for (int i = 0; i < layout.matrices.Count(); ++i) {
        layout.matrices.At(i)->UpdateChannelMap(i);
    }
}
