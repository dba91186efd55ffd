#pragma once

#include "sorvane/pages/editors/editor_tab.h"

namespace sorvane {

class CChannelsWnd;
class CValueEdit;

/// Edits a custom fader: its range, its channels, its name and its icon.
class CEditChannelTab : public CEditorTab {
    Q_OBJECT

public:
    CEditChannelTab(CRemote &remote, QWidget *parent);
    void LoadChannel(int page, int slot);

protected:
    /// Faders belong to no peer.
    bool IsThere() const override { return true; }
    void Store() override;
    QVariantList Held() const override;

private:
    CustomChannel *fader = nullptr;  ///< in the store
    CValueEdit *minimum, *maximum;
    CChannelsWnd *picker;
};

}  // namespace sorvane
