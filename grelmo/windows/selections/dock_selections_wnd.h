#pragma once

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CLiveSelectionsWnd;
class CSelectionsWnd;
class QSplitter;
class QStackedWidget;

/// The dock of the saved selections and of those that only play, and the way in for their triggers. The choice of the
/// shape takes their place for as long as it is open.
class CDockSelectionsWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockSelectionsWnd(QWidget *parent);

    CSelectionsWnd &Panel() const { return *saved; }
    /// Opens the pane in which a picture becomes a shape.
    void MakeCustomShape(const QString &picture);

    void ProjectLoaded(bool isNew) override;
    void TimerTick(int elapsedMs) override;
    void ProcessTrigger(const TriggerEvent &event) override;
    void SelectionChanged() override;
    void SceneState(CMatrixScene &scene, bool on) override;
    void ViewsOutdated(Views views) override;
    void ProjectEdited() override { isOutdated = true; }

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void AddSelection();
    void StopSelection();
    void SelectShape();
    void OnShapeChanged(int button);
    void OnShapeRemoved(int button);
    /// In place of the panels and of the page before; null brings the panels back.
    void ShowPage(QWidget *page);
    void UpdateShapeIcon();
    void RefreshSelections();

    CSelectionsWnd *saved;
    CLiveSelectionsWnd *live;
    QSplitter *splitter;
    QStackedWidget *pages;
    QAction *shapeAction;
    std::vector<int> offeredShapes;  // by the chooser's buttons
    bool isOutdated = false;
};
