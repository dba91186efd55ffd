/*
 * Draws switches as equal sectors of a disc and toggles the one that is clicked. Painting and hit
 * testing both divide the circle by the number of states, which the constructor takes from its
 * labels. A click is judged by its angle alone, so the corners outside the disc count too.
 */
#include "grelmo/windows/calendar/sa_pie_chart_selector.h"

#include <QMouseEvent>
#include <QPainter>
#include <QtMath>

#include "grelmo/windows/calendar/selector_colors.h"

namespace {

constexpr int kSide = 120, kLabelRadius = 48, kLabelPixels = 13;
constexpr int kDegrees = 360, kArcUnits = 16;

}  // namespace

CSaPieChartSelector::CSaPieChartSelector(const QStringList &labels, QWidget *parent)
    : QWidget(parent), labels(labels), states(labels.size(), true) {
    setFixedSize(kSide, kSide);
}

void CSaPieChartSelector::SetLabels(const QStringList &texts) {
    labels = texts;
    update();
}

void CSaPieChartSelector::SetState(int index, bool on) {
    states[index] = on;
    update();
}

void CSaPieChartSelector::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(kSelectorPen), 2));
    QFont font(QStringLiteral("Arial"), -1, QFont::Bold);
    font.setPixelSize(kLabelPixels);
    painter.setFont(font);
    painter.translate(kSide / 2, kSide / 2);

    const double span = double(kDegrees) / states.size();
    const QRect disc(1 - kSide / 2, 1 - kSide / 2, kSide - 2, kSide - 2);
    // Half a sector's turn puts the middle of the first one upright, so that its left edge lies at
    // the top of the disc.
    painter.rotate(span / 2);
    for (int i = 0; i < states.size(); ++i) {  // each is drawn upright, on the turned paper
        painter.setBrush(QColor(states[i] ? kSelectorOn : kSelectorOff));
        // Qt counts pie angles in sixteenths of a degree, anticlockwise from three o'clock. With
        // 12 sectors this starts at 105 degrees and sweeps back 30, centred on the vertical.
        painter.drawPie(disc, qRound((kDegrees / 4 + span / 2) * kArcUnits), -qRound(span * kArcUnits));
        painter.drawText(QRect(-kSide / 2, -kLabelRadius - kLabelPixels, kSide, 2 * kLabelPixels), Qt::AlignCenter,
                         labels[i]);
        painter.rotate(span);
    }
}

void CSaPieChartSelector::mousePressEvent(QMouseEvent *event) {
    const QPoint way = event->pos() - QPoint(kSide, kSide) / 2;
    // With y pointing down, this makes the top 0, the right 90, the bottom 180 and the left 270.
    // Among 12 sectors, 95 degrees gives index 3.
    const double angle = kDegrees / 2 - qRadiansToDegrees(std::atan2(way.x(), way.y()));
    const int index = states.size() * (int(angle) % kDegrees) / kDegrees;
    SetState(index, !states[index]);
    emit stateChanged(index, states[index]);
}
