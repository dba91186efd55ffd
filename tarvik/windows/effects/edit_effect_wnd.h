#pragma once

#include "common/widgets/working_copy.h"
#include "tarvik/document/playing/effect_steps.h"
#include "tarvik/effects/effect.h"
#include "tarvik/windows/pages/editors/page_editor.h"

class CDmxOutputButton;
class CEffectButtons;
class CEffectKindList;
class CEffectProperties;

/// The editor of an effect scene: its settings, and the kinds of effect that it can get. The effect itself is behind
/// the second tab, in a CEffectsWnd that lies over this one; a scene that has an effect opens there.
class CEditEffectWnd : public CPageEditor {
public:
    enum TabIndex { kParametersTab, kEffectTab };
    static QVector<Tab> Tabs(bool withEffect);

    explicit CEditEffectWnd(CEffectScene &scene);

    void Opened() override;
    void Uncovered(bool accepted) override;
    void Closed() override { isLeaving = true; }
    void Tick(int elapsedMs) override;
    void TabChosen(int tab) override;
    bool KeyPressed(int key, bool ctrl) override;
    void KeepEdits() override;
    void ViewsOutdated(Views views) override;

private:
    QWidget *NewTitleBar();
    void UpdateButtons();
    void SelectEffect(EffectType type);
    void Accept(CEffectSteps::Refresh refresh);
    bool Keep();
    void Cancel();
    void Drop();
    bool IsChanged() const;

    CEffectScene &scene;
    EffectType lastType = EffectType::None;  // that the second tab showed
    bool isLeaving = false;

    CDmxOutputButton *dmxOutput;
    CEffectProperties *properties;
    CEffectKindList *kinds;
    CEffectButtons *buttons;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }, [this] { Drop(); }};
};
