#include "tarvik/windows/effects/effect_kind_list.h"

#include <QMouseEvent>

#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/effect_kinds.h"

namespace {

constexpr int kIconSize = 49, kSpacing = 6, kLeastHeight = 72;

constexpr struct {
    EffectType type;
    Icon49 icon;
} kKinds[] = {{EffectType::Gradient, Icon49::Gradient},  {EffectType::Rgb, Icon49::Sequencer},
              {EffectType::Curve, Icon49::Curve},        {EffectType::PanTilt, Icon49::PanTilt},
              {EffectType::Preset, Icon49::Preset},      {EffectType::MatrixAnimation, Icon49::Matrix},
              {EffectType::MatrixGif, Icon49::Animated}, {EffectType::MatrixMedia, Icon49::Media},
              {EffectType::MatrixText, Icon49::Text},    {EffectType::MatrixVideo, Icon49::Video}};
static_assert(HasEachEffectType(kKinds));

Text NameOf(EffectType type) {
    const EffectKind *kind = FindEffectKind(type);
    return kind ? kind->name : Text::Preset;  // the one that makes no steps
}

}  // namespace

CEffectKindList::CEffectKindList(QWidget *parent) : QListWidget(parent) {
    setViewMode(IconMode);
    setMovement(Static);
    setResizeMode(Adjust);
    setIconSize({kIconSize, kIconSize});
    setSpacing(kSpacing);
    setMinimumHeight(kLeastHeight);
    setFocusPolicy(Qt::NoFocus);
    for (const auto &kind : kKinds) {
        auto *entry = new QListWidgetItem(this);
        entry->setSizeHint({kIconSize + kSpacing, kIconSize + kSpacing});
        Form::Follow(this, [entry, kind] {
            entry->setIcon(CSkinManager::Picture(kind.icon));
            entry->setToolTip(Translate(NameOf(kind.type)));
        });
    }
}

void CEffectKindList::UpdateItemStates() {
    const bool hasSelection = !GetShow()->selection.Fixtures().isEmpty();
    for (int i = 0; i < count(); ++i) {
        item(i)->setFlags(hasSelection && SuitsSelection(kKinds[i].type) ? Qt::ItemIsEnabled : Qt::NoItemFlags);
    }
}

/// The list itself reports no press on a grey entry.
void CEffectKindList::mousePressEvent(QMouseEvent *event) {
    const QListWidgetItem *entry = itemAt(event->pos());
    if (entry && entry->flags().testFlag(Qt::ItemIsEnabled)) {
        emit chosen(kKinds[row(entry)].type);
    } else if (entry) {
        ShowInformation(this, Translate(Text::Effects), Translate(Text::SelectionLacksChannels));
    }
}
