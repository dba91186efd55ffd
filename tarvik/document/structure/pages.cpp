/*
 * Adds, removes and swaps pages, with their scenes and trigger buttons, and keeps everything that
 * refers to them in line. Some references are indices: groups link a page by number, and the
 * bounds and default scenes of the areas are ordered by page. Others are pointers, held by custom
 * channels, fading buttons, time line blocks and trigger buttons. Removal therefore clears
 * references first and takes the page last. The time line methods work on the trigger buttons,
 * whose target is a marker pointer, a pair of indices or both.
 */
#include "tarvik/document/structure/pages.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/timeline/blocks.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

constexpr int kLastAreaBound = 1023;

/// Calls visit(page, scene) for all that names a scene together with its page.
template <class Visit>
void ForEachSceneRef(ShowContent &content, Visit visit) {
    // `visit` gets references to the stored pointers, so it can redirect them in place.
    for (const auto &channel : content.customChannels) {
        for (CCustomChannel::SceneTarget &target : channel->scenes) {
            visit(target.page, target.scene);
        }
    }
    for (const auto &page : content.pages) {
        for (const auto &button : page->buttons) {
            for (SceneLink &link : button->scenes) {
                visit(link.page, link.target);
            }
        }
    }
    for (const auto &button : content.fadingButtons) {
        for (auto *list : {&button->fadeOut, &button->fadeIn}) {
            for (CFadingButton::Entry &entry : *list) {
                visit(entry.page, entry.scene);
            }
        }
    }
    for (CTimeLineData &timeLine : content.timeLineSet.timeLines) {
        for (CTimeLineTrack &track : timeLine.tracks) {
            for (CTimeBlockData &block : track.blocks) {
                visit(block.page, block.scene);
            }
        }
    }
}

void ForgetDefaultScene(ShowContent &content, const CScene &scene) {
    for (CScene *&named : content.saDefaultScenes) {
        if (named == &scene) {
            named = nullptr;
        }
    }
}

}  // namespace

CPage &CPages::AddPage(const QString &name, bool withSaArea) {
    ShowContent &content = show.Content();
    CPage &page = *content.pages.Append(std::make_unique<CPage>(name));
    content.currentPage = &page;

    const int count = content.pages.Count();
    if (!withSaArea || count > kSaAreas) {
        return page;
    }
    auto &bounds = content.saAreaBounds;
    // A bound is the upper end of its page's area, so this is where the last area begins. With
    // bounds 511 and 1023, a third page gives 511, 767 and 1023. For the second page there is no
    // such bound, and 0 leads to the other branch.
    const int before = count > 2 ? bounds[size_t(count - 3)] : 0;
    if (before > 0) {
        // The new page takes half of the last area.
        bounds[size_t(count - 2)] = before + (kLastAreaBound - before) / 2;
        bounds[size_t(count - 1)] = kLastAreaBound;
    } else {
        // A negative bound makes InitSaAreaBounds spread the areas evenly when it is among those
        // in use.
        bounds[size_t(count - 1)] = -1;
    }
    return page;
}

