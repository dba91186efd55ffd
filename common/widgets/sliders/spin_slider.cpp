#include "common/widgets/sliders/spin_slider.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QSpinBox>

#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/theme.h"

namespace {

QLabel *AddScaleLabel(QBoxLayout *layout, int value) {
    auto *label = new QLabel(QString::number(value));
    label->setAlignment(Qt::AlignCenter);
    label->setStyleSheet(QStringLiteral("QLabel { color: rgb(80, 80, 80); }"));
    layout->addWidget(label);
    return label;
}

}  // namespace

CSliderCtrl::CSliderCtrl(const QString &caption, const QPixmap &icon, bool scaleLabels, QWidget *parent, Look look)
    : QWidget(parent), look(look), startColor(Theme().Color(Col::Panel)), endColor(startColor) {
    setFixedWidth(look == Narrow ? 48 : 58);

    spinBox = new QSpinBox(this);
    spinBox->setFrame(false);
    spinBox->setRange(0, 255);
    spinBox->setAlignment(Qt::AlignLeft);
    spinBox->setFixedWidth(look == Narrow ? 40 : 50);

    slider = new CVNSlider(Qt::Vertical, this);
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
        spinBox->setValue(value);
        emit valueChanged(value);
    });
}

void CSliderCtrl::SetRange(int minimum, int maximum) {
    spinBox->setRange(minimum, maximum);
    slider->setRange(minimum, maximum);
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
    const QRect frame = rect().adjusted(0, 0, -1, -1);
    QLinearGradient gradient(0, 0, frame.width(), look == Narrow ? 0 : frame.height());
    gradient.setColorAt(0, startColor);
    gradient.setColorAt(1, endColor);
    painter.setPen(Theme().Color(Col::Frame));
    painter.setBrush(gradient);
    painter.drawRect(frame);
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(spinBox->geometry().adjusted(-1, -1, 0, 0));
}
