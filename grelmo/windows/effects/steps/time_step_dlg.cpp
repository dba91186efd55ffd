/*
 * Asks for a fade and a hold time. The step given at the start is only read; steps change when the
 * caller hands them to ApplyTo, which goes through SetStepTimes.
 */
#include "grelmo/windows/effects/steps/time_step_dlg.h"

#include <QGridLayout>

#include "common/widgets/form.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/effects/effect_step.h"
#include "grelmo/effects/steps/preset_effect.h"
#include "grelmo/widgets/entries/number_entries.h"

namespace {

constexpr int kSpacing = 10;

// Outlives the single dialog, so the next one can open at the same place.
QRect lastPlace;

}  // namespace

CTimeStepDlg::CTimeStepDlg(const CEffectStep &step, QWidget *parent)
    : CEntryDlg(Translate(Text::Time), parent),
      fade(new CCustomTimeEdit(true, this)),
      hold(new CCustomTimeEdit(true, this)) {
    fade->SetMSecs(step.fade);
    hold->SetMSecs(step.wait);
    auto *grid = new QGridLayout;
    grid->setSpacing(kSpacing);
    Form::AddRow(grid, Text::FadeTime, fade);
    Form::AddRow(grid, Text::HoldTime, hold);
    Content().addLayout(grid);
    Content().addStretch();
    CWindowPlaces::Restore(*this, lastPlace);
}

void CTimeStepDlg::done(int result) {
    // Accepting and cancelling both end in done, so the place is kept either way.
    lastPlace = CWindowPlaces::PlaceOf(*this);
    CEntryDlg::done(result);
}

void CTimeStepDlg::ApplyTo(CEffectStep &step) const {
    SetStepTimes(step, fade->GetMSecs(), hold->GetMSecs());
}

void SetStepTimes(CEffectStep &step, int fadeMs, int holdMs) {
    step.fade = fadeMs;
    // Fade 0 with hold 0 becomes a hold of kStepGridMs; fade 500 with hold 0 stays as it is.
    step.wait = fadeMs == 0 && holdMs == 0 ? kStepGridMs : holdMs;
}
