/*
 * Shows a list of colour pegs as a time scale, a row of round handles and a colour bar, and lets
 * the mouse select, move and add pegs. Everything works on one list that is expected to hold at
 * least two pegs in ascending order; only those between the ends may move or be removed. Places
 * are kept as fractions, so a new duration changes the times but not the layout. A press chooses
 * the peg and starts a drag, moves shift it between its neighbours, and the release ends it. Mouse
 * actions and insertions emit signals, while the other setters stay silent.
 */
#include "common/widgets/editors/gradient_ctrl.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/colors/display_color.h"
#include "common/widgets/editors/time_ticks.h"
#include "common/widgets/frame.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kMargin = 10;
constexpr int kScaleHeight = 21;
constexpr int kPegTop = 41;
constexpr int kPegSize = 10;
constexpr int kBarTop = 52;
constexpr int kMinPegDistance = 11;  // between the middles, so that two never touch
constexpr int kMinDurationMs = 40;
// How far before the next peg a held colour gets its second stop, so that the change looks like a
// hard edge.
constexpr double kHardStep = 0.0001;
constexpr Rgbw kWhite{255, 255, 255, 0};

const QVector<GradientPeg> &DefaultPegs() {
    static const QVector<GradientPeg> pegs{{{0, 0, 0, 0}, 0}, {kWhite, 1}};
    return pegs;
}

}  // namespace

