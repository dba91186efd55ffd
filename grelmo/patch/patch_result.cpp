/*
 * Turns what the patch dialog edits into a layout of matrices, reads such a layout back, and puts
 * a result into the project. The makers first create matrices without a patch, give them an
 * address range, append entries and last update the channel map. The loaders go the other way and
 * bound the stored sizes, as the models are built from them. Between the two stand checks for room
 * and for shared channels. Installing needs the old matrix while cells are aligned and scene
 * levels are moved, so it overwrites that matrix afterwards and tells the project last.
 */
#include "grelmo/patch/patch_result.h"

#include "common/profiles/profile.h"
#include "grelmo/project/project.h"
#include "grelmo/project/scenes/fixture_moves.h"

namespace {

// Counted in cell pitches, so the gap follows the cell size of the layout.
constexpr int kCellsBetweenMatrices = 2;
/// Makes up for what a position lost as a float, or in hundredths.
constexpr float kHair = 0.01f;

// Absolute: an entry at universe 2, address 5 lies two whole universes plus 5 channels from the
// start.
int ChannelOf(const PatchEntry &entry) {
    return entry.universe * kUniverseChannels + entry.address;
}

/// Which of all channels its fixtures have.
std::vector<bool> TakenChannels(const CMatrix &matrix) {
    // One flag per absolute channel. Each entry claims the profile's full channel count from its
    // own channel on. Both ends are held within the vector: an entry that begins behind the last
    // channel gives an empty range, and one that crosses the end is cut off there.
    std::vector<bool> taken(kAllChannels);
    for (const PatchEntry &entry : matrix.patch) {
        const int first = std::clamp(ChannelOf(entry), 0, kAllChannels);
        std::fill(taken.begin() + first, taken.begin() + std::min(first + matrix.GetChannelCount(), kAllChannels),
                  true);
    }
    return taken;
}

/// Still without a patch.
CMatrixLayout MakeLayout(PatchKind kind, CellCount size, const PixelProfile &profile, bool is3D) {
    // A volume has one matrix per stage and beam, the beams of a stage side by side: 3 stages of a
    // profile with 2 beams give 6 matrices, and stage 1 has the indexes 2 and 3. PatchCustomVolume
    // counts on this order. A flat layout has a single matrix, whatever the number of beams.
    CMatrixLayout layout;
    layout.is3D = is3D;
    for (int i = 0; i < (is3D ? size.stages * profile->GetBeamCount() : 1); ++i) {
        layout.matrices.Append(
            std::make_unique<CMatrix>("Matrix", kind, QSize(size.columns, size.rows), profile, is3D));
    }
    return layout;
}

// Each matrix gets the same pair, since the loaders read it from whichever matrix they are given.
void SetUniverseRange(CMatrixLayout &layout, int first, int last) {
    for (const auto &matrix : layout.matrices) {
        matrix->firstAddress = first;
        matrix->lastAddress = last;
    }
}

// Writes the patch twice. custom3D keeps the columns as they were edited, including those without
// a stage, and StoredColumns reads them back from there. The matrices get one entry per fixture,
// with its own channel inside the block.
void PatchCustomVolume(CMatrixLayout &layout, const CCustomPatch &patch) {
    const CellCount size = patch.Size();
    // The inverse of the count in MakeLayout, so it has no remainder.
    const int beams = layout.matrices.Count() / size.stages;
    layout.zWay = patch.ZWay();
    for (const CCustomPatch::Column &column : patch.Columns()) {
        layout.custom3D.addresses << column.channel;
        layout.custom3D.positions << column.cell;
    }
    for (int stage = 0; stage < size.stages; ++stage) {
        // One flag per column, in the order of custom3D.addresses; OnStage gives indexes into the
        // same order. The reference holds until the next stage is appended.
        QVector<bool> &flags = layout.custom3D.stages.emplace_back(int(patch.Columns().size()), false);
        std::vector<PatchEntry> entries;
        for (const int column : patch.OnStage(stage)) {
            const QPoint cell = patch.Columns()[size_t(column)].cell;
            flags[column] = true;
            // Rows are counted from the other side in the matrices: with 4 rows, row 0 of the
            // patch becomes row 3. custom3D keeps the unflipped cell.
            entries.push_back(EntryAt(patch.ChannelOf(column, stage), QPoint(cell.x(), size.rows - 1 - cell.y())));
        }
        // The beams of a stage belong to the same fixtures and so share their entries; what
        // differs is the index given to the channel map.
        for (int index = stage * beams; index < (stage + 1) * beams; ++index) {
            layout.matrices.At(index)->patch = entries;
            layout.matrices.At(index)->UpdateChannelMap(index);
        }
    }
}

// Tolerates lists of unequal length: the shorter of addresses and positions decides how many
// columns there are, and value() gives false where a stage has too few flags. `stages` must not
// exceed the bits of a column, which LoadCustomPatch sees to.
std::vector<CCustomPatch::Column> StoredColumns(const Custom3DLayout &stored, int stages) {
    std::vector<CCustomPatch::Column> columns;
    for (int i = 0; i < std::min(stored.addresses.size(), stored.positions.size()); ++i) {
        CCustomPatch::Column column{stored.positions[i], stored.addresses[i], {}};
        for (size_t stage = 0; stage < std::min(size_t(stages), stored.stages.size()); ++stage) {
            column.stages[stage] = stored.stages[stage].value(i);
        }
        columns.push_back(column);
    }
    return columns;
}

// The remainder brings a first channel at or behind kAllChannels back into the range; kAllChannels
// itself becomes 0.
int StartOf(const CMatrixLayout &layout, const CMatrix &matrix) {
    return (layout.is3D ? layout.GetFirstChannel() : matrix.GetFirstChannel()) % kAllChannels;
}

// A stored size may be anything, but the edit models need at least one cell per side and a bounded
// grid: 0 becomes 1, and a side that is too long becomes kLongestSide.
CellCount SizeOf(const CMatrixLayout &layout, const CMatrix &matrix) {
    const CellCount size = layout.GetCellCount(matrix);
    const auto bound = [](int side) { return std::clamp(side, 1, kLongestSide); };
    return {bound(size.columns), bound(size.rows), bound(size.stages)};
}

/// In the view, without the hair's breadth by which neighbours may overlap.
QRectF PlaceOf(const CMatrix &matrix, const CMatrixLayout &layout) {
    return PlaneRectOf(matrix, layout.cells).adjusted(kHair, kHair, -kHair, -kHair);
}

// Goes to the right of the matrix that reaches farthest, level with it. With a pitch of 1, a
// neighbour 10 cells wide at offset 0 puts it at 12. The matrix must not yet be in the layout, or
// it would be compared with itself.
void PlaceBesideOthers(CMatrix &matrix, const CMatrixLayout &layout) {
    matrix.CenterInView(layout.cells);
    for (const auto &other : layout.matrices) {
        const float right = other->viewOffsetX + float(other->width + kCellsBetweenMatrices) * layout.cells.Pitch().x();
        // The first one counts in any case, because until then the offset is that of the centre,
        // which may lie farther right than all the others. With no others the centre stays.
        if (other.get() == layout.matrices.At(0) || right > matrix.viewOffsetX) {
            matrix.viewOffsetX = right;
            matrix.viewOffsetY = other->viewOffsetY;
        }
    }
}

/// When a matrix has grown over others, they and all beyond them make way by as much as it grew.
void MakeRoomFor(const CMatrix &grown, const QRectF &before, CMatrixLayout &layout) {
    // Growth is how far the lower right corner went. If the right edge moves from 10 to 14 and now
    // covers a neighbour, everything from 10 on shifts by 4, which keeps the distances among the
    // others.
    const QRectF now = PlaneRectOf(grown, layout.cells);
    const QPointF growth = now.bottomRight() - before.bottomRight();
    bool toTheRight = false, down = false;
    for (const auto &other : layout.matrices) {
        const QRectF place = PlaceOf(*other, layout);
        // Those that overlapped before the change don't count, so an arrangement the user has made
        // doesn't trigger a move.
        if (other.get() != &grown && place.intersects(now) && !place.intersects(before)) {
            (place.left() >= before.right() ? toTheRight : down) = true;
        }
    }
    // A second pass, because the directions must be known from all matrices before the first is
    // moved.
    for (const auto &other : layout.matrices) {
        const QRectF place = PlaceOf(*other, layout);
        if (toTheRight && place.left() >= before.right()) {
            other->viewOffsetX += float(growth.x());
        }
        if (down && place.top() >= before.bottom()) {
            // The vertical offset runs against the rectangle's y axis, so moving down means
            // subtracting.
            other->viewOffsetY -= float(growth.y());
        }
    }
}

/// The scenes' levels go with the fixtures. The result hasn't yet taken the place of the old matrices.
void MoveLevels(CProject &project, const CMatrixLayout &result, int replaced) {
    // In a volume each old matrix is paired with the new one at the same place. If 6 become 4, the
    // last two find no partner and are removed. Further new matrices need no step here, as they
    // replace nothing.
    CFixtureMoves moves(project.Layout());
    const int count = result.is3D ? project.Layout().matrices.Count() : 1;
    for (int i = 0; i < count; ++i) {
        if (const CMatrix *now = result.matrices.At(i)) {
            moves.Replace(replaced + i, *now);
        } else {
            moves.Remove(replaced + i);
        }
    }
    moves.Apply(project);
}

/// Strips lie anywhere between the cells. The drawing is cut out anew by whole cells, so that each pixel stays in its
/// own. It only grows for a pixel that would lie outside.
void CutOutByCellsOf(const CMatrix &before, CMatrix &now) {
    // Were a cell 10 pixels, an offset going from 20 to 33 would leave a rest of 3: the offset
    // becomes 30 and the entries move 3 pixels on, so they stay where they were in the drawing.
    // Offsets are in pixels of the drawing, entry places in fractions of a cell.
    constexpr int kCellSize = CStripPatch::kUsualCellSize;
    const auto align = [&now](int offsetBefore, int &offset, int &cells, float PatchEntry::*place) {
        const auto pixels = [place](const PatchEntry &entry) { return qRound(entry.*place * kCellSize); };
        int rest = (offset - offsetBefore) % kCellSize;
        // The remainder takes the sign of the difference. From 20 to 17 it is -3, which becomes 7,
        // so the offset goes down to 10.
        rest += rest < 0 ? kCellSize : 0;
        if (rest == 0) {
            return;
        }
        // With a rest of 3, entries that all lie at 7 or beyond would leave the first cell empty.
        // The rest becomes -7 then: the offset goes from 33 up to 40 and the entries move back,
        // none of them below 0.
        if (std::all_of(now.patch.begin(), now.patch.end(),
                        [&](const PatchEntry &entry) { return pixels(entry) + rest >= kCellSize; })) {
            rest -= kCellSize;  // nothing lies in the first ones
        }
        offset -= rest;
        for (PatchEntry &entry : now.patch) {
            const int moved = pixels(entry) + rest;
            entry.*place = float(moved) / kCellSize;
            // The size covers the cell in which the pixel begins: at 25 pixels, with cells of 10,
            // that is cell 2, so 3 cells are needed.
            cells = std::max(cells, moved / kCellSize + 1);
        }
    };
    if (before.patchKind == PatchKind::Strips && now.patchKind == PatchKind::Strips) {
        align(before.editOffsetX, now.editOffsetX, now.width, &PatchEntry::x);
        align(before.editOffsetY, now.editOffsetY, now.height, &PatchEntry::y);
        // The map was made before the entries moved.
        now.UpdateChannelMap(CMatrix::kEveryCell);
    }
}

/// What becomes of the cells of a flat matrix, or of each stage.
CellChange ChangeOf(int index, const CMatrix &before, const CMatrix &now) {
    // To be called after CutOutByCellsOf, which makes the difference of the offsets a multiple of
    // the cell size, so that the division is exact. With cells of 10, offsets of 20 before and 40
    // now give -2: the old cell 5 is now cell 3.
    QPoint shift;
    if (before.patchKind == PatchKind::Strips && now.patchKind == PatchKind::Strips) {
        shift = QPoint(before.editOffsetX - now.editOffsetX, before.editOffsetY - now.editOffsetY) /
                CStripPatch::kUsualCellSize;
    }
    return {index, QRect(QPoint(), before.Size()), QRect(QPoint(), now.Size()), shift};
}

}  // namespace

