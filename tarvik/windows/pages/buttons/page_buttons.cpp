/*
 * Lays out the buttons of the current page, or of the effect scenes, on a grid and rearranges
 * them. Layout rebuilds `all` from the show, gives places to buttons that lack one and works out
 * the pixel rectangles; At, FindOverlap and EdgeAt then search these. Changes are written to the
 * column and row in the ButtonLook of the object, not to the rectangles, which stay old until the
 * next Layout. A PageButton finds its object by kind, page and index on each call, so a changed
 * order in the show's lists makes it name another one.
 */
#include "tarvik/windows/pages/buttons/page_buttons.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/base/free_cells.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

/// A damaged show can place a button anywhere; beyond this it gets a new place.
constexpr int kMostCells = 1000;

constexpr int kEdge = 6;       // so near to its side a drop beside a button is meant, not one on it
constexpr int kOverhang = 20;  // or the dragged button would hide the mark

// Columns and rows from 0 to 999 are places; a negative one means that the button has none yet.
bool HasPlace(const GridButton &button) {
    return button.column >= 0 && button.row >= 0 && button.column < kMostCells && button.row < kMostCells;
}

// Column 2, row 1 begins at pixel 280, 60.
QRect PixelRect(const GridButton &button) {
    return {QPoint(button.column * CPageButtons::kCellWidth, button.row * CPageButtons::kCellHeight),
            GetButtonSize(button.size, CPageButtons::kCellWidth, CPageButtons::kCellHeight)};
}

// The way back from PixelRect. The division drops the rest, so a corner at x = 300 gives column 2.
void PutAt(GridButton &button, const QPoint &corner) {
    button.column = corner.x() / CPageButtons::kCellWidth;
    button.row = corner.y() / CPageButtons::kCellHeight;
}

// Takes the cells of the placed buttons first and places the others afterwards, so a new button
// doesn't land on one that comes later in the list. The result points into `buttons` and lasts as
// long as that vector is left alone.
const PageButton *PlaceNew(const std::vector<PageButton> &buttons, int columns) {
    const auto hasPlace = [](const PageButton &button) { return HasPlace(*button.Look()); };
    if (std::all_of(buttons.begin(), buttons.end(), hasPlace)) {
        return nullptr;
    }
    CFreeCells cells;
    std::vector<const PageButton *> unplaced;
    for (const PageButton &button : buttons) {
        if (hasPlace(button)) {
            cells.Take(*button.Look());
        } else {
            unplaced.push_back(&button);
        }
    }
    for (const PageButton *button : unplaced) {
        cells.PlaceNew(*button->Look(), columns);
    }
    return unplaced.size() == 1 ? unplaced.front() : nullptr;
}

void MoveOn(const PageButton &button, int columns) {
    switch (button.kind) {
        case PageButton::Scene:
            button.GetPage()->PlaceSceneButton(button.index, columns, false);
            break;
        case PageButton::Effect:
            GetShow()->effectPlayback.PlaceEffectScene(button.index, columns, false);
            break;
        case PageButton::Command:
            button.GetPage()->PlaceCommandButton(button.index, columns, false);
            break;
    }
}

}  // namespace

std::vector<ButtonSize> ButtonSizes() {
    constexpr int kLargest = 5;
    std::vector<ButtonSize> sizes(kLargest * kLargest);
    for (int size = 0; size < int(sizes.size()); ++size) {
        const QSize cells = ButtonCells(size);
        // Sorts by width, then height: 2x1 goes to (2 - 1) * 5 + 1 - 1 = 5, right behind 1x5 at 4.
        // It needs ButtonCells to give each pair from 1 to 5 once for the sizes 0 to 24, or a slot
        // would stay empty.
        sizes[size_t((cells.width() - 1) * kLargest + cells.height() - 1)] = {
            QStringLiteral("%1x%2").arg(cells.width()).arg(cells.height()), size};
    }
    return sizes;
}

CPage *PageButton::GetPage() const {
    return GetShow()->Content().pages.At(page);
}

CScene *PageButton::GetScene() const {
    // What isn't a scene of a page falls through to GetEffect, which gives null for a trigger
    // button. Callers that treat effects differently therefore have to ask GetEffect first.
    return kind == Scene && GetPage() ? GetPage()->scenes.At(index) : GetEffect();
}

CEffectScene *PageButton::GetEffect() const {
    return kind == Effect ? GetShow()->Content().effectScenes.At(index) : nullptr;
}

