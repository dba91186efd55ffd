/*
 * Draws a thin bar with an arrow in its middle and reports a press on or near that arrow. The tip,
 * the arrow's place and picture and the value in the signal all follow from `vertical`. A press
 * only emits the signal; the bar itself turns through SetVertical().
 */
#include "tarvik/widgets/panels/vn_split_bar.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kArrowLength = 10;
constexpr int kReach = 10;  ///< how far beside the arrow a press still counts

}  // namespace

CVNSplitBar::CVNSplitBar(QWidget *parent) : QWidget(parent) {
    setMinimumSize(14, 14);
    Form::Follow(this, [this] { ShowTip(); });
}

void CVNSplitBar::SetVertical(bool on) {
    vertical = on;
    ShowTip();
    update();
}

void CVNSplitBar::ShowTip() {
    setToolTip(Translate(vertical ? Text::PanesOneAboveTheOther : Text::PanesSideBySide));
}

QRect CVNSplitBar::ArrowRect() const {
    return vertical ? QRect(0, (height() - 9) / 2, width(), kArrowLength)
                    : QRect((width() - 9) / 2, 0, kArrowLength, height());
}

void CVNSplitBar::mousePressEvent(QMouseEvent *event) {
    // Widens the target along the bar only. In an upright bar 100 high the arrow takes rows 45 to
    // 54, and presses count from 35 to 64.
    const int along = vertical ? 0 : kReach;
    const int across = vertical ? kReach : 0;
    if (ArrowRect().adjusted(-along, -across, along, across).contains(event->pos())) {
        emit vnSplitPressed(vertical);
    }
}

void CVNSplitBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::SplitBar));
    const QPoint corner = ArrowRect().topLeft();
    if (vertical) {
        // The icon is 16 wide and the bar at least 14, so at that width one pixel is lost on each
        // side.
        painter.drawPixmap(corner - QPoint(1, 0), CSkinManager::Picture(Icon16::Right));
    } else {
        painter.drawPixmap(corner - QPoint(0, 2), CSkinManager::Picture(Icon16::Up));
    }
}
