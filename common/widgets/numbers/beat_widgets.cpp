/*
 * Paints a beat light and a level meter, and fits a number box for beats per minute. Setters,
 * mouse events and the light's timer only change state and call update(); the paint handlers turn
 * that state into pixels later. A threshold set by code is silent, while one set with the mouse is
 * also emitted.
 */
#include "common/widgets/numbers/beat_widgets.h"

#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kFlashMs = 100;

struct MeterLook {
    QSize size;
    int top, bottom;  // room above and below the bar
    Pic picture;
    Col frame;
};
// Indexed by CSoundLevelCtrl::Style, so the rows must stay in the order of that enum.
const MeterLook kMeterLooks[] = {
    {{210, 16}, 0, 0, Pic::LevelBar, Col::MeterFrame},
    {{120, 16}, 6, 6, Pic::LevelBarSmall, Col::SmallMeterFrame},
    {{210, 32}, 8, 8, Pic::LevelBar, Col::MeterFrame},
};

}  // namespace

CBeatViewerCtrl::CBeatViewerCtrl(QWidget *parent) : QWidget(parent) {
    setFixedSize(16, 16);
    timer.setSingleShot(true);
    timer.setInterval(kFlashMs);
    connect(&timer, &QTimer::timeout, this, QOverload<>::of(&QWidget::update));
}

void CBeatViewerCtrl::Flash() {
    // The running timer is itself the lit state. Restarting it here would let beats less than 100
    // ms apart keep the light on without a gap.
    if (!timer.isActive()) {
        timer.start();
        update();
    }
}

void CBeatViewerCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), timer.isActive() ? Qt::red : Qt::black, Theme().Color(Col::MeterFrame));
}

CSoundLevelCtrl::CSoundLevelCtrl(Style style, QWidget *parent) : QWidget(parent), style(style) {
    FollowHand(*this);
    setFixedSize(kMeterLooks[style].size);
}

void CSoundLevelCtrl::SetLevel(qreal newLevel) {
    level = qBound(0.0, newLevel, 1.0);
    update();
}

void CSoundLevelCtrl::SetThreshold(qreal newThreshold, bool shown) {
    threshold = newThreshold;
    showThreshold = shown;
    update();
}

void CSoundLevelCtrl::mousePressEvent(QMouseEvent *event) {
    mouseMoveEvent(event);
}

void CSoundLevelCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (!showThreshold) {
        return;
    }
    const int x = event->pos().x();
    // The last pixel has to count as 1, because the division never gets there: at a width of 210,
    // x = 209 would give 0.995.
    threshold = x <= 0 ? 0 : x >= width() - 1 ? 1 : qreal(x) / width();
    update();
    emit thresholdChanged(threshold);
}

void CSoundLevelCtrl::paintEvent(QPaintEvent *) {
    const MeterLook &look = kMeterLooks[style];
    const QRect bar = rect().adjusted(0, look.top, 0, -look.bottom);
    QPainter painter(this);
    // The picture is drawn whole and its right part blacked out: at level 0.25 and width 210, 157
    // pixels go dark and 53 stay. SetLevel() keeps the level within 0 and 1, so this never exceeds
    // the width.
    const int dark = level > 0 ? int((1 - level) * width()) : width();
    painter.drawPixmap(bar.topLeft(), Theme().Picture(look.picture), QRect(QPoint(), bar.size()));
    painter.fillRect(bar.adjusted(width() - dark, 0, 0, 0), Qt::black);
    DrawFrame(painter, bar, Theme().Color(look.frame));
    if (showThreshold) {
        PaintThreshold(painter, bar);
    }
}

void CSoundLevelCtrl::PaintThreshold(QPainter &painter, const QRect &bar) const {
    const int x = int(width() * threshold);
    if (style != Tall) {
        painter.fillRect(x - 1, 0, 2, height(), Qt::red);
        return;
    }
    painter.fillRect(x - 1, bar.top(), 2, bar.height(), Qt::white);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Theme().Color(Col::MeterFrame));
    painter.setBrush(Qt::white);
    painter.drawEllipse(x - 4, 0, 7, 7);
    painter.drawEllipse(x - 4, bar.bottom(), 7, 7);
}

CBeatFrequencyCtrl::CBeatFrequencyCtrl(QWidget *parent) : CLiveNumberBox(parent) {
    setFixedWidth(40);
    setAlignment(Qt::AlignCenter);
    setButtonSymbols(NoButtons);
    setRange(0, 999);
    setFocusPolicy(Qt::ClickFocus);                             // while it has the focus, letter keys start no scene
    lineEdit()->setStyleSheet(QStringLiteral("QLineEdit {}"));  // not that of the program's other line edits
    lineEdit()->installEventFilter(this);
}

void CBeatFrequencyCtrl::SetBeatPeriod(int ms, int beats) {
    if (ms > 0) {
        // 4 beats in 2000 ms give 120. The limit is applied before the cast, as a tiny period
        // could give a number too large for an int.
        setValue(int(qMin(999.0, beats * 60000.0 / ms)));
    }
}

bool CBeatFrequencyCtrl::eventFilter(QObject *object, QEvent *event) {
    if (object != lineEdit() || event->type() != QEvent::MouseButtonPress) {
        // The base class has to get the rest: while a number is typed it watches the whole
        // application for presses elsewhere.
        return CLiveNumberBox::eventFilter(object, event);
    }
    // The line edit would put its cursor where the click was and drop the selection.
    lineEdit()->setFocus(Qt::MouseFocusReason);
    selectAll();
    return true;
}
