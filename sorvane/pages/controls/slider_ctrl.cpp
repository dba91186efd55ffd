#include "sorvane/pages/controls/slider_ctrl.h"

#include <QLabel>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

/// By SliderColor.
constexpr QColor kValueColors[] = {{242, 39, 59}, {46, 204, 113}, {37, 179, 239}, {200, 200, 200}};

}  // namespace

CSliderCtrl::CSliderCtrl(int size, SliderColor color, const QString &name, QWidget *parent, bool hasCentreButton)
    : QWidget(parent),
      slider(new CSlider(Qt::Vertical, size, this)),
      titleLabel(NewLabel({}, 12, this)),
      valueLabel(NewLabel({}, 18, this)),
      iconButton(new CButton(Icon::None, size * 3 / 5, name, this)),
      up(new CButton(Icon::None, size / 2, tr("Up"), this)),
      down(new CButton(Icon::None, size / 2, tr("Down"), this)) {
    slider->setAccessibleName(name);
    titleLabel->hide();
    iconButton->hide();
    auto *column = Column({titleLabel, iconButton, valueLabel, up, {slider, 1}, down});
    for (QWidget *part : std::initializer_list<QWidget *>{iconButton, up, slider, down}) {
        part->setFixedWidth(size);
        column->setAlignment(part, Qt::AlignHCenter);
    }
    if (hasCentreButton) {
        auto *centre = new CButton(Icon::CheckGrey, size / 2, tr("Middle"), this);
        centre->setFixedWidth(size);
        column->addWidget(centre, 0, Qt::AlignHCenter);
        connect(centre, &CButton::pressed, this, [this] { slider->Move(slider->Middle()); });
    }
    setLayout(column);
    connect(up, &CButton::pressed, this, [this] { slider->Move(slider->Value() + 1); });
    connect(down, &CButton::pressed, this, [this] { slider->Move(slider->Value() - 1); });
    connect(slider, &CSlider::valueChanged, this, [this](int value) {
        ShowValue();
        emit valueChanged(value);
    });
    SetType(color);
    ShowValue();
}

void CSliderCtrl::SetType(SliderColor color) {
    slider->SetColor(color);
    up->SetIcon(Nth(Icon::UpRed, int(color)));
    down->SetIcon(Nth(Icon::DownRed, int(color)));
    SetTextColor(*valueLabel, kValueColors[int(color)]);
}

void CSliderCtrl::SetRange(int minimum, int maximum) {
    slider->SetRange(minimum, maximum);
    ShowValue();
}

void CSliderCtrl::SetValue(int value) {
    slider->SetValue(value);
    ShowValue();
}

void CSliderCtrl::SetHead(const QPixmap &icon, const QString &newTitle) {
    iconButton->SetPixmap(icon);
    iconButton->show();
    title = newTitle;
    titleLabel->show();
    ShowTitle();
}

void CSliderCtrl::ShowValue() {
    valueLabel->setNum(slider->Value());
}

void CSliderCtrl::ShowTitle() {
    titleLabel->setText(titleLabel->fontMetrics().elidedText(title, Qt::ElideRight, width()));
}

void CSliderCtrl::resizeEvent(QResizeEvent *) {
    ShowTitle();
}

}  // namespace sorvane
