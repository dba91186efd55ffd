/*
 * Declares a patch page that holds its CCustomPatch by value and answers Size and IsEmpty straight
 * from it, so neither can lag behind an edit. Once the page is built, the dialog works with it
 * through CPatchPage. A CCustomView edits the patch it is given by reference and reports with its
 * changed signal, so a change made by other means has to be followed by its Refresh.
 */
#pragma once

#include "grelmo/patch/custom_patch.h"
#include "grelmo/windows/patch/patch_page.h"

class C3DCustomMatrixView;
class CCustomView;
class CSpinButtonCtrl;
class CWiringPanel;
class QCheckBox;
class QComboBox;
class QStackedWidget;

/// The page "Custom": a shape that is patched fixture by fixture, flat or stage by stage.
class CCustomPatchWnd : public CPatchPage {
public:
    CCustomPatchWnd(CCustomPatch patch, const QString &background, CTestOutput &output);

    CellCount Size() const override { return patch.Size(); }
    void SetSize(CellCount size) override;
    void ShowHighlights() override;
    bool IsEmpty() const override { return patch.IsEmpty(); }
    CMatrixLayout Draft() const override;
    // An empty result makes the dialog break off its accept and stay open, with the patch as it
    // was drawn.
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

    void AddTools();
    void CompletePanel();
    void SetAddRemoveMode(bool on);
    void SwitchView();
    void ApplyWay(int way);
    bool CheckFit(int fixtureChannels, int stages);
    void FillStartUniverses();
    void ProposeUniverse(int first);
    /// After every change of the patch.
    void Refresh();
    void UpdateTools();

    CCustomPatch patch;
    std::vector<int> testOrder;
    CCustomView *view;
    C3DCustomMatrixView *spaceView;
    QStackedWidget *views;
    QToolBar *sideTools;
    CWiringPanel *panel;
    QCheckBox *startsAtUniverse;
    QComboBox *startUniverse;
    CSpinButtonCtrl *stageSpin;
    QAction *addRemoveTool, *undoTool, *redoTool, *selectModeTool, *addRemoveModeTool, *pathTool, *backgroundTool,
        *viewTool;
};
