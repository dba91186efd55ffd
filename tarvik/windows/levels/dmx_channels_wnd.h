#pragma once

#include <QWidget>
#include <vector>

#include "tarvik/model/forward.h"
#include "tarvik/windows/levels_window.h"

class CDmxSliderCtrl;

/// The faders of a page of channels, in a row that its parent scrolls. A fader is made when it first comes into sight.
class CDmxChannelsWnd : public QWidget {
public:
    explicit CDmxChannelsWnd(QWidget *parent = nullptr);

    void SetUniverse(int newUniverse);
    void SetChannels(int firstChannel, int channelCount);
    /// Null while it hasn't been in sight.
    CDmxSliderCtrl *Fader(int address) const;

    /// The faders show what the show has now. Controllers hear of every level on the page that changed.
    void Refresh();

    QVector<EffectChannels> driven;

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Rebind();
    void PlaceFaders();

    int universe = 0, first = 0;
    std::vector<CDmxSliderCtrl *> faders;  // one place for each channel of the page
    Levels reported{};
};
