/*
 * Lets somebody type a number above the maximum and keeps it as the excess until the owner forgets
 * it. Each change of the text sets the excess anew, and validate lets such a text stand without
 * accepting it. When the edit ends, fixup puts the old value back into the text, while the excess
 * waits for the owner, who hears of it through editingFinished.
 */
#include "common/widgets/times/focus_spin_box.h"

#include <QKeyEvent>
#include <QLineEdit>

#include "common/widgets/theme.h"

namespace {

constexpr int kMostTyped = 9999;

}  // namespace

CFocusSpinBox::CFocusSpinBox(QWidget *parent) : QSpinBox(parent) {
    lineEdit()->installEventFilter(this);
    connect(lineEdit(), &QLineEdit::textEdited, this, [this](const QString &text) {
        const int number = NumberIn(text);
        // Falls back to 0 once the text fits: in a field up to 59, 90 is an excess, but not the 9
        // left after deleting its last digit.
        excess = number > maximum() ? number : 0;
    });
    // Connected before any owner can connect, so IsTyping() is already false in the owner's slot.
    connect(this, &QSpinBox::editingFinished, this, [this] { isTyping = false; });
    connect(&Theme(), &CTheme::changed, this, &CFocusSpinBox::ShowHighlight);
}

void CFocusSpinBox::SetHighlighted(bool on) {
    highlighted = on;
    ShowHighlight();
}

void CFocusSpinBox::Deselect() {
    lineEdit()->deselect();
}

void CFocusSpinBox::stepBy(int steps) {
    if (excess > 0) {
        // The owner must carry the excess first, so that the step starts from the result: 90
        // seconds become 1 minute 30, then 31.
        interpretText();
        emit editingFinished();
    }
    QSpinBox::stepBy(steps);
    isTyping = false;
}

int CFocusSpinBox::NumberIn(const QString &text) const {
    // Text that is no number gives 0.
    return locale().toInt(text.endsWith(suffix()) ? text.left(text.size() - suffix().size()) : text);
}

QValidator::State CFocusSpinBox::validate(QString &text, int &cursor) const {
    const QValidator::State state = QSpinBox::validate(text, cursor);
    const int number = NumberIn(text);
    return number > maximum() && number <= kMostTyped ? QValidator::Intermediate : state;
}

void CFocusSpinBox::fixup(QString &text) const {
    if (NumberIn(text) > maximum()) {
        text = textFromValue(before) + suffix();
    } else {
        QSpinBox::fixup(text);
    }
}

/// What is typed next takes the place of the number, wherever in it the click went.
bool CFocusSpinBox::eventFilter(QObject *watched, QEvent *event) {
    if (event->type() == QEvent::MouseButtonDblClick) {
        selectAll();
        return true;
    }
    if (event->type() == QEvent::MouseButtonRelease && !lineEdit()->hasSelectedText()) {
        selectAll();
    }
    return QSpinBox::eventFilter(watched, event);
}

void CFocusSpinBox::focusInEvent(QFocusEvent *event) {
    QSpinBox::focusInEvent(event);
    emit focusChanged();
}

void CFocusSpinBox::keyPressEvent(QKeyEvent *event) {
    if (!event->text().isEmpty() && !isTyping) {
        isTyping = true;
        // Kept before the key takes effect: on the way to 90 the value already becomes 9, which is
        // no value to return to.
        before = value();
    }
    // A click beside the digits leaves the cursor behind the unit, where nothing could be typed.
    if (!event->text().isEmpty() && lineEdit()->cursorPosition() > lineEdit()->text().size() - suffix().size()) {
        selectAll();
    }
    QSpinBox::keyPressEvent(event);
}

void CFocusSpinBox::ShowHighlight() {
    lineEdit()->setStyleSheet(Theme().StyleSheet(highlighted ? Sheet::NumberHighlighted : Sheet::NumberIdle));
}
