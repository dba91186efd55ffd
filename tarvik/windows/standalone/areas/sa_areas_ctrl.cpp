/*
 * Draws the areas as blocks side by side and converts between addresses and pixels, sharing out
 * the width that the gaps leave over. Painting and mouse handling use the same conversion, so a
 * boundary is grabbed where it is drawn. In the draggable bar, a move without a button picks the
 * boundary under the pointer, and a move with a button held reports a new address for it. The
 * picture follows only when SetEnds is called.
 */
#include "tarvik/windows/standalone/areas/sa_areas_ctrl.h"

#include <QMouseEvent>

#include "common/base/universe.h"
#include "common/widgets/frame.h"
#include "common/windows/standalone/sa_scenes.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QRgb kAreaColors[kSaAreas] = {0xC8C8FF, 0xC8FFC8, 0xFFC8C8, 0xFFFFC8, 0xC8FFFF};
constexpr QRgb kGradientStart = 0xF0F0F0;
constexpr int kLastAddress = 2 * kUniverseChannels - 1;
constexpr int kNarrowestNamed = 39, kNarrowestWithArrow = 24;
constexpr QMargins kTextMargins(6, 4, 6, 4);
constexpr int kHandleWidth = 4, kHandleReach = 6, kArrowSize = 16, kDynamicHeight = 100;

QString AddressText(int address) {
    return QStringLiteral("U%1\n@%2").arg(address / kUniverseChannels + 1).arg(address % kUniverseChannels + 1);
}

}  // namespace

QColor SaAreaColor(int area) {
    return kAreaColors[area];
}

void CSaAreasCtrl::SetEnds(const SaAreaEnds &newEnds) {
    ends = newEnds;
    update();
}

int CSaAreasCtrl::Room() const {
    // Five areas with gaps of 4 in a width of 1000 leave 1000 - 16 = 984 pixels. The minimum of 1
    // keeps XToAddress from dividing by zero in a very narrow bar.
    return std::max(width() - gap * (int(ends.size()) - 1), 1);
}

int CSaAreasCtrl::AddressToX(int gaps, int address) const {
    // Both conversions round down, so going there and back can end lower: with 984 pixels and no
    // gaps, address 511 lies at 491, which converts back to 510.
    return Room() * address / kLastAddress + gap * gaps;
}

int CSaAreasCtrl::XToAddress(int gaps, int x) const {
    // A pointer outside the bar gives an address below 0 or above the last one, so the receiver
    // has to limit it.
    return (x - gap * gaps) * kLastAddress / Room();
}

QRect CSaAreasCtrl::Block(int area) const {
    // The end of the area before, but counted with one more gap, which puts this block just behind
    // the gap.
    const int left = area == 0 ? 0 : AddressToX(area, ends[size_t(area - 1)]);
    return {left, 0, AddressToX(area, ends[size_t(area)]) - left, height()};
}

void CSaAreasCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QColor frame = CSkinManager::Color(SkinColor::Frame);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::PanelDark));
    for (int area = 0; area < int(ends.size()); ++area) {
        PaintBlock(painter, area);
    }
    // Each area that ends within the first universe puts one gap to the left of the dashed line:
    // ends of 204, 409, 614, 819 and 1023 give two.
    const int gaps = int(std::count_if(ends.begin(), ends.end(), [](int end) { return end < kUniverseChannels; }));
    const int secondUniverse = AddressToX(gaps, kUniverseChannels - 1);
    painter.setPen(QPen(frame, 1, Qt::DashLine));
    painter.drawLine(secondUniverse, 0, secondUniverse, height());
}

void CSaAreasCtrl::PaintBlock(QPainter &painter, int area) const {
    const QRect block = Block(area);
    QLinearGradient gradient(block.topLeft(), block.bottomRight());
    gradient.setColorAt(0, kGradientStart);
    gradient.setColorAt(1, SaAreaColor(area));
    DrawBox(painter, block, gradient, CSkinManager::Color(SkinColor::Frame));
    // A narrow block shows its colour only, as the texts would run into each other.
    if (block.width() <= kNarrowestNamed) {
        return;
    }
    painter.setPen(Qt::black);
    painter.setFont(QFont(QStringLiteral("Arial"), 30, QFont::Bold));
    painter.drawText(block, Qt::AlignCenter, SaAreaName(area));
    painter.setFont(font());
    const QRect inside = block.marginsRemoved(kTextMargins);
    painter.drawText(inside, Qt::AlignLeft | Qt::AlignTop, AddressText(area == 0 ? 0 : ends[size_t(area - 1)] + 1));
    painter.drawText(inside, Qt::AlignRight | Qt::AlignBottom, AddressText(ends[size_t(area)]));
}

CDynamicSaAreasCtrl::CDynamicSaAreasCtrl() : CSaAreasCtrl(kHandleWidth) {
    setFixedHeight(kDynamicHeight);
    // Without tracking, Qt reports moves only while a button is held, and no boundary could be
    // picked beforehand.
    setMouseTracking(true);
}

void CDynamicSaAreasCtrl::paintEvent(QPaintEvent *event) {
    // The blocks come first, so that the arrows lie on top of them.
    CSaAreasCtrl::paintEvent(event);
    QPainter painter(this);
    const int top = (height() - kArrowSize) / 2;
    for (int boundary = 0; boundary + 1 < int(ends.size()); ++boundary) {
        const QRect before = Block(boundary), behind = Block(boundary + 1);
        if (before.width() > kNarrowestWithArrow) {
            painter.drawPixmap(before.right() + 1 - kArrowSize, top, CSkinManager::Picture(Icon16::Left));
        }
        if (behind.width() > kNarrowestWithArrow) {
            painter.drawPixmap(behind.left(), top, CSkinManager::Picture(Icon16::Right));
        }
    }
}

void CDynamicSaAreasCtrl::mouseMoveEvent(QMouseEvent *event) {
    // The handle is the gap that begins at the boundary, so half its width is taken off to measure
    // from its middle.
    const int x = event->pos().x() - kHandleWidth / 2;
    if (event->buttons() != Qt::NoButton) {
        // The boundary picked before the press stays the same for the whole drag, even when the
        // pointer passes another one.
        if (hovered >= 0) {
            emit areaChanged(hovered, XToAddress(hovered, x));
        }
        return;
    }
    int nearest = -1;
    for (int boundary = 0, reach = kHandleReach; boundary + 1 < int(ends.size()); ++boundary) {
        if (const int distance = std::abs(x - AddressToX(boundary, ends[size_t(boundary)])); distance < reach) {
            // Each hit narrows the reach, so the nearest boundary wins, and the left one if two
            // are equally near.
            reach = distance;
            nearest = boundary;
        }
    }
    SetHovered(nearest);
}

void CDynamicSaAreasCtrl::leaveEvent(QEvent *) {
    SetHovered(-1);
}

void CDynamicSaAreasCtrl::SetHovered(int boundary) {
    hovered = boundary;
    setCursor(boundary < 0 ? Qt::ArrowCursor : Qt::SizeHorCursor);
}
