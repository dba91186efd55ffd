#pragma once

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CTransitionsWnd;

/// The dock of the transition buttons, and the way in for their triggers.
class CDockTransitionsWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockTransitionsWnd(QWidget *parent);

    CTransitionsWnd &Panel() const { return *panel; }

    void ProjectLoaded(bool isNew) override;
    void ProcessTrigger(const TriggerEvent &event) override;
    void SelectionChanged() override;

private:
    void AddTransition();

    CTransitionsWnd *panel;
};