bool IsComplete(const Wiring &wiring, const std::vector<WiredFixture> &wired) {
    // Multiplied in 64 bits, as three large sides could overflow an int.
    return qint64(wired.size()) == qint64(wiring.columns) * wiring.rows * wiring.stages;
}

// The patching at the end is given just the layout or matrix and a start, so the range, the ways
// and the jump must be stored before it.
CMatrixLayout MakeGridLayout(const Wiring &wiring, const PixelProfile &profile, bool is3D) {
    CMatrixLayout layout = MakeLayout(PatchKind::Grid, {wiring.columns, wiring.rows, wiring.stages}, profile, is3D);
    SetUniverseRange(layout, wiring.firstAddress, wiring.lastAddress);
    layout.xyWay = wiring.xyWay;
    layout.zWay = wiring.zWay;
    for (const auto &matrix : layout.matrices) {
        matrix->wiringWay = wiring.xyWay;
        matrix->jumpUniverse = wiring.jumpUniverse;
    }
    is3D ? Patch3DMatrices(layout, wiring.startChannel) : PatchMatrix(*layout.matrices.At(0), wiring.startChannel);
    return layout;
}

CMatrixLayout MakeCustomLayout(const CCustomPatch &patch, bool is3D) {
    CMatrixLayout layout = MakeLayout(PatchKind::Custom, patch.Size(), patch.Profile(), is3D);
    SetUniverseRange(layout, patch.Range().first, patch.Range().last);
    if (is3D) {
        PatchCustomVolume(layout, patch);
        return layout;
    }
    CMatrix &matrix = *layout.matrices.At(0);
    // A flat patch has one stage, so a column's block is its one fixture and the block's channel
    // can be used directly. The indexes come in the order of addresses.
    for (const int index : patch.OnStage(0)) {
        const CCustomPatch::Column &column = patch.Columns()[size_t(index)];
        AppendFixture(matrix, column.channel, column.cell);
    }
    matrix.UpdateChannelMap(CMatrix::kEveryCell);
    return layout;
}

