/*
 * Merges the patch, scenes or time lines of another file into the open show. Patch and scenes are
 * first read into a ShowContent of their own, from which the wanted objects are moved over; what
 * is left is destroyed with it. Scenes take two calls: ImportScenes keeps the content that was
 * read and reports the names, then FinishImportScenes takes the chosen ones. Time lines go
 * straight into the open content. Added fixtures and scenes are followed by CShow::UpdatePatch,
 * which recomputes what depends on them.
 */
#include "tarvik/document/show_import.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/scene_binder.h"
#include "tarvik/document/sections/light_show.h"
#include "tarvik/document/sections/masks_section.h"
#include "tarvik/document/sections/patch_section.h"
#include "tarvik/document/sections/scenes/pages_section.h"
#include "tarvik/document/sections/time_show_section.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

// Looks up the fixture's start address in the open patch and among the fixtures before it in
// `added`. The one at index 2 is compared with 0 and 1, so each pair is met once.
bool StartsOnUsedChannel(const CPatch &patch, const OwnedList<CFixture> &added, int index) {
    const CFixture &fixture = *added.At(index);
    return !patch.IsAddressFree(fixture.Universe(), fixture.Address()) ||
           std::any_of(added.begin(), added.begin() + index,
                       [&fixture](const auto &other) { return other->Covers(fixture.Universe(), fixture.Address()); });
}

/// Scenes of another show come with what was recorded, not with how they were played last, nor with their places.
void ResetPlaySettings(CScene &scene) {
    // A newly made scene supplies the defaults, so they needn't be repeated here.
    const CScene fresh{QString()};
    scene.speed = fresh.speed;
    scene.dimmer = fresh.dimmer;
    scene.phasing = fresh.phasing;
    scene.paused = scene.blackOut = scene.beamOn = scene.liveColor = false;
    scene.color = fresh.color;
    scene.button.column = scene.button.row = -1;
    scene.button.size = fresh.button.size;
    scene.jumpMode = Jump::Stop;
    scene.jumpTarget = nullptr;
    scene.jump = -1;
}

}  // namespace

CShowImport::CShowImport(CShow &show) : show(show) {}

CShowImport::~CShowImport() = default;

// --- The patch

PatchReport CShowImport::ImportPatch(const QString &path) {
    PatchReport report;
    CTarvikFile file;
    if (!file.Load(path, &report.error)) {
        return report;
    }
    const std::unique_ptr<ShowContent> other =
        show.ReadContent([&file](ShowContent &content) { return ReadPatch(file, content); });
    if (!other) {
        return report;
    }
    // Every fixture is checked before anything moves, so one clash rejects the whole import and
    // leaves the open show as it was.
    for (int i = 0; i < other->fixtures.Count(); ++i) {
        if (StartsOnUsedChannel(show.patch, other->fixtures, i)) {
            report.error = QStringLiteral("Error : DMX Address already used !!!");
            return report;
        }
    }
    report.ok = true;
    // A patch without fixtures counts as success but adds nothing, not even its profiles or
    // matrices.
    if (!other->fixtures.IsEmpty()) {
        AddPatch(*other, report);
    }
    return report;
}

// Moves everything out of `other`, which ends up without profiles, matrices and fixtures. The
// caller must have checked the addresses.
void CShowImport::AddPatch(ShowContent &other, PatchReport &report) {
    ShowContent &content = show.Content();
    CGroup &general = *content.allFixturesGroup;
    const size_t groups = size_t(content.groups.Count());

    while (!other.profiles.IsEmpty()) {
        report.profiles.append(content.profiles.Append(other.profiles.Take(0)));
    }

    while (!other.matrices.IsEmpty()) {
        CMatrix &matrix = *content.matrices.Append(other.matrices.Take(0));
        // The old id may be taken in this show, so the matrix gets a free one, and its cells must
        // be given the same id to stay tied to it.
        matrix.id = show.patch.NextFreeMatrixId();
        // There must be a layout for each group of the open show. All start as copies of the
        // first: with three groups, three equal layouts.
        matrix.groupLayouts.assign(groups, matrix.GetGroupLayout(0));
        for (const CMatrix::Entry &cell : matrix.fixtures) {
            cell.fixture->matrixId = matrix.id;
        }
        general.AddMatrix(matrix);
        if (!report.matrix) {
            report.matrix = &matrix;
        }
    }

    // New ids go on from the highest in use: after 12 come 13 and 14. Without any fixtures they
    // start at 1.
    int lastId = 0;
    for (const CFixture *fixture : qAsConst(general.fixtures)) {
        lastId = std::max(lastId, fixture->id);
    }
    QVector<CFixture *> added;
    while (!other.fixtures.IsEmpty()) {
        CFixture &fixture = *content.fixtures.Append(other.fixtures.Take(0));
        fixture.id = ++lastId;
        // The cells of a matrix lie where their matrix lies.
        fixture.groupLayouts.assign(fixture.matrixId < 0 ? groups : 1, fixture.GetGroupLayout(0));
        general.AddFixture(fixture);
        if (fixture.invertPan || fixture.invertTilt) {
            content.invertedFixtures.append(&fixture);
        }
        added.append(&fixture);
    }
    report.fixtures = added;
    show.patch.AbsorbChannelLevels(added);
    // Comes after the loops because it rebuilds the address tables, which have to include all the
    // added fixtures.
    show.UpdatePatch(true);
    GetDesk().state.showChanges.Add();
}

