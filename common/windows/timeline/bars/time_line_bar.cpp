/*
 * Builds the buttons and labelled fields of a tool bar and keeps them in step with the time line.
 * Signals of the transport and the editor, clicks and typed times all end in Refresh, which calls
 * the ShowState of the derived bar. A theme change goes through Retranslate, which renews icons
 * and texts and then refreshes too. A derived constructor has to add its controls first and call
 * Retranslate last, since labels and fixed tool tips get their texts there.
 */
#include "common/windows/timeline/bars/time_line_bar.h"

#include <QGridLayout>
#include <QLabel>
#include <QScopedValueRollback>
#include <QToolButton>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/theme.h"
#include "common/widgets/times/duration_edit.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr QSize kButtonSize(32, 32), kIconSize(24, 24);
constexpr int kFieldsWidth = 280, kFieldSpacing = 2;

}  // namespace

CTimeLineBar::CTimeLineBar(TimeLineParts &parts) : CCustomToolBar(false, parts.look.traits.barHeight), parts(parts) {
    connect(&parts.transport, &CTransport::stateChanged, this, &CTimeLineBar::Refresh);
    connect(&parts.editor, &CLineEditor::committed, this, &CTimeLineBar::Refresh);
    connect(&parts.editor, &CLineEditor::optionsChanged, this, &CTimeLineBar::Refresh);
    connect(&Theme(), &CTheme::changed, this, &CTimeLineBar::Retranslate);
}

QToolButton *CTimeLineBar::AddButton(int row, int column, LinePic picture, std::optional<Text> tip,
                                     std::function<void()> action) {
    auto *button = new QToolButton(this);
    button->setFixedSize(kButtonSize);
    button->setIconSize(kIconSize);
    button->setFocusPolicy(Qt::NoFocus);
    UseToolButtonStyle(button);
    AddItem(button, row, column);
    buttons.push_back({button, picture, tip});
    connect(button, &QToolButton::clicked, this, [this, action = std::move(action)] {
        Theme().ReturnFocus();  // a time that is being typed counts first
        action();
        Refresh();
    });
    return button;
}

QToolButton *CTimeLineBar::AddSwitch(int row, int column, LinePic picture, std::optional<Text> tip,
                                     std::function<void()> action) {
    QToolButton *const button = AddButton(row, column, picture, tip, std::move(action));
    button->setCheckable(true);
    return button;
}

void CTimeLineBar::AddFieldBox(int column) {
    auto *box = new QWidget(this);
    box->setFixedWidth(kFieldsWidth);
    fields = new QGridLayout(box);
    fields->setContentsMargins(0, 0, 0, 0);
    fields->setSpacing(kFieldSpacing);
    fields->setColumnStretch(1, 1);
    AddItem(box, 0, column, 2, 1);
}

void CTimeLineBar::AddField(Text label, QWidget *field) {
    // The labels counted so far give the next free row. AddFieldBox must have run before, or
    // `fields` is still null.
    const int row = int(labels.size());
    labels.emplace_back(new QLabel(this), label);
    fields->addWidget(labels.back().first, row, 0, Qt::AlignRight | Qt::AlignVCenter);
    fields->addWidget(field, row, 1);
}

CHMSMsTimeEdit *CTimeLineBar::AddTimeField(Text label, std::function<void(int)> changed) {
    auto *field = new CHMSMsTimeEdit(this);
    AddField(label, field);
    // A field also reports when it only loses the keyboard.
    connect(field, &CDurationEdit::timeChanged, this, [this, field, changed = std::move(changed)](int ms) {
        // The field may report the shown time cut to whole steps, so both the exact and the
        // stepped value count as unchanged. Otherwise leaving the field would alter a time that
        // nobody typed.
        if (!isRefreshing && ms != shownTimes.value(field) && ms != WholeTimeSteps(shownTimes.value(field))) {
            changed(ms);
        }
        Refresh();
    });
    return field;
}

void CTimeLineBar::ShowTime(CHMSMsTimeEdit &field, int ms) {
    // Noted before SetTime, so a report that the field sends in answer already compares as
    // unchanged. The flag of Refresh can't replace this, because a bar may also show a time
    // outside Refresh.
    shownTimes[&field] = ms;
    field.SetTime(ms);
}

void CTimeLineBar::ShowPicture(QToolButton &button, LinePic picture) {
    for (Button &entry : buttons) {
        // The entry remembers the picture, so a later Retranslate draws the present one and not
        // the one the button was made with.
        if (entry.button == &button && entry.picture != picture) {
            entry.picture = picture;
            button.setIcon(parts.look.Picture(picture));
        }
    }
}

void CTimeLineBar::Toggle(bool &option) {
    // Example: the lock is on, so `wanted` is false. If Allow has already released it, negating
    // the option afterwards would lock it again.
    const bool wanted = !option;  // the password may release a lock by itself
    if (parts.host.Allow(TimeLineRight::Edit)) {
        option = wanted;
        parts.editor.Commit();
    }
    parts.editor.TakeOptions();
}

void CTimeLineBar::Refresh() {
    // Fields that ShowState sets may report back, and their handlers call Refresh again. The flag
    // ends that circle, and the rollback clears it on every way out.
    if (!isRefreshing) {
        const QScopedValueRollback<bool> refreshing(isRefreshing, true);
        ShowState();
    }
}

void CTimeLineBar::Retranslate() {
    for (const Button &entry : buttons) {
        entry.button->setIcon(parts.look.Picture(entry.picture));
        if (entry.tip) {
            entry.button->setToolTip(Translate(*entry.tip));
        }
    }
    for (const auto &[label, text] : labels) {
        label->setText("  " + Translate(text) + " :");
    }
    Refresh();
}
