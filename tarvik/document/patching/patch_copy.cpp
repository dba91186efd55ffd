/*
 * Holds a patch that can be edited apart from the show: entries for fixtures, items for matrices,
 * and profiles that were added on the way. An entry and its item point to each other, so both
 * sides have to change together. Matrices are checked by HasRoomFor before anything changes, then
 * Fill sets their entries and NumberMatrix their numbers. Remove keeps a list of the fixtures and
 * matrices of the show that have left, and IsChanged reads these lists along with the entries and
 * items.
 */
#include "tarvik/document/patching/patch_copy.h"

#include <QtCore/QHash>
#include <algorithm>
#include <map>

#include "common/base/erase_if.h"
#include "tarvik/document/show_content.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"

namespace {

/// Hands out the numbers that no fixture has, the lowest first.
class CFreeIds {
public:
    explicit CFreeIds(QSet<int> usedIds) : used(std::move(usedIds)) {}

    int Take() {
        // Numbers are never given back, so all below `lowest` are used and the search need not
        // start over.
        while (used.contains(lowest)) {
            ++lowest;
        }
        used.insert(lowest);
        return lowest;
    }
    /// The wanted one if it is free.
    int Take(int wanted) {
        if (wanted < 1 || used.contains(wanted)) {
            return Take();
        }
        used.insert(wanted);
        return wanted;
    }
    int FindRun(int length) const {
        // With 2 used and a length of 3, 1 is free, 2 moves the start to 3, and 3 to 5 are free,
        // so the result is 3. Nothing is reserved by this.
        int first = 1;
        for (int id = 1; id < first + length; ++id) {
            if (used.contains(id)) {
                first = id + 1;
            }
        }
        return first;
    }

private:
    QSet<int> used;
    int lowest = 1;
};

void MarkRange(CPatchCopy::Channels &taken, int first, int count) {
    for (int address = first; address < std::min(first + count, kUniverseChannels); ++address) {
        taken.set(size_t(address));
    }
}

}  // namespace

CPatchCopy::CPatchCopy(const ShowContent &content) : universeCount(content.UniverseCount()) {
    QHash<const CFixture *, CPatchEntry *> entryOf;
    for (CFixture *fixture : qAsConst(content.allFixturesGroup->fixtures)) {
        entryOf.insert(fixture, entries.Append(std::make_unique<CPatchEntry>(*fixture)));
    }
    for (CMatrix *matrix : qAsConst(content.allFixturesGroup->matrices)) {
        if (matrix->fixtures.empty()) {
            continue;
        }
        CPatchItem &item = *items.Append(std::make_unique<CPatchItem>());
        item.columns = matrix->columns;
        item.rows = matrix->rows;
        item.matrix = matrix;
        for (const CMatrix::Entry &cell : matrix->fixtures) {
            // Every fixture of a matrix must also be in the group of all fixtures, as its entry is
            // used without a test. The place counts cells, not units of the rectangle: a left edge
            // of 30 with a width of 10 is column 3.
            CPatchEntry *entry = entryOf.value(cell.fixture);
            entry->item = &item;
            entry->place = {cell.rect.left() / cell.rect.width(), cell.rect.top() / cell.rect.height()};
            item.entries.append(entry);
        }
    }
}

bool CPatchCopy::IsChanged() const {
    return !removedFixtures.isEmpty() || !removedMatrices.isEmpty() ||
           std::any_of(entries.begin(), entries.end(), [](const auto &entry) { return entry->DiffersFromFixture(); }) ||
           std::any_of(items.begin(), items.end(), [](const auto &item) { return !item->matrix || item->modified; });
}

PatchEntries CPatchCopy::InUniverse(int universe) const {
    PatchEntries found;
    for (const auto &entry : entries) {
        if (entry->Universe() == universe) {
            found.append(entry.get());
        }
    }
    return found;
}

CPatchEntry *CPatchCopy::BlockAt(int universe, int address) const {
    const auto found = std::find_if(entries.begin(), entries.end(), [=](const auto &entry) {
        return entry->Universe() == universe && entry->First() <= address && address <= entry->Last();
    });
    return found == entries.end() ? nullptr : found->get();
}