CMatrixLayout MakeStripLayout(const CStripPatch &drawn, bool optimize) {
    // Undoes the zoom first, so that the positions fit the cell size used for the conversion
    // below.
    const CStripPatch patch = drawn.Unzoomed();
    constexpr int kCellSize = CStripPatch::kUsualCellSize;
    const QRect area = optimize ? patch.UsedArea() : QRect(QPoint(), patch.Area());
    // Rounds up, so that a cell in part use is kept: with cells of 10, 31 pixels need 4.
    const auto cells = [](int pixels) { return (pixels + kCellSize - 1) / kCellSize; };
    CMatrixLayout layout =
        MakeLayout(PatchKind::Strips, {cells(area.width()), cells(area.height())}, patch.Profile(), false);
    CMatrix &matrix = *layout.matrices.At(0);
    // The whole drawing's size and the place of the cut-out within it are kept, so that LoadStrips
    // can put the strips back where they were.
    matrix.editColumns = patch.Size().width();
    matrix.editRows = patch.Size().height();
    matrix.editOffsetX = area.x();
    matrix.editOffsetY = area.y();

    std::vector<CStrip> strips = patch.strips;
    // Strips go in the order of their first channels; those with the same channel keep the order
    // in which they were drawn.
    std::stable_sort(strips.begin(), strips.end(), [](const auto &a, const auto &b) { return a.channel < b.channel; });
    // With one beam each cell is a fixture of its own: at 3 channels a strip from 30 on has 30,
    // 33, 36. With several beams all cells of the strip share its first channel.
    const int step = patch.Beams() > 1 ? 0 : patch.FixtureChannels();
    for (const CStrip &strip : strips) {
        for (int i = 0; i < strip.Count(); ++i) {
            matrix.AppendPatchEntry(
                EntryAt(strip.channel + i * step, QPointF(strip.cells[size_t(i)] - area.topLeft()) / kCellSize));
        }
        // The index of the strip's last entry, so strips of 4 and 3 cells give 3 and 6. An empty
        // strip repeats the one before, or gives -1, and LoadStrips passes over it.
        matrix.stripIndexes.push_back(int(matrix.patch.size()) - 1);
    }
    matrix.UpdateChannelMap(CMatrix::kEveryCell);
    SetBackground(layout, patch.backgroundFile);
    return layout;
}

