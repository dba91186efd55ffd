/*
 * Keeps the commands that act on everything that plays, and sets or resets the settings of single
 * scenes. The setters mostly store a value that SpeedOf, Holds and other readers combine with the
 * scene's own. Videos have to be told their speed, so a change of speed ends in UpdateVideoSpeeds.
 * Running effect scenes are instances with settings of their own, found by their source, and need
 * each change passed on.
 */
#include "tarvik/document/live_commands.h"

#include <algorithm>
#include <utility>

#include "common/effects/play_speed.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"

namespace {

// HasSettings tests for these same values; a setting added to one belongs in the other too.
void ResetScene(CScene &scene) {
    scene.speed = scene.dimmer = 50;
    scene.phasing = 0;
    scene.paused = scene.blackOut = scene.beamOn = scene.liveColor = false;
}

bool HasSettings(const CScene &scene) {
    return scene.speed != 50 || scene.dimmer != 50 || scene.phasing != 0 || scene.paused || scene.blackOut ||
           scene.beamOn || scene.liveColor;
}

}  // namespace

// --- What they do to a scene that plays

int CLiveCommands::SpeedOf(int sceneSpeed) const {
    // Shifts the scene's speed by how far the common one is from normal. With the common one 10
    // above it, 60 becomes 70 and 95 stops at 100.
    return std::clamp(sceneSpeed + speed - kNormalPlaySpeed, 0, 100);
}

bool CLiveCommands::Holds(const CScenePlayback &scene) const {
    // A scene's own pause holds it in any case. The common pause lets it run only while it fades
    // and has passesPause set.
    return scene.paused || (paused && !(scene.passesPause && scene.IsFadingInOrOut()));
}

void CLiveCommands::UpdateVideoSpeeds() {
    for (const CPageScene *entry : show.Content().playingEntries) {
        if (CMatrixVideoEffect *video = entry->scene->Video()) {
            video->video.SetSpeed(SpeedOf(entry->scene->speed));
        }
    }
}

// --- Setting them

void CLiveCommands::SetSpeed(int value) {
    speed = value;
    UpdateVideoSpeeds();
}

void CLiveCommands::SetDimmer(int value) {
    dimmer = value;
}

void CLiveCommands::SetPhasing(int value) {
    phasing = value;
}

void CLiveCommands::SetPause(bool on) {
    // Scenes playing at this moment lose the flag and are held even in the middle of a fade.
    // Repeating the command while paused leaves the flags alone.
    if (on && !paused) {  // what fades during it comes to its end, or the stage would be dark
        for (const CPageScene *entry : show.Content().playingEntries) {
            entry->scene->passesPause = false;
        }
    }
    paused = on;
}

void CLiveCommands::SetBlackOut(bool on) {
    blackOut = on;
    // Black-out and beam-on exclude each other: switching one on ends the other, switching one off
    // leaves the other as it is.
    beamOn = beamOn && !on;
}

void CLiveCommands::SetBeamOn(bool on) {
    beamOn = on;
    blackOut = blackOut && !on;
}

void CLiveCommands::SetLiveColor(quint8 red, quint8 green, quint8 blue) {
    // White has its own setter, so the present value is carried over.
    liveColor = {red, green, blue, liveColor.white};
    liveColorOn = true;
}

void CLiveCommands::SetLiveWhite(quint8 white) {
    liveColor.white = white;
    liveColorOn = true;
}

void CLiveCommands::SetLiveColorOn(bool on) {
    liveColorOn = on;
}

void CLiveCommands::StoreLiveColor(bool save) {
    if (save) {
        savedColor = liveColor;
        // Remembers whether the colour was on and switches it on in one step. There is one place
        // to store: a second save before the restore replaces the first.
        savedColorOn = std::exchange(liveColorOn, true);
    } else {
        liveColor = savedColor;
        liveColorOn = savedColorOn;
    }
}