// --- Free channels

CPatchCopy::Channels CPatchCopy::TakenChannels(int universe, const PatchEntries &except) const {
    // Entries in `except` count as free, so that what is about to be moved or replaced does not
    // stand in its own way.
    const QSet<CPatchEntry *> ignored(except.begin(), except.end());
    Channels taken;
    for (CPatchEntry *entry : InUniverse(universe)) {
        if (!ignored.contains(entry)) {
            MarkRange(taken, entry->First(), entry->ChannelCount());
        }
    }
    return taken;
}

bool CPatchCopy::IsRangeFree(const Channels &taken, int first, int count) {
    // What lies beyond the end of the universe is not looked at, so callers have to test
    // themselves whether the range fits in.
    for (int address = first; address < std::min(first + count, kUniverseChannels); ++address) {
        if (taken.test(size_t(address))) {
            return false;
        }
    }
    return true;
}

QVector<int> CPatchCopy::FreeAddresses(int universe, int channels) const {
    const Channels taken = TakenChannels(universe);
    QVector<int> addresses;
    for (int first = 0; channels > 0 && first + channels <= kUniverseChannels; ++first) {
        if (IsRangeFree(taken, first, channels)) {
            addresses.append(first);
        }
    }
    return addresses;
}

CPatchCopy::Room CPatchCopy::CountFreeFixtures(int position, int channels) const {
    Room room{0, ChannelPosition(universeCount, 0)};
    for (const auto &entry : entries) {
        if (entry->Position() >= position) {
            room.limit = std::min(room.limit, entry->Position());
        }
    }
    for (int start = position; channels > 0 && start < room.limit;) {
        const int end = ChannelPosition(start / kUniverseChannels + 1, 0);
        // No fixture crosses into another universe, so each part is divided by itself. From 500 to
        // a limit of 1024 with 10 channels, the first 12 channels hold one and the next 512 hold
        // 51, together 52.
        room.fixtures += (std::min(end, room.limit) - start) / channels;
        start = end;
    }
    return room;
}

// --- Fixtures

QSet<int> CPatchCopy::UsedIds(const CPatchItem *except) const {
    QSet<int> ids;
    for (const auto &entry : entries) {
        // Entries outside matrices have a null item. Without the first test they would be left out
        // whenever `except` is null.
        if (!except || entry->item != except) {
            ids.insert(entry->id);
        }
    }
    return ids;
}

bool CPatchCopy::PatchRow(CFixtureProfileData &profile, const QString &baseName, int position, int count, int offset) {
    CFreeIds ids(UsedIds());
    int universe = position / kUniverseChannels, address = position % kUniverseChannels;
    Channels taken = TakenChannels(universe);
    for (int i = 0; i < count; ++i, address += offset) {
        // `offset` is the room that each fixture gets, and that is tested below. With 10 from
        // address 500, the second fixture would need 510 to 519 and so begins the next universe.
        if (address + offset > kUniverseChannels) {
            taken = TakenChannels(++universe);
            address = 0;
        }
        if (universe >= universeCount || !IsRangeFree(taken, address, offset)) {
            // Entries made before the obstacle stay in the patch.
            return false;
        }
        CPatchEntry &entry =
            *entries.Append(std::make_unique<CPatchEntry>(profile, ChannelPosition(universe, address)));
        entry.id = ids.Take();
        entry.SetNameFromBase(baseName);
    }
    return true;
}

