#pragma once

#include "common/widgets/bars/entry_dlg.h"

class CCustomTimeEdit;
class CEffectStep;

/// Asks for the fade and hold time of steps, starting from those of one. It opens where it was closed.
class CTimeStepDlg : public CEntryDlg {
public:
    CTimeStepDlg(const CEffectStep &step, QWidget *parent);

    /// Gives the step the two times.
    void ApplyTo(CEffectStep &step) const;
    void done(int result) override;

private:
    CCustomTimeEdit *fade, *hold;
};

/// A step without any length would never be seen: it holds for one frame then.
void SetStepTimes(CEffectStep &step, int fadeMs, int holdMs);
