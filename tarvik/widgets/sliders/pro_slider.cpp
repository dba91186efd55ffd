/*
 * Draws a narrow fader and joins three ways to change it: dragging, the two arrows and the number
 * box. Arrows and box both go through SetValue with true, and ShowValue carries the slider's value
 * back to the box. mousePressEvent sorts a press into arrow, drag or nothing and leaves the result
 * in heldArrow, which the release and PaintBody read. Positions come from the kLooks table by skin
 * and by showRange, so the track, the column and the caption have to be read from the same entry.
 */
#include "tarvik/widgets/sliders/pro_slider.h"

#include <QMouseEvent>
#include <QPainter>
#include <QSignalBlocker>

#include "common/base/nth.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kWidth = 34;
constexpr int kColumnWidth = 20;
constexpr int kGrooveLeft = 14;
constexpr int kArrowHeight = 16;
constexpr int kTrackTop = 30;  // above are the arrow and the number
constexpr int kCaptionWidth = 14;
constexpr int kHalfHandle = 9;

/// Asian letters have more strokes, and words fewer letters.
struct CaptionSize {
    int points, narrowPoints;
    QFont::Weight weight;
};
constexpr CaptionSize kLatin{6, 5, QFont::Bold}, kAsian{9, 7, QFont::Normal};
constexpr ushort kFirstAsian = 0x2E80;

/// Where things stand, in pixels from the top or from the bottom.
struct ProLook {
    int trackTop, trackBottom;
    SliderPiece topPiece, bottomPiece;       // of the body
    SliderPiece upHeldPiece, downHeldPiece;  // with the arrow pressed
    int columnBottom;
    int captionLeft, captionTop, captionBottom;
    int maximumTop, minimumBottom;  // labels of the range, 10 pixels high
};
// The first index is 1 for skin 2 and 0 for the others, the second is showRange. Skin 2 without a
// range thus takes the entry that starts 58, 42: its track begins 58 pixels below the top and ends
// 42 above the bottom.
constexpr ProLook kLooks[2][2] = {
    {{41, 25, SliderPiece::ValueTop, SliderPiece::ValueBottom, SliderPiece::ValueTopHeld, SliderPiece::ValueBottomHeld,
      17, 20, 34, 24, 0, 0},
     {49, 33, SliderPiece::RangeTop, SliderPiece::RangeBottom, SliderPiece::RangeTopHeld, SliderPiece::RangeBottomHeld,
      25, 20, 44, 32, 31, 24}},
    {{58, 42, SliderPiece::ValueTop, SliderPiece::ValueBottom, SliderPiece::ValueTopHeld, SliderPiece::ValueBottomHeld,
      23, 20, 38, 24, 0, 0},
     {68, 51, SliderPiece::RangeTop, SliderPiece::RangeBottom, SliderPiece::ValueTopHeld, SliderPiece::ValueBottomHeld,
      32, 20, 48, 32, 34, 29}},
};

const ProLook &Look(bool showRange) {
    return kLooks[CSkinManager::Skin() == 2][showRange];
}

QFont SmallFont(int points, QFont::Weight weight = QFont::Bold) {
    return QFont(QStringLiteral("Arial"), points, weight);
}

}  // namespace

// The box is made in the initializer list because SetRange and ApplySkin, called below, already
// use it.
CProSlider::CProSlider(const QString &caption, bool showRange, QWidget *parent)
    : CTriggerSlider(Qt::Vertical, parent), caption(caption), showRange(showRange), spinBox(new CLiveNumberBox(this)) {
    setFixedWidth(kWidth);
    setMinimumHeight(72);
    setToolTip(caption);  // its letters are small
    spinBox->setAlignment(Qt::AlignCenter);
    spinBox->setButtonSymbols(QAbstractSpinBox::NoButtons);
    SetRange(0, 255);
    connect(spinBox, QOverload<int>::of(&QSpinBox::valueChanged), this, [this](int value) { SetValue(value, true); });
    // The box has a style sheet and a geometry of its own, so a change of skin has to set both
    // again; the painted parts ask for the skin whenever they are drawn.
    connect(&Theme(), &CTheme::changed, this, &CProSlider::ApplySkin);
    ApplySkin();
}

