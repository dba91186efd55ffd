/*
 * Opens the trigger dialog for the sets of scenes and other buttons, and builds the name row that
 * their editors share. A calendar belongs to the caller and is lent to the set just for the length
 * of a call. CTriggerButton keeps plain pointers to the set and calendar, so both must outlive it
 * or be replaced in time.
 */
#include "grelmo/windows/panels/editor_parts.h"

#include <QHBoxLayout>
#include <QLineEdit>

#include "common/base/texts.h"
#include "common/triggers/trigger_set.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kShortestName = 120, kSpacing = 20;

}  // namespace

bool EditButtonTrigger(CTriggerSet &set, CTimeTrigger &calendar, QWidget *parent) {
    set.timeTrigger = &calendar;
    const bool isAccepted = GetMainWnd().Triggers().EditTrigger(set, parent);
    // Taken back whether the user agreed or not, so that the set keeps no pointer to a calendar it
    // doesn't own.
    set.timeTrigger = nullptr;
    return isAccepted;
}

bool EditButtonTriggerOnAlt(CTriggerSet &set, CTimeTrigger &calendar) {
    set.timeTrigger = &calendar;
    const bool isUsedUp = GetMainWnd().Triggers().EditTriggerOnAlt(set);
    set.timeTrigger = nullptr;
    return isUsedUp;
}

CTriggerButton::CTriggerButton(CTriggerSet &set, CTimeTrigger *calendar, QWidget *parent)
    : CIconButton(Icon32::Triggers, parent), set(&set), calendar(calendar) {
    setToolTip(Translate(Text::Triggers));
    connect(this, &QPushButton::clicked, this, &CTriggerButton::EditTrigger);
}

void CTriggerButton::SetTriggerSet(CTriggerSet &newSet, CTimeTrigger *newCalendar) {
    set = &newSet;
    // Without a new calendar the former one is dropped, and the next click opens the dialog
    // without any.
    calendar = newCalendar;
}

void CTriggerButton::EditTrigger() {
    if (calendar) {
        EditButtonTrigger(*set, *calendar, window());
    } else {
        GetMainWnd().Triggers().EditTrigger(*set, window());
    }
}

QHBoxLayout *NewNameRow(QLineEdit *name, std::initializer_list<QWidget *> buttons) {
    auto *keyboard = new CKeyBoardButton(false);
    // With everything selected, the first key that is typed replaces the old name.
    QObject::connect(keyboard, &QPushButton::pressed, name, [name] {
        name->selectAll();
        name->setFocus();
    });
    name->setMinimumWidth(kShortestName);

    auto *row = new QHBoxLayout;
    row->setSpacing(kSpacing);
    row->addWidget(keyboard);
    row->addWidget(name, 1);
    for (QWidget *button : buttons) {
        row->addWidget(button);
    }
    return row;
}
