/*
 * Paints the blocks that SaBlocksOf gives for one area, at the positions the shared scale assigns.
 * The blocks are kept between paints: a change of the scale just asks for a repaint, while a
 * change of the session also empties periodOfBlocks, so that the next paint computes them anew.
 */
#include "common/windows/standalone/calendar/sa_time_line_ctrl.h"

#include <QPainter>

#include "common/widgets/theme.h"
#include "common/windows/standalone/calendar/sa_time_scale_ctrl.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kLeastHeight = 14, kNarrowestNamed = 30, kNameMargin = 4;

}  // namespace

CSaTimeLineCtrl::CSaTimeLineCtrl(CSaSession &shown, int shownArea, const CSaTimeScaleCtrl &ruler)
    : session(shown), area(shownArea), scale(ruler) {
    setMinimumHeight(kLeastHeight);
    connect(&scale, &CSaTimeScaleCtrl::changed, this, qOverload<>(&QWidget::update));
    shown.Follow(this, [this] {
        periodOfBlocks.reset();
        update();
    });
}

void CSaTimeLineCtrl::paintEvent(QPaintEvent *) {
    // An empty optional equals no period. Periods of the same view and first day are equal, so
    // moving the cursor within one computes nothing.
    if (!(periodOfBlocks == scale.Period())) {
        periodOfBlocks = scale.Period();
        blocks = SaBlocksOf(session.scenes.All(), area, scale.Period());
    }
    QPainter painter(this);
    painter.fillRect(rect(), session.host.CalendarRowColor());
    painter.setPen(Qt::black);
    int paintedUntil = 0;  // a year of daily starts has many to a pixel
    for (const SaBlock &block : blocks) {
        const int to = scale.ToX(block.to);
        if (to < paintedUntil) {
            continue;
        }
        const int from = scale.ToX(block.from);
        // A block gets at least one pixel, but none already taken. Of two that start at 50 and end
        // at 80 and 120, the shorter comes first and the longer shows from 80 on.
        const int left = std::max(from, paintedUntil), right = std::min(std::max(to, from + 1), width());
        if (left >= right) {
            continue;
        }
        paintedUntil = right;
        const QRect place(left, 0, right - left, height());
        painter.fillRect(place, SaSceneColor(block.scene->index));
        if (place.width() > kNarrowestNamed) {
            painter.drawText(place.adjusted(kNameMargin, 0, -kNameMargin, 0), Qt::AlignVCenter, block.scene->name);
        }
    }
    painter.fillRect(0, 0, width(), 1, Theme().Color(Col::Frame));
    painter.fillRect(scale.CursorX(), 0, 1, height(), Qt::red);
}
