#pragma once

#include "sorvane/pages/editors/editor_tab.h"

namespace sorvane {

class CScenesList;

/// Edits the look of a zone and which of its scenes are shown, or the name and icon of a page of custom faders.
class CEditZoneTab : public CEditorTab {
    Q_OBJECT

public:
    CEditZoneTab(CRemote &remote, QWidget *parent);

    // False when it may not be edited.
    bool LoadZone(int zone);
    bool LoadChannelPage(int page);

protected:
    bool IsThere() const override;
    void Store() override;
    QVariantList Held() const override;

private:
    void Load(int newNumber, bool asZone, const ZoneCustom &look);

    CScenesList *scenes;
    std::array<CButton *, 2> panelButtons;
    int number = 0;
    bool isZone = true;
};

}  // namespace sorvane
