#pragma once

#include "common/base/color_math.h"
#include "tarvik/model/forward.h"

class CScenePlayback;

/// The commands that act on all that plays while they are on: speed, dimmer, phasing, pause, black out, beam on, live
/// colour. They lie over what a scene has set for itself, and leave nothing behind in it: time passes in the scenes as
/// SpeedOf and Holds say, and the output lays ApplyLiveLight over their levels.
class CLiveCommands {
public:
    explicit CLiveCommands(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CLiveCommands)

    int speed = 50, dimmer = 50;  // 0 to 100, 50 changes nothing
    int phasing = 0;              // 0 to 100
    bool paused = false, blackOut = false, beamOn = false;
    bool liveColorOn = false;
    Rgbw liveColor;
    int volume = 100;  // percent

    void SetSpeed(int speed);
    void SetDimmer(int dimmer);
    void SetPhasing(int phasing);
    void SetPause(bool on);
    void SetBlackOut(bool on);  // ends beam on
    void SetBeamOn(bool on);    // ends black out
    void SetLiveColor(quint8 red, quint8 green, quint8 blue);
    void SetLiveWhite(quint8 white);
    void SetLiveColorOn(bool on);
    void StoreLiveColor(bool save);  // keeps it and switches it on, or brings it back
    void SetSaColor(const Rgbw &color);
    void SetVolume(int percent);

    int SpeedOf(int sceneSpeed) const;              // both together, 0 to 100
    bool Holds(const CScenePlayback &scene) const;  // by its own pause or that of the desk
    void UpdateVideoSpeeds();                       // after the speed of a scene changed

    void ResetLiveCommands();      // those of the scenes too
    bool HasLiveSettings() const;  // a scene has some that aren't the default

    /// One scene, with all that plays of it when it is an effect scene.
    void SetScenePause(CScene &scene, bool on);
    /// Copies the live settings of an effect scene into its running instances. Not its pause: some may have halted by
    /// themselves, or fade out.
    void SyncPlayingScene(const CEffectScene &source, bool dimmerOnly);

    /// One colour over a run of channels, as live levels.
    void SetRgbRun(int universe, int start, int count, const Rgbw &color, bool withWhite);
    void SetPhoneLiveLevel(int universe, int address, quint8 level, bool set);

private:
    CShow &show;
    Rgbw savedColor;
    bool savedColorOn = false;
};
