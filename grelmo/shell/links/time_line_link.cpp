/*
 * Feeds the time code sender from the time line dock and passes the dock's import wish on to the
 * mapper.
 */
#include "grelmo/shell/links/time_line_link.h"

#include "common/widgets/modal_boxes.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"

CTimeLineLink::CTimeLineLink(Grelmo &mapper, CDockTimeLineWnd &dock) : QObject(&dock), timeCode(mapper.midiOut) {
    // Settings are held by reference, so changes count at once. With output off there is no
    // position.
    timeCode.Start([&settings = mapper.options.midiTimeCode, &dock] {
        return CTimeCodeSender::Source{settings.rate, settings.out ? dock.LeadingPosition() : std::nullopt};
    });
    // Imports are refused while the time line plays.
    connect(&dock, &CDockTimeLineWnd::importWanted, this, [&mapper, &dock] {
        if (dock.IsPlaying()) {
            ShowInformation(&dock, Translate(Text::Warning), Translate(Text::StopAllButtonsFirst));
        } else {
            mapper.imports.ImportTimeLines();
        }
    });
}
