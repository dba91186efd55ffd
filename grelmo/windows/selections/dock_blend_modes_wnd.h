#pragma once

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CBlendModesWnd;

/// Chooses how the top scene of the current selection, and those started later, are laid over what plays beneath.
class CDockBlendModesWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockBlendModesWnd(QWidget *parent);

    void ProjectLoaded(bool isNew) override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void SetRows(int rows);
    void OnBlendModeChanged(int row);
    void ShowMode();

    CBlendModesWnd *chooser;
    int wideWidth = 0;  // in two rows; a small screen hasn't that room
};
