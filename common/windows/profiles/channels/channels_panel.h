#pragma once

#include <QWidget>

#include "common/windows/profiles/profile_host.h"

class CChannelsList;
class QSpinBox;
class QToolBar;

/// The lower half of a profile editor: the palette of types, the strip of channels, and the commands for them.
class CChannelsPanel : public QWidget {
public:
    CChannelsPanel(CProfileHost &host, QWidget *parent);

    CProfileChannelsWnd &Strip() const { return *strip; }

private:
    void AddActions();
    void UpdateActions();
    void ShowMenu(const QPoint &onScreen);

    ChannelsLook look;
    CChannelsList *types;
    QSpinBox *countBox;
    QToolBar *toolBar;
    CProfileChannelsWnd *strip;
    std::array<QAction *, ChannelsLook::kCommands> commands{};
};
