#pragma once

#include "common/widgets/bars/entry_dlg.h"

class CProfile;
class CProfileChannel;

/// Asks which channel a rotation, index or speed acts on, and for its range.
class CTargetDlg : public CEntryDlg {
public:
    CTargetDlg(const CProfile &profile, const CProfileChannel &channel, QWidget *parent);

    bool HasChanges() const { return chosen != original; }
    /// To the channel and to the presets that follow it. The caller resolves the links.
    void Apply(CProfileChannel &channel) const;

private:
    enum { kTarget, kMinimum, kMaximum, kValues };

    const std::array<int, kValues> original;
    std::array<int, kValues> chosen;
};