CGradientCtrl::CGradientCtrl(bool showWhite, QWidget *parent)
    : QWidget(parent), showWhite(showWhite), pegs(DefaultPegs()) {
    setMinimumHeight(100);
    setMaximumHeight(140);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CGradientCtrl::SetPegs(const QVector<GradientPeg> &newPegs, int durationMs) {
    // AddPeg and the dragging code read neighbours without checking, which needs both ends to
    // exist.
    if (newPegs.size() < 2) {
        return;
    }
    pegs = newPegs;
    if (selected >= pegs.size()) {
        selected = -1;
    }
    SetDuration(durationMs);
}

void CGradientCtrl::SetDuration(int ms) {
    // The lower limit also keeps the divisions by duration away from zero.
    duration = qMax(ms, kMinDurationMs);
    update();
}

void CGradientCtrl::Select(int peg) {
    selected = peg >= 0 && peg < pegs.size() ? peg : -1;
    update();
}

bool CGradientCtrl::SetPegColor(int peg, const Rgbw &color) {
    if (peg < 0 || peg >= pegs.size()) {
        return false;
    }
    pegs[peg].color = color;
    // Past the check above, a peg that isn't inner is one of the ends, so both ends take the
    // colour.
    if (colorLoop && !IsInner(peg)) {
        pegs.first().color = pegs.last().color = color;
    }
    update();
    return true;
}

bool CGradientCtrl::SetPegTime(int peg, int ms) {
    if (!IsInner(peg)) {
        return false;
    }
    // A time at or beyond the ends changes nothing, yet the result is still true because the peg
    // exists. With a duration of 60000, 15000 ms gives 0.25; if the next peg is at 0.2, it stops
    // at 0.2.
    if (ms > 0 && ms < duration) {
        pegs[peg].pos = qBound(pegs[peg - 1].pos, double(ms) / duration, pegs[peg + 1].pos);
        update();
    }
    return true;
}

bool CGradientCtrl::RemovePeg(int peg) {
    if (!IsInner(peg)) {
        return false;
    }
    pegs.remove(peg);
    // The selection stays on its peg: with 4 selected, removing 2 makes it 3, and removing 4
    // itself makes it -1. A running drag ends, because the index it uses may now belong to an end,
    // which lacks a neighbour.
    selected = selected == peg ? -1 : selected > peg ? selected - 1 : selected;
    dragging = false;
    update();
    return true;
}

void CGradientCtrl::AddPeg() {
    const int last = pegs.size() - 1;
    InsertPeg((pegs[last - 1].pos + pegs[last].pos) / 2);
}

void CGradientCtrl::InsertPeg(double position) {
    int peg = 1;
    // Pegs at the same position are passed, so the new one comes after them. The search stops at
    // the last peg, which therefore stays last.
    while (peg < pegs.size() - 1 && pegs[peg].pos <= position) {
        ++peg;
    }
    pegs.insert(peg, {kWhite, position});
    selected = peg;
    update();
    emit pegMoved(peg);
    emit pegChanged(peg);
}

void CGradientCtrl::ResetPegs() {
    pegs = DefaultPegs();
    // Drops a selection beyond the two default pegs and repaints.
    Select(selected);
}

void CGradientCtrl::SetUniformDistances() {
    for (int i = 1; i < pegs.size() - 1; ++i) {
        // Five pegs get the inner places 0.25, 0.5 and 0.75.
        pegs[i].pos = double(i) / (pegs.size() - 1);
    }
    update();
}

bool CGradientCtrl::FadePeg() {
    update();
    // The last peg has no next colour to fade into, so selecting it counts as no selection. Then
    // all pegs change together: if every one fades they all hold, otherwise they all fade.
    if (selected >= 0 && selected < pegs.size() - 1) {
        return pegs[selected].fade = !pegs[selected].fade;
    }
    const bool all = std::all_of(pegs.begin(), pegs.end(), [](const GradientPeg &peg) { return peg.fade; });
    for (GradientPeg &peg : pegs) {
        peg.fade = !all;
    }
    return !all;
}

void CGradientCtrl::SetColorLoop(bool on) {
    colorLoop = on;
    if (on) {
        // The last peg leads only if it is selected; in other cases, also without a selection, the
        // first one does. SetPegColor copies the colour to the other end, so colorLoop has to be
        // set before.
        const int leading = selected == pegs.size() - 1 ? selected : 0;
        SetPegColor(leading, pegs[leading].color);
    }
}

QRect CGradientCtrl::ScaleRect() const {
    return QRect(kMargin, kMargin, width() - 2 * kMargin, kScaleHeight);
}

QRect CGradientCtrl::BarRect() const {
    return QRect(kMargin, kBarTop, width() - 2 * kMargin, height() - kBarTop - kMargin);
}

int CGradientCtrl::PegX(int peg) const {
    const QRect row = ScaleRect();
    // The ends are pinned to the row's edges whatever their pos says. The formula for inner pegs
    // would put 1.0 one pixel beyond row.right().
    return peg == 0 ? row.left() : peg == pegs.size() - 1 ? row.right() : row.left() + int(row.width() * pegs[peg].pos);
}

QRect CGradientCtrl::PegRect(int peg) const {
    return QRect(PegX(peg) - kPegSize / 2, kPegTop, kPegSize, kPegSize);
}

// The reverse of PegX for inner pegs; the result is not limited, so callers have to do that.
double CGradientCtrl::PositionAt(int x) const {
    return double(x - kMargin) / ScaleRect().width();
}

void CGradientCtrl::mousePressEvent(QMouseEvent *event) {
    // Where handles overlap, the one with the lowest index is hit. A press beside them clears the
    // selection, and is ignored if there was none.
    int hit = 0;
    while (hit < pegs.size() && !PegRect(hit).contains(event->pos())) {
        ++hit;
    }
    const bool hasHit = hit < pegs.size();
    if (!hasHit && selected < 0) {
        return;
    }
    selected = hasHit ? hit : -1;
    // The ends can be selected but not dragged, so mouseMoveEvent can rely on both neighbours.
    dragging = IsInner(selected);
    update();
    emit pegChanged(selected);
}

void CGradientCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (!dragging) {
        return;
    }
    const int first = PegX(selected - 1) + kMinPegDistance;
    const int last = PegX(selected + 1) - kMinPegDistance;
    // Between neighbours at x 100 and 200 the peg can go from 111 to 189. If they are less than 22
    // pixels apart, first exceeds last and last wins; the bound on the next line still keeps the
    // order of the pegs.
    const int x = qMin(qMax(event->pos().x(), first), last);
    pegs[selected].pos = qBound(pegs[selected - 1].pos, PositionAt(x), pegs[selected + 1].pos);
    update();
    emit pegMoved(selected);
}