CMatrixLayout MakeVideoLayout(QSize size) {
    CMatrixLayout layout;
    layout.matrices.Append(std::make_unique<CMatrix>("DVI", PatchKind::Grid, size, nullptr));
    return layout;
}

// An empty name switches the background off. It belongs to the first matrix, also in a volume.
void SetBackground(CMatrixLayout &result, const QString &file) {
    result.matrices.At(0)->backgroundFile = file;
    result.matrices.At(0)->hasBackground = !file.isEmpty();
}

// --- Back into the dialog

Wiring LoadWiring(const CMatrixLayout &layout, const CMatrix &matrix) {
    const CellCount size = SizeOf(layout, matrix);
    // The values go in by position, so their order must follow the fields of Wiring.
    return {size.columns,
            size.rows,
            size.stages,
            StartOf(layout, matrix),
            matrix.firstAddress,
            matrix.lastAddress,
            ChannelsOf(*matrix.profile),
            layout.is3D ? layout.xyWay : matrix.wiringWay,
            layout.is3D ? layout.zWay : kZForward,
            matrix.jumpUniverse};
}

CCustomPatch LoadCustomPatch(const CMatrixLayout &layout, const CMatrix &matrix) {
    CellCount size = SizeOf(layout, matrix);
    // A column must fit into a universe. ChannelsOf lies between 1 and kUniverseChannels, so at
    // least one stage remains and the stage numbers fit the bits of a column.
    size.stages = std::min(size.stages, kUniverseChannels / ChannelsOf(*matrix.profile));
    CCustomPatch patch(size, StartOf(layout, matrix), matrix.profile);
    std::vector<CCustomPatch::Column> columns;
    if (layout.is3D) {
        patch.SetZWay(layout.zWay);
        columns = StoredColumns(layout.custom3D, size.stages);
    } else {
        // A fixture has cellsPerFixture entries in a row, and its first one stands for it. That
        // number must be at least 1 for the loop to advance. Dividing by the fixture's size in
        // cells gives the place in the grid: x 6 at a cellWidth of 3 is column 2. The final 1 sets
        // the bit of stage 0.
        for (size_t i = 0; i < matrix.patch.size(); i += size_t(matrix.cellsPerFixture)) {
            const PatchEntry &entry = matrix.patch[i];
            columns.push_back(
                {{int(entry.x) / matrix.cellWidth, int(entry.y) / matrix.cellHeight}, ChannelOf(entry), 1});
        }
    }
    // With nothing stored, the grid that the constructor filled stays.
    if (!columns.empty()) {
        patch.Load(std::move(columns), matrix.firstAddress, matrix.lastAddress);
    }
    return patch;
}

