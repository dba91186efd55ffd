#pragma once

#include "sorvane/pages/editors/editor_tab.h"

namespace sorvane {

class CColorViews;
class CTimeEdit;

/// Edits the colour, name and picture of a scene or a trigger, and how long a scene runs.
class CEditSceneTab : public CEditorTab {
    Q_OBJECT

public:
    CEditSceneTab(CRemote &remote, QWidget *parent);
    /// False when it may not be edited, or isn't there.
    bool LoadScene(const ButtonKey &key);

protected:
    bool IsThere() const override { return CEditorTab::IsThere() && PresentButtons().contains(look.key); }
    void Store() override;
    QVariantList Held() const override;

private:
    QWidget *NewColorPanel();
    QWidget *NewTimePanel();

    ButtonCustom look;
    CColorViews *colors;
    std::vector<std::pair<CSwitchIconCtrl *, bool SceneTiming::*>> timingSwitches;
    CTimeEdit *duration;
    CButton *timeButton;
};

}  // namespace sorvane
