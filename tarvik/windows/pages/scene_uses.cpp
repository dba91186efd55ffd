#include "tarvik/windows/pages/scene_uses.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/fading/fade_side.h"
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
    return uses.join('\n').trimmed();
}
