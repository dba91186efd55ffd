/*
 * Tells apart three wishes for a password: keep it, replace it or remove it. Placeholder dots
 * stand for one that exists, and Chosen reads the wish from the typed text and the flag of the
 * button.
 */
#include "common/widgets/entries/password_field.h"

#include "common/widgets/form.h"
#include "common/widgets/program/end_signals.h"

namespace {

constexpr int kPlaceholderDots = 8;
constexpr QChar kDot(0x25CF);

}  // namespace

CPasswordField::CPasswordField(bool hasPassword, QWidget *parent)
    : QWidget(parent), field(new QLineEdit), removeButton(Form::Button(Text::Remove)) {
    field->setEchoMode(QLineEdit::Password);
    setLayout(Form::Row({field, removeButton}));
    connect(removeButton, &QPushButton::clicked, this, [this] {
        Reset(false);
        // Must follow Reset, which clears the flag.
        isRemoved = true;
    });
    Reset(hasPassword);
}

std::optional<QString> CPasswordField::Chosen() const {
    const QString typed = IsRescuing() ? QString() : field->text();  // nobody would know half of one
    // Text typed after a removal counts as the new password.
    return isRemoved || !typed.isEmpty() ? std::optional(typed) : std::nullopt;
}

void CPasswordField::Reset(bool hasPassword) {
    isRemoved = false;
    field->clear();
    field->setPlaceholderText(QString(hasPassword ? kPlaceholderDots : 0, kDot));
    removeButton->setEnabled(hasPassword);
}
