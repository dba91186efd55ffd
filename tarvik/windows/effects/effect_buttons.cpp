#include "tarvik/windows/effects/effect_buttons.h"

#include <QHBoxLayout>

#include "tarvik/widgets/panels/skin_tool_bar.h"

namespace {

constexpr int kButtonSize = 28, kIconSize = 24, kSpacing = 6;
constexpr QMargins kMargins(4, 2, 6, 2);

}  // namespace

CEffectButtons::CEffectButtons(bool isEffectScene, QWidget *parent) : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(kMargins);
    row->setSpacing(kSpacing);
    row->addStretch();
    const auto add = [this, row](Icon32 icon, Text tip, const std::function<void()> &action) {
        auto *button = new CSkinButton(icon, tip, kButtonSize, kIconSize);
        connect(button, &QToolButton::clicked, this, action);
        row->addWidget(button);
        return button;
    };
    using Refresh = CEffectSteps::Refresh;
    add(Icon32::Ok, Text::Ok, [this] { emit accepted(Refresh::None); });
    applySelected = add(Icon32::ApplySelected, Text::ApplySelected, [this] { emit accepted(Refresh::Start); });
    applyAll = add(Icon32::Apply, Text::ApplyAll, [this] { emit accepted(Refresh::Restart); });
    add(Icon32::Cancel, Text::Cancel, [this] { emit cancelled(); });
    applySelected->setVisible(isEffectScene);
    applyAll->setVisible(isEffectScene);
}

void CEffectButtons::EnableApplying(bool toSelected, bool toAll) {
    applySelected->setEnabled(toSelected);
    applyAll->setEnabled(toAll);
}
