/*
 * Builds the text that tells what else is touched when scenes or a button are removed.
 * TriggerButtonsThat walks the trigger buttons of all pages with a test from its caller, and
 * UsesOfButton and UsesOfScenes supply that test. UsesOfScenes also asks the time line window, the
 * fading buttons and the linked scenes, and joins what it finds with line breaks.
 */
#include "tarvik/windows/pages/scene_uses.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/time_line_window.h"

QString TriggerButtonsThat(const std::function<bool(const CTriggerButtonData &)> &useIt) {
    QStringList names;
    for (const auto &page : GetShow()->Content().pages) {
        for (const auto &button : page->buttons) {
            if (useIt(*button)) {
                names += button->name;
            }
        }
    }
    // An empty string, not a heading without names, tells callers that nothing matched.
    return names.isEmpty() ? QString() : NameThings(Translate(Text::UsedByTriggerButtons), names);
}

QString UsesOfButton(const CTriggerButtonData &button) {
    return TriggerButtonsThat([&button](const CTriggerButtonData &other) {
        return std::any_of(other.buttons.begin(), other.buttons.end(),
                           [&button](const CommandLink &link) { return link.target == &button; });
    });
}

QString UsesOfScenes(const QVector<CScene *> &scenes) {
    QStringList uses;
    if (CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine) {
        uses += timeLine->UsesOf(scenes);
    }
    QStringList buttons;
    for (const FadeSide *side : {&kFadeOut, &kFadeIn}) {
        for (const CFadingButton *button : side->ButtonsWith(scenes)) {
            buttons += button->name;
        }
    }
    // A button with such scenes on both its fade-out and its fade-in side was added twice.
    buttons.removeDuplicates();
    if (!buttons.isEmpty()) {
        uses += NameThings(Translate(Text::UsedInFadingButtons), buttons);
    }
    uses += TriggerButtonsThat([&scenes](const CTriggerButtonData &button) {
        return std::any_of(button.scenes.begin(), button.scenes.end(),
                           [&scenes](const SceneLink &link) { return scenes.contains(link.target); });
    });
    QStringList linked;
    for (const CScene *scene : scenes) {
        // A null scene has no links to look up. Scenes that go together don't count as each
        // other's uses, so a link between two of them is left out.
        for (CScene *other : scene ? GetShow()->pages.ScenesLinkedTo(*scene) : QVector<CScene *>()) {
            if (!scenes.contains(other)) {
                linked += other->name;
            }
        }
    }
    if (!linked.isEmpty()) {
        uses += NameThings(Translate(Text::JumpsAndReleaseLists), linked);
    }
    // TriggerButtonsThat may have added an empty string, which would leave a blank line in the
    // result.
    uses.removeAll({});
    return uses.join('\n');
}
