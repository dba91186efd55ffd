#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/effects/default_effect_offers.h"

class QCheckBox;
struct PatchNews;

/// Lists ready-made effects, all of them ticked.
class CAddEffectsDlg : public CEntryDlg {
public:
    CAddEffectsDlg(std::vector<DefaultEffectOffer> offered, QWidget *parent);

    /// Once, after it was accepted.
    std::vector<DefaultEffectOffer> TakeTicked();

private:
    std::vector<DefaultEffectOffer> offers;
    std::vector<QCheckBox *> ticks;
};

/// Asks which of the effects that suit the new fixtures the show is to get, if there are any, and adds them.
void CreateDefaultEffects(const PatchNews &news, QWidget *parent);
