#pragma once

#include <QtCore/QRect>
#include <optional>

#include "tarvik/document/patching/patch_entry.h"

/// The order in which addresses run through a matrix.
struct MatrixOrder {
    bool byColumns = false;
    bool fromRight = false, fromBottom = false;  // the corner where it begins
    bool zigzag = false;                         // every second line runs back

    static constexpr int kCount = 16;
    /// Eight by rows, then eight by columns; the last four of each are zigzags.
    static MatrixOrder FromNumber(int number);
};

/// A matrix while it is laid out: which places of its grid hold a fixture, and at which channels. Fixtures follow each
/// other from the start on; in each universe they keep to a window of channels, and all end before the limit.
class CMatrixLayout {
public:
    /// A cell keeps its index when it is moved. What an empty one holds means nothing, but its entry comes back with
    /// it.
    struct Cell : MatrixPlan::Cell {
        bool isPlaced = false;
    };

    /// `start` and `limit` are positions; the limit is the first channel that the matrix may not use.
    CMatrixLayout(int channels, int start, int limit, int columns, int rows);

    int Channels() const { return channels; }
    int StartUniverse() const { return start / kUniverseChannels; }
    int LastUniverse() const { return (limit - 1) / kUniverseChannels; }
    int Columns() const { return columns; }
    int Rows() const { return rows; }
    const std::vector<Cell> &Cells() const { return cells; }
    int CellAt(const QPoint &place) const;  // -1 for none
    int EmptyCount() const;
    int FixtureNumber(int cell) const;
    QVector<int> BuildOrder() const;  // the placed cells by their addresses

    MatrixPlan Plan() const;
    void SetPlan(const MatrixPlan &plan);  // of the same size

    // --- The window of channels in each universe. Cells follow with the next Resize.

    QVector<int> FirstAddresses() const;  // at which a fixture fits
    void SetFirstAddress(int address);    // with as many fixtures as fit
    int FixturesPerUniverse() const { return perUniverse; }
    void SetFixturesPerUniverse(int count) { perUniverse = count; }
    int LastAddress() const { return firstAddress + perUniverse * channels - 1; }
    int CountCapacity() const;

    // --- Changes

    /// With empty places it is filled anew; a full one keeps its first fixture alone.
    void ResetLayout();
    /// Empty places stay empty, new ones are filled. Without `keepAddresses` all are addressed anew, row by row.
    void Resize(int columns, int rows, bool keepAddresses);
    /// Those that hold none yet get a fixture. False when the addresses run out.
    bool AddCells(const QVector<QPoint> &places);
    void RemoveCells(const QVector<int> &indexes);
    /// False, and nothing moves, when one would leave the grid or meet a cell that stays.
    bool MoveCells(const QVector<int> &indexes, const QPoint &by);
    /// Addresses the chosen cells, or all, without gaps and in that order: from their lowest address on, or from the
    /// beginning of a universe.
    void ApplyOrder(const MatrixOrder &order, QVector<int> chosen, std::optional<int> universe);

private:
    int FirstPosition() const;
    int NextPosition(int position) const;
    bool Fits(int position) const { return position + channels <= limit; }
    void LayOutAfresh();
    void AddressInTurn();
    bool AddressFreely(const QVector<int> &indexes);
    void CloseUp(const QVector<int> &chosen, int position);
    void SortCells(QVector<int> &indexes, const MatrixOrder &order) const;
    void IndexPlaces();

    int channels, start, limit;
    int columns, rows;
    int firstAddress = 0, perUniverse = 0;
    std::vector<Cell> cells;
    std::vector<int> cellAtPlace;  // row by row
};
