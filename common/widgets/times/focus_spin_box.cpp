#include "common/widgets/times/focus_spin_box.h"

#include <QKeyEvent>
#include <QLineEdit>

#include "common/widgets/theme.h"

CFocusSpinBox::CFocusSpinBox(QWidget *parent) : QSpinBox(parent) {
    connect(&Theme(), &CTheme::changed, this, &CFocusSpinBox::ShowHighlight);
}

void CFocusSpinBox::SetHighlighted(bool on) {
    highlighted = on;
    ShowHighlight();
}

void CFocusSpinBox::Deselect() {
    lineEdit()->deselect();
}

void CFocusSpinBox::focusInEvent(QFocusEvent *event) {
    QSpinBox::focusInEvent(event);
    emit focusChanged();
}

void CFocusSpinBox::keyPressEvent(QKeyEvent *event) {
    // A click beside the digits leaves the cursor behind the unit, where nothing could be typed.
    if (!event->text().isEmpty() && lineEdit()->cursorPosition() > lineEdit()->text().size() - suffix().size()) {
        selectAll();
    }
    QSpinBox::keyPressEvent(event);
}

void CFocusSpinBox::ShowHighlight() {
    lineEdit()->setStyleSheet(Theme().StyleSheet(highlighted ? Sheet::NumberHighlighted : Sheet::NumberIdle));
}