void CProSlider::ApplySkin() {
    const int skin = CSkinManager::Skin();
    const bool large = skin == 2;
    // White fields are for the light skin: in a row they would glare in the dark.
    const QString ground = skin == 1 ? "white" : large ? "transparent" : CSkinManager::Color(SkinColor::Panel).name();
    const QString text = skin == 1 ? "black" : CSkinManager::Color(SkinColor::Text).name();
    spinBox->setGeometry(large ? QRect(0, 18, 34, 16) : QRect(6, 15, 22, 14));
    spinBox->setStyleSheet(
        QStringLiteral("QSpinBox { border-style: outset; background: %1; color: %2; font: %3px Arial }")
            .arg(ground, text)
            .arg(large ? 12 : 11));
}

void CProSlider::SetRange(int minimum, int maximum) {
    CTriggerSlider::SetRange(minimum, maximum);
    // QSpinBox clamps its number to a new range and reports that. Unblocked, going from 0..255 to
    // 0..100 with 200 in the box would come back as SetValue(100, true), as if the user had typed
    // it.
    const QSignalBlocker quiet(spinBox);
    spinBox->setRange(minimum, maximum);
    update();
}

void CProSlider::SetCaption(const QString &text) {
    caption = text;
    setToolTip(text);
    update();
}

void CProSlider::SetColumnColor(ColumnColor color) {
    columnColor = color;
    update();
}

// A valid colour wins over the ColumnColor in paintEvent; an invalid QColor brings the skin's
// column back.
void CProSlider::SetColumnColor(const QColor &color) {
    plainColor = color;
    update();
}

void CProSlider::ShowValue() {
    spinBox->ShowValue(Value());
}

QRect CProSlider::TrackRect() const {
    const ProLook &look = Look(showRange);
    return rect().adjusted(0, look.trackTop, 0, -look.trackBottom);
}

// Gives 1, -1 or 0 for upper, lower or no arrow. The lower field is the upper one moved down: at a
// height of 72 it covers y 56 to 71. Both leave out the 4 pixels at the left.
int CProSlider::ArrowAt(const QPoint &point) const {
    const QRect up(4, 0, 28, kArrowHeight);
    return up.contains(point) ? 1 : up.translated(0, height() - kArrowHeight).contains(point) ? -1 : 0;
}

void CProSlider::mousePressEvent(QMouseEvent *event) {
    heldArrow = ArrowAt(event->pos());
    if (heldArrow == 0) {
        // A press above the track that misses the arrow is dropped, so the strip around the number
        // box starts no drag.
        if (event->pos().y() >= kTrackTop) {
            CTriggerSlider::mousePressEvent(event);
        }
        return;
    }
    if (AltPressed()) {
        // The press was used for the triggers: no step is taken, and with heldArrow at 0 the
        // release has no arrow to let go.
        heldArrow = 0;
        return;
    }
    update();
    // Value and heldArrow are read when the step runs, not when it is made. stepEach can therefore
    // set another value before each call, but has to call it while the arrow is held: after the
    // release it would step by 0.
    const auto step = [this] {
        const int next = qBound(Minimum(), Value() + heldArrow, Maximum());
        // At the end of the range the bound gives the old value, and nothing is set or reported.
        if (next != Value()) {
            SetValue(next, true);
        }
    };
    stepEach ? stepEach(step) : step();
}

void CProSlider::mouseReleaseEvent(QMouseEvent *event) {
    if (heldArrow != 0) {
        heldArrow = 0;
        update();
    } else if (IsDragging()) {
        CTriggerSlider::mouseReleaseEvent(event);
    }
}

void CProSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintBody(painter);
    PaintCaption(painter);
    if (Value() > Minimum()) {
        const int bottom = height() - 1 - Look(showRange).columnBottom;
        // The column reaches from the handle down to columnBottom: with a height of 200, an entry
        // of 17 and the handle at 100 it is 182 - 100 = 82 pixels high. A plain colour fills just
        // the groove, x 14 to 19, while the skin's picture takes all 20 pixels.
        const QRect column(0, HandlePos(), kColumnWidth, bottom - HandlePos());
        if (plainColor.isValid()) {
            painter.fillRect(column.adjusted(kGrooveLeft, 0, 0, 0), plainColor);
        } else {
            // The level pictures have to stand in the order of ColumnColor, since the enum value
            // is the distance from the light blue one.
            painter.drawPixmap(column, CSkinManager::Picture(Nth(SliderPiece::LevelLightBlue, columnColor)));
        }
    }
    const QPixmap handle = CSkinManager::Picture(SliderPiece::ValueHandle);
    painter.drawPixmap(0, HandlePos() - DrawnSize(handle).height() / 2, handle);
}

