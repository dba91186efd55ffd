/*
 * Paints a colour control and turns mouse drags into colour changes. The colour object is the
 * state that the picker and the sliders share: Sliders() builds the sliders anew from it at each
 * call, so there is nothing to keep in step. A press finds the part below it, moves go through the
 * drag object to DragTo(), which writes the colour and emits the signal, and the release ends the
 * drag. In between, `dragged` holds the picker's constant or a slider's index.
 */
#include "grelmo/windows/scenes/custom_color_button.h"

#include <QMouseEvent>

#include "common/widgets/program/steady_clicks.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/colors/color_fields.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kMargin = 10, kOptionsSize = 32;
constexpr int kColumn = CustomSlider::kWidth;
constexpr double kDragFactor = 0.6, kFineFactor = 0.1;
constexpr QRgb kChannelColors[] = {0xE64E42, 0x2DCD70, 0x16A2DC};

}  // namespace

CCustomColorButton::CCustomColorButton(const QColor &start, QWidget *panel)
    : QWidget(panel), showsPalette(GetOptions()->GetColorPickerMode(true, false, false) == CAppSettings::ColorPalette) {
    FollowHand(*this);
    SetColor(start);
}

void CCustomColorButton::SetColor(const QColor &newColor) {
    color.SetRgb({newColor.red(), newColor.green(), newColor.blue()});
    update();
}

void CCustomColorButton::SwitchColorDisplay() {
    showsPalette = !showsPalette;
    auto &stored = GetOptions()->colorPicker;
    stored.lastMode = stored.lastColorMode = showsPalette ? CAppSettings::ColorPalette : CAppSettings::ColorCircle;
    update();
}

QRect CCustomColorButton::Content() const {
    return rect().adjusted(kMargin, kMargin, -kMargin, -kMargin);
}

QRect CCustomColorButton::OptionsRect() const {
    return {Content().right() - kOptionsSize, Content().bottom() - kOptionsSize, kOptionsSize, kOptionsSize};
}

QRect CCustomColorButton::Field() const {
    // The right edge moves in by 34 + 15 = 49, which leaves a gap of 15 beside the slider's
    // column.
    return Content().adjusted(5, 5, -kColumn - 15, -5);
}

void CCustomColorButton::resizeEvent(QResizeEvent *) {
    const QRect room = Content().adjusted(0, 0, -kColumn, 0);
    // Half of the smaller side, and at least 1 while the widget has hardly any room: 200 by 150
    // gives min(150, 180) / 2 = 75.
    color.SetLayout(room.center(), std::max(1, std::min(room.height(), room.width() - 2 * kMargin) / 2), 0);
}

std::vector<CustomSlider> CCustomColorButton::Sliders() const {
    const QRect content = Content();
    if (!showsSliders) {
        // Shortened by 37 so that it ends 5 pixels above the options button.
        const QRect column(content.right() - kColumn, content.top(), kColumn, content.height() - kOptionsSize - 5);
        return {showsPalette ? CustomSlider{column, color.Hsv().first, 360, GetColor(), true}
                             : CustomSlider{column, color.Hsv().third, 255, GetColor()}};
    }
    std::vector<CustomSlider> sliders;
    // Four columns share the width, three for sliders and one for the colour dot. A content 236
    // wide gives gaps of (236 - 136) / 4 = 25, and sliders at 25, 84 and 143 from the left.
    const int gap = (content.width() - 4 * kColumn) / 4;
    for (int channel = 0; channel < 3; ++channel) {
        const QRect column(content.left() + gap + channel * (gap + kColumn), content.top(), kColumn,
                           content.height() + 5);
        sliders.push_back({column, RgbChannel(color, channel), 255, kChannelColors[channel]});
    }
    return sliders;
}

