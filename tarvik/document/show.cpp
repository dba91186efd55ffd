/*
 * Holds the show that is open and exchanges it as a whole. New and loaded shows are built as a
 * separate ShowContent first and then go through Replace, which ends what plays, clears the state
 * that belongs to the old content, swaps the new one in and rebuilds the patch. A file that can't
 * be read therefore leaves the open show in place. Scenes that were playing when the show was
 * saved start later, through StartSavedScenes.
 */
#include "tarvik/document/show.h"

#include <QDir>
#include <QFileInfo>
#include <algorithm>

#include "tarvik/document/show_file.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// The pages that every show has at least.
void AddPages(ShowContent &content) {
    if (content.pages.IsEmpty()) {
        content.pages.Append(std::make_unique<CPage>(QStringLiteral("Scenes")));
    }
    // Goes before the current page, which falls back on the playing one.
    if (!content.playingPage) {
        content.playingPage = content.pages.At(0);
    }
    if (!content.currentPage) {
        content.currentPage = content.playingPage;
    }
}

/// A show whose folder was copied has the triggers that lie there, and leaves those of the original alone.
QString TriggersOfCopy(const QString &stored, const QString &showPath) {
    const QFileInfo show(showPath);
    // For a show "b/tour.v2.x" whose stored path is "a/tour.v2.olt" this gives "b/tour.v2.olt",
    // and that one is taken if it exists. With another file name the stored path stays, as the
    // user may have picked triggers that aren't named after the show.
    const QString own = show.dir().filePath(show.completeBaseName() + QStringLiteral(".olt"));
    return QFileInfo(own).fileName() == QFileInfo(stored).fileName() && QFileInfo(own).isFile() ? own : stored;
}

/// Or the lamps of controllers would stay lit.
void EndAll(const ShowContent &content) {
    for (const CPageScene *entry : content.playingEntries) {
        entry->page->EndWithTick(*entry->scene, false, true);
    }
    for (const auto &page : content.pages) {
        for (CTriggerButtonData *button : qAsConst(page->buttonsOn)) {
            GetDesk().CommandRun(*page, *button, false);
        }
    }
}

}  // namespace

CShow::CShow() : soundPlayer(kStreamSound), content(std::make_unique<ShowContent>(0)) {}

CShow::~CShow() = default;

void CShow::SetUniverseCount(int count) {
    // The layers come first, since NewShow makes its content for the new number of universes. The
    // open show is lost.
    layers.Allocate(std::clamp(count, 1, kMaxUniverses));
    NewShow();
}

// Makes an empty show without touching the open one. Its one group is both the group of all
// fixtures and the current group. Pages are missing until Replace adds them.
std::unique_ptr<ShowContent> CShow::MakeContent() const {
    auto made = std::make_unique<ShowContent>(UniverseCount());
    CGroup *group = made->groups.Append(std::make_unique<CGroup>(QStringLiteral("General")));
    group->triggers.SetShortCut(QStringLiteral("F1"));
    made->allFixturesGroup = made->currentGroup = group;
    return made;
}

void CShow::Replace(std::unique_ptr<ShowContent> next) {
    // Needs the old content still in place, because it ends that show's scenes and buttons.
    EndAll(*content);
    effectRuntime.Clear(true);
    effectMarks.ClearFilters();
    playback.playbackStarted = false;
    sceneSound.Stop();
    standAlone.fixtures.clear();
    standAlone.scenes.clear();
    layers.Reset();
    // The old content now belongs to `next` and lives until the end of this function, so pointers
    // to it that are dropped by the calls below are still valid until then.
    content.swap(next);
    triggers.ResetTriggers();
    AddPages(*content);
    // Builds the address tables that the search for covered fixtures reads next.
    UpdatePatch(true);
    // In older files, faders of single channels cover the levels of the fixtures there.
    QVector<CFixture *> covered;
    // Several faders can lie on one fixture. It is collected once, so its levels are absorbed
    // once.
    for (const auto &channel : content->channelRecords) {
        CFixture *owner = content->addressFixtures[size_t(channel->Universe())][size_t(channel->Address())];
        if (owner && !covered.contains(owner)) {
            covered.append(owner);
        }
    }
    patch.AbsorbChannelLevels(covered);
    // Comes after UpdatePatch, which works out the used universes: one that has only live levels
    // is marked here in addition.
    for (const Mask::Channel &channel : content->savedLiveLevels) {
        edit.SetLiveLevel(channel.universe, channel.address, channel.level);
        content->universeUsed[size_t(channel.universe)] = 1;
    }
    content->savedLiveLevels.clear();
}

