#pragma once

#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class CPresetEditor;
class CStepsWnd;
class QBoxLayout;

/// The editor of a step effect: its steps or, in their place, the curve or movement that makes a group of them. Ok and
/// Cancel end that one first.
class CStepEffectWnd : public CEffectWnd {
public:
    CStepEffectWnd(const CEffect *source, QWidget *parent);

    void Ok() override;
    void Cancel() override;
    bool HasInnerEditor() const override { return subEditor; }
    void Complete() override;
    bool IsChanged() const override;
    void Restart() override;
    void FollowLayout(const LayoutChange &change) override;
    void Tick(int elapsedMs) override;

protected:
    void RenderPreview() override;
    void OnLeave(bool keep) override;

private:
    /// row: of the group that it is to replace, or -1.
    void ShowSubEditor(std::unique_ptr<CPresetEffect> preset, int row);
    void ChooseAreasOf(const CPresetEffect &preset);
    void ChooseSelectionFromBefore();
    void ApplySubEditor();
    void CloseSubEditor();
    QByteArray PresetText() const;

    CStepEffect &effect = Working<CStepEffect>();
    CStepsWnd *steps;
    CPresetEditor *subEditor = nullptr;
    int editedRow = -1;
    CMatrixSelection *chosenBefore = nullptr;  // comes back when the inner editor ends; only compared, it may be gone
    CMatrixSelection workBefore, editedAreas;
    QByteArray presetBefore;
    QBoxLayout *content;
};
