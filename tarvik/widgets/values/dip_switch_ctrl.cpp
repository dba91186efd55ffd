/*
 * Draws an address as ten switches, beside a field that chooses how they count. The address is
 * kept as it was given and Switches derives the pattern at each paint, so changing the mode loses
 * nothing.
 */
#include "tarvik/widgets/values/dip_switch_ctrl.h"

#include <QMouseEvent>
#include <QPainter>

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kSwitches = 10;
constexpr QRect kModes(88, 0, 30, 30);

}  // namespace

CDipSwitchCtrl::CDipSwitchCtrl(QWidget *parent) : QWidget(parent) {
    setFixedSize(118, 32);
}

void CDipSwitchCtrl::SetAddress(int newAddress) {
    if (newAddress >= 0 && newAddress <= 512) {
        address = newAddress;
        update();
    }
}

void CDipSwitchCtrl::SetNineBit(bool on) {
    nineBit = on;
    update();
}

int CDipSwitchCtrl::Switches() const {
    // Counting from 0, address 1 is pattern 0 and 512 is 511, which just fits nine bits. Address 0
    // stays 0.
    return nineBit && address > 0 ? address - 1 : address;
}

void CDipSwitchCtrl::mousePressEvent(QMouseEvent *event) {
    if (kModes.contains(event->pos())) {
        SetNineBit(event->pos().y() > 15);
    }
}

void CDipSwitchCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.drawPixmap(0, 0, CSkinManager::Picture(CommonPicture::DipSwitch));
    painter.drawPixmap(kModes.topLeft(),
                       CSkinManager::Picture(nineBit ? CommonPicture::NineBits : CommonPicture::TenBits));
    for (int i = 0; i < kSwitches; ++i) {
        // The shift binds tighter than the &. On ten switches, address 5 turns on numbers 0 and 2,
        // drawn at x 16 and 30.
        const bool on = Switches() & 1 << i;
        painter.fillRect(16 + 7 * i, on ? 5 : 12, 6, 5, Qt::black);
    }
}
