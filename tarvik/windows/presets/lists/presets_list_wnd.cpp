/*
 * Puts a list of presets under a title bar with zoom buttons. The zoom is an index into kSizes,
 * not a size in pixels: each button moves it by one, Zoom limits it and gives the list the
 * matching icon size.
 */
#include "tarvik/windows/presets/lists/presets_list_wnd.h"

#include <QBoxLayout>
#include <QToolButton>
#include <algorithm>

#include "common/widgets/bars/title_strip.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kSizes[] = {24, 32, 48, 96, 128};
// Index of 48, which is both the first size and the largest one without `bigSizes`.
constexpr int kFirstStep = 2;
constexpr QSize kButton(20, 20);

}  // namespace

CPresetsListWnd::CPresetsListWnd(const QString &title, bool bigSizes, QWidget *parent)
    : QWidget(parent),
      largestStep(bigSizes ? int(std::size(kSizes)) - 1 : kFirstStep),
      step(kFirstStep),
      list(new CPresetsList(kSizes[kFirstStep], this)) {
    // The sign of `steps` chooses the tip as well as the direction.
    const auto newButton = [this](Icon32 icon, int steps) {
        auto *button = new QToolButton(this);
        button->setIcon(CSkinManager::Picture(icon));
        button->setIconSize(kButton);
        button->setFixedSize(kButton);
        OfferTip(button, steps < 0 ? Text::ZoomOut : Text::ZoomIn);
        connect(button, &QToolButton::clicked, this, [this, steps] { Zoom(steps); });
        return button;
    };
    auto *row = new QHBoxLayout;
    row->addWidget(newButton(Icon32::Minus, -1));
    row->addWidget(new CTitleWnd(title, this), 1);
    row->addWidget(newButton(Icon32::Plus, 1));

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->setSpacing(0);
    column->addLayout(row);
    column->addWidget(list, 1);
}

void CPresetsListWnd::Zoom(int steps) {
    // Presses at either end have no effect. Without `bigSizes` the index stays within 0 to 2, so
    // plus does nothing at first, while minus leads to 32 and then 24.
    step = std::clamp(step + steps, 0, largestStep);
    list->setIconSize({kSizes[step], kSizes[step]});
}
