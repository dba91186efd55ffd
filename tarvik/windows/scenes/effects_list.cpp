#include "tarvik/windows/scenes/effects_list.h"

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/effect_kinds.h"

namespace {

constexpr int kHeight = 46, kIconSize = 24, kSpacing = 6;

}  // namespace

CEffectsList::CEffectsList(QWidget *parent) : QListWidget(parent) {
    setViewMode(IconMode);
    setMovement(Static);
    setResizeMode(Adjust);
    setIconSize({kIconSize, kIconSize});
    setSpacing(kSpacing);
    setFixedHeight(kHeight);
    setFocusPolicy(Qt::NoFocus);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    for (const EffectKind &kind : kStepEffectKinds) {
        auto *entry = new QListWidgetItem(this);
        entry->setSizeHint({kIconSize + kSpacing, kIconSize + kSpacing});
        Form::Follow(this, [entry, kind] {
            entry->setIcon(CSkinManager::Picture(kind.icon));
            entry->setToolTip(Translate(kind.name));
        });
    }
    UpdateEffectItems();
    connect(this, &QListWidget::itemPressed,
            [this](const QListWidgetItem *entry) { emit chosen(kStepEffectKinds[size_t(row(entry))].type); });
}

void CEffectsList::UpdateEffectItems() {
    for (int i = 0; i < count(); ++i) {
        item(i)->setFlags(SuitsSelection(kStepEffectKinds[size_t(i)].type) ? Qt::ItemIsEnabled : Qt::NoItemFlags);
    }
}