void CPatchCopy::Paste(const PatchEntries &originals, int universe) {
    CFreeIds ids(UsedIds());
    int next = 0;
    // Copies go behind the last entry of the universe; gaps before it are not filled.
    for (const CPatchEntry *entry : InUniverse(universe)) {
        next = std::max(next, entry->Last() + 1);
    }
    for (const CPatchEntry *original : originals) {
        // An original that is too long is passed over, but a shorter one after it can still fit.
        if (original->item || next + original->ChannelCount() > kUniverseChannels) {
            continue;
        }
        CPatchEntry &copy = *entries.Append(std::make_unique<CPatchEntry>(*original));
        // A copy is a new fixture. With the old pointer, two entries would stand for one fixture,
        // and removing the copy would list that fixture as removed.
        copy.fixture = nullptr;
        copy.SetAddress(next, universe);
        copy.id = ids.Take();
        copy.SetNameFromBase(CFixture::BaseName(original->name));
        next += copy.ChannelCount();
    }
}

void CPatchCopy::Remove(const PatchEntries &leaving) {
    const QSet<CPatchEntry *> gone(leaving.begin(), leaving.end());
    // Items hold plain pointers to entries, so they let go of them first. Both loops run
    // backwards, as taking one out shifts those behind it. An item that is already empty goes too,
    // which LayOutMatrix needs when its plan has no cells.
    for (int i = items.Count() - 1; i >= 0; --i) {
        CPatchItem &item = *items.At(i);
        EraseIf(item.entries, [&gone](CPatchEntry *entry) { return gone.contains(entry); });
        if (!item.entries.isEmpty()) {
            continue;
        }
        if (item.matrix) {
            removedMatrices.append(item.matrix);
        }
        items.Take(i);
    }
    for (int i = entries.Count() - 1; i >= 0; --i) {
        if (!gone.contains(entries.At(i))) {
            continue;
        }
        // An entry without a fixture was added in this copy and leaves no trace.
        if (CFixture *fixture = entries.Take(i)->fixture) {
            removedFixtures.append(fixture);
        }
    }
}

// --- Matrices

bool CPatchCopy::HasRoomFor(const MatrixPlan &plan, int channels, const PatchEntries &except) const {
    std::map<int, Channels> takenIn;
    for (const MatrixPlan::Cell &cell : plan.cells) {
        const int universe = cell.position / kUniverseChannels, address = cell.position % kUniverseChannels;
        if (!takenIn.count(universe)) {
            takenIn[universe] = TakenChannels(universe, except);
        }
        if (universe >= universeCount || address + channels > kUniverseChannels ||
            !IsRangeFree(takenIn[universe], address, channels)) {
            return false;
        }
        // Marking the cell's channels also keeps later cells of the same plan from overlapping it.
        MarkRange(takenIn[universe], address, channels);
    }
    return true;
}

bool CPatchCopy::AddMatrix(CFixtureProfileData &profile, const QString &baseName, const MatrixPlan &plan,
                           const PatchEntries &replaced) {
    if (!HasRoomFor(plan, profile.GetChannelCount(), replaced)) {
        return false;
    }
    // Comes before Fill, so that the numbers of the old entries are free for the matrix. Cells of
    // the plan must not name any of these entries, and a plan without cells just removes them.
    Remove(replaced);
    if (!plan.cells.empty()) {
        Fill(*items.Append(std::make_unique<CPatchItem>()), profile, baseName, plan);
    }
    return true;
}

bool CPatchCopy::LayOutMatrix(CPatchItem &item, const MatrixPlan &plan) {
    CFixtureProfileData &profile = item.Profile();
    if (!HasRoomFor(plan, profile.GetChannelCount(), item.entries)) {
        return false;
    }
    QSet<CPatchEntry *> kept;
    for (const MatrixPlan::Cell &cell : plan.cells) {
        kept.insert(cell.entry);
    }
    PatchEntries dropped = item.entries;
    EraseIf(dropped, [&kept](CPatchEntry *entry) { return kept.contains(entry); });
    // Fill has to come before Remove, which would drop the item if none of its old entries were
    // kept. The dropped ones still point to the item meanwhile, so NumberMatrix treats their
    // numbers as free.
    Fill(item, profile, CProfile::GetProfileName(profile.fixtPath), plan);
    Remove(dropped);
    return true;
}