// --- Scenes

ScenesReport CShowImport::ImportScenes(const QString &path) {
    ScenesReport report;
    CTarvikFile file;
    if (!file.Load(path, &report.error)) {
        return report;
    }
    // The result outlives this call, as the user still has to choose. The patch is read before the
    // scenes, and the masks before the pages.
    source = show.ReadContent([&file](ShowContent &content) {
        if (!ReadPatch(file, content)) {
            return false;
        }
        if (IsLightShow(file)) {
            ReadLightScenes(file, content);
        } else {
            ReadMasks(file, content);
            ReadPages(file, content);
        }
        return true;
    });
    if (!source) {
        return report;
    }
    report.ok = true;
    report.error = file.MissingMediaNotice();
    // The position of a name in this list is the index of its flag in FinishImportScenes, so both
    // must walk pages and scenes in the same order.
    for (const auto &page : source->pages) {
        for (const auto &scene : page->scenes) {
            report.names.append(scene->name);
        }
    }
    return report;
}

void CShowImport::FinishImportScenes(const QVector<bool> &chosen, bool newPage) {
    // Emptying `source` ends the import on every path: scenes that weren't chosen are freed on
    // return, and a second call does nothing.
    const std::unique_ptr<ShowContent> other = std::move(source);
    if (!other || !chosen.contains(true)) {
        return;
    }
    OwnedList<CScene> scenes;
    int row = 0;
    for (const auto &page : other->pages) {
        // `row` counts all scenes, while `i` moves on only past those that stay, since Take shifts
        // the next one into its place. With flags true, false, true for A, B, C, A is taken at 0,
        // B stays at 0 and C is taken at 1. Rows beyond the flags count as not chosen.
        for (int i = 0; i < page->scenes.Count(); ++row) {
            if (chosen.value(row)) {
                scenes.Append(page->scenes.Take(i));
            } else {
                ++i;
            }
        }
    }
    ShowContent &content = show.Content();
    // All masks come along, whichever scenes were chosen; those left behind would be destroyed
    // with `other`.
    while (!other->masks.IsEmpty()) {
        content.masks.Append(other->masks.Take(0));
    }

    CPage &page = newPage ? show.pages.AddPage(QStringLiteral("New"), true) : *content.playingPage;
    const CSceneBinder binder(show);
    // Links are sorted out while `scenes` still holds the full choice; the loop after this one
    // empties it.
    for (const auto &scene : scenes) {
        ResetPlaySettings(*scene);
        scene->KeepLinksAmong(scenes);
        binder.Bind(*scene);
    }
    while (!scenes.IsEmpty()) {
        page.scenes.Append(scenes.Take(0));
    }
    show.UpdatePatch(true);
    GetDesk().state.showChanges.Add();
}

// --- Time lines

TimeLineReport CShowImport::ImportTimeLines(const QString &path, bool append) {
    TimeLineReport report;
    CTarvikFile file;
    if (!file.Load(path, &report.error)) {
        return report;
    }
    // Set as soon as the file has loaded; what ImportTimeShow reports as missing doesn't turn it
    // into a failure.
    report.ok = true;
    report.missing = ImportTimeShow(file, show.Content(), append);
    report.error = file.MissingMediaNotice();
    GetDesk().state.showChanges.Add();
    return report;
}