bool CPages::RemovePage(int index) {
    ShowContent &content = show.Content();
    CPage *page = content.pages.At(index);
    // The lock has to be checked here: ForgetScene returns at once while scenes are locked, and
    // the page would go with its scenes still named elsewhere. The first page can't go, so there
    // is one left to fall back on.
    if (index <= 0 || !page || page->playing || show.AreScenesLocked()) {
        return false;
    }
    for (const auto &scene : page->scenes) {
        ForgetScene(*scene, page, true);
    }
    // The list shrinks with each removal, so the first button is taken until none is left.
    while (!page->buttons.IsEmpty()) {
        RemoveTriggerButton(0, page);
    }
    // Comes before the current page, which falls back on the playing one.
    if (content.playingPage == page) {
        content.playingPage = content.pages.At(0);
    }
    if (content.currentPage == page) {
        content.currentPage = content.playingPage;
    }

    for (const auto &group : content.groups) {
        // When page 2 goes, a link to 2 becomes -1 and a link to 3 becomes 2.
        if (group->linkedPage == index) {
            group->linkedPage = -1;
        } else if (group->linkedPage > index) {
            --group->linkedPage;
        }
    }
    // The page still counts here, so this clears the last bound in use, not the one at `index`.
    if (content.pages.Count() <= kSaAreas) {
        content.saAreaBounds[size_t(content.pages.Count() - 1)] = -1;
    }
    if (index < kSaAreas) {  // the pages behind it move up, each with its default scene
        auto &scenes = content.saDefaultScenes;
        // With index 1, A B C D becomes A C D B, and the B at the end is then cleared.
        std::rotate(scenes.begin() + index, scenes.begin() + index + 1, scenes.end());
        scenes.back() = nullptr;
    }
    // Destroys the page and its scenes, so it comes after all that still reads them or counts on
    // the old indices.
    content.pages.Take(index);
    return true;
}

void CPages::SetCurrentPage(int index) {
    ShowContent &content = show.Content();
    if (CPage *page = content.pages.At(index)) {
        content.currentPage = page;
    }
}

void CPages::SwapPages(int first, int second) {
    ShowContent &content = show.Content();
    if (first == second || !content.pages.IsValid(first) || !content.pages.IsValid(second)) {
        return;
    }
    if (first > second) {
        std::swap(first, second);
    }
    // Taking the higher index first leaves the lower one valid; inserting the lower one first
    // makes the higher one right again.
    std::unique_ptr<CPage> later = content.pages.Take(second), earlier = content.pages.Take(first);
    content.pages.Insert(first, std::move(later));
    content.pages.Insert(second, std::move(earlier));
    for (const auto &group : content.groups) {
        if (group->linkedPage == first || group->linkedPage == second) {
            // The sum less one index gives the other: for pages 2 and 5, 7 - 2 = 5.
            group->linkedPage = first + second - group->linkedPage;
        }
    }
    if (second < kSaAreas) {
        std::swap(content.saDefaultScenes[size_t(first)], content.saDefaultScenes[size_t(second)]);
    }
}

CScene &CPages::AddScene(const QString &name, bool withFirstStep) {
    return AddSceneToPage(*show.Content().currentPage, name, withFirstStep);
}

CScene &CPages::AddSceneToPage(CPage &page, const QString &name, bool withFirstStep) {
    // Counts the scenes on this page only: with three there, an unnamed one becomes "Scene 4".
    return page.AddScene(name.isEmpty() ? QStringLiteral("Scene %1").arg(page.scenes.Count() + 1) : name,
                         withFirstStep);
}

CScene &CPages::AddSceneFromTemplate(CPage &page, const CScene &like, const QString &name, bool withLive) {
    auto scene = std::make_unique<CScene>(like, CScene::PlaySettings | CScene::Steps);
    scene->name = name;
    scene->RemovePresetEffects();
    CEffectSteps::NoteMade(*scene);
    if (withLive) {
        show.layers.CopyLiveToScene(*scene);
        // Unlike CopyLiveToSelectedSteps, this records into all steps, as the new scene is filled
        // as a whole.
        for (const auto &step : scene->steps) {
            step->RecordEditLevels(false);
        }
    }
    return *page.scenes.Append(std::move(scene));
}

bool CPages::RemoveScene(int index) {
    CPage &page = *show.Content().currentPage;
    CScene *scene = page.scenes.At(index);
    if (!scene || show.AreScenesLocked()) {
        return false;
    }
    page.StopScene(*scene, StopFlag::Disarm);
    page.EndNow(*scene, true);
    return true;
}

