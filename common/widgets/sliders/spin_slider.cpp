/*
 * Couples a number box and a slider through their valueChanged signals: each passes its new value
 * to the other and then reports it. The circle ends because Qt's setValue sends nothing when the
 * value stays the same. Code sets the number box alone and the slider follows, so the connections
 * must exist before SetValue is used. The rest is layout and a painted background.
 */
#include "common/widgets/sliders/spin_slider.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/theme.h"

namespace {

QLabel *AddScaleLabel(QBoxLayout *layout, int value) {
    auto *label = new QLabel(QString::number(value));
    label->setAlignment(Qt::AlignCenter);
    layout->addWidget(label);
    return label;
}

}  // namespace

CSliderCtrl::CSliderCtrl(const QString &caption, const QPixmap &icon, bool scaleLabels, QWidget *parent, Look look)
    : QWidget(parent), look(look), startColor(Theme().Color(Col::Panel)), endColor(startColor) {
    setFixedWidth(look == Narrow ? 48 : 58);

    spinBox = new CLiveNumberBox(this);
    spinBox->setFrame(false);
    spinBox->setRange(0, 255);
    spinBox->setAlignment(Qt::AlignCenter);
    spinBox->setButtonSymbols(QAbstractSpinBox::NoButtons);  // they would cover the third digit
    spinBox->setFixedWidth(look == Narrow ? 40 : 50);

    slider = new CVNSlider(Qt::Vertical, this);
    // A click on the slider leaves the keyboard focus where it is.
    slider->setFocusPolicy(Qt::NoFocus);
    slider->setRange(0, 255);
    slider->setFixedWidth(20);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(2, 2, 2, 2);
    layout->setSpacing(4);
    layout->addSpacing(2);
    layout->addWidget(spinBox, 0, Qt::AlignHCenter);
    if (scaleLabels) {
        maximumLabel = AddScaleLabel(layout, slider->maximum());
    }
    // The only stretch in the column: the slider takes the height that the other parts leave.
    layout->addWidget(slider, 1, Qt::AlignHCenter);
    if (scaleLabels) {
        minimumLabel = AddScaleLabel(layout, slider->minimum());
    }
    if (caption.isEmpty()) {
        layout->addSpacing(2);
    } else {
        auto *label = new QLabel(caption);
        label->setAlignment(Qt::AlignCenter);
        label->setFrameStyle(QFrame::StyledPanel | QFrame::Plain);
        layout->addWidget(label);
    }
    if (!icon.isNull()) {
        auto *label = new QLabel;
        label->setFixedSize(32, 32);
        label->setPixmap(icon);
        layout->addWidget(label, 0, Qt::AlignHCenter);
    }

    connect(spinBox, QOverload<int>::of(&QSpinBox::valueChanged), this, [this](int value) {
        slider->setValue(value);
        emit valueChanged(value);
    });
    connect(slider, &QSlider::valueChanged, this, [this](int value) {
        // When the user drags, this call makes the box report first, from inside; the line below
        // then reports the same value again.
        spinBox->setValue(value);
        emit valueChanged(value);
    });
}

void CSliderCtrl::SetRange(int minimum, int maximum) {
    // This can change the value and so send valueChanged: 200 becomes 100 when the range shrinks
    // from 0 to 255 down to 0 to 100.
    spinBox->setRange(minimum, maximum);
    slider->setRange(minimum, maximum);
    // Both labels are created under the same condition, so testing one is enough.
    if (maximumLabel) {
        maximumLabel->setNum(maximum);
        minimumLabel->setNum(minimum);
    }
}

void CSliderCtrl::SetValue(int value) {
    spinBox->setValue(value);
}

int CSliderCtrl::Value() const {
    return spinBox->value();
}

void CSliderCtrl::SetColors(const QColor &from, const QColor &to) {
    startColor = from;
    endColor = to;
    update();
}

void CSliderCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // An end point at height 0 makes the gradient run straight across; the full height makes it
    // run to the opposite corner.
    QLinearGradient gradient(0, 0, width(), look == Narrow ? 0 : height());
    gradient.setColorAt(0, startColor);
    gradient.setColorAt(1, endColor);
    DrawBox(painter, rect(), gradient, Theme().Color(Col::Frame));
    // The box's own frame is switched off, so one is drawn a pixel outside it.
    DrawFrame(painter, spinBox->geometry().adjusted(-1, -1, 1, 1), Theme().Color(Col::Frame));
}
