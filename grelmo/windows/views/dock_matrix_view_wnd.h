#pragma once

#include <QPointer>

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CMatrixView;
class QDialog;
class QMenu;
class ViewTools;

/// The dialogs that the dock opens on matrices and on the view.
class ViewDialogs {
public:
    virtual ~ViewDialogs() = default;
    virtual void ShowMatrixInfo(int matrix) = 0;
    virtual void EditBackground(int matrix) = 0;
    /// It changes the project's ViewOptions and cells as the user goes; the dock puts them back when it is rejected.
    virtual QDialog *NewOptionsDialog(QWidget *parent) = 0;
};

/// The dock of the matrix view. Commands that need tools, dialogs or MatrixCommands are offered once these are there.
class CDockMatrixViewWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockMatrixViewWnd(QWidget *parent);

    CMatrixView &MatrixView() const { return *view; }
    // Neither is owned.
    void SetTools(ViewTools &viewTools);
    void SetDialogs(ViewDialogs &viewDialogs);

    /// After matrices came or went: the camera that a file has brought, else one that shows them all.
    void RefreshView(bool fit);
    void SetVideoOutputIcon(bool isOpen);
    std::function<void()> switchVideoOutput;

    void ProjectClosing() override;
    void ProjectLoaded(bool isNew) override;
    void StoreView() override;
    void StorePlaces() override;
    void TimerTick(int elapsedMs) override;
    void HighlightMatrix(int index) override;
    void MatrixGone(int index) override;

private:
    void FillMenu(QMenu *menu);
    void ShowMatrixInfo(int index);
    void SwitchMatrixOutput(int index);
    void ShowMarkers(bool on);
    void EnableRendering(bool on);
    void Options();
    void LoadPicture();

    CMatrixView *view;
    QAction *addMatrixAction, *markersAction, *optionsAction, *outputAction, *renderingAction;
    ViewTools *tools = nullptr;
    ViewDialogs *dialogs = nullptr;
    QPointer<QDialog> optionsDialog;
    bool showsMarkers = false;
};
