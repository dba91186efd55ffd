#pragma once

#include <QWidget>

#include "tarvik/widgets/panels/pane_veil.h"
#include "tarvik/windows/levels_window.h"

class CDmxChannelsWnd;

/// The tool with a fader for each DMX channel, a page of one universe at a time. While it is shown, the faders look at
/// the show in every tick.
class CCursorsWnd : public QWidget, public CLevelsWindow {
    Q_OBJECT

public:
    explicit CCursorsWnd(QWidget *parent = nullptr);

    CDmxChannelsWnd &Channels() const { return *channels; }

    bool IsShown() const override { return isVisible(); }
    void SetEditable(bool on) override { EnablePane(*this, on); }
    void ShowEffectChannels(const EffectChannels &driven) override;
    void ClearEffectChannels() override;

    void TimerTick(int elapsedMs) override;
    void EditModeChanged(bool on) override;

signals:
    /// The title of the universe selector was pressed.
    void optionsWanted();

private:
    CDmxChannelsWnd *channels;
};