void CProSlider::PaintBody(QPainter &painter) const {
    const ProLook &look = Look(showRange);
    const QPixmap top = CSkinManager::Picture(heldArrow > 0 ? look.upHeldPiece : look.topPiece);
    const QPixmap bottom = CSkinManager::Picture(heldArrow < 0 ? look.downHeldPiece : look.bottomPiece);
    const int topHeight = DrawnSize(top).height(), bottomHeight = DrawnSize(bottom).height();
    // The middle is stretched between the two ends, whose heights depend on the pictures chosen
    // for the held arrow.
    painter.drawPixmap(rect().adjusted(0, topHeight, 0, -bottomHeight), CSkinManager::Picture(SliderPiece::ValueBody));
    painter.drawPixmap(0, 0, top);
    painter.drawPixmap(0, height() - bottomHeight, bottom);
    if (showRange) {
        painter.setFont(SmallFont(6));
        painter.setPen(CSkinManager::Color(SkinColor::Text));
        painter.drawText(QRect(0, look.maximumTop, kWidth, 10), Qt::AlignCenter, QString::number(Maximum()));
        painter.drawText(QRect(0, height() - 1 - look.minimumBottom, kWidth, 10), Qt::AlignCenter,
                         QString::number(Minimum()));
    }
}

/// Latin words lie on their side, Asian ones stand sign below sign. They keep away from the handle: at the bottom while
/// that is in the upper half.
void CProSlider::PaintCaption(QPainter &painter) const {
    const ProLook &look = Look(showRange);
    const int top = look.captionTop, bottom = height() - 1 - look.captionBottom;
    // The longer free stretch, above or below the handle. With a top of 34, a bottom of 175 and
    // the handle at 80 it is max(46, 95) - 9 = 86 pixels.
    const int room = std::max(HandlePos() - top, bottom - HandlePos()) - kHalfHandle;
    // The first letter decides for the whole caption. An empty one counts as Latin, which also
    // keeps the division by its size below from meeting zero.
    const bool isStanding = !caption.isEmpty() && caption.at(0).unicode() >= kFirstAsian;
    const CaptionSize &size = isStanding ? kAsian : kLatin;
    // Measuring leaves its font set in the painter, so the size tried last is the one the caption
    // is drawn with.
    const auto lengthWith = [&](int points) {
        painter.setFont(SmallFont(points, size.weight));
        const QFontMetrics letters = painter.fontMetrics();
        return isStanding ? caption.size() * letters.ascent() : letters.horizontalAdvance(caption) + 2;
    };
    int length = lengthWith(size.points);
    if (length > room) {
        length = lengthWith(size.narrowPoints);
    }
    // For 0 to 255 the middle is 127, so 128 is the first value that sends the caption down. One
    // too long for the space between top and bottom stays at the top.
    const bool isBelow = Value() > (Minimum() + Maximum()) / 2 && top + length < bottom;
    const int start = isBelow ? bottom - length : top;
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    if (isStanding) {
        const int step = length / caption.size();
        for (int i = 0; i < caption.size(); ++i) {
            painter.drawText(QRect(look.captionLeft, start + i * step, kCaptionWidth, step),
                             Qt::AlignCenter | Qt::TextDontClip, caption.mid(i, 1));
        }
        return;
    }
    painter.save();
    // The origin moves to the lower end of the caption. After the turn x runs up the screen and y
    // to the right, so the text reads upwards and ends at start.
    painter.translate(look.captionLeft, start + length);
    painter.rotate(-90);
    painter.drawText(QRect(0, 0, length, kCaptionWidth), Qt::AlignCenter, caption);
    painter.restore();
}
