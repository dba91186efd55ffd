#pragma once

#include "common/widgets/bars/entry_dlg.h"

class QCheckBox;
class QRadioButton;

/// Asks what a new project takes over from the open one, and whether its matrices are patched or only shown on screens.
class CProjectSettingsDlg : public CEntryDlg {
public:
    /// Without `offersDvi` it is a project with DMX output.
    CProjectSettingsDlg(bool offersDvi, QWidget *parent);

    bool KeepsScenes() const;
    bool KeepsTransitions() const;
    bool HasDmxOutput() const;

private:
    QCheckBox *scenes, *transitions;
    QRadioButton *dmx;
};
