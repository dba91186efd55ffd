/*
 * Keeps strips, start address and profile in step and records them as snapshots. `strips` is
 * public and edited from outside, so such a change enters the history only when AddUndoPoint runs
 * after it. Addresses come from FitAt and depend on the profile's channels; a new start or a
 * different profile therefore numbers all strips again. Positions are in pixels of the current
 * zoom, and SetCellSize converts them together with the background. The matrix size and the
 * background lie outside the history.
 */
#include "grelmo/patch/strips/strip_patch.h"

#include "common/profiles/profile.h"

namespace {

constexpr int kCellSizes[] = {3, 5, CStripPatch::kUsualCellSize, 15, 20, 25};
constexpr size_t kMostSnapshots = 10;
// In cells.
constexpr int kFreeBorder = 10, kStripGap = 2, kRowsForCopies = 100;

}  // namespace

CStripPatch::CStripPatch(QSize cells, int startChannel, PixelProfile first)
    : size(cells), start(startChannel), profile(std::move(first)) {
    AddUndoPoint();
}

void CStripPatch::SetSize(QSize cells) {
    size = cells;
    for (CStrip &strip : strips) {
        strip.KeepInside(Area());
    }
}

void CStripPatch::EnsureSize(QSize cells) {
    size = size.expandedTo(cells.boundedTo({kLongestPatchSide, kLongestPatchSide}));
}

void CStripPatch::Zoom(int steps) {
    // `level` is unsigned: a step out from the smallest size gives a huge value, so the one
    // comparison below guards both ends. From 10, the third entry, one step in leads to 15.
    const auto level = size_t(std::find(std::begin(kCellSizes), std::end(kCellSizes), cellSize) - kCellSizes + steps);
    if (level < std::size(kCellSizes)) {
        SetCellSize(kCellSizes[level]);
    }
}

CStripPatch CStripPatch::Unzoomed() const {
    CStripPatch copy = *this;
    copy.SetCellSize(kUsualCellSize);
    return copy;
}

void CStripPatch::SetCellSize(int pixels) {
    const int old = std::exchange(cellSize, pixels);
    backgroundRect = {backgroundRect.topLeft() * cellSize / old, backgroundRect.size() * cellSize / old};
    for (CStrip &strip : strips) {
        strip.Rescale(cellSize);
    }
}

// --- Addresses

int CStripPatch::Beams() const {
    return profile->GetBeamCount();
}

int CStripPatch::FitAt(int channel, int cellCount) const {
    // With 512 channels to a universe, 60 channels from 500 on would end at 560, so the strip goes
    // to 512. Address 0 is taken as it is, since the next universe would offer no more room.
    const int address = channel % kUniverseChannels;
    return address == 0 || address + ChannelsOf(cellCount) <= kUniverseChannels ? channel
                                                                                : channel - address + kUniverseChannels;
}

int CStripPatch::NextFreeAddress(int cellCount) const {
    int channel = start;
    for (const CStrip &strip : strips) {
        channel = std::max(channel, strip.channel + ChannelsOf(strip.Count()));
    }
    return FitAt(channel, cellCount);
}

bool CStripPatch::IsAddressable() const {
    return std::all_of(strips.begin(), strips.end(), [](const CStrip &strip) { return strip.channel < kAllChannels; });
}

void CStripPatch::SetStart(int channel) {
    // A start that was set just before is undone first, so the new one replaces it: going from 0
    // over 1 to 2 leaves one undo step, back to 0.
    if (snapshots[size_t(position)].isNewStart && position > 0) {
        Undo();
    }
    if (start != channel) {
        start = channel;
        NumberAnew();
        AddUndoPoint();
        snapshots.back().isNewStart = true;
    }
}

bool CStripPatch::SetProfile(const PixelProfile &newProfile) {
    const int channels = ::ChannelsOf(*newProfile), beams = newProfile->GetBeamCount();
    // With one beam, a strip of 170 cells can go from 3 channels each to 2, but not to 4: 680
    // channels exceed a universe of 512.
    const auto canBeMade = [&](const CStrip &strip) {
        return beams == Beams() && (beams > 1 || strip.Count() * channels <= kUniverseChannels);
    };
    if (!std::all_of(strips.begin(), strips.end(), canBeMade)) {
        return false;
    }
    const PixelProfile before = std::exchange(profile, newProfile);
    // An equal profile only replaces the one in the current snapshot; addresses and history stay.
    if (IsSameProfile(*before, *newProfile)) {
        snapshots[size_t(position)].profile = newProfile;
        return true;
    }
    NumberAnew();
    AddUndoPoint();
    return true;
}

