#include "tarvik/windows/pages/calendar_triggers.h"

#include <QTimer>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/windows/pages/buttons/command_buttons.h"

CCalendarTriggers::CCalendarTriggers(CCommandButtons &commands, QObject *parent)
    : QObject(parent), commands(commands) {}

void CCalendarTriggers::Start() {
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, [this] { Check(QDateTime::currentDateTime()); });
    timer->start(1000);
}

void CCalendarTriggers::Check(const QDateTime &now) {
    struct Due {
        CPage *page;
        CTriggerButtonData *button;
        bool on;
    };
    std::vector<Due> due;
    clock.ForNewMinutes(now, [&due](const QDate &date, const QTime &time) {
        for (const auto &page : GetShow()->Content().pages) {
            for (const auto &button : page->buttons) {
                const CTimeTrigger::Action action = button->timeTrigger.Check(date, time);
                if (action != CTimeTrigger::Nothing) {
                    due.push_back({page.get(), button.get(), action == CTimeTrigger::Start});
                }
            }
        }
    });
    for (const Due &entry : due) {
        commands.Run(*entry.page, *entry.button, entry.on, true);
    }
}
