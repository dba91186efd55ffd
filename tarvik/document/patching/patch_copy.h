#pragma once

#include <QtCore/QSet>
#include <bitset>

#include "common/base/owned_list.h"
#include "tarvik/document/patching/patch_entry.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

class ShowContent;

/// The patch while the user edits it. The show stays as it is, and plays on, until ApplyPatch; it must keep its
/// fixtures and matrices meanwhile. Profiles that are new belong to the copy and end with it.
class CPatchCopy {
public:
    explicit CPatchCopy(const ShowContent &content);
    Q_DISABLE_COPY(CPatchCopy)

    int UniverseCount() const { return universeCount; }
    /// Whether ApplyPatch would change the show.
    bool IsChanged() const;
    PatchEntries InUniverse(int universe) const;
    CPatchEntry *BlockAt(int universe, int address) const;

    // --- Free channels

    using Channels = std::bitset<kUniverseChannels>;
    Channels TakenChannels(int universe, const PatchEntries &except = {}) const;
    /// Channels beyond the end of the universe count as free.
    static bool IsRangeFree(const Channels &taken, int first, int count);
    /// All addresses at which a fixture of so many channels fits.
    QVector<int> FreeAddresses(int universe, int channels) const;

    struct Room {
        int fixtures = 0;
        int limit = 0;  // the first position that is taken, or the end of the last universe
    };
    /// For fixtures that follow each other from the position on.
    Room CountFreeFixtures(int position, int channels) const;

    // --- Fixtures. New ones get the lowest free numbers.

    /// Each begins `offset` channels after the one before. False when not all find room; the others stay.
    bool PatchRow(CFixtureProfileData &profile, const QString &baseName, int position, int count, int offset);
    /// Copies go behind the last fixture of the universe, as far as they fit. Those of matrices are left out.
    void Paste(const PatchEntries &originals, int universe);
    void Remove(const PatchEntries &leaving);

    // --- Matrices. False, and nothing changes, when a fixture would lie over another.

    /// It takes the place of `replaced`.
    bool AddMatrix(CFixtureProfileData &profile, const QString &baseName, const MatrixPlan &plan,
                   const PatchEntries &replaced = {});
    bool LayOutMatrix(CPatchItem &item, const MatrixPlan &plan);
    static MatrixPlan GetPlan(const CPatchItem &item);

    // --- Profiles

    CFixtureProfileData &AddProfile(const CProfile &profile);
    bool UsesProfile(const CFixtureProfileData *profile) const;
    /// Those with a profile from that file, and with so many channels.
    PatchEntries FindByProfile(const QString &path, int channels) const;
    /// It must have as many channels as the former one. A matrix changes as a whole.
    static void SetProfile(const PatchEntries &changing, CFixtureProfileData &profile);
    /// For all that use the profile. Returns the one that they have now: one of the show is copied first.
    CFixtureProfileData &MoveBeams(CFixtureProfileData &profile, const std::vector<QPointF> &beams);

    OwnedList<CPatchEntry> entries;
    OwnedList<CPatchItem> items;
    OwnedList<CFixtureProfileData> profiles;
    QVector<CFixture *> removedFixtures;
    QVector<CMatrix *> removedMatrices;

private:
    QSet<int> UsedIds(const CPatchItem *except = nullptr) const;
    bool HasRoomFor(const MatrixPlan &plan, int channels, const PatchEntries &except) const;
    void Fill(CPatchItem &item, CFixtureProfileData &profile, const QString &baseName, const MatrixPlan &plan);
    void NumberMatrix(CPatchItem &item, int start, const QString &baseName);

    int universeCount;
};
