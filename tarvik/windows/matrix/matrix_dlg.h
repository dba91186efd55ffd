#pragma once

#include <QTimer>
#include <optional>

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/document/patching/matrix_layout.h"
#include "tarvik/windows/lamp_finder.h"

class CBeamsView;
class CMatrixOrderPanel;
class CMatrixSizePanel;
class CMatrixWnd;
class CProfile;
class QScrollArea;
class QSlider;
class QToolBar;

/// Where fixtures of one profile are laid out as a matrix and get their addresses. It can light them in turn on the
/// real output, and move the beams of the profile. It changes the layout and the profile in place.
class CMatrixDlg : public CEntryDlg {
public:
    CMatrixDlg(CProfile &profile, CMatrixLayout &matrix, int mostFixtures, QWidget *parent);

    void done(int result) override;

protected:
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void AddEditing(QToolBar &bar);
    void AddDisplay(QToolBar &bar);
    void AddPreview(QToolBar &bar);
    void UpdateControls();
    QSize SizeAround(const QSize &grid) const;
    void FitToMatrix();

    void Play();
    void Next();
    void Step();
    void LightCurrent();
    void EditBeams(bool on);
    bool IsChanged() const;
    bool MayNumberAll();

    CProfile &profile;
    CMatrixLayout &matrix;
    CMatrixWnd *grid;
    CBeamsView *beams;
    QScrollArea *gridArea, *beamsArea;
    CMatrixSizePanel *sizePanel;
    CMatrixOrderPanel *orderPanel;

    QAction *addRemoveAction = nullptr, *beamsAction = nullptr, *playAction = nullptr, *nextAction = nullptr;
    QList<QAction *> editingActions;  // they rest while the preview plays and while beams are edited
    QSlider *playSlider;

    QTimer timer;
    std::optional<CLampFinder> finder;  // while the preview plays
    QVector<int> previewOrder;

    bool isWired;  // piece by piece
    const std::vector<MatrixPlan::Cell> opening;
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