void CLiveCommands::SetSaColor(const Rgbw &color) {
    // Leaves liveColorOn as it is, unlike the two setters for the live colour.
    liveColor = color;
    show.edit.UpdateEditLevels(true);
}

void CLiveCommands::SetVolume(int percent) {
    volume = percent;
    show.soundPlayer.SetVolume(percent);
}

// Volume and the live colour itself stay; the colour is only switched off.
void CLiveCommands::ResetLiveCommands() {
    speed = dimmer = 50;
    phasing = 0;
    paused = blackOut = beamOn = liveColorOn = false;
    ShowContent &content = show.Content();
    for (const auto &scene : content.effectScenes) {
        ResetScene(*scene);
    }
    for (const auto &page : content.pages) {
        for (const auto &scene : page->scenes) {
            ResetScene(*scene);
        }
    }
    // Resetting their sources does not reach the running instances, so they are done separately.
    for (const auto &instance : content.runningEffectScenes) {
        ResetScene(*instance);
    }
    // Last, since the loops only change the stored speeds.
    UpdateVideoSpeeds();
}

bool CLiveCommands::HasLiveSettings() const {
    // Asks the scenes alone: a changed common speed or dimmer does not count.
    const auto hasSettings = [](const auto &scene) { return HasSettings(*scene); };
    const ShowContent &content = show.Content();
    return std::any_of(content.effectScenes.begin(), content.effectScenes.end(), hasSettings) ||
           std::any_of(content.pages.begin(), content.pages.end(), [&hasSettings](const auto &page) {
               return std::any_of(page->scenes.begin(), page->scenes.end(), hasSettings);
           });
}

void CLiveCommands::SetScenePause(CScene &scene, bool on) {
    scene.paused = on;
    // For a scene on a page no instance matches, and the line above is all that happens.
    for (const auto &instance : show.Content().runningEffectScenes) {
        if (instance->source == &scene) {
            instance->paused = on;
        }
    }
}

void CLiveCommands::SyncPlayingScene(const CEffectScene &source, bool dimmerOnly) {
    ShowContent &content = show.Content();
    for (const auto &instance : content.runningEffectScenes) {
        if (instance->source != &source) {
            continue;
        }
        // The dimmer travels by itself: a full sync does not carry it, and this one carries
        // nothing else. Pauses go through SetScenePause.
        if (dimmerOnly) {
            instance->dimmer = source.dimmer;
            instance->SettingsChanged();
            continue;
        }
        instance->speed = source.speed;
        instance->phasing = source.phasing;
        instance->blackOut = source.blackOut;
        instance->beamOn = source.beamOn;
    }
    UpdateVideoSpeeds();
}

void CLiveCommands::SetRgbRun(int universe, int start, int count, const Rgbw &color, bool withWhite) {
    ShowContent &content = show.Content();
    if (!content.IsChannel(universe, start)) {
        return;
    }
    const std::array<quint8, 4> levels{color.red, color.green, color.blue, color.white};
    const int size = withWhite ? 4 : 3;
    // Each step writes one group of colours. Without white, start 10 and count 3 fill 10 to 12, 13
    // to 15 and 16 to 18.
    for (int i = 0, address = start; i < count && address + size < kUniverseChannels; ++i, address += size) {
        for (int part = 0; part < size; ++part) {
            show.edit.SetLiveLevel(universe, address + part, levels[size_t(part)]);
        }
    }
    // Without this mark HasLiveLevels would not see the new levels.
    content.universeUsed[size_t(universe)] = 1;
}

void CLiveCommands::SetPhoneLiveLevel(int universe, int address, quint8 level, bool set) {
    ShowContent &content = show.Content();
    if (!content.IsChannel(universe, address)) {
        return;
    }
    if (set) {
        show.edit.SetLiveLevel(universe, address, level);
        content.universeUsed[size_t(universe)] = 1;
    } else {
        // The universe stays marked as used, since other channels in it may still hold levels.
        show.edit.ReleaseLiveLevel(universe, address);
    }
}
