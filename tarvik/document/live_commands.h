#pragma once

#include <functional>

#include "common/base/color_math.h"
#include "tarvik/model/forward.h"

/// The commands that act on all that plays: speed, dimmer, phasing, pause, black out, beam on, live colour. The values
/// are for the windows to read; the functions change them and every playing scene.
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

    void ResetLiveCommands();
    bool HasLiveSettings() const;  // a scene has some that aren't the default

    /// Copies the live settings of an effect scene into its running instances.
    void SyncPlayingScene(const CEffectScene &source, bool dimmerOnly);

    /// One colour over a run of channels, as live levels.
    void SetRgbRun(int universe, int start, int count, const Rgbw &color, bool withWhite);
    void SetPhoneLiveLevel(int universe, int address, quint8 level, bool set);

private:
    void ForEachPlaying(const std::function<void(CScene &)> &change);
    void ApplyLiveColor(const Rgbw &color);

    CShow &show;
    Rgbw savedColor;
    bool savedColorOn = false;
};
