/*
 * Finds the scene button under a point and paints the keys, rows, names and page display that the
 * derived panels are put together from. A derived panel supplies Place() and, if it has pages,
 * fills in the pager; NumberOf() then turns a place into a button number of the current page.
 * Mouse and page changes only alter the state and ask for a repaint, and the painting methods read
 * that state without changing it.
 */
#include "grelmo/windows/standalone/panels/sa_key_panel.h"

#include <QMouseEvent>

#include "common/base/nth.h"
#include "common/widgets/frame.h"

namespace {

constexpr QSize kDigitSize(80, 60);
constexpr int kDisplayMargin = 4, kRowOverhang = 4, kRowMargin = 10, kRowKeyMargin = 8;
constexpr QRgb kDisplayGround = qRgb(50, 50, 50), kDropGround = qRgb(255, 165, 74);

// KeyFor() counts on from a blue key to its grey and orange ones, so the order within DeviceKey
// matters. This stops the build if orange is no longer two steps after blue.
static_assert(Nth(DeviceKey::RoundBlue, 2) == DeviceKey::RoundOrange &&
              Nth(DeviceKey::SquareBlue, 2) == DeviceKey::SquareOrange);

}  // namespace

CSaKeyPanel::CSaKeyPanel(CSaSession &edited) : CSaDeviceCtrl(edited) {
    offersLists = false;
}

void CSaKeyPanel::SetPage(int newPage) {
    page = newPage;
    update();
}

int CSaKeyPanel::ButtonAt(const QPoint &point) const {
    for (int position = 0; position < kButtonsOfPage; ++position) {
        if (Place(position).contains(point)) {
            // With eight places on a page, position 3 of page 2 is button 2 * 8 + 3 = 19.
            return NumberOf(position);
        }
    }
    return -1;
}

void CSaKeyPanel::mousePressEvent(QMouseEvent *event) {
    if (!pager || event->button() == Qt::RightButton) {
        return;
    }
    const auto hits = [event](const QPoint &key) { return QRect(key, kKeySize).contains(event->pos()); };
    // A press beside both keys gives 0, and TurnPage() is called with that as well.
    heldWay = hits(pager->forward) ? 1 : hits(pager->back) ? -1 : 0;
    TurnPage(heldWay);
    update();
}

void CSaKeyPanel::mouseReleaseEvent(QMouseEvent *) {
    // The page was turned on the press; the release only gives the key its grey look back.
    heldWay = 0;
    update();
}

// Painting

void CSaKeyPanel::UseFont(QPainter &painter, const QColor &ink, int points, QFont::Weight weight) const {
    painter.setFont(QFont(font().family(), points, weight));
    painter.setPen(ink);
}

DeviceKey CSaKeyPanel::KeyFor(int position, DeviceKey blue) const {
    enum Shade { kBlue, kGrey, kOrange };
    const int button = NumberOf(position);
    // A button that is the drop target is orange even if a scene already lies on it.
    return Nth(blue, button == dropTarget ? kOrange : SceneOn(button) ? kBlue : kGrey);
}

void CSaKeyPanel::PaintKey(QPainter &painter, int position, DeviceKey key, int margin) const {
    // The margin comes off all four sides: a key of 50 by 50 with a margin of 8 is drawn 34 by 34,
    // and with the smaller font.
    const QRect place = QRect(Place(position).topLeft(), kKeySize) - (QMargins() + margin);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(place, CSkinManager::Picture(key));
    UseFont(painter, Qt::white, margin > 0 ? 10 : 12);
    painter.drawText(place, Qt::AlignCenter, QString::number(NumberOf(position) + 1));
}

void CSaKeyPanel::PaintName(QPainter &painter, const QColor &ink, const QRect &place, int alignment,
                            const QString &name) const {
    // The font has to be set before the name is shortened, because the painter's font metrics
    // measure with it.
    UseFont(painter, ink, 8, QFont::Bold);
    const bool wraps = alignment & Qt::TextWrapAnywhere;
    painter.drawText(place, alignment,
                     wraps ? name : painter.fontMetrics().elidedText(name, Qt::ElideMiddle, place.width()));
}

void CSaKeyPanel::PaintRow(QPainter &painter, int position, DeviceKey key, const QString &names) const {
    const QRect text = Place(position).adjusted(kKeySize.width(), kRowMargin, 0, -kRowMargin);
    const bool isTarget = NumberOf(position) == dropTarget;
    // In a place that starts at 0 the text starts at 50 and the frame at 46, while the shrunken
    // key ends at 42. So 4 pixels stay free between key and frame.
    DrawBox(painter, text.adjusted(-kRowOverhang, 0, kRowOverhang, 0),
            isTarget ? QColor(kDropGround) : QColor(kDisplayGround), CSkinManager::Color(SkinColor::FieldOutline));
    PaintKey(painter, position, key, kRowKeyMargin);
    PaintName(painter, Qt::white, text, Qt::AlignVCenter | Qt::TextWrapAnywhere, names);
}

void CSaKeyPanel::PaintPager(QPainter &painter) const {
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(pager->display, kDisplayGround);
    // The digits stand side by side in one picture, each 80 wide: page 3 is cut out from x = 240.
    painter.drawPixmap(pager->display - (QMargins() + kDisplayMargin), CSkinManager::Picture(CommonPicture::Digits),
                       QRect(QPoint(page * kDigitSize.width(), 0), kDigitSize));
    UseFont(painter, Qt::white, 20, QFont::Bold);
    for (const int way : {-1, 1}) {
        const QRect key(way < 0 ? pager->back : pager->forward, kKeySize);
        painter.drawPixmap(key, CSkinManager::Picture(way == heldWay ? DeviceKey::RoundBlue : DeviceKey::RoundGrey));
        painter.drawText(key, Qt::AlignCenter, way < 0 ? "-" : "+");
    }
}
