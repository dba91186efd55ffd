/*
 * Paints and operates the fixed-size tiles on which the parameters of an effect are edited. The
 * base class draws the box, icon and label, then hands the same painter to PaintValue(), where a
 * subclass adds its own part. A slider keeps its number in a child number box, a check box in a
 * field, and a direction tile in a child pad that covers the area above the label. Presses are
 * reported by signals, while values set from code can stay silent, so an owner can fill its tiles
 * without hearing its own changes come back.
 */
#include "tarvik/windows/effects/controls/effect_tiles.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/pictures/direction_pad.h"
#include "common/widgets/pictures/file_pictures.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QSize kTile(80, 90), kArrow(24, 24);
constexpr QRect kIconRect(24, 4, 32, 32), kLabelRect(0, 68, 80, 22);
constexpr QRect kMinusRect(4, 43, 24, 24), kValueRect(28, 43, 24, 24), kPlusRect(52, 43, 24, 24);
constexpr int kLabelMargin = 4;
constexpr double kDisabledOpacity = 0.35;
constexpr int kTouchSkin = 2, kNightSkin = 3, kDarkSkin = 4;

const QVector<DirZone> kTwoWays{{QRect({12, 22}, kArrow), CEffectDirection::Left},
                                {QRect({44, 22}, kArrow), CEffectDirection::Right}};
const QVector<DirZone> kFourWays{{QRect({8, 22}, kArrow), CEffectDirection::Left},
                                 {QRect({48, 22}, kArrow), CEffectDirection::Right},
                                 {QRect({28, 2}, kArrow), CEffectDirection::Up},
                                 {QRect({28, 42}, kArrow), CEffectDirection::Down}};

QString ValueBoxSheet() {
    const int skin = CSkinManager::Skin();
    // A skin without a case of its own gets the last look, black on white.
    const char *look = skin == kTouchSkin   ? "background: transparent; color: white; font: 12px"
                       : skin == kNightSkin ? "background: transparent; color: red; font: 11px"
                       : skin == kDarkSkin  ? "background: rgb(70, 70, 70); color: white; font: 11px"
                                            : "background: white; color: black; font: 11px";
    return QStringLiteral("QSpinBox { border: none; padding: 0; %1 } QSpinBox:disabled { background: gray }").arg(look);
}

}  // namespace

CEffectControl::CEffectControl(const Form::CCaption &label, SkinPicture icon, QWidget *parent)
    : QWidget(parent), label(label), icon(icon) {
    setFixedSize(kTile);
    Form::Follow(this, [this] { update(); });
}

void CEffectControl::SetLabel(const Form::CCaption &newLabel) {
    label = newLabel;
    update();
}

void CEffectControl::PaintValue(QPainter &) const {}

void CEffectControl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QColor frame = CSkinManager::Color(SkinColor::Frame);
    DrawBox(painter, rect(), CSkinManager::Color(SkinColor::ButtonBottom), frame);
    DrawFrame(painter, kLabelRect, frame);
    // Set after the box and the frames, so that these keep full strength. The icon, the label and
    // whatever PaintValue() draws are faded while the tile is disabled.
    painter.setOpacity(isEnabled() ? 1 : kDisabledOpacity);
    painter.drawPixmap(kIconRect.topLeft(), CSkinManager::Picture(icon));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.drawText(kLabelRect, Qt::AlignCenter,
                     fontMetrics().elidedText(label(), Qt::ElideRight, kLabelRect.width() - kLabelMargin));
    PaintValue(painter);
}

// --- A number

CEffectSlider::CEffectSlider(const Form::CCaption &label, SkinPicture icon, QWidget *parent)
    : CEffectControl(label, icon, parent), box(new CLiveNumberBox(this)) {
    box->setAlignment(Qt::AlignCenter);
    box->setButtonSymbols(QAbstractSpinBox::NoButtons);
    box->setGeometry(kValueRect);
    Form::Follow(box, [this] { box->setStyleSheet(ValueBoxSheet()); });
    // The box's signal is passed on as the tile's own. To silence the tile, its methods therefore
    // block the tile and not the box, which goes on working as usual inside.
    connect(box, qOverload<int>(&QSpinBox::valueChanged), this, &CEffectSlider::valueChanged);
}

