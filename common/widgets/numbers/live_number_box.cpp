/*
 * Keeps a number that is being typed from being overwritten by live values, and reports it once it
 * is entered. The first edit starts a watch over the whole application, which a changed value or
 * Enter() ends.
 */
#include "common/widgets/numbers/live_number_box.h"

#include <QApplication>
#include <QLineEdit>

CLiveNumberBox::CLiveNumberBox(QWidget *parent) : CNumberBox(parent) {
    setKeyboardTracking(false);
    connect(lineEdit(), &QLineEdit::textEdited, this, &CLiveNumberBox::OnTyped);
    connect(this, qOverload<int>(&QSpinBox::valueChanged), this, &CLiveNumberBox::StopTyping);
    connect(this, &QSpinBox::editingFinished, this, &CLiveNumberBox::Enter);
}

void CLiveNumberBox::ShowValue(int number) {
    if (!isTyping) {
        const QSignalBlocker quiet(this);
        setValue(number);
    }
}

void CLiveNumberBox::OnTyped(const QString &text) {
    isTyping = true;
    // Qt reports only changed values, so retyping 120 over 120 has to be remembered for Enter() to
    // report it.
    isSame = hasAcceptableInput() && valueFromText(text) == value();
    qApp->installEventFilter(this);
}

void CLiveNumberBox::StopTyping() {
    isTyping = false;
    qApp->removeEventFilter(this);
}

void CLiveNumberBox::Enter() {
    if (!isTyping) {
        return;
    }
    interpretText();
    // If interpretText() changed the value, valueChanged has already run StopTyping(), and nothing
    // is emitted twice.
    if (isTyping && isSame) {
        emit valueChanged(value());
    }
    StopTyping();
}

bool CLiveNumberBox::eventFilter(QObject *watched, QEvent *event) {
    const bool isPress = event->type() == QEvent::MouseButtonPress && watched->isWidgetType();
    if (event->type() == QEvent::Close || (isPress && watched != this && watched != lineEdit())) {
        Enter();
    }
    return CNumberBox::eventFilter(watched, event);
}
