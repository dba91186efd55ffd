#include "sorvane/pages/message_wnd.h"

#include <QKeyEvent>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/button.h"
#include "sorvane/pages/controls/card.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

CMessageWnd::CMessageWnd(QWidget *parent) : QWidget(parent), label(NewLabel({}, 18, this)) {
    const auto newButton = [this](Icon icon, const QString &name, std::function<void()> CMessageWnd::*answer) {
        auto *button = new CButton(icon, OfWidth(0.25), name, this);
        button->SetIconSize(OfWidth(0.13));
        button->ShowName();
        connect(button, &CButton::pressed, this, [this, answer] {
            hide();
            if (const auto act = this->*answer) {  // which may ask the next question
                act();
            }
        });
        return button;
    };
    CButton *ok = newButton(Icon::Check, tr("OK"), &CMessageWnd::confirmed);
    CButton *cancel = newButton(Icon::Cross, tr("Cancel"), &CMessageWnd::refused);
    label->setWordWrap(true);
    card = Panel(Padded(Column({label, Row({ok, cancel}, Margin())}, Margin())), this);
    setLayout(Column({kStretch, Row({kStretch, card, kStretch}), kStretch}));
    hide();
}

void CMessageWnd::ShowMessage(const QString &text, int points, std::function<void()> onOk,
                              std::function<void()> onCancel) {
    confirmed = std::move(onOk);
    refused = std::move(onCancel);
    label->setFont(BoldFont(points));
    label->setText(text);
    setGeometry(parentWidget()->rect());
    raise();
    show();
    setFocus();  // nothing is typed into a field behind it
}

void CMessageWnd::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape && !event->isAutoRepeat()) {
        hide();
    }
}

/// Else the field behind it would get the keyboard.
void CMessageWnd::hideEvent(QHideEvent *) {
    parentWidget()->setFocus();
}

void CMessageWnd::paintEvent(QPaintEvent *) {
    PaintCard(*this, card->geometry());
}

}  // namespace sorvane
