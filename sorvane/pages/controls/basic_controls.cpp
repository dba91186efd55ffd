/*
 * Gives labels, fields, switches and number editors their fonts, pictures and sizes, which come
 * from the shared measures of the look rather than from fixed pixels. The functions build plain Qt
 * widgets under the parent they are given, and the classes set up their base class in the
 * constructor. Names are kept as tool tips, from which the switch later makes its caption.
 */
#include "sorvane/pages/controls/basic_controls.h"

#include <QComboBox>
#include <QGuiApplication>
#include <QInputMethod>
#include <QListView>
#include <QRegularExpressionValidator>
#include <QSpinBox>

#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

QSize SwitchSize(int height) {
    const QSize drawn = Picture("SwitchOn.png").size();
    // Keeps the proportions of the picture: one of 120 by 60 gives a switch of 80 by 40.
    // Multiplying first avoids losing the fraction, and the 1 prevents a division by zero if the
    // picture has no height.
    return {height * drawn.width() / std::max(1, drawn.height()), height};
}

/// What the two kinds of number fields have in common.
template <class Look>
Look NumberLook() {
    Look look;
    look.height = look.buttonSize = OfWidth(0.08);
    // Leaves a rim around the picture: a button of 50 gets an icon of 40.
    look.iconSize = look.buttonSize * 4 / 5;
    look.font = BoldFont(22);
    look.plus = Scaled(Picture(Icon::Plus), {look.iconSize, look.iconSize});
    look.minus = Scaled(Picture(Icon::Minus), {look.iconSize, look.iconSize});
    return look;
}

StepNumberLook ValueLook() {
    auto look = NumberLook<StepNumberLook>();
    look.plusAtLeft = false;
    return look;
}

ClockLook TimeLook() {
    auto look = NumberLook<ClockLook>();
    look.buttons = ClockLook::Around;
    // Replaces the larger font that NumberLook has set, so it must come after that call.
    look.font = BoldFont(18);  // the units stand in the fields too
    look.gap = look.buttonSize / 5;
    return look;
}

}  // namespace

QLabel *NewLabel(const QString &text, int points, QWidget *parent) {
    auto *label = new QLabel(text, parent);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(Qt::AlignCenter);
    label->setFont(BoldFont(points));
    // The layout disregards the width of the text, so a long one is cut off instead of widening
    // the page.
    label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    return label;
}

QLabel *NewCaption(const QString &text, QWidget *parent) {
    QLabel *label = NewLabel(text, 11, parent);
    // Takes back the ignored width of NewLabel: beside a switch, a caption needs the room of its
    // own text.
    label->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    SetTextColor(*label, kHintColor);
    return label;
}

void SetTextColor(QWidget &widget, const QColor &color) {
    // Starts from a copy of the widget's palette, so its other colours stay.
    QPalette palette = widget.palette();
    palette.setColor(QPalette::WindowText, color);
    widget.setPalette(palette);
}

QComboBox *NewComboBox(const QString &name, int points, QWidget *parent) {
    auto *box = new QComboBox(parent);
    box->setToolTip(name);
    box->setView(new QListView(box));  // whose rows the style sheet can make as high as a finger
    box->setFont(BoldFont(points));
    // The list gets its font from here, so the box must have its own first. pixelSize() is -1 for
    // a font sized in points, so BoldFont has to size in pixels.
    box->view()->setStyleSheet(QStringLiteral("font: bold %1px Arial;").arg(box->font().pixelSize()));
    box->setFixedHeight(ControlSize());
    box->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    box->setFocusPolicy(Qt::ClickFocus);
    return box;
}

QBoxLayout *IconRow(Icon icon, QWidget *field) {
    // The icon becomes a sibling of the field, which should therefore have its parent already. The
    // field takes the rest of the row.
    return Row({new CIconLabel(icon, ControlSize(), field->parentWidget()), {field, 1}}, Margin() * 2 / 3);
}

CIconLabel::CIconLabel(Icon icon, int size, QWidget *parent) : QLabel(parent) {
    setFixedSize(size, size);
    setPixmap(Scaled(Picture(icon), {size, size}));
}

