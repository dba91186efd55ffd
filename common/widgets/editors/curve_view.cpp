/*
 * Paints one cycle of a curve over a vertical gradient, with two guide lines, a dashed middle line
 * and an optional cursor line. The setters only store state and ask for a repaint; paintEvent
 * reads the caller's samples afresh each time. A cursor of -1 means hidden.
 */
#include "common/widgets/editors/curve_view.h"

#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kTop = 4;
constexpr int kBottom = 78;
constexpr int kMaxSample = 65535;
constexpr QRgb kGuides = 0xFF787878;
constexpr QRgb kCurve = 0xFF00FF00;
constexpr QRgb kCursor = 0xFFA0A0A0;

}  // namespace

CDrawCurveCtrl::CDrawCurveCtrl(const QColor &edge, const QColor &middle, QWidget *parent)
    : QWidget(parent), edge(edge), middle(middle) {
    setFixedSize(kCurveSamples, 82);
}

void CDrawCurveCtrl::SetSamples(const CurveSamples *newSamples) {
    samples = newSamples;
    update();
}

void CDrawCurveCtrl::SetPointCount(int count) {
    // At least 2, because paintEvent divides by the count.
    pointCount = qBound(2, count, kCurveSamples);
    update();
}

void CDrawCurveCtrl::ShowCursor() {
    if (cursor < 0) {
        cursor = 0;
        update();
    }
}

void CDrawCurveCtrl::HideCursor() {
    cursor = -1;
    update();
}

void CDrawCurveCtrl::SetCursorPos(int sample) {
    // Positions are ignored while the cursor is hidden, and a negative one becomes 0, since -1
    // would hide it.
    if (cursor >= 0 && cursor != sample) {
        cursor = qMax(0, sample);
        update();
    }
}

void CDrawCurveCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    QLinearGradient gradient(0, 0, 0, height());
    gradient.setColorAt(0, edge);
    gradient.setColorAt(0.5, middle);
    gradient.setColorAt(1, edge);
    painter.fillRect(rect(), gradient);

    painter.setPen(QPen(QColor(kGuides), 1, Qt::DashLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, (height() - 1) / 2, width(), (height() - 1) / 2);
    painter.fillRect(0, kTop, width(), 1, QColor(kGuides));
    painter.fillRect(0, kBottom, width(), 1, QColor(kGuides));

    if (samples) {
        QPolygon line;
        for (int i = 0; i <= pointCount; ++i) {
            // The cycle closes: after the last point comes the first.
            const int sample = i * kCurveSamples / pointCount;
            // The value 65535 lands on row 4 and 0 on row 78. In the last round sample equals
            // kCurveSamples, so the index wraps to 0 while x stays in the last column.
            const int value = qBound(0, (*samples)[sample % kCurveSamples], kMaxSample);
            line << QPoint(qMin(sample, width() - 1), kBottom - value * (kBottom - kTop) / kMaxSample);
        }
        painter.setPen(QColor(kCurve));
        painter.drawPolyline(line);
    }
    if (cursor >= 0) {
        painter.fillRect(cursor, 0, 1, height(), QColor(kCursor));
    }
    DrawFrame(painter, rect(), Theme().Color(Col::Frame));
}
