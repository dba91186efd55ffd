#pragma once

#include <QDialog>

#include "common/widgets/dialog_copy.h"
#include "tarvik/windows/standalone/areas/sa_areas_ctrl.h"

class CSaAreaWnd;

/// Moves the boundaries between the areas of a stand-alone memory, by dragging or by number. Each area keeps at least
/// one channel.
class CSaAreasDlg : public QDialog {
public:
    /// The warning says that only some interfaces have areas.
    CSaAreasDlg(const SaAreaEnds &ends, bool warns, QWidget *parent);

    const SaAreaEnds &Ends() const { return ends; }

private:
    QWidget *BuildEditor();
    void SetAreaEnd(int area, int address);
    void ShowAreas();

    SaAreaEnds ends;
    const SaAreaEnds opening = ends;
    CDialogCopy copy{*this, [this] { return ends != opening; }};
    CDynamicSaAreasCtrl *const bar;
    std::vector<CSaAreaWnd *> panels;
};