void CPatchCopy::Fill(CPatchItem &item, CFixtureProfileData &profile, const QString &baseName, const MatrixPlan &plan) {
    item.columns = plan.columns;
    item.rows = plan.rows;
    item.modified = true;
    item.entries.clear();
    for (const MatrixPlan::Cell &cell : plan.cells) {
        CPatchEntry *entry = cell.entry ? cell.entry : entries.Append(std::make_unique<CPatchEntry>(profile, 0));
        entry->SetPosition(cell.position);
        entry->item = &item;
        entry->place = cell.place;
        item.entries.append(entry);
    }
    NumberMatrix(item, plan.start, baseName);
}

/// Numbers follow the addresses. Gaps between those can lead to a number that is taken, and files name fixtures by
/// their number: such a fixture gets a free one.
void CPatchCopy::NumberMatrix(CPatchItem &item, int start, const QString &baseName) {
    CFreeIds ids(UsedIds(&item));
    // Asks for as many numbers as the full grid has places, so that empty ones can be filled later
    // without a clash.
    const int first = ids.FindRun(item.columns * item.rows);
    PatchEntries byAddress = item.entries;
    std::sort(byAddress.begin(), byAddress.end(),
              [](const CPatchEntry *a, const CPatchEntry *b) { return a->Position() < b->Position(); });
    for (CPatchEntry *entry : qAsConst(byAddress)) {
        // With `first` 5, start 0 and 3 channels, position 6 wants number 7. Going by address, the
        // lower of two cells that miss their number gets the lower free one.
        entry->id = ids.Take(first + (entry->Position() - start) / std::max(entry->ChannelCount(), 1));
        entry->SetNameFromBase(baseName);
    }
}

// The entries go along in the plan, so that LayOutMatrix can tell which fixtures are kept.
MatrixPlan CPatchCopy::GetPlan(const CPatchItem &item) {
    MatrixPlan plan{item.columns, item.rows, item.FirstPosition(), {}};
    for (CPatchEntry *entry : item.entries) {
        plan.cells.push_back({entry->place, entry->Position(), entry});
    }
    return plan;
}

// --- Profiles

CFixtureProfileData &CPatchCopy::AddProfile(const CProfile &profile) {
    CFixtureProfileData &added = *profiles.Append(std::make_unique<CFixtureProfileData>(profile));
    added.Refresh();
    return added;
}

bool CPatchCopy::UsesProfile(const CFixtureProfileData *profile) const {
    // Compares the object itself, whereas FindByProfile goes by path and channel count and so also
    // finds entries that use another copy of the profile.
    return std::any_of(entries.begin(), entries.end(),
                       [profile](const auto &entry) { return entry->profile == profile; });
}

PatchEntries CPatchCopy::FindByProfile(const QString &path, int channels) const {
    PatchEntries found;
    for (const auto &entry : entries) {
        if (entry->profile->fixtPath == path && entry->ChannelCount() == channels) {
            found.append(entry.get());
        }
    }
    return found;
}

void CPatchCopy::SetProfile(const PatchEntries &changing, CFixtureProfileData &profile) {
    for (CPatchEntry *entry : changing) {
        if (entry->item && entry->profile != &profile) {
            entry->item->modified = true;
            // A matrix has one profile for all its cells, so a single changed member takes the
            // others with it, also those that are not in `changing`.
            for (CPatchEntry *member : qAsConst(entry->item->entries)) {
                member->profile = &profile;
            }
        }
        entry->profile = &profile;
    }
}

CFixtureProfileData &CPatchCopy::MoveBeams(CFixtureProfileData &profile, const std::vector<QPointF> &beams) {
    // A profile that is not in `profiles` is copied before its beams change, so the original stays
    // as it was. The entries that used it then go over to the copy; for one that is already in the
    // list, SetProfile changes nothing.
    CFixtureProfileData &own = profiles.IndexOf(&profile) >= 0 ? profile : AddProfile(profile);
    own.beams = beams;
    own.UpdateBeamExtent();
    for (const auto &entry : entries) {
        if (entry->profile == &profile) {
            SetProfile({entry.get()}, own);
        }
    }
    return own;
}
