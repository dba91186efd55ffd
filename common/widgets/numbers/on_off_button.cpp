/*
 * Draws a checkable push button as one of two theme pictures and keeps its tooltip in step with
 * the checked state.
 */
#include "common/widgets/numbers/on_off_button.h"

#include <QPainter>

#include "common/widgets/theme.h"

namespace {

constexpr int kSize = 48;

}  // namespace

COnOffButton::COnOffButton(bool on, QWidget *parent) : QPushButton(parent) {
    setFixedSize(kSize, kSize);
    setAutoDefault(false);
    setCheckable(true);
    setChecked(on);
    const auto showTip = [this] { setToolTip(isChecked() ? QStringLiteral("ON") : QStringLiteral("OFF")); };
    // The connection below comes after setChecked(), so the first tip has to be set here.
    showTip();
    connect(this, &QPushButton::toggled, this, showTip);
}

void COnOffButton::paintEvent(QPaintEvent *) {
    QPainter(this).drawPixmap(rect(), Theme().Picture(isChecked() ? Pic::On : Pic::Off));
}
