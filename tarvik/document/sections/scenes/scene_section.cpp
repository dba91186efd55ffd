/*
 * Writes and reads a scene without its steps: settings, triggers, masks, whether it plays, and its
 * active channels. The settings are attributes of the scene's element, handled by one function for
 * both directions, while live triggers and channel marks have elements below it. Reading takes the
 * current attributes first and then fills in jump and release from their older forms where the
 * newer ones are missing. The helpers put the cursor back on the scene's element, because the
 * caller goes on there with the steps.
 */
#include "tarvik/document/sections/scenes/scene_section.h"

#include "common/base/password.h"
#include "tarvik/document/sections/scenes/scene_attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/pages/page.h"

namespace {

// Ties the name of an element to the trigger it holds. Writing and reading both run over the table
// below, so a new live trigger needs one more row there and nothing else in this code.
struct LiveTrigger {
    const char *element;
    CScene::Trigger trigger;
};
constexpr LiveTrigger kLiveTriggers[] = {
    {"VNLTPause", CScene::PauseTrigger},       {"VNLTBeamOn", CScene::BeamOnTrigger},
    {"VNLTBlackOut", CScene::BlackOutTrigger}, {"VNLTSpeed", CScene::SpeedTrigger},
    {"VNLTDimmer", CScene::DimmerTrigger},     {"VNLTPhasing", CScene::PhasingTrigger},
};
constexpr char kLiveTriggersElement[] = "VNLiveTiggers";  // spelled so in all stored files

template <class Io, class Scene>
void ForAttributes(const Io &io, Scene &scene) {
    io("VNSAIndex", scene.standAloneIndex, -1);
    io("VNMemory", scene.memory);
    io.Time("VNFadeIn", scene.fadeIn);
    io.Time("VNFadeOut", scene.fadeOut);
    io("VNFadeInList", scene.inFadeInList);
    io("VNFadeOutList", scene.inFadeOutList);
    io("VNFadeInId", scene.fadeInId, -1);
    io("VNFadeOutId", scene.fadeOutId, -1);
    io("VNCheckInList", scene.checkedIn);
    io("VNCheckOutList", scene.checkedOut);
    io.Time("VNFadeInDelay", scene.fadeInDelay);
    io.Time("VNFadeOutDelay", scene.fadeOutDelay);
    io.Time("VNCustomFadeIn", scene.customFadeIn);
    io.Time("VNCustomFadeOut", scene.customFadeOut);
    io("VNDynamicFadeIn", scene.dynamicFadeIn);
    io("VNDynamicFadeOut", scene.dynamicFadeOut);
    io("VNLoop", scene.loops);
    io("VNJumpMode", scene.jumpMode, Jump::Target);
    // The target is written only when it is used, but reading tries it regardless of the mode:
    // older files have no VNJumpMode, and ReadOldJumpAndRelease derives the mode from the target
    // read here.
    if (Io::kReads || scene.jumpMode == Jump::Target) {
        io("VNJump", scene.jump, -1);
    }
    io("VNPriority", scene.priority);
    io("VNRelease", scene.release, Release::List);
    // The mode has been handled just before, so on writing the list is stored only for a scene
    // that releases by list.
    if (Io::kReads || scene.release == Release::List) {
        io("VNReleaseList", scene.releaseListText);
    }
    io("VNBeatMode", scene.beatMode, BeatMode::Toggle);
    ForPlace(io, scene.button);
    io("VNButtonSize", scene.button.size);
    ForLook(io, scene.button);
    io("VNPlaySound", scene.playSound);
    // Passes playSound along, which therefore has to be read first.
    io.Media("VNSound", scene.soundFile, scene.playSound);
    ForLiveSettings(io, scene);
}

// Must run after ForAttributes, as it relies on scene.jump. In an older file a jump of 4 gives
// Jump::Target even if VNAutoJump is set as well; with a jump below 0, VNAutoJump alone gives
// Jump::NextScene, and without it the mode stays as it is.
void ReadOldJumpAndRelease(const CTarvikFile &file, CScene &scene) {
    if (!file.HasAttribute("VNJumpMode")) {
        bool next = false;
        file.ReadBool("VNAutoJump", next);
        if (scene.jump >= 0) {
            scene.jumpMode = Jump::Target;
        } else if (next) {
            scene.jumpMode = Jump::NextScene;
        }
    }
    int mode = 0;
    if (!file.HasAttribute("VNRelease") && file.ReadInt("VNReleaseMode", mode)) {
        // The older numbers lie one higher: 2 becomes Release(1) and 5 becomes Release(4).
        // Anything else, such as 0, 1 or 6, means Nothing. If VNReleaseMode is missing too, the
        // release stays untouched.
        scene.release = mode >= 2 && mode <= 5 ? Release(mode - 1) : Release::Nothing;
    }
}

// Takes the set by value, so what is cleared below is cleared in a copy and the scene keeps its
// triggers.
bool HoldsAnything(CTriggerSet triggers) {
    if (triggers.valueTrigger) {  // no slider moves by a text or an interface's button, and neither is stored
        triggers.rs232In.clear();
        triggers.rs232Out.clear();
        triggers.saTrigger = {};
    }
    return triggers.HasTrigger() || triggers.HasMidiOutput() || !triggers.rs232Out.isEmpty();
}

void WriteLiveTriggers(CTarvikFile &file, const CScene &scene) {
    const ElementRef sceneElement = file.CurrentElement();
    ElementRef list;
    for (const LiveTrigger &live : kLiveTriggers) {
        const CTriggerSet &triggers = scene.triggers[live.trigger];
        if (!HoldsAnything(triggers)) {
            continue;
        }
        // The list is created with the first trigger worth storing, so a scene without live
        // triggers gets no empty element.
        if (!list) {
            list = file.AddElement(sceneElement, kLiveTriggersElement);
        }
        file.AddElement(list, live.element);
        triggers.Save(file);
    }
    file.GoTo(sceneElement);
}

void ReadLiveTriggers(CTarvikFile &file, CScene &scene) {
    if (!file.SelectElement(kLiveTriggersElement)) {
        return;
    }
    for (const LiveTrigger &live : kLiveTriggers) {
        // Found by name, so their order in the file doesn't matter. A missing one leaves the
        // trigger as it is, and the cursor hasn't moved, so no step back is needed.
        if (!file.SelectElement(live.element)) {
            continue;
        }
        scene.triggers[live.trigger].Load(file);
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void WriteMaskList(CTarvikFile &file, const CScene &scene, const ShowContent &content) {
    if (scene.masks.isEmpty()) {
        return;
    }
    // Masks are stored by their place in the show's list: a scene with the third and the first
    // mask gets 2 and 0. The numbers hold only as long as the list is loaded in the same order,
    // before the scenes.
    QVector<int> places;
    for (const Mask *mask : scene.masks) {
        places.append(content.masks.IndexOf(mask));
    }
    file.WriteIntList("VNMasks", places);
}

void ReadMaskList(const CTarvikFile &file, CScene &scene, const ShowContent &content) {
    QVector<int> places;
    file.ReadIntList("VNMasks", places);
    for (const int place : qAsConst(places)) {
        scene.AddMask(content.masks.At(place));
    }
}

void WriteActiveChannels(CTarvikFile &file, const CScene &scene, const ShowContent &content) {
    const ElementRef sceneElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNActivUniverses");
    // The number of universes of the show, not of the elements that follow, which may be fewer.
    // ReadActiveChannels keeps it as content.savedUniverses.
    file.WriteInt("VNNumber", content.UniverseCount());
    for (int universe = 0; universe < content.UniverseCount(); ++universe) {
        const Levels &marks = scene.active.Marks(universe);
        // A universe is left out only if the show doesn't use it and the scene has no mark in it.
        // Marks in an unused universe are still stored.
        if (!content.universeUsed[size_t(universe)] && marks == Levels{}) {
            continue;
        }
        file.AddElement(list, "VNActivUniverse");
        file.WriteInt("VNUniverse", universe);
        file.WriteFlags("VNActivBuffer", marks.data(), kUniverseChannels);
    }
    file.GoTo(sceneElement);
}

void ReadActiveChannels(CTarvikFile &file, CScene &scene, ShowContent &content) {
    if (!file.SelectElement("VNActivUniverses")) {
        return;
    }
    file.ReadInt("VNNumber", content.savedUniverses);
    for (int i = 0; file.SelectElement("VNActivUniverse", i); ++i) {
        int universe = -1;
        if (file.ReadInt("VNUniverse", universe) && content.IsChannel(universe, 0)) {
            // Works on a copy of the marks, since Set() changes the scene's own while the loop
            // runs.
            const Levels *row = scene.active.Row(universe);
            Levels marks = row ? *row : Levels{};
            file.ReadFlags("VNActivBuffer", marks.data(), kUniverseChannels);
            for (int address = 0; address < kUniverseChannels; ++address) {
                // Where the scene already has a row, zeros are passed on as well, so that marks
                // the file doesn't have are cleared. Without a row only the set marks are, as
                // there is nothing to clear.
                if (marks[size_t(address)] || row) {
                    scene.active.Set(universe, address, marks[size_t(address)]);
                }
            }
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

}  // namespace

void WriteScene(CTarvikFile &file, CScene &scene, const CPage &page, const ShowContent &content) {
    // The scene itself keeps the protected form; the check prevents the next save from protecting
    // it once more.
    if (!IsProtectedPassword(scene.password)) {
        scene.password = ProtectPassword(scene.password);
    }
    // Brought up to date before ForAttributes, which writes this text and doesn't work it out
    // itself.
    scene.releaseListText = scene.ReleaseListText(page);
    file.WriteString("VNName", scene.name);
    file.WriteString("VNPwd", scene.password);
    ForAttributes(AttributeWriter{file}, scene);
    scene.triggers[CScene::StartTrigger].Save(file);
    scene.timeTrigger.Save(file);
    file.WriteBool("VNPlayInCurPage", scene.playInCurPage);
    WriteLiveTriggers(file, scene);
    WriteMaskList(file, scene, content);
    // A time line brings its scenes back by itself, unless a hand has changed their light in a pause.
    const CTimeLineSet &timeLines = content.timeLineSet;
    const bool isFollowing = scene.followsTimeLine && (timeLines.playing || timeLines.paused) && !timeLines.isLitByHand;
    // Example: a scene follows a playing time line and goes on, so false is stored, no order
    // follows, and loading doesn't queue it. Once isLitByHand is set, the same scene is stored as
    // playing.
    const bool plays = page.GoesOn(scene) && !isFollowing;
    file.WriteBool("VNPlayingScene", plays);
    if (const CPageScene *entry = plays ? page.FindEntry(&scene) : nullptr) {
        file.WriteInt("VNPlayingOrder", entry->start);
    }
    WriteActiveChannels(file, scene, content);
}

void ReadScene(CTarvikFile &file, CScene &scene, ShowContent &content) {
    // Starts from an invalid colour, so that the one a new button came with doesn't remain.
    scene.button.color = QColor();
    file.ReadString("VNName", scene.name);
    file.ReadString("VNPwd", scene.password);
    ForAttributes(AttributeReader{file}, scene);
    ReadOldJumpAndRelease(file, scene);
    scene.triggers[CScene::StartTrigger].Load(file);
    scene.timeTrigger.Load(file);
    file.ReadBool("VNPlayInCurPage", scene.playInCurPage);
    ReadLiveTriggers(file, scene);
    ReadMaskList(file, scene, content);
    ReadActiveChannels(file, scene, content);
    // Comes last, when the button's look has been read.
    scene.button.UpdatePicture();
}