CTriggerButtonData *PageButton::GetCommand() const {
    return kind == Command && GetPage() ? GetPage()->buttons.At(index) : nullptr;
}

CTriggerSet *PageButton::Triggers() const {
    if (CScene *scene = GetScene()) {
        return &scene->triggers[CScene::StartTrigger];
    }
    CTriggerButtonData *command = GetCommand();
    return command ? &command->triggers : nullptr;
}

ButtonLook *PageButton::Look() const {
    if (CScene *scene = GetScene()) {
        return &scene->button;
    }
    CTriggerButtonData *command = GetCommand();
    return command ? &command->button : nullptr;
}

QString PageButton::Name() const {
    if (const CScene *scene = GetScene()) {
        return scene->name;
    }
    const CTriggerButtonData *command = GetCommand();
    return command ? command->name : QString();
}

CPresetEffect *PageButton::SliderEffect() const {
    const CEffectScene *scene = GetEffect();
    if (!scene || !scene->IsPresetEffect()) {
        return nullptr;
    }
    // The cast relies on the check above: the first effect of such a scene is taken to be a
    // CPresetEffect.
    auto *effect = static_cast<CPresetEffect *>(scene->FirstEffect());
    const bool drivesSomething = !effect->channels.empty() || !effect->presets.empty();
    return effect->hasCursor && drivesSomething ? effect : nullptr;
}

bool PageButton::HasOptions() const {
    if (const CEffectScene *effect = GetEffect()) {
        return !effect->IsPresetEffect();
    }
    return GetScene() && GetScene()->button.displayInfos;
}

bool PageButton::IsRunning() const {
    if (const CEffectScene *effect = GetEffect()) {
        return GetShow()->effectPlayback.FindPlayingEffectScene(*effect);
    }
    if (const CScene *scene = GetScene()) {
        // GetPage can't be null here: effects are dealt with above, and another scene is found
        // only through its page.
        return GetPage()->IsOn(*scene);
    }
    CTriggerButtonData *command = GetCommand();
    return command && GetPage()->buttonsOn.contains(command);
}

// Cuts 15 and 16 pixels off the ends for skin 2, otherwise 13 and 12, so that the handle has room
// at both ends.
QRect PageButton::SliderRange() const {
    // The handles of touch screens are wider.
    return CSkinManager::Skin() == 2 ? SliderRect().adjusted(15, 0, -16, 0) : SliderRect().adjusted(13, 0, -12, 0);
}

const PageButton *CPageButtons::Layout(bool effects, int columns) {
    const ShowContent &content = GetShow()->Content();
    // Pointers from At or an earlier Layout end here.
    all.clear();
    const int page = content.pages.IndexOf(content.currentPage);
    const auto add = [this, page](PageButton::Kind kind, int count) {
        for (int i = 0; i < count; ++i) {
            PageButton button;
            button.kind = kind;
            button.page = page;
            button.index = i;
            button.active = button.IsRunning();
            all.push_back(button);
        }
    };
    if (effects) {
        add(PageButton::Effect, content.effectScenes.Count());
    } else if (content.currentPage) {
        add(PageButton::Scene, content.currentPage->scenes.Count());
        add(PageButton::Command, content.currentPage->buttons.Count());
    }
    // Has to run before the rectangles are worked out, since it changes columns and rows.
    const PageButton *added = PlaceNew(all, columns);
    for (PageButton &button : all) {
        button.rect = PixelRect(*button.Look());
    }
    return added;
}

const PageButton *CPageButtons::At(const QPoint &point) const {
    // Where buttons overlap, the first in the list wins, so scenes come before trigger buttons.
    const auto found = std::find_if(all.begin(), all.end(),
                                    [&point](const PageButton &button) { return button.rect.contains(point); });
    return found == all.end() ? nullptr : &*found;
}

QSize CPageButtons::Size() const {
    QRect covered;
    for (const PageButton &button : all) {
        covered |= button.rect;
    }
    // right() and bottom() are the last pixels inside, so adding 6 leaves 5 free: a right edge at
    // 139 gives a width of 145.
    return covered.isNull() ? QSize(0, 0) : QSize(covered.right() + 6, covered.bottom() + 6);
}

void CPageButtons::MakeRoom(const PageButton &changed, int columns) {
    // Taken from the look, which has the new size already, while `changed.rect` may still have the
    // old one.
    const QRect area = PixelRect(*changed.Look());
    for (const PageButton &button : all) {
        if (!button.Is(changed) && button.rect.intersects(area)) {
            MoveOn(button, columns);
        }
    }
}

