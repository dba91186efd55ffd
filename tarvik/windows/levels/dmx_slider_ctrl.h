#pragma once

#include <QWidget>

#include "tarvik/model/forward.h"
#include "tarvik/windows/levels_window.h"

class CDmxSlider;
class CEditedLevels;
class CPresetModeCtrl;
class CPresetPreview;
class CSliderTriggerCtrl;
class CTriggerSet;
class QLabel;
class CLiveNumberBox;

/// The fader of one DMX channel, with its name, its level as a number, and what that level means. It looks its fixture
/// up whenever it needs it, so the patch may change under it.
class CDmxSliderCtrl : public QWidget {
public:
    static constexpr int kWidth = 44;

    /// Neighbouring fixtures take turns.
    enum class Ground { Unpatched, Fixture, OtherFixture };

    CDmxSliderCtrl(int universe, int address, QWidget *parent);

    void SetChannel(int newUniverse, int newAddress);
    int Address() const { return address; }
    /// Shows the channel as it is now; paints only what changed. The triggers may be null.
    void Refresh(const CEditedLevels &edited, const QVector<EffectChannels> &driven, const CTriggerSet *triggers,
                 Ground newGround);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    CFixture *Fixture() const;
    const CProfileChannel *Channel() const;  // null where nothing is patched

    void ShowLevel(int level);
    void ShowPreview();
    void ApplyLevel(int level);
    void OnModeChanged(bool on);
    void OfferPresets();

    int universe, address;
    Ground ground = Ground::Unpatched;

    QLabel *title;
    CLiveNumberBox *spinBox;
    CPresetPreview *preview;
    CDmxSlider *slider;
    CSliderTriggerCtrl *triggerButton;
    CPresetModeCtrl *mode;
};