void CGradientCtrl::mouseReleaseEvent(QMouseEvent *) {
    dragging = false;
}

void CGradientCtrl::mouseDoubleClickEvent(QMouseEvent *event) {
    const QRect row = ScaleRect();
    const int x = event->pos().x();
    // Only x counts, so a double click at any height adds a peg. The ends are left out, which
    // keeps the position strictly between 0 and 1.
    if (x > row.left() && x < row.right()) {
        InsertPeg(PositionAt(x));
    }
}

void CGradientCtrl::paintEvent(QPaintEvent *) {
    const CTheme &theme = Theme();
    QPainter painter(this);
    painter.fillRect(rect(), theme.Color(Col::Panel));
    PaintScale(painter);

    painter.setPen(theme.Color(Col::Frame));
    for (int i = 0; i < pegs.size(); ++i) {
        // The selected peg is painted after the bar, so that it lies on top of its marker line and
        // of other handles.
        if (i != selected) {
            PaintPeg(painter, i);
        }
    }
    PaintBar(painter);
    if (selected >= 0) {
        painter.setPen(theme.Color(Col::SelectedPeg));
        painter.drawLine(PegX(selected), kMargin + 1, PegX(selected), BarRect().bottom() - 1);
        PaintPeg(painter, selected);
    }
    DrawFrame(painter, rect(), theme.Color(Col::Frame));
}

void CGradientCtrl::PaintPeg(QPainter &painter, int peg) const {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(DisplayColor(pegs[peg].color, showWhite));
    painter.drawEllipse(PegRect(peg));
    painter.restore();
}

void CGradientCtrl::PaintBar(QPainter &painter) const {
    const QRect bar = BarRect();
    QLinearGradient gradient(bar.topLeft(), bar.topRight());
    for (int i = 0; i < pegs.size(); ++i) {
        const QColor color = DisplayColor(pegs[i].color, showWhite);
        gradient.setColorAt(qBound(0.0, pegs[i].pos, 1.0), color);
        // A holding peg at 0.2 with the next at 0.6 sets its colour at 0.2 and again at 0.5999,
        // and the next colour starts at 0.6.
        if (!pegs[i].fade && i + 1 < pegs.size()) {
            gradient.setColorAt(qBound(0.0, pegs[i + 1].pos - kHardStep, 1.0), color);
        }
    }
    DrawBox(painter, bar, gradient, Theme().Color(Col::Frame));
}

void CGradientCtrl::PaintScale(QPainter &painter) const {
    const QRect scale = ScaleRect();
    const int bottom = scale.height() - 1;
    const TickStep step = ChooseTickStep(duration, true);
    // The distance between labelled ticks: a step of 10000 ms in a duration of 60000 ms on 600
    // pixels gives 100.
    const double pixels = double(scale.width()) * step.ms / duration;

    painter.save();
    painter.translate(scale.topLeft());
    painter.setClipRect(0, 0, scale.width(), scale.height());
    painter.setPen(Theme().Color(Col::Text));
    painter.setFont(QFont(QStringLiteral("Arial"), 7));
    for (int i = 0; i * pixels < scale.width(); ++i) {
        const double x = i * pixels;
        const QRect label(int(x - pixels / 2), 2, int(pixels), bottom - 6);
        // A label that would stick out at either end is left out together with its long tick,
        // which includes the one at zero. The short ticks are still drawn, and the clip cuts those
        // beyond the scale.
        if (label.left() >= 0 && label.right() < scale.width()) {
            painter.drawText(label, Qt::AlignCenter, TickText(i * step.ms));
            painter.drawLine(int(x), bottom - 5, int(x), bottom);
        }
        for (int j = 1; j < step.divisions; ++j) {
            const int tick = int(x + j * pixels / step.divisions);
            painter.drawLine(tick, bottom - 3, tick, bottom);
        }
    }
    DrawFrame(painter, QRect(QPoint(), scale.size()), Theme().Color(Col::Text));
    painter.restore();
}