CStripPatch LoadStrips(const CMatrixLayout &layout, const CMatrix &matrix) {
    const CellCount size = SizeOf(layout, matrix);
    CStripPatch patch({size.columns, size.rows}, StartOf(layout, matrix), matrix.profile);
    const auto bound = [](int offset, int side) { return std::clamp(offset, -side, side); };
    const QPoint origin(bound(matrix.editOffsetX, patch.Area().width()),
                        bound(matrix.editOffsetY, patch.Area().height()));
    // Truncates, so the hair is needed: 2.3 cells of 10 pixels may come out as 22.9999 and must
    // give 23.
    const auto pixels = [&patch](float cells) { return int(cells * float(patch.CellSize()) + kHair); };
    int next = 0;
    for (const int last : matrix.stripIndexes) {
        // Skips an empty strip and an index that points behind the entries. `next` stays where it
        // is, so the following strip begins there.
        if (next > last || last >= int(matrix.patch.size())) {
            continue;
        }
        CStrip &strip = patch.strips.emplace_back(ChannelOf(matrix.patch[size_t(next)]), patch.CellSize());
        for (; next <= last; ++next) {
            const PatchEntry &entry = matrix.patch[size_t(next)];
            strip.cells.push_back(origin + QPoint(pixels(entry.x), pixels(entry.y)));
        }
        strip.KeepInside(patch.Area());
    }
    if (matrix.hasBackground) {
        patch.backgroundFile = matrix.backgroundFile;
        patch.backgroundRect = {origin, matrix.Size() * patch.CellSize()};
    }
    patch.ForgetHistory();
    return patch;
}

// --- Into the project