const PageButton *CPageButtons::FindOverlap(const PageButton &button, const QRect &target) const {
    const auto found = std::find_if(all.begin(), all.end(), [&](const PageButton &other) {
        // The button itself is left out, so it may move to a place that overlaps its old one.
        return !other.Is(button) && other.rect.intersects(target);
    });
    return found == all.end() ? nullptr : &*found;
}

bool CPageButtons::CanMove(const PageButton &button, const QRect &target) const {
    const PageButton *other = FindOverlap(button, target);
    // The same rectangle is allowed because Move lets the two change places; a partial overlap is
    // not.
    return !other || other->rect == target;
}

bool CPageButtons::Move(const PageButton &button, const QRect &target) {
    if (!CanMove(button, target)) {
        return false;
    }
    ButtonLook &look = *button.Look();
    if (const PageButton *other = FindOverlap(button, target)) {
        // The other one takes the old place before PutAt overwrites it.
        other->Look()->column = look.column;
        other->Look()->row = look.row;
    }
    PutAt(look, target.topLeft());
    return true;
}

QRect CPageButtons::EdgeAt(const PageButton &button, const QPoint &point) const {
    const PageButton *other = At(point);
    if (!other || other->Is(button) || other->rect.size() != button.rect.size()) {
        return {};
    }
    const QRect &rect = other->rect;
    // A strip 12 pixels wide around the left side; `next` is the same around the right side. The
    // point lies inside the other button, so the strip is hit in its first or last 6 pixels. For a
    // left side at 140 it spans 134 to 145.
    const QRect edge(rect.left() - kEdge, rect.top() - kOverhang, 2 * kEdge, rect.height() + 2 * kOverhang);
    const QRect next = edge.translated(rect.width(), 0);
    return edge.contains(point) ? edge : next.contains(point) ? next : QRect();
}

void CPageButtons::Insert(const PageButton &button, const QRect &edge) {
    // Reading order: by row, then from left to right.
    const auto placeOf = [](const PageButton &it) { return std::pair(it.rect.top(), it.rect.left()); };
    std::vector<PageButton> before = all;
    std::sort(before.begin(), before.end(),
              [placeOf](const PageButton &a, const PageButton &b) { return placeOf(a) < placeOf(b); });
    std::vector<PageButton> after = before;
    if (!EraseIf(after, [&button](const PageButton &it) { return it.Is(button); })) {
        return;  // a trigger has changed the page meanwhile
    }
    // Undoes the overhang to get the top of the row. The centre of a strip from 134 to 145 is 139,
    // so the button at 140 comes behind the gap and those further left before it.
    const std::pair gap(edge.top() + kOverhang, edge.center().x());
    const auto own = after.insert(
        std::partition_point(after.begin(), after.end(), [&](const PageButton &it) { return placeOf(it) < gap; }),
        button);

    const auto hasSize = [&button](const PageButton &it) { return it.rect.size() == button.rect.size(); };
    auto place = before.begin();
    for (const PageButton &moved : after) {
        // The places of this size stay the same and are dealt out again in the new order; other
        // sizes keep theirs. With A B C D in a row and A dropped behind C, the order B C A D puts
        // B in the first place, C in the second and A in the third.
        if (hasSize(moved)) {
            place = std::find_if(place, before.end(), hasSize);
            PutAt(*moved.Look(), place++->rect.topLeft());
        }
    }
    if (button.kind != PageButton::Scene) {
        return;
    }

    const auto isScene = [](const PageButton &it) { return it.kind == PageButton::Scene; };
    // The neighbours are found as pointers while the indexes still fit; Take below shifts them.
    const auto next = std::find_if(own + 1, after.end(), isScene);
    const auto last = std::find_if(std::make_reverse_iterator(own), after.rend(), isScene);
    const CScene *const nextScene = next == after.end() ? nullptr : next->GetScene();
    const CScene *const lastScene = last == after.rend() ? nullptr : last->GetScene();
    OwnedList<CScene> &scenes = button.GetPage()->scenes;
    std::unique_ptr<CScene> scene = scenes.Take(button.index);
    // Looked up after Take, so the index fits the shortened list. Moving S0 before S2 in S0 S1 S2
    // leaves S1 S2, finds S2 at 1 and gives S1 S0 S2.
    scenes.Insert(nextScene ? scenes.IndexOf(nextScene) : scenes.IndexOf(lastScene) + 1, std::move(scene));
}
