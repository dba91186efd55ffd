#pragma once

#include <QtCore/QString>
#include <optional>

#include "grelmo/patch/address_range.h"
#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/patch/strips/strip.h"

/// A matrix of strips while it is patched: the strips, their addresses, the zoom in whose pixels they lie, and what
/// can be undone. With a profile of several beams each strip is one fixture, else each of its cells.
class CStripPatch {
public:
    /// Pixels of a cell in the zoom that it begins with, and in which matrices store their offset.
    static constexpr int kUsualCellSize = 10;

    CStripPatch(QSize cells, int startChannel, PixelProfile profile);

    QSize Size() const { return size; }
    QSize Area() const { return size * cellSize; }
    void SetSize(QSize cells);
    void EnsureSize(QSize cells);
    int CellSize() const { return cellSize; }
    /// One step in, or out for -1.
    void Zoom(int steps);
    /// In the zoom that it begins with: the margin around strips is the same in all.
    CStripPatch Unzoomed() const;

    // --- Addresses, absolute. No strip crosses the end of a universe, but they may run past the last one.

    int Start() const { return start; }
    const PixelProfile &Profile() const { return profile; }
    int FixtureChannels() const { return ::ChannelsOf(*profile); }
    int Beams() const;
    int ChannelsOf(int cellCount) const { return Beams() > 1 ? FixtureChannels() : cellCount * FixtureChannels(); }
    int MostCells() const { return Beams() > 1 ? Beams() : kUniverseChannels / FixtureChannels(); }
    /// The channel itself where a strip of so many cells fits behind it, else the beginning of the next universe.
    int FitAt(int channel, int cellCount) const;
    /// Behind the highest strip.
    int NextFreeAddress(int cellCount) const;
    bool HasRoomFor(int cellCount) const { return NextFreeAddress(cellCount) < kAllChannels; }
    bool IsAddressable() const;
    // These two number all strips anew, one behind the other in the order of the list.

    /// An undo point of its own, as a whole: the user clicks through others on the way to it.
    void SetStart(int channel);
    /// An undo point of its own. False, and nothing changes, when the strips can't be made of such fixtures.
    bool SetProfile(const PixelProfile &newProfile);

    // --- Strips

    /// Below all strips.
    QPoint FindFreeSpot() const;
    /// A serpentine; without a corner at the free spot, for which the matrix grows.
    CStrip &AddDefaultStrip(int cellCount, std::optional<QPoint> corner = {});
    /// False when addresses ran out.
    bool DuplicateSelected();
    void RemoveSelected();
    std::vector<CStrip *> Selected();
    void SelectStripAt(int channel);
    void ClearSelection();
    /// Of the strips and the background picture.
    QRect UsedArea() const;

    void AddUndoPoint();
    /// What is there becomes the first state.
    void ForgetHistory();
    void Undo() { Restore(position - 1); }
    void Redo() { Restore(position + 1); }

    std::vector<CStrip> strips;
    QString backgroundFile;  // empty for none
    QRect backgroundRect;

private:
    struct Snapshot {
        std::vector<CStrip> strips;
        int start;
        PixelProfile profile;
        bool isNewStart = false;
    };

    void SetCellSize(int pixels);
    void Restore(int snapshot);
    void NumberAnew();

    QSize size;
    int cellSize = kUsualCellSize;
    int start;
    PixelProfile profile;
    std::vector<Snapshot> snapshots;
    int position = -1;
};
