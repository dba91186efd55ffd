#include "common/widgets/colors/color_label.h"

CColorLabel::CColorLabel(const QColor &color, bool sunken, QWidget *parent) : QLabel(parent) {
    setFixedHeight(22);
    if (sunken) {
        setFrameStyle(QFrame::Panel | QFrame::Sunken);
    }
    SetColor(color);
}

void CColorLabel::SetColor(const QColor &newColor) {
    color = newColor;
    clear();  // of what stood for several
    // A palette would lose against the program's style sheet.
    setStyleSheet(
        QStringLiteral("QLabel { background: rgb(%1, %2, %3) }").arg(color.red()).arg(color.green()).arg(color.blue()));
}

void CColorLabel::mousePressEvent(QMouseEvent *) {
    emit pressed();
}