qint64 PixelsBeside(const CMatrixLayout &layout, const CMatrix *matrix) {
    // A volume leaves nothing beside it. The product is made in 64 bits.
    return layout.is3D ? 0 : layout.TotalPixelCount() - (matrix ? qint64(matrix->width) * matrix->height : 0);
}

bool HasRoomFor(const CMatrixLayout &result, qint64 otherPixels) {
    // The matrices of a result have equal sides, so the first is enough for the length; the total
    // counts them all.
    const CMatrix &first = *result.matrices.At(0);
    return std::max(first.width, first.height) <= kLongestSide && otherPixels + result.TotalPixelCount() <= kMostPixels;
}

QStringList MatricesInTheWay(const CMatrixLayout &result, const CMatrixLayout &layout, const CMatrix *replaced) {
    QStringList names;
    if (layout.is3D) {
        return names;  // the result takes the place of all
    }
    const std::vector<bool> taken = TakenChannels(*result.matrices.At(0));
    const std::vector<bool> before = replaced ? TakenChannels(*replaced) : std::vector<bool>(kAllChannels);
    for (const auto &other : layout.matrices) {
        const std::vector<bool> own = other.get() == replaced ? std::vector<bool>(kAllChannels) : TakenChannels(*other);
        bool isInTheWay = false;
        for (size_t channel = 0; channel < kAllChannels; ++channel) {
            // Old overlaps are accepted. If the replaced matrix had channels 0 to 9 and another
            // has 5 to 20, a result on 0 to 9 names nobody, but one on 0 to 14 newly shares 10 to
            // 14 and names it. The replaced one has no flags here and so is never named.
            isInTheWay |= own[channel] && taken[channel] && !before[channel];
        }
        if (isInTheWay) {
            names << other->name;
        }
    }
    return names;
}

// Looks for the highest end, not for gaps: matrices that end at 29 and 11 give 30. Without patched
// channels it is 0.
int FirstFreeChannel(const CMatrixLayout &layout) {
    int channel = 0;
    for (const auto &matrix : layout.matrices) {
        channel = std::max(channel, matrix->patch.empty() ? 0 : matrix->GetLastChannel() + 1);
    }
    return channel;
}

void InstallMatrices(CProject &project, CMatrixLayout result, int replaced) {
    CMatrixLayout &layout = project.Layout();
    CMatrix &first = *result.matrices.At(0);
    CMatrix *old = layout.matrices.At(replaced);
    CellChange change;
    // This order matters: aligning makes the shift whole, ChangeOf reads it, and MoveLevels
    // compares with the project's layout, so all three come before the old matrix is overwritten.
    // For a new matrix `change` keeps its defaults.
    if (old) {
        CutOutByCellsOf(*old, first);
        change = ChangeOf(replaced, *old, first);
        MoveLevels(project, result, replaced);
    }
    if (old && result.is3D && result.matrices.Count() != layout.matrices.Count()) {
        project.playback.QueueReleaseAll();
    }
    if (result.is3D) {
        first.CenterInView(layout.cells);
        project.SetModes(true, result.xyWay, result.zWay);
        layout.matrices = std::move(result.matrices);
        layout.custom3D = std::move(result.custom3D);
    } else if (old) {
        first.viewOffsetX = old->viewOffsetX;
        first.viewOffsetY = old->viewOffsetY;
        first.backgroundAlpha = old->backgroundAlpha;
        // A grid result brings no background of its own, so it takes over the old one; strips
        // bring theirs from the drawing.
        if (first.patchKind == PatchKind::Grid) {
            first.backgroundFile = old->backgroundFile;
            first.hasBackground = old->hasBackground;
        }
        // The output kind is kept just where both have RGB and a dimmer.
        if (first.colorKind == ColorKind::RgbAndDimmer && old->colorKind == first.colorKind) {
            first.outputKind = old->outputKind;
        }
        // Measured before the assignment. The new contents go into the existing object, so its
        // place in the list stays the same.
        const QRectF before = PlaneRectOf(*old, layout.cells);
        *old = std::move(first);
        MakeRoomFor(*old, before, layout);
    } else {
        // Placed first and appended then, so that it isn't among its own neighbours. Take hands
        // over the ownership.
        PlaceBesideOthers(first, layout);
        layout.matrices.Append(result.matrices.Take(0));
    }
    project.UpdateMatrices(change);
}
