/*
 * Builds small controls for the stand-alone windows and puts values into existing ones. The Show
 * functions take the offered state together with the value, so a window can call them again on
 * each refresh. Fill comes before Show for the same list, because rebuilding a list loses its
 * selection. AskDate opens its calendar through Run, which holds the modal guard for the time of
 * the dialog.
 */
#include "common/windows/standalone/sa_form.h"

#include <QSpinBox>

#include "common/base/shown_time.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme_icon.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/triggers/calendar/calendar_dlg.h"

namespace SaForm {

namespace {

constexpr int kHelpSize = 24, kMargin = 4;

// Pictures that have no row here get a button without a tip.
constexpr std::pair<SaPic, Text> kTips[] = {{SaPic::FallingLight, Text::SwitchDirection},
                                            {SaPic::ReadLight, Text::Update},
                                            {SaPic::SummerTime, Text::SummerWinterTime},
                                            {SaPic::ZoomIn, Text::ZoomIn},
                                            {SaPic::ZoomOut, Text::ZoomOut}};

}  // namespace

QPushButton *PictureButton(const SaHost &host, SaPic picture, int size) {
    auto *button = new QPushButton;
    // The lambda keeps a reference to the host, so the host has to outlive the button.
    Form::Follow(button, [&host, button, picture] { button->setIcon(host.Picture(picture)); });
    button->setIconSize({size, size});
    button->setFixedSize(size, size);
    button->setFlat(true);
    // Otherwise Qt would let the button answer to Return inside a dialog.
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    for (const auto &[one, tip] : kTips) {
        if (one == picture) {
            OfferTip(button, tip);
        }
    }
    return button;
}

QPushButton *HelpButton(Help help, const Form::CCaption &title, Pic picture) {
    QPushButton *button = Form::PictureButton(picture, kHelpSize);
    button->setFocusPolicy(Qt::NoFocus);
    Form::Follow(button, [button, title] { button->setToolTip(title()); });
    // The title is asked for at the click, not when the button is made, so the box shows the
    // caption of that moment.
    QObject::connect(button, &QPushButton::clicked, button,
                     [=] { ShowInformation(button->window(), title(), TranslateHelp(help)); });
    return button;
}

void Centre(QWidget *window, QLayout *content) {
    auto *frame = new QGridLayout(window);
    frame->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    frame->addLayout(content, 0, 0, Qt::AlignCenter);
}

QWidget *OkCancel(QDialog *dialog) {
    auto *buttons = new CCustomButtonBox;
    buttons->okButton->setDefault(true);  // for Return
    QObject::connect(buttons->okButton, &QPushButton::pressed, dialog, &QDialog::accept);
    QObject::connect(buttons->cancelButton, &QPushButton::pressed, dialog, &QDialog::reject);
    return buttons;
}

bool Run(QDialog &dialog) {
    const CModalGuard guard;
    return dialog.exec() == QDialog::Accepted;
}

// An index behind the last entry selects nothing, just like a list that isn't offered. Qt emits
// currentIndexChanged for this but not activated, so a handler meant for the user's choice belongs
// on activated.
void Show(QComboBox *list, bool isOffered, int index) {
    list->setEnabled(isOffered);
    list->setCurrentIndex(isOffered && index < list->count() ? index : -1);
}

void Show(QAbstractButton *box, bool isOffered, bool isChecked) {
    box->setEnabled(isOffered);
    box->setChecked(isOffered && isChecked);
}

// A field that has the value already is left alone: the user may be typing in it.

void Show(QSpinBox *box, bool isOffered, int value) {
    // setValue would emit valueChanged, and a handler would take the refresh for an edit. The
    // blocker works until the function returns.
    const QSignalBlocker quiet(box);
    box->setEnabled(isOffered);
    if (value != box->value()) {
        box->setValue(value);
    }
}

void Show(CClockEdit *edit, bool isOffered, const QTime &time) {
    const QSignalBlocker quiet(edit);
    edit->setEnabled(isOffered);
    // An invalid time is shown as 00:00, as is one that isn't offered.
    if (const QTime shown = isOffered && time.isValid() ? time : QTime(0, 0); shown != edit->GetTime()) {
        edit->SetTime(shown);
    }
}

void Fill(QComboBox *list, const QStringList &entries) {
    // The sizes are compared first, so the loop below finds an entry on both sides for each index.
    bool isSame = list->count() == entries.size();
    for (int i = 0; isSame && i < entries.size(); ++i) {
        isSame = list->itemText(i) == entries[i];
    }
    if (!isSame) {
        list->clear();
        list->addItems(entries);
    }
}

QString DateText(const QDate &date) {
    return date.isValid() ? ShownDate(date) : QStringLiteral("...");
}

// The calendar's date is read after OK; cancelling gives nullopt, which differs from an invalid
// date.
std::optional<QDate> AskDate(const QDate &date, QWidget *parent) {
    CCalendarDlg dialog(date, parent);
    return Run(dialog) ? std::optional(dialog.GetDate()) : std::nullopt;
}

// The index of an entry equals its code, and a code with a single bit names its contact. With
// lastCode 4 the entries are an empty one, "01 - A / T1", "02 - B / T2", "03" and "04 - C / T3".
QStringList ContactItems(int lastCode) {
    QStringList items{QString()};
    for (int code = 1, contact = 0; code <= lastCode; ++code) {
        items += QString::asprintf("%02d", code);
        if (code == 1 << contact) {
            items.last() += QString::asprintf(" - %c / T%d", 'A' + contact, contact + 1);
            contact++;
        }
    }
    return items;
}

}  // namespace SaForm
