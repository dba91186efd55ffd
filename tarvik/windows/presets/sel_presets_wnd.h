#pragma once

#include "tarvik/windows/presets/preset_columns.h"
#include "tarvik/windows/presets/preset_ctrl.h"

class CColorPresetCtrl;
struct SelectionInfo;

/// The preset controls for one set of profiles: colours, then positions, then all other channels. They act on whatever
/// is selected, so the window may only be shown for fixtures of these profiles.
class CSelPresetsWnd : public CPresetColumns {
    Q_OBJECT

public:
    /// The selection must not be empty.
    CSelPresetsWnd(const SelectionInfo &selection, QWidget *parent);

    const QVector<CFixtureProfileData *> &Profiles() const { return profiles; }
    /// Without those of master heads.
    const QVector<CColorPresetCtrl *> &ColorControls() const { return colorControls; }

    void LoadLevels();
    void FollowLight();  ///< that a scene plays, where nothing is held
    void UpdateEditStates();

signals:
    void mergeChannels(int channelType, bool merge);

private:
    void CreateColorControls(const SelectionInfo &selection, Heads heads);
    void CreatePanTiltControls(const SelectionInfo &selection, Heads heads);
    void Add(CPresetCtrl *control);
    static void StepEach(CPresetCtrl &control, const std::function<void()> &step);

    const QVector<CFixtureProfileData *> profiles;
    QVector<CColorPresetCtrl *> colorControls;
    bool wasPlayed = false;  // a scene lit the first fixture in the last tick
};
