/*
 * Writes and reads the show's effect scenes: attributes and the start trigger on the scene's own
 * element, and below it the slider's triggers, the effect with its static levels, and the fixtures
 * of instances that are still playing. Both directions walk the same nesting with one shared file
 * cursor, so a helper that goes down either comes back up or is followed by GoTo. Reading puts a
 * scene into the list first, then gives it its effect, and only then reads what depends on that
 * effect. Playing instances aren't started here but queued in content.restartScenes.
 */
#include "tarvik/document/sections/scenes/effect_scenes_section.h"

#include <algorithm>

#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/sections/masks_section.h"
#include "tarvik/document/sections/scenes/effect_steps_section.h"
#include "tarvik/document/sections/scenes/scene_attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/pages/page.h"

namespace {

/// The slider's triggers have an element of their own: the scene's triggers bear the same attribute names.
constexpr char kLevelTriggers[] = "VNLevelTrigger";

// One list of names serves both directions: the writer passes a const scene, the reader a mutable
// one, and Scene is deduced to fit. Renaming an attribute here changes writing and reading
// together, so files stored before would no longer match.
template <class Io, class Scene>
void ForAttributes(const Io &io, Scene &scene) {
    io("VNName", scene.name);
    io.Time("VNFadeIn", scene.fadeIn);
    io.Time("VNFadeOut", scene.fadeOut);
    io("VNLoop", scene.loops);
    io("VNPriority", scene.priority);
    ForPlace(io, scene.button);
    io("VNButtonSize", scene.button.size);
    ForLiveSettings(io, scene);
}

// --- Levels that lie over the effect's steps

void WriteStaticLevels(CTarvikFile &file, const CEffectScene &scene) {
    // A scene without such levels gets no element, and ReadStaticLevels takes the missing element
    // for none.
    if (scene.dmxLevels.empty() && scene.profileLevels.empty()) {
        return;
    }
    // Adding an element moves the cursor onto it, so `all` is kept as the parent for the profile
    // entries further down.
    const ElementRef all = file.AddElement("VNStaticELevels");
    file.WriteInt("VNENumber", int(scene.profileLevels.size()));
    if (!scene.dmxLevels.empty()) {
        file.AddElement("VNStaticEChannels");
        file.WriteInt("VNENumber", int(scene.dmxLevels.size()));
        WriteChannels(file, "VNStaticEChan", scene.dmxLevels);
    }
    for (const CEffectScene::ProfileLevels &entry : scene.profileLevels) {
        file.AddElement(all, "VNStaticELevel");
        file.WriteString("VNProfile", entry.profile);
        file.WriteInt("VNMode", entry.mode);
        // An entry without levels is stored as profile and mode alone. ReadProfileLevels finds no
        // VNStaticEChannels in it and drops it, so such an entry doesn't survive a save and load.
        if (entry.levels.empty()) {
            continue;
        }
        const ElementRef channels = file.AddElement("VNStaticEChannels");
        file.WriteInt("VNENumber", int(entry.levels.size()));
        for (const CEffectScene::ProfileLevels::Level &level : entry.levels) {
            file.AddElement(channels, "VNStaticEChan");
            file.WriteInt("VNChannel", level.channel);
            file.WriteInt("VNLevel", level.level);
        }
    }
}

void ReadProfileLevels(CTarvikFile &file, CEffectScene &scene) {
    CEffectScene::ProfileLevels entry;
    // A failed selection leaves the cursor where it was, so this early return needs no step back;
    // the caller leaves VNStaticELevel in either case.
    if (!file.ReadString("VNProfile", entry.profile) || !file.ReadInt("VNMode", entry.mode) ||
        !file.SelectElement("VNStaticEChannels")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNStaticEChan", i); ++i) {
        CEffectScene::ProfileLevels::Level level;
        // Channels count from 0 within the universe: 0 and kUniverseChannels - 1 are kept, -1 and
        // kUniverseChannels are skipped. A bad level costs only itself, not the rest of the entry.
        if (file.ReadInt("VNChannel", level.channel) && file.ReadByte("VNLevel", level.level) && level.channel >= 0 &&
            level.channel < kUniverseChannels) {
            entry.levels.push_back(level);
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
    scene.profileLevels.push_back(entry);
}

void ReadStaticLevels(CTarvikFile &file, CEffectScene &scene, const ShowContent &content) {
    if (!file.SelectElement("VNStaticELevels")) {
        return;
    }
    if (file.SelectElement("VNStaticEChannels")) {
        ReadChannels(file, "VNStaticEChan", scene.dmxLevels, content);
        file.SelectElement("..");
    }
    for (int i = 0; file.SelectElement("VNStaticELevel", i); ++i) {
        ReadProfileLevels(file, scene);
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

// --- What of it plays

void WritePlayingEffects(CTarvikFile &file, const CEffectScene &scene, const ShowContent &content,
                         const std::function<void()> &breathe) {
    // They may end while they are written.
    std::vector<std::pair<int, std::unique_ptr<CEffect>>> playing;
    // Clones are collected before the first element is written, because WriteEffectFixtures calls
    // breathe() and the list of running scenes may change meanwhile. An instance without an entry
    // on the playing page gets order 0.
    for (const auto &instance : content.runningEffectScenes) {
        if (instance->source == &scene && instance->FirstEffect() && content.playingPage->GoesOn(*instance)) {
            const CPageScene *entry = content.playingPage->FindEntry(instance.get());
            playing.emplace_back(entry ? entry->start : 0, CloneEffect(instance->FirstEffect()));
        }
    }
    if (playing.empty()) {
        return;
    }
    const ElementRef sceneElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNPlayingEffects");
    for (const auto &[order, effect] : playing) {
        file.AddElement(list, "VNPlayingEffect");
        file.WriteInt("VNPlayingOrder", order);
        WriteEffectFixtures(file, *effect, breathe);
    }
    file.GoTo(sceneElement);
}

// Each saved instance becomes a clone of the scene's effect with fixtures of its own. Two
// VNPlayingEffect elements with orders 3 and 7 give two SavedPlay entries that point to the same
// scene but own separate selections. Without an effect in the scene there is nothing to clone, so
// nothing is queued.
void ReadPlayingEffects(CTarvikFile &file, CEffectScene &scene, ShowContent &content, const CFixtureIds &fixtures) {
    if (!scene.FirstEffect() || !file.SelectElement("VNPlayingEffects")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNPlayingEffect", i); ++i) {
        std::unique_ptr<CEffect> selection = CloneEffect(scene.FirstEffect());
        ReadEffectFixtures(file, *selection, content, fixtures);
        SavedPlay &play = content.restartScenes.emplace_back();
        play.scene = &scene;
        play.selection = std::move(selection);
        file.ReadInt("VNPlayingOrder", play.order);
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void WriteEffectScene(CTarvikFile &file, const CEffectScene &scene, const ShowContent &content,
                      const std::function<void()> &breathe) {
    // The place to return to between the parts. The static levels go below the effect's element,
    // not below this one, since ReadEffectScene looks for them there.
    const ElementRef element = file.CurrentElement();
    ForAttributes(AttributeWriter{file}, scene);
    scene.triggers[CScene::StartTrigger].Save(file);
    file.WriteBool("VNPlayInCurPage", scene.playInCurPage);
    if (scene.IsPresetEffect()) {
        file.AddElement(element, kLevelTriggers);
        scene.levelTriggers.Save(file);
        file.GoTo(element);
    }
    if (const CEffect *effect = scene.FirstEffect()) {
        file.AddEffect(effect->Type());
        effect->WriteXml(file);
        file.SelectEffect();
        WriteStaticLevels(file, scene);
        file.GoTo(element);
    }
    WritePlayingEffects(file, scene, content, breathe);
}

// Without an element of its own the cursor is still on the scene, so Load takes the same
// attributes that the start trigger was loaded from.
void ReadLevelTriggers(CTarvikFile &file, CEffectScene &scene) {
    if (file.SelectElement(kLevelTriggers)) {
        scene.levelTriggers.Load(file);
        file.SelectElement("..");
    } else if (scene.IsPresetEffect()) {
        scene.levelTriggers.Load(file);  // older files mix both
    }
}

void ReadEffectScene(CTarvikFile &file, CEffectScene &scene, ShowContent &content, const CFixtureIds &fixtures) {
    const ElementRef element = file.CurrentElement();
    ForAttributes(AttributeReader{file}, scene);
    scene.triggers[CScene::StartTrigger].Load(file);
    file.ReadBool("VNPlayInCurPage", scene.playInCurPage);
    // ReadEffect ends on VNEffect when it returns an effect, which is where the static levels lie;
    // on null the cursor hasn't moved. The effect has to be in the scene before ReadPlayingEffects
    // runs, which clones it.
    if (std::unique_ptr<CEffect> effect = ReadEffect(file)) {
        scene.effects.Append(std::move(effect));
        ReadStaticLevels(file, scene, content);
        file.GoTo(element);
    }
    ReadLevelTriggers(file, scene);
    ReadPlayingEffects(file, scene, content, fixtures);
}

}  // namespace

void WriteEffectScenes(CTarvikFile &file, const ShowContent &content, const std::function<void()> &breathe) {
    if (content.effectScenes.IsEmpty()) {
        return;
    }
    file.AddSection("VNEffScenes");
    // The count is for information: ReadEffectScenes doesn't use it but goes on until it finds no
    // further VNEffScene.
    file.WriteInt("VNNumber", content.effectScenes.Count());
    const ElementRef scenes = file.CurrentElement();
    for (int i = 0; i < content.effectScenes.Count(); ++i) {
        file.AddElement(scenes, "VNEffScene");
        WriteEffectScene(file, *content.effectScenes.At(i), content, breathe);
    }
}

void ReadEffectScenes(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNEffScenes")) {
        return;
    }
    // One id lookup serves the whole section. It is built from the fixtures that the show has at
    // this moment.
    const CFixtureIds fixtures(content.allFixturesGroup->fixtures);
    for (int i = 0; file.SelectElement("VNEffScene", i); ++i) {
        CEffectScene &scene = *content.effectScenes.Append(std::make_unique<CEffectScene>(QString()));
        ReadEffectScene(file, scene, content, fixtures);
        file.SelectElement("..");
    }
}
