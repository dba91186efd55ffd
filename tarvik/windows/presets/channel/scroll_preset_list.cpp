/*
 * Stacks a preset list between two arrow buttons that move it by one cell. Both are of use only in
 * one-column mode, so they come and go with it.
 */
#include "tarvik/windows/presets/channel/scroll_preset_list.h"

#include <QBoxLayout>
#include <QPushButton>

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kArrowHeight = 16;

}  // namespace

CScrollPresetList::CScrollPresetList(const QVector<const CProfilePreset *> &presets, const QColor &ground,
                                     QWidget *parent)
    : QWidget(parent), list(new CChannelPresetList(presets, ground, this)) {
    const auto newArrow = [this](Icon24 icon, int cellsUp) {
        auto *arrow = new QPushButton(CSkinManager::Picture(icon), {}, this);
        arrow->setIconSize({kArrowHeight, kArrowHeight});
        arrow->setFixedSize(CChannelPresetList::kCell, kArrowHeight);
        arrow->setFocusPolicy(Qt::NoFocus);
        // On `pressed`, so the list moves as the button goes down and not on release.
        connect(arrow, &QPushButton::pressed, this, [this, cellsUp] { list->ScrollBy(cellsUp); });
        arrows.append(arrow);
        return arrow;
    };

    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(1, 0, 1, 0);
    column->setSpacing(0);
    // A positive step brings higher cells into view, so the upper arrow gets 1 and the lower one
    // -1.
    column->addWidget(newArrow(Icon24::Up, 1));
    column->addWidget(list, 1);
    column->addWidget(newArrow(Icon24::Down, -1));
}

void CScrollPresetList::SetOneColumn(bool on) {
    list->SetOneColumn(on);
    for (QPushButton *arrow : qAsConst(arrows)) {
        // The layout gives the room of hidden arrows to the list, whose resizeEvent then lays out
        // the cells again.
        arrow->setVisible(on);
    }
}
