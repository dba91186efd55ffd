/*
 * Carries an edited patch copy over into the show. CPatchApplier takes the profiles, deletes what
 * was removed, updates the fixtures that stay and then makes new fixtures and matrices, while it
 * collects the moves and the news. Scenes and effects follow at the end, when all fixtures are in
 * place. CanApplyPatch and StopWhatIsInTheWay look at the playing side and need the copy as it was
 * before ApplyPatch.
 */
#include "tarvik/document/patching/apply_patch.h"

#include <algorithm>

#include "tarvik/document/patching/effect_refresh.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

/// A fixture with more beams is a matrix by itself.
constexpr int kMostBeamsOfSingle = 8;

// Good for one run: Apply takes profiles out of the copy and writes the new fixtures into its
// entries.
class CPatchApplier {
public:
    CPatchApplier(CShow &toShow, CPatchCopy &copy) : show(toShow), content(toShow.Content()), patch(copy) {}

    PatchNews Apply();

private:
    void TakeProfiles();
    void DeleteRemoved();
    void UpdateFixture(const CPatchEntry &entry);
    CFixture &MakeFixture(CPatchEntry &entry, int matrixId);
    void MakeMatrix(const CPatchItem &item);
    void UpdateMatrix(const CPatchItem &item);
    void FillMatrix(CMatrix &matrix, const CPatchItem &item);

    CShow &show;
    ShowContent &content;
    CPatchCopy &patch;
    PatchNews news;
    // Hold the former and the new address of each fixture that moves, for the scenes and effects
    // to follow.
    std::vector<ChannelMove> moves;
    QVector<CFixture *> added;
};

GroupLayout NewLayout(const CFixtureProfileData &profile) {
    GroupLayout layout;
    layout.drawMode = CFixture::DefaultDrawMode(profile);
    return layout;
}

PatchNews CPatchApplier::Apply() {
    // Has to be built before anything changes: it finds the fixtures in question by comparing the
    // profile of the entry with that of the fixture, and UpdateFixture makes the two equal.
    CEffectRefresh effects(show, patch);
    // The show must own the profiles before fixtures and matrices point to them.
    TakeProfiles();
    DeleteRemoved();
    for (const auto &entry : patch.entries) {
        if (entry->fixture) {
            UpdateFixture(*entry);
        }
    }
    for (int universe = 0; universe < patch.UniverseCount(); ++universe) {
        for (CPatchEntry *entry : patch.InUniverse(universe)) {
            // Entries that exist are done, and those of an item get their fixture in FillMatrix.
            if (entry->fixture || entry->item) {
                continue;
            }
            // With 8 beams a fixture stays single; with 9 it becomes a matrix of one column and
            // one row that holds just itself.
            if (entry->profile->GetBeamCount() > kMostBeamsOfSingle) {
                MakeMatrix({1, 1, false, nullptr, {entry}});
            } else {
                news.fixtures.append(&MakeFixture(*entry, -1));
            }
        }
    }
    for (const auto &item : patch.items) {
        if (!item->matrix) {
            MakeMatrix(*item);
        } else if (item->modified) {
            UpdateMatrix(*item);
        } else {
            item->matrix->UpdateFixtureOrder();  // its channels may be others now
        }
    }
    show.patch.RepatchScenes(moves);
    show.patch.AbsorbChannelLevels(added);
    show.UpdatePatch(true);
    // Comes last, since the effects are bound and computed again on the finished patch.
    effects.Run(moves);
    return news;
}

void CPatchApplier::TakeProfiles() {
    // Runs backwards because Take shortens the list. Profiles that no entry uses stay in the copy.
    for (int i = patch.profiles.Count() - 1; i >= 0; --i) {
        if (patch.UsesProfile(patch.profiles.At(i))) {
            content.profiles.Append(patch.profiles.Take(i))->Refresh();
        }
    }
}

void CPatchApplier::DeleteRemoved() {
    show.patch.DeleteFixtures(patch.removedFixtures, true, true);
    for (CMatrix *matrix : qAsConst(patch.removedMatrices)) {
        show.patch.RemoveMatrix(*matrix);
    }
}

void CPatchApplier::UpdateFixture(const CPatchEntry &entry) {
    CFixture &fixture = *entry.fixture;
    if (entry.Universe() != fixture.Universe() || entry.First() != fixture.Address()) {
        // Must be noted before MoveTo, which replaces the former address.
        moves.push_back({fixture.Universe(), fixture.Address(), entry.Universe(), entry.First(), entry.ChannelCount()});
        fixture.MoveTo(entry.Universe(), entry.First());
    }
    fixture.id = entry.id;
    fixture.name = entry.name;
    show.patch.SetInversion(fixture, entry.invertPan, entry.invertTilt);
    if (entry.profile != fixture.profile) {
        show.patch.ChangeProfile(fixture, *entry.profile);
    }
}

