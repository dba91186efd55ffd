/*
 * Builds a page of time controls in two columns: editors for durations and clock times on the
 * left, a title, a time display, a dialog, buttons and two tables on the right. The editors in a
 * group all get the same time, so their formats can be compared. The tables differ only in the
 * delegate that draws their cells.
 */
#include <QBoxLayout>
#include <QTableWidget>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/bars/title_strip.h"
#include "common/widgets/tables/delegates.h"
#include "common/widgets/times/clock_edit.h"
#include "common/widgets/times/time_dlg.h"
#include "pages.h"
#include "tarvik/widgets/panels/time_widget.h"

namespace {

QTableWidget *MakeTable(QAbstractItemDelegate *delegate) {
    auto *table = new QTableWidget(3, 2);
    // A table doesn't take ownership of its delegate, so the parent is what gets it deleted.
    delegate->setParent(table);
    table->setItemDelegate(delegate);
    table->setFixedSize(230, 130);
    for (int i = 0; i < 6; ++i) {
        table->setItem(i / 2, i % 2, new QTableWidgetItem(QStringLiteral("01m 05s 040")));
    }
    // Each of the two columns gets one selected cell, and the last row none, to show the
    // delegate's drawing of both states.
    table->item(0, 1)->setSelected(true);
    table->item(1, 0)->setSelected(true);
    return table;
}

}  // namespace

QWidget *MakeTimesPage() {
    auto *page = new QWidget;
    page->resize(760, 420);
    auto *columns = new QHBoxLayout(page);
    auto *column = new QVBoxLayout;
    columns->addLayout(column);
    // Captures the pointer by value, so it stays with the left column when `column` is reassigned
    // below. The time is 1 h, 2 min, 3 s and 40 ms: 3600000 + 120000 + 3000 + 40.
    const auto durations = [column](auto *edit) {
        edit->SetTime(3723040);
        column->addWidget(edit, 0, Qt::AlignLeft);
    };
    for (const TimeEditSize size : {TimeEditSize::Compact, TimeEditSize::Small, TimeEditSize::Large}) {
        durations(new CHMSMsTimeEdit(nullptr, size));
    }
    durations(new CMSMsTimeEdit);
    durations(new CSMsTimeEdit);
    durations(new CSTimeEdit);
    const auto clocks = [column](CClockEdit *edit) {
        edit->SetTime(QTime(13, 45, 20, 80));
        column->addWidget(edit, 0, Qt::AlignLeft);
    };
    clocks(new CHMTimeEdit);
    clocks(new CHMSTimeEdit);
    clocks(new CTimeEdit);
    clocks(new CSpinBoxTimeEdit);
    ClockLook look;
    look.height = 28;
    for (const auto buttons : {ClockLook::After, ClockLook::Around}) {
        look.buttons = buttons;
        clocks(new CClockEdit({kHourField, kMinuteField, kSecondField}, look));
    }
    column->addStretch();

    column = new QVBoxLayout;
    columns->addLayout(column);
    column->addWidget(new CTitleWnd("Duration"));
    auto *time = new CTimeWidget(61234);
    time->setFixedHeight(40);
    column->addWidget(time);
    auto *dialog = new CTimeDlg(5000, 0, 10000, page);
    // A dialog is a window by default, even with a parent; this lets it sit in the column.
    dialog->setWindowFlags(Qt::Widget);
    column->addWidget(dialog);
    column->addWidget(new CCustomButtonBox(kOkButton | kCancelButton | kApplyButton));
    column->addWidget(MakeTable(new CPlainSelectionDelegate));
    column->addWidget(MakeTable(new CFrameDelegate));
    column->addStretch();
    return page;
}