void CEffectSlider::SetRange(int minimum, int maximum) {
    // A narrower range can move the value: 50 becomes 20 when the maximum drops to 20. The box
    // then signals, and this blocker stops the signal at the tile.
    const QSignalBlocker silent(this);
    box->setRange(minimum, maximum);
}

void CEffectSlider::SetValue(int value, bool notify) {
    // A blocker made with null blocks nothing, so with notify the change goes out. QSpinBox clamps
    // the value to its range and signals only if the number really changes.
    const QSignalBlocker silent(notify ? nullptr : this);
    box->setValue(value);
}

int CEffectSlider::Value() const {
    return box->value();
}

int CEffectSlider::Minimum() const {
    return box->minimum();
}

int CEffectSlider::Maximum() const {
    return box->maximum();
}

QRect CEffectSlider::StepRect(bool up) {
    return up ? kPlusRect : kMinusRect;
}

void CEffectSlider::PaintValue(QPainter &painter) const {
    painter.drawPixmap(kPlusRect.topLeft(), CSkinManager::Picture(Icon24::Plus));
    painter.drawPixmap(kMinusRect.topLeft(), CSkinManager::Picture(Icon24::Minus));
}

void CEffectSlider::mousePressEvent(QMouseEvent *event) {
    // The two rectangles don't overlap, so this is 1 on the plus, -1 on the minus and 0 elsewhere.
    const int step = int(kPlusRect.contains(event->pos())) - int(kMinusRect.contains(event->pos()));
    // Sent before the value changes, so the receiver hears of the press first. With step 0 the
    // SetValue() below changes nothing and the press is left to sliding.
    emit sliderPressed(step == 0);
    SetValue(Value() + step, true);
}

// --- On or off

void CEffectCheckBox::SetChecked(bool on) {
    state = on;
    update();
}

void CEffectCheckBox::PaintValue(QPainter &painter) const {
    painter.drawPixmap(kValueRect.topLeft(), CSkinManager::Picture(state ? Icon24::Checked : Icon24::Unchecked));
}

void CEffectCheckBox::mousePressEvent(QMouseEvent *) {
    // The new state is set before the signal, so a receiver that asks IsChecked() gets the same
    // answer as the signal carries.
    SetChecked(!state);
    emit checked(state);
}

// --- A direction

CEffectDirection::CEffectDirection(QWidget *parent)
    : CEffectControl(Text::Direction, {}, parent),
      pad(new CDirectionPad(
          {kTile.width(), kLabelRect.top()}, kTwoWays, [this](int direction) { return Picture(direction); }, Right,
          this)) {
    connect(pad, &CDirectionPad::valuePicked, this, &CEffectDirection::dirChanged);
}

void CEffectDirection::ShowDirection(bool hasFourWays, int direction) {
    // Has to be set before the pad is repainted, because Picture() reads it to choose the set of
    // images.
    fourWays = hasFourWays;
    pad->SetZones(fourWays ? kFourWays : kTwoWays);
    pad->SetValue(direction);
    pad->update();
}

QPixmap CEffectDirection::Picture(int direction) const {
    static const QStringList names{"Left", "Right", "Up", "Down"};
    // Left is 1, so direction - Left is the index in names. Up is 3 and with four ways gives
    // "DirUp.png"; Left with two ways gives "Left.png". For a number out of range value() returns
    // an empty name.
    return GetFilePicture(QStringLiteral(":/Tarvik/Images/Common/%1%2.png")
                              .arg(QLatin1String(fourWays ? "Dir" : ""), names.value(direction - Left)));
}
