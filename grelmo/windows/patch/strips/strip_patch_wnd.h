/*
 * Declares the page that owns a strip patch and joins the view, the shaping and the test play
 * around it. The overrides give the base page its size, its result and its test steps, and they
 * act on the same patch that the view and the shaper work on.
 */
#pragma once

#include "grelmo/patch/strips/strip_shapes.h"
#include "grelmo/windows/patch/patch_page.h"
#include "grelmo/windows/patch/strips/strip_matrix_view.h"

class CSpinButtonCtrl;
class CStripShapeDlg;

/// The page "Strips": the tools around the view in which strips are drawn, shaped and addressed.
class CStripPatchWnd : public CPatchPage {
public:
    CStripPatchWnd(CStripPatch patch, CTestOutput &output);

    CellCount Size() const override { return {patch.Size().width(), patch.Size().height()}; }
    void SetSize(CellCount size) override;
    void EndTests() override;
    void ShowHighlights() override;
    bool IsEmpty() const override { return patch.strips.empty(); }
    CMatrixLayout Draft() const override;
    std::optional<CMatrixLayout> MakeResult(bool isVolumeProject) override;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool TakeProfile(const PixelProfile &newProfile) override;
    void TakeStart() override;
    void Find(int channel) override;
    int CountTestSteps() override;
    void ShowTestStep(int step) override;
    void ShowTesting(bool on) override;

    void AddMainTools();
    void AddSideTools();
    /// Ends what is going on, makes the change, and shows it.
    void Edit(const std::function<void()> &change);
    void Refresh();
    void SwitchDrawing(bool growing);
    bool CheckCellCount();
    void SwitchAddressing();
    void ShowShapeDialog();
    void UpdateTools();

    CStripPatch patch;
    // Built from the patch, so it has to stay declared after it.
    CStripShapes shapes{patch};
    // Filled by CountTestSteps; a test step is an index into it.
    std::vector<CStripMatrixView::Lit> testOrder;
    CStripMatrixView *view;
    CStripShapeDlg *shapeDlg = nullptr;
    QToolBar *sideTools;
    CSpinButtonCtrl *cellCount;
    QAction *addTool, *growTool, *removeTool, *undoTool, *redoTool;
    QAction *addressTool, *modeTool, *lineTool, *curveTool, *backgroundTool;
    // While hasShaped is set, a shaping is under way whose undo point the next Edit has to store.
    bool picksWholeStrips = false, hasShaped = false;
    // The size at the last Refresh, or at the start, against which a change is noticed.
    QSize announcedSize;
};
