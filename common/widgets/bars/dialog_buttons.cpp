/*
 * Builds a row of picture buttons from a set of flags and keeps their tooltips in the current
 * language. The constructor creates the buttons that were asked for and stores them in the public
 * members, to which the owner connects. ShowTexts() runs once at the end and again at each change
 * of the theme, so it has to cope with members that are null.
 */
#include "common/widgets/bars/dialog_buttons.h"

#include <QGuiApplication>
#include <QHBoxLayout>
#include <QInputMethod>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/theme_icon.h"

CCustomButtonBox::CCustomButtonBox(int buttons, const QMargins &margins, QWidget *parent) : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(margins);
    row->setSpacing(Theme().Metric(Met::DialogButtonSpacing));
    row->addStretch();

    struct Row {
        DialogButton button;
        // A reference to the member itself, so that the loop below fills okButton and the others
        // through the table.
        QPushButton *&place;
        Pic picture;
    };
    // The order here is the order on the screen from left to right, whatever the values of the
    // flags.
    const Row rows[] = {{kOkCloseButton, okCloseButton, Pic::OkClose},
                        {kApplyButton, applyButton, Pic::Apply},
                        {kOkButton, okButton, Pic::Ok},
                        {kCancelButton, cancelButton, Pic::Cancel}};
    for (const Row &one : rows) {
        // Each flag is a bit of its own: 3 gives Ok and Cancel, and the other two members stay
        // null.
        if (buttons & one.button) {
            one.place = NewButton(one.picture);
            row->addWidget(one.place);
        }
    }
    setFixedHeight(margins.top() + Theme().Metric(Met::DialogButtonHeight) + margins.bottom());
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    ShowTexts();
    connect(&Theme(), &CTheme::changed, this, &CCustomButtonBox::ShowTexts);
}

QPushButton *CCustomButtonBox::NewButton(Pic role) {
    const QSize size(Theme().Metric(Met::DialogButtonWidth), Theme().Metric(Met::DialogButtonHeight));
    auto *button = new QPushButton(this);
    ShowIcon(button, role, size);
    button->setFixedSize(size);
    button->setFlat(true);
    // In a dialog, push buttons are auto-default unless told otherwise, and Return could then
    // press one of them.
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    // The last syllable of a Korean name still belongs to the input method, which only ends it when the focus leaves.
    connect(button, &QPushButton::pressed, [] { QGuiApplication::inputMethod()->commit(); });
    return button;
}

void CCustomButtonBox::ShowTexts() {
    const QString ok = Translate(Text::Ok);
    const std::pair<QPushButton *, QString> tips[] = {{okButton, ok},
                                                      {okCloseButton, ok + " + " + Translate(Text::Close)},
                                                      {applyButton, Translate(Text::Apply)},
                                                      {cancelButton, Translate(Text::Cancel)}};
    for (const auto &[button, tip] : tips) {
        if (button) {
            button->setToolTip(tip);
        }
    }
}
