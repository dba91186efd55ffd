#include "tarvik/document/live_commands.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"

namespace {

void SetSceneSpeed(CScene &scene, int speed) {
    scene.speed = speed;
    if (CMatrixVideoEffect *video = scene.Video()) {
        video->video.SetSpeed(speed);
    }
}

void ResetScene(CScene &scene) {
    SetSceneSpeed(scene, 50);
    scene.dimmer = 50;
    scene.phasing = 0;
    scene.paused = scene.blackOut = scene.beamOn = scene.liveColor = false;
}

bool HasSettings(const CScene &scene) {
    return scene.speed != 50 || scene.dimmer != 50 || scene.phasing != 0 || scene.paused || scene.blackOut ||
           scene.beamOn || scene.liveColor;
}

}  // namespace

void CLiveCommands::ForEachPlaying(const std::function<void(CScene &)> &change) {
    for (const CPageScene *entry : show.Content().playingEntries) {
        change(*entry->scene);
    }
}

void CLiveCommands::SetSpeed(int value) {
    speed = value;
    ForEachPlaying([value](CScene &scene) { SetSceneSpeed(scene, value); });
}

void CLiveCommands::SetDimmer(int value) {
    dimmer = value;
    for (const CPageScene *entry : show.Content().playingEntries) {
        entry->scene->dimmer = value;
        entry->page->RefreshSceneLevels(*entry->scene);
    }
}

void CLiveCommands::SetPhasing(int value) {
    phasing = value;
    ForEachPlaying([value](CScene &scene) { scene.phasing = value; });
}

void CLiveCommands::SetPause(bool on) {
    paused = on;
    ForEachPlaying([on](CScene &scene) { scene.paused = on; });
}

void CLiveCommands::SetBlackOut(bool on) {
    blackOut = on;
    beamOn = beamOn && !on;
    ForEachPlaying([on](CScene &scene) {
        scene.blackOut = on;
        scene.beamOn = scene.beamOn && !on;
    });
}

void CLiveCommands::SetBeamOn(bool on) {
    beamOn = on;
    blackOut = blackOut && !on;
    ForEachPlaying([on](CScene &scene) {
        scene.beamOn = on;
        scene.blackOut = scene.blackOut && !on;
    });
}

void CLiveCommands::SetLiveColor(quint8 red, quint8 green, quint8 blue) {
    ApplyLiveColor({red, green, blue, liveColor.white});
}

void CLiveCommands::SetLiveWhite(quint8 white) {
    ApplyLiveColor({liveColor.red, liveColor.green, liveColor.blue, white});
}

void CLiveCommands::ApplyLiveColor(const Rgbw &color) {
    liveColor = color;
    ForEachPlaying([&color](CScene &scene) { scene.color = color; });
    SetLiveColorOn(true);
}

void CLiveCommands::SetLiveColorOn(bool on) {
    liveColorOn = on;
    ForEachPlaying([on](CScene &scene) { scene.liveColor = on; });
}

void CLiveCommands::StoreLiveColor(bool save) {
    if (save) {
        savedColor = liveColor;
        savedColorOn = liveColorOn;
        SetLiveColorOn(true);
    } else {
        liveColor = savedColor;
        ForEachPlaying([this](CScene &scene) { scene.color = savedColor; });
        SetLiveColorOn(savedColorOn);
    }
}

void CLiveCommands::SetSaColor(const Rgbw &color) {
    liveColor = color;
    ForEachPlaying([&color](CScene &scene) { scene.color = color; });
    show.edit.UpdateEditLevels(true);
}

void CLiveCommands::SetVolume(int percent) {
    volume = percent;
    show.soundPlayer.SetVolume(percent);
}

void CLiveCommands::ResetLiveCommands() {
    speed = dimmer = 50;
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
    ForEachPlaying(ResetScene);
}

bool CLiveCommands::HasLiveSettings() const {
    const auto hasSettings = [](const auto &scene) { return HasSettings(*scene); };
    const ShowContent &content = show.Content();
    return std::any_of(content.effectScenes.begin(), content.effectScenes.end(), hasSettings) ||
           std::any_of(content.pages.begin(), content.pages.end(), [&hasSettings](const auto &page) {
               return std::any_of(page->scenes.begin(), page->scenes.end(), hasSettings);
           });
}

void CLiveCommands::SyncPlayingScene(const CEffectScene &source, bool dimmerOnly) {
    ShowContent &content = show.Content();
    for (const auto &instance : content.runningEffectScenes) {
        if (instance->source != &source) {
            continue;
        }
        if (dimmerOnly) {
            instance->dimmer = source.dimmer;
            content.playingPage->RefreshSceneLevels(*instance);
            continue;
        }
        SetSceneSpeed(*instance, source.speed);
        instance->phasing = source.phasing;
        instance->paused = source.paused;
        instance->blackOut = source.blackOut;
        instance->beamOn = source.beamOn;
    }
}

void CLiveCommands::SetRgbRun(int universe, int start, int count, const Rgbw &color, bool withWhite) {
    ShowContent &content = show.Content();
    if (!content.IsChannel(universe, start)) {
        return;
    }
    const std::array<quint8, 4> levels{color.red, color.green, color.blue, color.white};
    const int size = withWhite ? 4 : 3;
    for (int i = 0, address = start; i < count && address + size < kUniverseChannels; ++i, address += size) {
        for (int part = 0; part < size; ++part) {
            show.edit.SetLiveLevel(universe, address + part, levels[size_t(part)]);
        }
    }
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
        show.edit.ReleaseLiveLevel(universe, address);
    }
}
