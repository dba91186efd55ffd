#pragma once

#include "common/widgets/working_copy.h"
#include "tarvik/document/playing/effect_steps.h"
#include "tarvik/effects/effect.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/windows/effects/effect_tools.h"
#include "tarvik/windows/pages/editors/page_editor.h"

class CColorEffectWnd;
class CEffectButtons;
class CEffectToolBar;
class CEffectWnd;
class QScrollArea;

/// Where one effect of the edited scene is changed: the editor of its kind, with the tools above it and the ways out
/// below. It lies over the scene editor, or over the parameters of an effect scene. The effect is a copy in the show's
/// runtime until it is accepted; it follows the selection.
class CEffectsWnd : public CPageEditor {
public:
    /// `existing`: the effect of the scene's current step, or the one of an effect scene if it has that type.
    CEffectsWnd(CScene &scene, EffectType type, bool existing);

    void Opened() override;
    void Closed() override;
    void Tick(int elapsedMs) override;
    void TabChosen(int tab) override;
    bool KeyPressed(int key, bool ctrl) override;
    void ViewsOutdated(Views views) override;
    void PatchChanged() override { UpdateSelection(SelectedMatrix()); }

    /// Before an effect takes the place of what the scene has; else tells the user.
    static bool HasFile(const CEffect &effect, QWidget *parent);

    /// Null when there is nothing to edit: no such effect, or no matrix for it.
    CEffectWnd *Editor() const { return editor; }
    QSize minimumSizeHint() const override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    static CMatrix *SelectedMatrix();
    static CMatrix *MatrixToFill();
    CColorEffectWnd *ColorEditor() const;
    void Connect();

    // Beginning and end
    std::unique_ptr<CEffect> TakeEffectToEdit(bool &isNew);
    void OpenEditor(std::unique_ptr<CEffect> effect, bool isNew);
    void FollowRunningEffect();
    void CloseEditor();
    bool HasFixtures();  // else tells the user
    void Accept(CEffectSteps::Refresh refresh);
    void Cancel();
    void Drop();
    bool Keep();
    bool IsChanged() const;
    void Leave(bool accepted);

    // What it shows
    void UpdateSelection(CMatrix *matrix);
    void UpdateButtons();
    void FillChannelList();
    void MarkChannels();
    void ShowTools();
    void ShowLength(int ms);
    void ArrangeEditor();

    // The tools
    void UseTool(EffectTool tool);
    void ChooseChannel(int index);
    void SetLoopLength(int ms);
    void CopyLive();

    CScene &scene;
    CEffectScene *const effectScene;  // the same, if it is one
    const EffectType type;
    const bool existing;
    int speed;
    int spareHundredths = 0;  // of a millisecond, at that speed
    bool isLeaving = false;
    // What the effect scene had beside its effect.
    std::vector<CEffectScene::ProfileLevels> openingProfileLevels;
    std::vector<Mask::Channel> openingDmxLevels;

    CEffectToolBar *toolBar;
    QScrollArea *area;
    CEffectButtons *buttons;
    CEffectWnd *editor = nullptr;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }, [this] { Drop(); }};
};