CPageTitle::CPageTitle(QWidget *parent) : QLabel(parent) {
    setObjectName(QStringLiteral("vn-title"));
    setTextFormat(Qt::PlainText);
    setAlignment(Qt::AlignCenter);
    setFont(BoldFont(18));
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    setFixedHeight(ControlSize());
}

void CPageTitle::SetText(const QString &text) {
    // Measured against the full width less both margins, not the label's own width, which isn't
    // settled before the first layout.
    setText(fontMetrics().elidedText(text, Qt::ElideRight, OfWidth(1) - 2 * Margin()));
    setVisible(!text.isEmpty());
}

CPressLabel::CPressLabel(const QString &text, QWidget *parent) : QLabel(text, parent) {
    setFont(BoldFont(16));
}

CZuLineEdit::CZuLineEdit(const QString &name, int points, QWidget *parent) : QLineEdit(parent) {
    setPlaceholderText(name);
    setToolTip(name);
    setFrame(false);
    setAlignment(Qt::AlignCenter);
    setFont(BoldFont(points));
    setFixedHeight(ControlSize());
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    connect(this, &QLineEdit::returnPressed, this, &CZuLineEdit::Commit);
}

void CZuLineEdit::AcceptAddressesOnly() {
    // One number from 0 to 255 without leading zeros: 249 fits the second choice and 7 the last,
    // while 256 and 07 fit none. The outer brackets keep the choices together when the pattern is
    // put in below.
    const QString number = QStringLiteral(R"((25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d))");
    // Both %1 are replaced by the same number pattern. Half an address can still be typed, but Qt
    // emits returnPressed only for a complete one, so Return doesn't reach Commit before that.
    setValidator(
        new QRegularExpressionValidator(QRegularExpression(QStringLiteral(R"((%1\.){3}%1)").arg(number)), this));
}

void CZuLineEdit::ShowText(const QString &newText) {
    if (newText != text()) {
        setText(newText);
    }
}

void CZuLineEdit::Commit() {
    clearFocus();
    QGuiApplication::inputMethod()->hide();
    QGuiApplication::inputMethod()->commit();
}

CSwitchIconCtrl::CSwitchIconCtrl(int height, const QString &name, QWidget *parent)
    : CSwitchCtrl(Scaled(Picture("SwitchOn.png"), SwitchSize(height)),
                  Scaled(Picture("SwitchOff.png"), SwitchSize(height)), SwitchSize(height), QColor(), parent) {
    setToolTip(name);
}

CSwitchIconCtrl::CSwitchIconCtrl(int height, Icon icon, const QString &name, QWidget *parent)
    : CSwitchIconCtrl(height, name, parent) {
    // ShowIcon measures by the height of the widget, so it has to wait for the other constructor.
    ShowIcon(icon);
}

void CSwitchIconCtrl::ShowIcon(Icon icon) {
    SetIcon(Scaled(Picture(icon), {height(), height()}));
}

QWidget *CSwitchIconCtrl::Captioned() {
    QLabel *caption = NewCaption(toolTip(), parentWidget());
    caption->setAlignment(Qt::AlignLeft);
    // The panel's layout moves the switch and its caption from the old parent into the panel. Each
    // call makes a new caption and panel, so call it once, and place the panel instead of the
    // switch.
    return Panel(Column({this, caption}, Fitted(6)), parentWidget());
}

QLayout *CSwitchIconCtrl::NamedRow() {
    // The row has no owner until the caller puts it into a layout.
    return Row({this, NewCaption(toolTip(), parentWidget()), kStretch}, Margin());
}

CValueEdit::CValueEdit(int minimum, int maximum, const QString &name, QWidget *parent)
    : CStepNumberEdit(minimum, maximum, ValueLook(), false, parent) {
    setToolTip(name);
}

CTimeEdit::CTimeEdit(QWidget *parent) : CClockEdit({kHourField, kMinuteField, kSecondField}, TimeLook(), parent) {
    // The fields are made by the base class, whose constructor has finished here, so they can be
    // found by their type.
    for (QSpinBox *field : findChildren<QSpinBox *>()) {
        field->setMinimumWidth(0);  // a small screen has less room than the fields of a desk take
    }
}

}  // namespace sorvane
