/*
 * Joins a number box, two step buttons and a vertical slider into one control with a single value,
 * which is read from the slider. The buttons step the number, and its valueChanged sets the slider
 * and is reported; a move of the slider goes the other way, into the number. An optional picture
 * below is swapped for another while the control is disabled.
 */
#include "grelmo/widgets/sliders/v_slider_ctrl.h"

#include <QBoxLayout>
#include <QLabel>

#include "common/widgets/numbers/live_number_box.h"
#include "grelmo/widgets/buttons/icon_buttons.h"

namespace {

constexpr int kIconSize = 24, kSpacing = 4;

}  // namespace

CVSliderCtrl::CVSliderCtrl(const QString &text, SkinPicture icon, QWidget *parent)
    : CVSliderCtrl(text, CSkinManager::Picture(icon), kIconSize, kSpacing, parent) {}

CVSliderCtrl::CVSliderCtrl(const QString &text, const QPixmap &picture, int size, int spacing, QWidget *parent)
    : QWidget(parent), number(new CLiveNumberBox(this)), slider(new CVerticalSlider(this)), picture(picture) {
    setFixedWidth(kSliderThickness);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    number->setAlignment(Qt::AlignCenter);
    number->setButtonSymbols(QAbstractSpinBox::NoButtons);
    number->setStyleSheet(QStringLiteral(
        "QSpinBox { border-style: outset; background: transparent; color: rgb(255, 255, 255); font: 12px }"));
    auto *up = new CIconButton(Icon24::Up, this), *down = new CIconButton(Icon24::Down, this);
    up->setFixedWidth(kSliderThickness);
    down->setFixedWidth(kSliderThickness);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(kSpacing);
    column->addWidget(number);
    column->addWidget(up);
    column->addWidget(slider, 1);
    column->addWidget(down);
    // The parameter, not the member. The label is made nowhere else, so a control built without a
    // picture stays without one.
    if (!picture.isNull()) {
        label = new QLabel(this);
        label->setScaledContents(true);
        label->setFixedSize(size, size);
        // The layout adds its own kSpacing as well: for a spacing of 10, 6 are added here to its
        // 4.
        column->addSpacing(std::max(0, spacing - kSpacing));
        column->addWidget(label, 0, Qt::AlignHCenter);
        ShowPicture();
    }
    // Needs the label to be settled, since that decides which part gets the text.
    SetText(text);
    SetRange(0, 100);

    connect(up, &QPushButton::pressed, number, &QSpinBox::stepUp);
    connect(down, &QPushButton::pressed, number, &QSpinBox::stepDown);
    connect(number, qOverload<int>(&QSpinBox::valueChanged), this, [this](int value) {
        // After a move of the slider both agree already; only a step or typed number has to be
        // carried over, and with false, so that it does not come back as a move.
        if (value != slider->Value()) {
            slider->SetValue(value, false);
        }
        emit valueChanged(value);
    });
    connect(slider, &CVerticalSlider::sliderMoved, this, [this](int value) {
        number->setValue(value);
        emit valueChanged(value);
    });
}

void CVSliderCtrl::SetRange(int minimum, int maximum) {
    slider->SetRange(minimum, maximum);
    number->setRange(minimum, maximum);
}

void CVSliderCtrl::SetValue(int value, bool notify) {
    if (value == Value()) {
        return;
    }
    // notify is handed to the slider alone. The number then shows what the slider holds, not the
    // argument, so that the two agree.
    slider->SetValue(value, notify);
    number->ShowValue(Value());
}

void CVSliderCtrl::SetText(const QString &text) {
    setToolTip(text);
    if (label) {
        label->setToolTip(text);
    } else {
        slider->SetHoverText(text);
    }
}

void CVSliderCtrl::SetSkinPicture(SkinPicture icon) {
    picture = CSkinManager::Picture(icon);
    ShowPicture();
}

void CVSliderCtrl::changeEvent(QEvent *event) {
    // Qt also sends this when a parent is enabled or disabled.
    if (event->type() == QEvent::EnabledChange) {
        ShowPicture();
    }
    QWidget::changeEvent(event);
}

void CVSliderCtrl::ShowPicture() {
    if (label) {
        // The member keeps the control's own picture meanwhile, so it returns once the control is
        // enabled.
        label->setPixmap(isEnabled() ? picture : CSkinManager::Picture(Icon24::Disabled));
    }
}