void CCustomColorButton::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.drawPixmap(OptionsRect(), CSkinManager::Picture(Icon32::Levels));
    if (showsSliders) {
        painter.setRenderHint(QPainter::Antialiasing);
        // Each slider shows just one channel, so a dot in the free column shows the mixed colour.
        painter.setPen(GetColor());
        painter.setBrush(GetColor());
        painter.drawEllipse(Content().right() - kColumn, Content().top(), kColumn, kColumn);
    } else if (showsPalette) {
        PaintField(painter, Field(), color);
    } else {
        PaintWheel(painter, color);
    }
    for (const CustomSlider &slider : Sliders()) {
        slider.Paint(painter);
    }
}

// With three sliders the index found is also the number of the colour channel, which DragTo()
// relies on.
int CCustomColorButton::PartAt(const QPoint &point) const {
    if (!showsSliders && (showsPalette ? Field().contains(point) : color.Contains(point))) {
        return kPicker;
    }
    const std::vector<CustomSlider> sliders = Sliders();
    const auto found = std::find_if(sliders.begin(), sliders.end(),
                                    [&](const CustomSlider &slider) { return slider.rect.contains(point); });
    return found == sliders.end() ? kNothing : int(found - sliders.begin());
}

// Needs a drag under way: kNothing would be used as an index out of range.
QPoint CCustomColorButton::Handle() const {
    if (dragged != kPicker) {
        return Sliders()[size_t(dragged)].Handle();
    }
    return showsPalette ? FieldCursor(Field(), color) : color.Cursor();
}

void CCustomColorButton::mousePressEvent(QMouseEvent *event) {
    // Another button pressed during a drag must not start a second one.
    if (dragged != kNothing) {
        return;
    }
    if (event->button() == Qt::RightButton || event->modifiers() & (Qt::ShiftModifier | Qt::AltModifier) ||
        (panelTakesPresses && panelTakesPresses())) {
        event->ignore();
        return;
    }
    if (OptionsRect().contains(event->pos())) {
        // `dragged` stays kNothing here, so the moves and the release that follow do nothing.
        showsSliders = !showsSliders;
        update();
        return;
    }
    dragged = PartAt(event->pos());
    event->setAccepted(dragged != kNothing);
    if (dragged == kNothing) {
        return;
    }
    // A slider is taken where its handle stands, so that a press alone changes no light.
    isFine = false;
    drag.Begin(this, event->pos(), dragged == kPicker ? event->pos() : Handle());
    if (dragged == kPicker) {
        DragTo(event->pos());
    }
}

void CCustomColorButton::mouseMoveEvent(QMouseEvent *event) {
    if (dragged == kNothing) {
        return;
    }
    // When Shift changes, the drag starts anew from the present handle. The new factor then counts
    // only for the moves to come, and the value doesn't jump.
    if (isFine != event->modifiers().testFlag(Qt::ShiftModifier)) {
        isFine = !isFine;
        drag.Rebase(Handle());
    } else if (const auto point = drag.Move(event->pos(), isFine ? kFineFactor : kDragFactor, true, {})) {
        DragTo(*point);
    }
}

void CCustomColorButton::mouseReleaseEvent(QMouseEvent *) {
    if (dragged != kNothing) {
        // Handle() has to know what was dragged, so the reset comes after it.
        drag.End(Handle());
        dragged = kNothing;
    }
}

void CCustomColorButton::DragTo(const QPointF &point) {
    if (dragged == kPicker && showsPalette) {
        PickInField(color, Field(), point.toPoint());
    } else if (dragged == kPicker) {
        color.PickAt(point.toPoint());
    } else if (const int value = Sliders()[size_t(dragged)].ValueAt(point.y()); showsSliders) {
        SetRgbChannel(color, dragged, value);
    } else {
        // Only the component that the slider stands for is replaced, hue beside the field or
        // intensity beside the wheel; the other two are kept.
        ColorTriple hsv = color.Hsv();
        (showsPalette ? hsv.first : hsv.third) = value;
        color.SetHsv(hsv);
    }
    update();
    emit colorChanged(GetColor());
}
