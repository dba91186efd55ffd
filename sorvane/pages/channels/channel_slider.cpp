/*
 * Shows a fader for one channel on a card over its parent and reports how the user leaves it. Open
 * sets title and level; after that each movement is signalled, and a button or Escape hides the
 * card before its own signal goes out. The channel is not kept here, so the owner must remember
 * it.
 */
#include "sorvane/pages/channels/channel_slider.h"

#include <QKeyEvent>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/card.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider_ctrl.h"

namespace sorvane {

CChannelSlider::CChannelSlider(QWidget *parent)
    : QWidget(parent),
      title(NewLabel({}, 18, this)),
      fader(new CSliderCtrl(OfWidth(0.15), SliderColor::Blue, tr("Level"), this)) {
    setFocusPolicy(Qt::ClickFocus);
    // The signal comes as a member pointer, so both buttons share one handler that sends the level
    // at the time of the press.
    const auto newButton = [this](Icon icon, const QString &name, auto signal) {
        auto *button = new CButton(icon, OfWidth(0.19), name, this);
        button->SetIconSize(OfWidth(0.1));
        button->ShowName();
        connect(button, &CButton::pressed, this, [this, signal] {
            hide();
            emit(this->*signal)(fader->GetValue());
        });
        return button;
    };
    QLayout *buttons = Column({newButton(Icon::Cross, tr("Off"), &CChannelSlider::off), kStretch,
                               newButton(Icon::Check, tr("OK"), &CChannelSlider::ok)});
    card = Panel(Padded(Column({title, {Row({fader, buttons}, Margin()), 1}}, Margin() / 2)), this);
    setLayout(Padded(Row({kStretch, card, kStretch}), QMargins() + Margin() / 2));
    connect(fader, &CSliderCtrl::valueChanged, this, &CChannelSlider::moved);
}

void CChannelSlider::Open(int channel, int level) {
    title->setText(QStringLiteral("#%1").arg(channel + 1));
    fader->SetValue(level);
    // Taken at every opening, as the parent may have been resized since.
    setGeometry(parentWidget()->rect());
    show();
    // Without the focus, Escape would not reach keyPressEvent.
    setFocus();
}

void CChannelSlider::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape && !event->isAutoRepeat()) {
        hide();
        emit cancelled();
    }
}

void CChannelSlider::paintEvent(QPaintEvent *) {
    PaintCard(*this, card->geometry());
}

}  // namespace sorvane
