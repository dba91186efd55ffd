/*
 * Lets one piece of code serve both directions of a fade, by reaching the fields of a scene
 * through member pointers. Nothing here stores a list: it is collected from the pages each time,
 * and the ids in the scenes carry its order. The fading buttons keep copies of the checked part,
 * which can be compared with the scenes or written back to them.
 */
#include "tarvik/document/fading/fade_side.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"

// The entries follow the order of the fields in FadeSide. Both sides are recognised by their
// address, so a copy of one would not count as that side.
const FadeSide kFadeOut = {&CScene::inFadeOutList, &CScene::fadeOutId,           &CScene::checkedOut,
                           &CScene::fadeOutDelay,  &CScene::customFadeOut,       &CScene::dynamicFadeOut,
                           &CScene::fadingOut,     &CScene::fadeOutDelayCounter, &CScene::fadeOutElapsed,
                           &CScene::fadeOutInUse,  &CFadingButton::fadeOut};
const FadeSide kFadeIn = {&CScene::inFadeInList, &CScene::fadeInId,           &CScene::checkedIn,
                          &CScene::fadeInDelay,  &CScene::customFadeIn,       &CScene::dynamicFadeIn,
                          &CScene::fadingIn,     &CScene::fadeInDelayCounter, &CScene::fadeInElapsed,
                          &CScene::fadeInInUse,  &CFadingButton::fadeIn};

namespace {

using Entry = CFadingButton::Entry;

const FadeSide *const kSides[] = {&kFadeOut, &kFadeIn};

std::vector<Entry> ListedScenes(const FadeSide &side) {
    std::vector<Entry> found;
    for (const auto &page : GetShow()->Content().pages) {
        for (const auto &scene : page->scenes) {
            if (*scene.*side.listed) {
                found.push_back({page.get(), scene.get()});
            }
        }
    }
    return found;
}

void Number(const std::vector<Entry> &list, const FadeSide &side) {
    for (size_t i = 0; i < list.size(); ++i) {
        list[i].scene->*side.id = int(i);
    }
}

/// A file may have a scene checked on both sides: it fades out then.
bool TakesPart(const FadeSide &side, const CScene &scene) {
    // With both checks set, kFadeOut gets the scene and kFadeIn leaves it out, so no scene is
    // stopped and started in one fade.
    return side.Takes(scene) && (&side == &kFadeOut || !kFadeOut.Takes(scene));
}

}  // namespace

const FadeSide &FadeSide::Other() const {
    return this == &kFadeOut ? kFadeIn : kFadeOut;
}

std::vector<Entry> FadeSide::List() const {
    // Sorting is stable, so doubles keep the order of the show. Ids 2, -1, 0, 2 sort to 0, 2, 2,
    // -1 and are then numbered 0, 1, 2, 3.
    std::vector<Entry> list = ListedScenes(*this);
    // Without a sign, so that one without an id comes last.
    std::stable_sort(list.begin(), list.end(),
                     [this](const Entry &a, const Entry &b) { return uint(a.scene->*id) < uint(b.scene->*id); });
    // Writes into the scenes although the method is const: reading the list also repairs its ids.
    Number(list, *this);
    return list;
}

std::vector<Entry> FadeSide::Checked() const {
    std::vector<Entry> list = ListedScenes(*this);
    EraseIf(list, [this](const Entry &entry) { return !TakesPart(*this, *entry.scene); });
    return list;
}

bool FadeSide::Add(CScene &scene) const {
    if (scene.*listed || scene.IsEffectScene()) {
        return false;
    }
    // Taken before the scene is listed, so it does not count itself. List has just numbered the
    // others, so with three of them the new id is 3.
    scene.*id = int(List().size());
    scene.*listed = true;
    Check(scene, true);
    return true;
}

void FadeSide::Remove(CScene &scene) const {
    // The check is left as it is; Takes ignores it for a scene that is not listed.
    scene.*listed = false;
    scene.*id = -1;
    for (const auto &button : GetShow()->Content().fadingButtons) {
        EraseIf((*button).*stored, [&scene](const Entry &entry) { return entry.scene == &scene; });
    }
}

QVector<CFadingButton *> FadeSide::ButtonsWith(const QVector<CScene *> &scenes) const {
    QVector<CFadingButton *> found;
    for (const auto &button : GetShow()->Content().fadingButtons) {
        const std::vector<Entry> &entries = (*button).*stored;
        // Any one of the scenes is enough, and a button is found once however many of them it
        // holds.
        if (std::any_of(entries.begin(), entries.end(),
                        [&scenes](const Entry &entry) { return scenes.contains(entry.scene); })) {
            found.append(button.get());
        }
    }
    return found;
}

void FadeSide::Check(CScene &scene, bool on) const {
    scene.*checked = on;
    // Only checking touches the other side. Unchecking here does not check the scene there.
    if (on) {
        scene.*Other().checked = false;
    }
}

void FadeSide::Move(int from, int to) const {
    std::vector<Entry> list = List();
    if (from < 0 || size_t(from) >= list.size()) {
        return;
    }
    const Entry moved = list[size_t(from)];
    list.erase(list.begin() + from);
    // The place counts in the list without the moved scene: in A B C D, moving 0 to 2 gives B C A
    // D. Beyond the end it goes last, as for -1.
    list.insert(to < 0 || size_t(to) > list.size() ? list.end() : list.begin() + to, moved);
    Number(list, *this);
}

bool InvertFadeChecks() {
    bool changed = false;
    for (const Entry &entry : ListedScenes(kFadeOut)) {
        CScene &scene = *entry.scene;
        // A scene in the fade-out list alone has no other side to go to and keeps its check. If
        // both are checked, it ends up fading in.
        if (scene.inFadeInList && (scene.checkedOut || scene.checkedIn)) {
            (scene.checkedOut ? kFadeIn : kFadeOut).Check(scene, true);
            changed = true;
        }
    }
    return changed;
}

void StoreSetup(CFadingButton &button) {
    for (const FadeSide *side : kSides) {
        button.*side->stored = side->Checked();
    }
}

bool IsSetupChecked(const CFadingButton &button) {
    return std::all_of(std::begin(kSides), std::end(kSides), [&button](const FadeSide *side) {
        const std::vector<Entry> &stored = button.*side->stored;
        // Further checked scenes do not matter, and a button that stores no scenes counts as
        // checked.
        return std::all_of(stored.begin(), stored.end(),
                           [side](const Entry &entry) { return TakesPart(*side, *entry.scene); });
    });
}

void CheckSetup(const CFadingButton &button) {
    // Each side is cleared before its stored scenes are set, which drops the checks of all other
    // listed scenes.
    for (const FadeSide *side : kSides) {
        for (const Entry &entry : ListedScenes(*side)) {
            entry.scene->*side->checked = false;
        }
        for (const Entry &entry : button.*side->stored) {
            // A stored scene that has since left the list gains no check here.
            entry.scene->*side->checked |= entry.scene->*side->listed;
        }
    }
}

void UncheckSetup(const CFadingButton &button) {
    for (const FadeSide *side : kSides) {
        for (const Entry &entry : button.*side->stored) {
            entry.scene->*side->checked = false;
        }
    }
}