void CPages::ForgetScene(CScene &scene, CPage *page, bool onlyButtons) {
    if (show.AreScenesLocked()) {
        return;
    }
    ShowContent &content = show.Content();
    const auto namesScene = [&scene](const auto &entry) { return entry.scene == &scene; };
    for (const auto &channel : content.customChannels) {
        EraseIf(channel->scenes, namesScene);
    }
    for (const auto &button : content.fadingButtons) {
        button->RemoveScene(&scene);
    }
    content.timeLineSet.ForgetScene(scene);
    ForgetDefaultScene(content, scene);
    if (content.editScene == &scene) {
        content.editScene = nullptr;
    }
    GetDesk().SceneGone(scene);

    // Without `page` the scene is taken to be on the current page. Other pages only get the call
    // with onlyButtons set, whatever the caller passed.
    CPage &own = page ? *page : *content.currentPage;
    for (const auto &other : content.pages) {
        if (other.get() != &own) {
            other->RemoveSceneLinks(scene, true);
        }
    }
    own.RemoveSceneLinks(scene, onlyButtons);
}

CPage *CPages::PageOf(const CScene &scene) const {
    for (const auto &page : show.Content().pages) {
        if (page->scenes.IndexOf(&scene) >= 0) {
            return page.get();
        }
    }
    return nullptr;
}

// Links count in both directions: if A jumps to B, each is in the list of the other. Only scenes
// of the same page are looked at, the scene itself is left out, and a scene that is on no page has
// none.
QVector<CScene *> CPages::ScenesLinkedTo(const CScene &scene) const {
    const CPage *page = PageOf(scene);
    if (!page) {
        return {};
    }
    const auto names = [](const CScene &from, const CScene &to) {
        // A target or list left over from another mode doesn't count. The const_cast only suits
        // the element type of the list; nothing is changed through it.
        return (from.jumpMode == Jump::Target && from.jumpTarget == &to) ||
               (from.release == Release::List && from.releaseScenes.contains(const_cast<CScene *>(&to)));
    };
    QVector<CScene *> linked;
    for (const auto &other : page->scenes) {
        if (other.get() != &scene && (names(scene, *other) || names(*other, scene))) {
            linked.append(other.get());
        }
    }
    return linked;
}

void CPages::MoveSceneToPage(CScene &scene, CPage &page) {
    ShowContent &content = show.Content();
    for (const auto &from : content.pages) {
        const int index = from->scenes.IndexOf(&scene);
        if (index < 0 || from.get() == &page) {
            continue;
        }
        // Only the owner changes. The scene keeps its address, so pointers to it stay valid while
        // links are sorted out below.
        page.scenes.Append(from->scenes.Take(index));
        from->UnlinkScene(scene);
        ForgetDefaultScene(content, scene);  // of the area that its old page fills
        // Needs the scene to be on its new page already, since that page's list decides which
        // links stay.
        scene.KeepLinksAmong(page.scenes);
        break;
    }
    // These references hold the page next to the scene, and would go on naming the old page.
    ForEachSceneRef(content, [&scene, &page](CPage *&named, CScene *&namedScene) {
        if (namedScene == &scene) {
            named = &page;
        }
    });
}

void CPages::ReleaseScenes() {
    for (const auto &page : show.Content().pages) {
        page->ReleaseScenes();
    }
}

void CPages::StopScenesNotStartedBy(const CTriggerButtonData &button) {
    for (const auto &page : show.Content().pages) {
        page->ReleaseOtherScenes(button);
    }
}

CTriggerButtonData &CPages::NewTrigger() {
    CPage &page = *show.Content().currentPage;
    return page.AddTriggerButton(QStringLiteral("Trigger %1").arg(page.buttons.Count() + 1));
}

void CPages::RemoveTriggerButton(int index, CPage *page) {
    ShowContent &content = show.Content();
    CPage &own = page ? *page : *content.currentPage;
    CTriggerButtonData *button = own.buttons.At(index);
    if (!button) {
        return;
    }
    // The page that owns the button comes last, because the others still need the button to find
    // their references to it.
    for (const auto &other : content.pages) {
        if (other.get() != &own) {
            other->RemoveTriggerButton(*button);
        }
    }
    own.RemoveTriggerButton(*button);
}