void CStripPatch::NumberAnew() {
    int next = start;
    for (CStrip &strip : strips) {
        strip.channel = FitAt(next, strip.Count());
        next = strip.channel + ChannelsOf(strip.Count());
    }
}

// --- Strips

QPoint CStripPatch::FindFreeSpot() const {
    int y = kFreeBorder * cellSize;
    for (const CStrip &strip : strips) {
        y = std::max(y, strip.Bounds().bottom() - CStrip::kEndMargin);
    }
    return {kFreeBorder * cellSize, y + kStripGap * cellSize};
}

CStrip &CStripPatch::AddDefaultStrip(int cellCount, std::optional<QPoint> corner) {
    if (!corner) {
        corner = FindFreeSpot();
        EnsureSize({0, corner->y() / cellSize + kFreeBorder});
    }
    CStrip &strip = strips.emplace_back(NextFreeAddress(cellCount), cellSize, *corner, cellCount);
    strip.LayOutSerpentine(Area());
    return strip;
}

bool CStripPatch::DuplicateSelected() {
    int top = INT_MAX;
    for (const CStrip &strip : strips) {
        top = std::min(top, strip.Bounds().top() + CStrip::kEndMargin);
    }
    const int below = FindFreeSpot().y() + kStripGap * cellSize;
    const size_t count = strips.size();
    bool fits = true;
    // `count` dates from before the copies, so they aren't copied in turn, and indices stay valid
    // while the vector grows. All copies move by the same distance, which keeps their arrangement
    // unless KeepInside has to shift one.
    for (size_t i = 0; i < count && fits; ++i) {
        if (!strips[i].HasSelection() || !(fits = HasRoomFor(strips[i].Count()))) {
            continue;
        }
        CStrip copy = strips[i];
        copy.ClearSelection();
        copy.channel = NextFreeAddress(copy.Count());
        copy.Translate({0, below - top});
        while (copy.Bounds().bottom() > Area().height() && size.height() < kLongestPatchSide) {
            EnsureSize(size + QSize(0, kRowsForCopies));
        }
        copy.KeepInside(Area());
        strips.push_back(std::move(copy));
    }
    if (strips.size() > count) {
        AddUndoPoint();
    }
    return fits;
}

void CStripPatch::RemoveSelected() {
    const auto end = std::remove_if(strips.begin(), strips.end(), std::mem_fn(&CStrip::HasSelection));
    if (end != strips.end()) {
        strips.erase(end, strips.end());
        AddUndoPoint();
    }
}

// The pointers lead into `strips`, so they must not be used after a strip was added or removed.
std::vector<CStrip *> CStripPatch::Selected() {
    std::vector<CStrip *> selected;
    for (CStrip &strip : strips) {
        if (strip.HasSelection()) {
            selected.push_back(&strip);
        }
    }
    return selected;
}

void CStripPatch::SelectStripAt(int channel) {
    ClearSelection();
    for (CStrip &strip : strips) {
        if (strip.channel == channel) {
            strip.SelectAllCells();
            return;
        }
    }
}

void CStripPatch::ClearSelection() {
    for (CStrip &strip : strips) {
        strip.ClearSelection();
    }
}

QRect CStripPatch::UsedArea() const {
    QRect used = backgroundFile.isEmpty() ? QRect() : backgroundRect;
    for (const CStrip &strip : strips) {
        used |= strip.Bounds();
    }
    return used.adjusted(0, 0, -1, -1);
}

// --- Undo

void CStripPatch::AddUndoPoint() {
    // Drops the states that Redo could reach, or all of them when ForgetHistory has set the
    // position to -1.
    snapshots.erase(snapshots.begin() + (position + 1), snapshots.end());
    snapshots.push_back({strips, start, profile});
    for (CStrip &strip : snapshots.back().strips) {
        strip.ClearSelection();
    }
    // The current state is one of the ten, so at most nine steps back are possible.
    if (snapshots.size() > kMostSnapshots) {
        snapshots.erase(snapshots.begin());
    }
    position = int(snapshots.size()) - 1;
}

void CStripPatch::ForgetHistory() {
    position = -1;
    AddUndoPoint();
}

void CStripPatch::Restore(int snapshot) {
    // A snapshot of -1 becomes a huge size_t, so Undo at the first state and Redo at the last do
    // nothing.
    if (size_t(snapshot) >= snapshots.size()) {
        return;
    }
    const Snapshot &kept = snapshots[size_t(snapshot)];
    position = snapshot;
    strips = kept.strips;
    start = kept.start;
    profile = kept.profile;
    // The strips were kept in the zoom and matrix size of their time. Neither is undone, so the
    // strips are fitted to the present ones.
    for (CStrip &strip : strips) {
        strip.Rescale(cellSize);
        strip.KeepInside(Area());
    }
}
