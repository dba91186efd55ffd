#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

class CButton;
class CPageTitle;
class CSliderCtrl;

/// Four pages of up to five faders that the user makes himself, each for any set of channels.
class CCustomChannelsTab : public QWidget {
    Q_OBJECT

public:
    CCustomChannelsTab(CRemote &remote, QWidget *parent);

    /// Leaves no fader selected.
    void ShowPage(int newPage);

signals:
    void editPage(int page);
    void editChannel(int page, int slot);

protected:
    void showEvent(QShowEvent *event) override;

private:
    struct Strip {
        QWidget *panel;
        CSliderCtrl *fader;
        CButton *stateButton;
    };

    CButton *NewPageButton(int index);
    QWidget *NewStrip(int slot);
    CustomChannel &Record(int slot) { return remote.store.customChannels[size_t(page)][size_t(slot)]; }
    void AddChannel();
    void RemoveChannel();
    void Select(int slot);
    void Refresh();
    void FollowLevels();

    CRemote &remote;
    std::vector<CButton *> pageButtons;
    std::vector<Strip> strips;
    CPageTitle *title;
    QWidget *hint;
    int page = 0, selected = -1;
};

}  // namespace sorvane
