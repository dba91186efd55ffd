#pragma once

#include <QtCore/QRect>
#include <QtCore/QVector>
#include <bitset>
#include <optional>
#include <vector>

#include "grelmo/patch/address_range.h"
#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/project/layout/matrix_layout.h"

/// A matrix of any shape while it is patched: which cells of a grid hold a fixture, on which stages, at which address.
/// The fixtures of a cell form a column and share one block of channels; a flat matrix has one stage. No two blocks
/// overlap or cross the end of a universe, and every edit is a few passes over the columns.
class CCustomPatch {
public:
    struct Column {
        QPoint cell;
        int channel = 0;  // of its block, absolute
        /// With none it only keeps its place in the order until its block is given away: taking a column out must not
        /// turn those behind it round, when the way along Z is a snake.
        std::bitset<kUniverseChannels> stages;
        bool selected = false;
        bool isWired = false;  // the user has chosen its address
    };
    static constexpr int kNone = -1;

    /// Every cell is filled, as far as addresses last.
    CCustomPatch(CellCount size, int startChannel, PixelProfile profile);
    /// Whether a column fits into a universe. No other size or profile may be set.
    static bool Fits(int fixtureChannels, int stages) { return fixtureChannels * stages <= kUniverseChannels; }
    /// A stored patch. What lies outside the grid is left out.
    void Load(std::vector<Column> stored, int firstAddress, int lastAddress);

    CellCount Size() const { return size; }
    QRect Grid() const { return {0, 0, size.columns, size.rows}; }
    const AddressRange &Range() const { return range; }
    const PixelProfile &Profile() const { return profile; }
    int FixtureChannels() const { return ChannelsOf(*profile); }
    /// The one that is edited. Another one ends the selection.
    int Stage() const { return stage; }
    void SetStage(int which);
    /// In the order of their addresses; an index holds until the next edit.
    const std::vector<Column> &Columns() const { return columns; }
    /// The column that has a fixture there on the current stage.
    int At(const QPoint &cell) const;
    /// Those with a fixture on the stage, in the order of their addresses.
    std::vector<int> OnStage(int which) const;
    /// The first channel of a column's fixture. They lie without gaps in its block.
    int ChannelOf(int column, int onStage) const;
    bool IsEmpty() const;

    // Those that number all columns anew, row by row and without gaps.

    // These two number from the last edit on, so that another start or profile can be tried: with the first one again
    // all is as it was.

    /// An undo point of its own, as a whole: the user clicks through others on the way to it.
    void SetStart(int channel);
    /// An undo point of its own.
    void SetProfile(const PixelProfile &newProfile);
    /// A flat grid shrinks until all its cells could have an address.
    void SetUniverseRange(int firstAddress, int columnsPerUniverse);
    /// Fills every cell if the stage has a gap, else empties all.
    void FillOrClear();

    /// New rows, columns and stages are filled. With as many stages as before, the old cells keep their addresses.
    void Resize(CellCount newSize);
    /// Fills the empty cells, column by column, at the first free addresses. False when these run out.
    bool Place(const QRect &cells, bool allStages);
    /// The same in their order; each is named once.
    bool Place(const QVector<QPoint> &cells, bool allStages);
    void Remove(const QPoint &cell, bool allStages);
    void RemoveSelected(bool allStages);
    /// False, and nothing moves, when one would leave the grid or land on another.
    bool MoveSelected(const QPoint &by);
    enum class Applied { Yes, NoRoom, WouldMoveWired };
    /// Numbers the selected columns along a WiringWay, from their lowest address or from the beginning of a universe;
    /// whoever had these addresses gets theirs. Without a selection it numbers all from the start. Others that were
    /// numbered by hand before move only with mayMoveWired.
    Applied ApplyWay(int way, std::optional<int> universe = {}, bool mayMoveWired = false);
    /// The first from that one on in which no column was numbered by hand.
    int FreeUniverse(int from) const;

    void Select(const QRect &cells, bool toggle);
    /// The one whose fixture on the stage begins there, or none.
    void SelectByAddress(int channel);
    void ClearSelection();
    bool HasSelection() const;
    /// On the current stage, of the selected columns or else of all.
    int LowestChannel() const;

    /// Does nothing when nothing has changed since the last.
    void AddUndoPoint();
    void Undo() { Restore(position - 1); }
    void Redo() { Restore(position + 1); }

    int ZWay() const { return zWay; }
    void SetZWay(int way);

private:
    struct Snapshot {
        CellCount size;
        AddressRange range;
        int zWay;
        std::vector<Column> columns;
        PixelProfile profile;
        int numberedFor;  // the channels of the profile that the columns had
        int start;        // the range is the one that the columns had
        bool isNewStart = false;
    };

    void Add(Snapshot snapshot);
    void Restore(int snapshot);
    void ForgetHistory();
    size_t CellIndex(const QPoint &cell) const { return size_t(cell.y()) * size_t(size.columns) + size_t(cell.x()); }
    std::bitset<kUniverseChannels> AllStages() const;
    void FillGrid();
    void Renumber();
    bool AddAtFreeAddresses(const std::vector<Column> &added);
    void Reindex();

    CellCount size;
    int stage = 0;
    PixelProfile profile;
    int zWay = kZForward;
    AddressRange range;
    std::vector<Column> columns;
    std::vector<int> byCell;  // the column that has a fixture there on any stage
    std::vector<Snapshot> snapshots;
    int position = -1;
    bool hasChanged = true;  // since the last of them
};
