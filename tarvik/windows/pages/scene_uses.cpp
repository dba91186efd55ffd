#include "tarvik/windows/pages/scene_uses.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/time_line_window.h"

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
    buttons.removeDuplicates();
    if (!buttons.isEmpty()) {
        uses += NameThings(Translate(Text::UsedInFadingButtons), buttons);
    }
    QStringList linked;
    for (const CScene *scene : scenes) {
        for (CScene *other : scene ? GetShow()->pages.ScenesLinkedTo(*scene) : QVector<CScene *>()) {
            if (!scenes.contains(other)) {
                linked += other->name;
            }
        }
    }
    if (!linked.isEmpty()) {
        uses += NameThings(Translate(Text::JumpsAndReleaseLists), linked);
    }
    return uses.join('\n').trimmed();
}
