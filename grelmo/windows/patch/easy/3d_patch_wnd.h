#pragma once

#include "grelmo/patch/address_range.h"
#include "grelmo/windows/patch/patch_page.h"

class C3DMatrixView;
class CWiringPanel;
class QCheckBox;

/// The page "Easy": a full grid, flat or of several stages, that is wired by rule.
class C3DPatchWnd : public CPatchPage {
public:
    /// offersVolume: a single stage of fixtures with several beams may become a volume, with a layer for each beam.
    C3DPatchWnd(const PixelProfile &profile, const Wiring &wiring, bool offersVolume, CTestOutput &output);

    CellCount Size() const override { return {wiring.columns, wiring.rows, wiring.stages}; }
    void SetSize(CellCount size) override;
    void EndTests() override;
    void ShowHighlights() override;
    CMatrixLayout Draft() const override;
    std::optional<CMatrixLayout> MakeResult(bool isVolumeProject) override;

private:
    bool TakeProfile(const PixelProfile &newProfile) override;
    void TakeStart() override;
    void Find(int channel) override;
    int CountTestSteps() override;
    void ShowTestStep(int step) override;
    void ShowTesting(bool on) override;

    void ConnectPanel();
    void Rewire();

    Wiring wiring;
    AddressRange range;  // goes into the wiring
    const bool offersVolume;
    int beams;
    C3DMatrixView *view;
    CWiringPanel *panel;
    QCheckBox *asVolume;
    QAction *pathTool;
};
