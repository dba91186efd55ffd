/*
 * Treats a whole number outside the spin box's range as unfinished text and clamps it once editing
 * ends; both overrides rest on NumberIn().
 */
#include "common/widgets/numbers/number_box.h"

#include <algorithm>

std::optional<int> CNumberBox::NumberIn(const QString &text) const {
    QStringRef digits(&text);
    if (digits.startsWith(prefix())) {
        digits = digits.mid(prefix().size());
    }
    if (digits.endsWith(suffix())) {
        digits.chop(suffix().size());
    }
    bool isNumber = false;
    const int number = locale().toInt(digits, &isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

QValidator::State CNumberBox::validate(QString &text, int &cursor) const {
    const QValidator::State state = QSpinBox::validate(text, cursor);
    return state == QValidator::Invalid && NumberIn(text) ? QValidator::Intermediate : state;
}

void CNumberBox::fixup(QString &text) const {
    // With a range of 1 to 512, validate() lets 600 stand as Intermediate and this turns it into
    // 512. Text without a number goes to Qt's own fixup().
    if (const std::optional<int> number = NumberIn(text)) {
        text = prefix() + textFromValue(std::clamp(*number, minimum(), maximum())) + suffix();
    } else {
        QSpinBox::fixup(text);
    }
}
