#include "tarvik/windows/pages/calendar_triggers.h"

#include <QTimer>

#include "common/windows/shell/unattended.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/pages/buttons/command_buttons.h"

CCalendarTriggers::CCalendarTriggers(CCommandButtons &commands, QObject *parent)
    : QObject(parent), commands(commands) {}

void CCalendarTriggers::Start() {
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, [this] { Check(QDateTime::currentDateTime()); });
    timer->start(1000);
    // What is due already starts together with what the show has kept.
    QTimer::singleShot(0, this, [this] { Check(QDateTime::currentDateTime()); });
}

void CCalendarTriggers::Check(const QDateTime &now) {
    if (GetDesk().state.busy) {
        return;  // a show is being opened; it won't miss the minute
    }
    struct Place {
        CPage *page;
        CTriggerButtonData *button;
    };
    std::vector<Place> places;
    std::vector<CTimeTrigger *> triggers;
    for (const auto &page : GetShow()->Content().pages) {
        for (const auto &button : page->buttons) {
            places.push_back({page.get(), button.get()});
            triggers.push_back(&button->timeTrigger);
        }
    }
    const CUnattended unattended;
    CChangeCount &changes = GetDesk().state.showChanges;
    const CChangeCount before = changes;
    for (const CCalendarClock::Due &due : clock.Look(now, triggers)) {
        commands.Run(*places[due.trigger].page, *places[due.trigger].button, due.starts, true);
    }
    if (!GetOptions()->autoSave) {  // the file keeps what plays, but nobody is asked about it
        changes = before;
    }
}