CFixture &CPatchApplier::MakeFixture(CPatchEntry &entry, int matrixId) {
    const FixtureSetup setup{entry.Universe(), entry.First(), entry.id,        matrixId,
                             entry.name,       entry.profile, entry.invertPan, entry.invertTilt};
    // Writing the fixture into the entry lets MakeMatrix report it, and keeps later steps from
    // taking the entry for a new one.
    entry.fixture = &show.patch.AddFixture(setup, NewLayout(*entry.profile));
    added.append(entry.fixture);
    if (!news.profiles.contains(entry.profile)) {
        news.profiles.append(entry.profile);
    }
    return *entry.fixture;
}

void CPatchApplier::MakeMatrix(const CPatchItem &item) {
    CFixtureProfileData &profile = item.Profile();
    CMatrix &matrix =
        show.patch.AddMatrix(&profile, show.patch.NextFreeMatrixId(), item.columns, item.rows, NewLayout(profile));
    FillMatrix(matrix, item);
    // Only after FillMatrix does every entry have a fixture. Fixtures that existed before and were
    // gathered into this matrix are reported too.
    for (const CPatchEntry *entry : item.entries) {
        news.fixtures.append(entry->fixture);
    }
    if (profile.matrixProfile || !profile.tables.heads.empty()) {
        // When several matrices qualify, the last one made is reported.
        news.matrix = &matrix;
    }
}

void CPatchApplier::UpdateMatrix(const CPatchItem &item) {
    CMatrix &matrix = *item.matrix;
    matrix.profile = &item.Profile();
    matrix.columns = item.columns;
    matrix.rows = item.rows;
    matrix.UpdateSize();
    FillMatrix(matrix, item);
    for (const auto &group : content.groups) {
        if (group->matrices.contains(&matrix)) {
            // A group that holds the matrix gets its fixtures added again, so that those new to
            // the matrix are in the group as well.
            group->AddMatrixWithFixtures(matrix);
        }
    }
}

void CPatchApplier::FillMatrix(CMatrix &matrix, const CPatchItem &item) {
    const QSize size = CMatrix::FixtureSize(matrix.profile);
    // The list is built anew, so fixtures that left the item drop out of the matrix.
    matrix.fixtures.clear();
    for (CPatchEntry *entry : item.entries) {
        CFixture &fixture = entry->fixture ? *entry->fixture : MakeFixture(*entry, matrix.id);
        // Places count in fixtures, the matrix in cells: with fixtures of 4 by 2 cells, place (3,
        // 1) begins at cell (12, 2).
        matrix.AddFixture(&fixture, {QPoint(entry->place.x() * size.width(), entry->place.y() * size.height()), size});
    }
    matrix.UpdateFixtureOrder();
}

}  // namespace

bool CanApplyPatch(const CShow &show, const CPatchCopy &patch) {
    // Counts fixtures that exist and get another profile or belong to a modified item. New
    // fixtures, moves and names alone don't ask CanChangeFixtures.
    const bool changesProfiles = std::any_of(patch.entries.begin(), patch.entries.end(), [](const auto &entry) {
        return entry->fixture && (entry->profile != entry->fixture->profile || (entry->item && entry->item->modified));
    });
    return (patch.removedFixtures.isEmpty() && !changesProfiles) || show.patch.CanChangeFixtures(patch.removedFixtures);
}

void StopWhatIsInTheWay(CShow &show, const CPatchCopy &patch) {
    // Gathered first, so that the list of playing entries isn't walked while scenes are being
    // stopped.
    std::vector<std::pair<CPage *, CScene *>> playing;
    for (const CPageScene *entry : qAsConst(show.Content().playingEntries)) {
        if (!entry->scene->UsesNoFixtureOf(patch.removedFixtures)) {
            playing.emplace_back(entry->page, entry->scene);
        }
    }
    for (const auto &[page, scene] : playing) {
        if (scene->IsEffectScene()) {
            show.effectPlayback.StopRunningEffect(static_cast<CEffectScene &>(*scene));
        } else {
            page->StopScene(*scene, StopFlag::Disarm);
            page->EndNow(*scene, false);
        }
    }
}

PatchNews ApplyPatch(CShow &show, CPatchCopy &patch) {
    return CPatchApplier(show, patch).Apply();
}
