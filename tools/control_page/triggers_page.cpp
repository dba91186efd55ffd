/*
 * Builds the pages for the trigger dialog, one for each of its tabs, and one for the calendar
 * dialog. A page function prepares a trigger set, then the shared helper adds sample triggers and
 * opens the dialog on the wanted tab. The sets are static, so they outlast the function that hands
 * them to a widget.
 */
#include <QTabWidget>
#include <QVBoxLayout>

#include "common/triggers/time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "common/windows/triggers/calendar/calendar_dlg.h"
#include "common/windows/triggers/trigger_dlg.h"
#include "common/windows/triggers/trigger_summary.h"
#include "pages.h"

namespace {

/// The dialog with a trigger of every kind.
QWidget *MakeDialog(int tab, CTriggerSet &set) {
    // One copy serves every dialog made here, so a later call changes `lastTab` for the earlier
    // ones too.
    static int lastTab;
    static QRect place;
    static bool closes, learnsDmx = true, takesButtons = true;
    lastTab = tab;
    set.SetShortCut("F5");
    set.midiIn = {3, 20, 0, 127, false, CMidiTrigger::Controller};
    set.midiOut = {0, 60, 127, 127, false, CMidiTrigger::Note};
    set.dmxIn.kind = CDmxTrigger::Scale;
    set.rs232In = "GO 1";
    set.saTrigger = {3, 0, 2};
    return new CTriggerDlg(
        set, {lastTab, place, closes, learnsDmx, takesButtons, 4, [](int) -> const quint8 * { return nullptr; }});
}

}  // namespace

QWidget *MakeShortcutsPage() {
    static CTriggerSet set;
    set.Init(true, true, true, true);
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    QWidget *dialog = MakeDialog(0, set);
    dialog->setWindowFlags(Qt::Widget);
    column->addWidget(dialog);
    for (const char *key : {"A", "F12", "Space"}) {
        // The layout's count picks the element: with only the dialog in it, 1 - 1 = 0, then 1 and
        // 2 as strips are added. So the dialog must go in first, and a fourth key would need a
        // larger array.
        static std::array<CTriggerSet, 3> shown;
        CTriggerSet &one = shown[size_t(column->count() - 1)] = set;
        one.SetShortCut(key);
        auto *strip = new CTriggerSummary;
        strip->SetTriggerSet(&one);
        column->addWidget(strip);
    }
    return page;
}

QWidget *MakeTriggerInputPage() {
    static CTriggerSet set;
    set.Init(0, 255);
    // The helper leaves these two fields alone, so they can be set before it runs.
    set.inList = true;
    set.listIndex = 11;
    return MakeDialog(1, set);
}

QWidget *MakeTriggerOutputPage() {
    static CTriggerSet set;
    set.Init(true, true, true, false);
    return MakeDialog(2, set);
}

QWidget *MakeCalendarPage() {
    static CTriggerSet set;
    static CTimeTrigger time;
    set.Init(true, true, true, true);
    // The set keeps a pointer, which is why `time` is static as well.
    set.timeTrigger = &time;
    time.hasStart = time.hasEnd = time.repeat = time.releaseTime = true;
    time.startDate = QDate(2030, 3, 1);
    time.endDate = QDate(2030, 9, 30);
    time.startTime = QTime(18, 30);
    time.endTime = QTime(23, 0);
    time.months = {true, false, true, true, false, true, true, true, true, true, true, true};
    time.dayStart = 20;
    time.dayStop = 9;
    return MakeDialog(3, set);
}

QWidget *MakeDatePage() {
    // The 31st exists in March but not in February or April.
    return new CCalendarDlg(QDate(2030, 3, 31));
}