void CShow::NewShow() {
    Replace(MakeContent());
    live.ResetLiveCommands();  // it starts with its light on
}

// The new content stands in as that of the show while `read` runs, since reading also goes through
// GetShow(), as for the channels of recorded steps. It is swapped back whether or not that
// succeeds, and after a failure the half-read content is dropped.
std::unique_ptr<ShowContent> CShow::ReadContent(const std::function<bool(ShowContent &)> &read) {
    std::unique_ptr<ShowContent> other = MakeContent();
    content.swap(other);
    const bool ok = read(*content);
    content.swap(other);
    return ok ? std::move(other) : nullptr;
}

FileReport CShow::LoadFromFile(const QString &path, const std::function<void()> &closing) {
    FileReport report;
    std::unique_ptr<ShowContent> next = ReadContent([&path, &report](ShowContent &other) {
        report = ReadShowFile(path, other);
        return report.ok;
    });
    if (!next) {
        return report;
    }
    // Called only once the file has been read, and while the old show is still there. After a
    // failed read it isn't called at all.
    if (closing) {
        closing();
    }
    Replace(std::move(next));
    // Taken after Replace, so that it refers to the new content.
    QString &triggerPath = content->triggerPath;
    triggerPath = TriggersOfCopy(triggerPath, path);
    if (QFileInfo(triggerPath).isFile()) {  // else the user has been told
        const QString triggerError = triggers.LoadTriggers(triggerPath).error;
        // A blank line parts the two messages if both exist. Trouble with the triggers adds its
        // text but leaves `ok` as it is, for the show itself has been loaded.
        report.error += report.error.isEmpty() || triggerError.isEmpty() ? triggerError : "\n\n" + triggerError;
    }
    return report;
}

void CShow::StartSavedScenes() {
    const COptionsStore *options = GetOptions();
    // Taken out of the content, so that a second call starts nothing again.
    std::vector<SavedPlay> saved = std::move(content->restartScenes);
    content->restartScenes.clear();
    std::reverse(saved.begin(), saved.end());  // files without an order mean it so
    // Stable, so the reversed sequence holds among equals: A, B, C without an order start as C, B,
    // A, but with orders 1, 2, 3 as A, B, C.
    std::stable_sort(saved.begin(), saved.end(),
                     [](const SavedPlay &a, const SavedPlay &b) { return a.order < b.order; });
    // Only the starting is left out. The selection below is restored in any case.
    if (options && !options->startScenes) {
        saved.clear();
    }
    for (const SavedPlay &play : saved) {
        bool started = false;
        if (play.scene->IsEffectScene()) {
            // An effect scene plays on the selected fixtures, so the selection it was saved with
            // has to be there before it starts.
            if (play.selection) {
                selection.SelectEffectFixtures(*play.selection);
                selection.UpdateSelectionInfo();
            }
            started = effectPlayback.StartEffectScene(static_cast<CEffectScene *>(play.scene));
            content->playingPage->StartQueuedEffects();  // before the scenes that lie over it
        } else if (play.page) {
            started = play.page->StartScene(play.scene, StartFlag::Latch | StartFlag::KeepOthers);
        }
        if (started) {
            GetDesk().state.playingChanged = true;
        }
    }
    // Goes last, as the effect scenes above have changed the selection. The saved lists are needed
    // for this and emptied afterwards.
    selection.RestoreSaved();
    content->restoreSelFixtures.clear();
    content->restoreSelItems.clear();
}

void CShow::UpdatePatch(bool sortGroups) {
    content->selectionInfo = {};
    // Keeps the rule that a show has at least one time line.
    if (content->timeLineSet.timeLines.empty()) {
        content->timeLineSet.timeLines.emplace_back();
    }
    if (sortGroups) {
        for (const auto &group : content->groups) {
            group->SortFixtures();
        }
    }
    patch.UpdateUsedUniverses();
    patch.InitSaDimmerMarks();
    patch.BuildAddressTables();
}

void CShow::PrepareStandAloneLists() {
    standAlone.fixtures = content->allFixturesGroup->fixtures;
    standAlone.scenes.clear();
    // The stand-alone lists may ask for more pages than the show has. The scenes in them are plain
    // pointers owned by the pages, which is why Replace clears these lists.
    const int count = std::min(standAlone.pageCount, content->pages.Count());
    for (int i = 0; i < count; ++i) {
        QVector<CScene *> scenes;
        for (const auto &scene : content->pages.At(i)->scenes) {
            scenes.append(scene.get());
        }
        standAlone.scenes.push_back(scenes);
    }
}

bool CShow::AreScenesLocked() const {
    return GetDesk().state.standAloneOpen || saver.IsBuilding();
}