void CPages::ForEachButton(const std::function<void(CTriggerButtonData &)> &change) {
    for (const auto &page : show.Content().pages) {
        for (const auto &button : page->buttons) {
            change(*button);
        }
    }
}

void CPages::ReplaceTimeLineRefs(const CTimeMarker &marker, CTimeMarker *successor) {
    ForEachButton([&](CTriggerButtonData &button) {
        if (button.timeMarker != &marker) {
            return;
        }
        button.timeMarker = successor;
        // With a successor the indices stay as they are. Without one the button loses its target
        // but remembers the marker's identity, by which BringBackTimeLineRefs can find it again.
        if (!successor) {
            button.timeLineIndex = button.markerIndex = -1;
            button.lostMarker = marker.Identity();
        }
    });
}

void CPages::BringBackTimeLineRefs(CTimeMarker &marker, int timeLine) {
    ForEachButton([&](CTriggerButtonData &button) {
        // A button that has been given another target since then keeps it, even if it still
        // remembers this marker.
        const bool hasTarget = button.go || button.timeMarker || button.timeLineIndex >= 0;
        if (!hasTarget && button.lostMarker == marker.Identity()) {
            button.timeMarker = &marker;
            button.timeLineIndex = timeLine;
            button.lostMarker.reset();
        }
    });
}

void CPages::UnlinkMarkers() {
    // Leaves the indices alone, so SetTimeLineLinks can find the markers again by number. The
    // numbers must be written before this, while the pointers still tell which marker is meant.
    ForEachButton([](CTriggerButtonData &button) { button.timeMarker = nullptr; });
}

void CPages::RenumberTimeLines(const std::function<int(int)> &newIndex) {
    ForEachButton([&newIndex](CTriggerButtonData &button) {
        // Buttons without a time line keep their negative index, and newIndex isn't asked about
        // it.
        if (button.timeLineIndex >= 0) {
            button.timeLineIndex = newIndex(button.timeLineIndex);
        }
    });
}

void CPages::SetTimeLineLinks(CTimeMarker &marker, int timeLine, int markerIndex, bool link) {
    ForEachButton([&](CTriggerButtonData &button) {
        if (button.timeLineIndex != timeLine) {
            return;
        }
        // With `link` the stored number is turned into a pointer; otherwise the pointer is turned
        // into a number and kept. Both need the button's time line index to be right already, so
        // renumbering in between would have to be matched by `timeLine`.
        if (link && button.markerIndex == markerIndex) {
            button.timeMarker = &marker;
        } else if (!link && button.timeMarker == &marker) {
            button.markerIndex = markerIndex;
        }
    });
}

int CPages::InitSaAreaBounds() {
    auto &bounds = show.Content().saAreaBounds;
    const int pages = std::min(int(show.standAlone.scenes.size()), kSaAreas);
    std::fill(bounds.begin() + pages, bounds.end(), 0);
    // Leaves before the division by `pages` and the index `pages - 1` below.
    if (pages == 0) {
        return 0;
    }
    // One unset bound is enough to spread all areas anew. Four pages give a step of 255 and the
    // bounds 255, 510, 765 and 1023, so the last area takes what the division leaves over.
    const bool unset = std::any_of(bounds.begin(), bounds.begin() + pages, [](int bound) { return bound < 0; });
    const int step = unset ? kLastAreaBound / pages : 0;
    for (int i = 0; unset && i < pages - 1; ++i) {
        bounds[size_t(i)] = step * (i + 1);
    }
    bounds[size_t(pages - 1)] = kLastAreaBound;
    // The width of an area if they were spread just now, or 0 if the bounds were set already.
    return step;
}
