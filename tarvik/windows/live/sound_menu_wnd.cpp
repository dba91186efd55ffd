/*
 * Pops up a mute button above a vertical volume slider that runs from 0 to 100. It changes no
 * volume itself: its signals tell the owner what the user did, and the slider takes the show's
 * live volume when the window is built and again each time it is shown.
 */
#include "tarvik/windows/live/sound_menu_wnd.h"

#include <QBoxLayout>
#include <QPushButton>
#include <QSignalBlocker>

#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/theme.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QSize kSize(20, 160);

}  // namespace

CSoundMenuWnd::CSoundMenuWnd(QWidget *parent) : CGrabPopup(parent), slider(new CVNSlider(Qt::Vertical)) {
    slider->setRange(0, 100);
    slider->setValue(GetShow()->live.volume);
    connect(slider, &QSlider::valueChanged, this, &CSoundMenuWnd::volumeChanged);
    auto *button = new QPushButton;
    button->setFlat(true);
    button->setFixedSize(16, 16);
    button->setAutoDefault(false);
    connect(button, &QPushButton::pressed, this, &CSoundMenuWnd::muteToggled);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(2, 4, 2, 4);
    column->setSpacing(4);
    column->addWidget(button);
    column->addWidget(slider, 1, Qt::AlignHCenter);

    const auto applySkin = [this, button] {
        QPalette colors = palette();
        colors.setColor(QPalette::Window, CSkinManager::Color(SkinColor::PanelLight));
        setPalette(colors);
        button->setIcon(CSkinManager::Picture(Icon16::SoundOn));
    };
    // The signal tells only of later changes, so the first skin is applied by hand.
    applySkin();
    connect(&Theme(), &CTheme::changed, this, applySkin);
}

void CSoundMenuWnd::ShowAt(const QPoint &global) {
    // Without the blocker, taking over the stored volume would emit volumeChanged as if the user
    // had moved the slider.
    const QSignalBlocker nobodyMoves(slider);
    slider->setValue(GetShow()->live.volume);
    CGrabPopup::ShowAt(QRect(global, kSize));
}
