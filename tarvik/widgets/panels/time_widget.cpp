/*
 * Paints a centred text, which is either given as it is or made from milliseconds.
 */
#include "tarvik/widgets/panels/time_widget.h"

#include <QPainter>

#include "common/widgets/theme.h"

namespace {

// Cuts off and doesn't round: 83456 ms gives "01:23:45". Minutes have no upper limit, so 100
// minutes show as "100:00:00"; the 2 is just the least number of digits.
QString DurationText(int ms) {
    const QChar zero('0');
    return QStringLiteral("%1:%2:%3")
        .arg(ms / 60000, 2, 10, zero)
        .arg(ms / 1000 % 60, 2, 10, zero)
        .arg(ms % 1000 / 10, 2, 10, zero);
}

}  // namespace

CTimeWidget::CTimeWidget(int ms, QWidget *parent) : CTimeWidget(DurationText(ms), parent) {}

CTimeWidget::CTimeWidget(const QString &text, QWidget *parent) : QWidget(parent), text(text) {}

void CTimeWidget::SetTime(int ms) {
    SetText(DurationText(ms));
}

void CTimeWidget::SetText(const QString &newText) {
    text = newText;
    update();
}

void CTimeWidget::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setFont(QFont(QStringLiteral("Arial"), 16));
    painter.setPen(Theme().Color(Col::Text));
    painter.drawText(rect(), Qt::AlignCenter, text);
}
