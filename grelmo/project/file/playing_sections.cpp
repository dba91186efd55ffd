/*
 * Stores the time lines, and the scenes that play at the time of saving. ReadTimeShow and
 * WriteTimeShow leave the general part of a time line to ReadTimeLine and WriteTimeLine, and hand
 * them a callback that treats each block by its kind. Blocks refer to scenes and transitions by
 * index, so those lists have to be filled first. On an import the indexes belong to another file,
 * and CImportedItems finds the project's own items by name. The play slots pass through
 * StoredSlot, which holds a selection and scene indexes.
 */
#include "common/timeline/time_line_section.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/playing/play_slots.h"

// The play slots and the time lines.

namespace {

// Stored files spell them so.
constexpr TimeLineFormat kFormat{"VNTOLlayLen", "VNTOLlayFrom", kStandAloneTrack};
constexpr const char *kPlaying = "VNTOLlaying", *kPaused = "VNTLPaused";

template <class Io, class TimeShow>
void ForWindow(const Io &io, TimeShow &show) {
    io("VNTLCurTab", show.currentTab, 0);
    io("VNTLVisible", show.visible);
    io("VNTLOnTop", show.onTop);
    io("VNTLMaximized", show.maximized);
}

/// Only on a scene track is there a choice.
CTimeBlock::Kind ReadBlockKind(const CVNFile &file, const CTimeLineTrack &track) {
    if (track.kind != kSceneTrack) {
        return track.IsMedia() ? CTimeBlock::Media : CTimeBlock::StandAlone;
    }
    // A block without a stored type is a scene, and so is one with a type that doesn't belong on
    // this track, such as media.
    int kind = CTimeBlock::Scene;
    file.ReadInt("VNTBType", kind);
    return kind == CTimeBlock::Transition ? CTimeBlock::Transition : CTimeBlock::Scene;
}

void ReadStandAlone(CProjectXml &file, SaSettings &settings) {
    // The file stores the opposite of enabled, and just when it is true, so a time line or block
    // without the attribute is enabled.
    bool isOutside = false;
    file.ReadBool("VNSAOutside", isOutside);
    settings.enabled = !isOutside;
    file.ReadInt("VNSAPosition", settings.position);
    file.ReadBool("VNSADefault", settings.isDefault);
    settings.trigger.Load(file);
}

void WriteBlock(CProjectXml &file, const ProjectContent &content, const CTimeBlockRecord &block) {
    file.WriteInt("VNTBType", block.kind);
    switch (block.kind) {
        case CTimeBlock::Scene:
            file.WriteInt("VNTBScene", content.scenes.IndexOf(block.scene));
            WriteSelectionChild(file, block.selection);
            break;
        case CTimeBlock::Transition:
            file.WriteInt("VNTBTrans", content.transitions.IndexOf(block.transition));
            break;
        case CTimeBlock::Media:
            file.WriteBool("VNTBBpm", block.media.beats);
            break;
        case CTimeBlock::StandAlone:
            WriteStandAlone(file, block);
            break;
    }
    file.Breathe();
}

/// The items of the file that a time line is imported from, as this project has them.
template <class Item>
class CImportedItems {
public:
    // Notes the names in the order of the file, so that a stored index leads to its name. An item
    // without a name still takes up its place, or the later ones would shift.
    CImportedItems(CProjectXml &file, const char *listName, const char *itemName, const OwnedList<Item> &own)
        : own(own) {
        file.ForEachIn(listName, itemName, [&] { file.ReadString("VNName", names.emplace_back()); });
    }

    // Say the file's scene 2 is called Wave. The project's own scene 2 is taken if it has that
    // name, even when an earlier one has it too; otherwise the first own scene called Wave. If
    // there is none, the own scene 2 is taken whatever its name, and Wave is noted once in
    // missing. The result may be null, and so may missing.
    Item *Read(const CVNFile &file, const char *attribute, QStringList *missing) const {
        int index = -1;
        file.ReadInt(attribute, index);
        Item *const sameNumber = own.At(index);
        // The cast turns a negative index into a huge one, so this catches both -1 for no index
        // and a number past the end.
        if (size_t(index) >= names.size()) {
            return sameNumber;
        }
        const QString &name = names[size_t(index)];
        const auto isIt = [&name](const auto &item) { return item->name == name; };
        const auto found = std::find_if(own.begin(), own.end(), isIt);
        if (found == own.end()) {
            if (missing && !missing->contains(name)) {
                *missing << name;
            }
            return sameNumber;
        }
        return sameNumber && sameNumber->name == name ? sameNumber : found->get();
    }

private:
    const OwnedList<Item> &own;
    std::vector<QString> names;
};

// The kind has to be set before, as it decides what is read. On an import, the scene or transition
// found here is replaced by the caller with the one found by name.
void ReadBlock(CProjectXml &file, const ProjectContent &content, Reading reading, CTimeBlockRecord &block) {
    switch (block.kind) {
        case CTimeBlock::Scene:
            block.scene = ReadReference(file, "VNTBScene", content.scenes);
            if (reading == Reading::Import) {
                // The stored areas were made for the layout of the other file, so the block covers
                // the whole of this one instead.
                block.selection.CopyAreas(content.layout.WholeSelection());
            } else {
                ReadSelectionChild(file, block.selection);
            }
            break;
        case CTimeBlock::Transition:
            block.transition = ReadReference(file, "VNTBTrans", content.transitions);
            break;
        case CTimeBlock::Media:
            file.ReadBool("VNTBBpm", block.media.beats);
            break;
        case CTimeBlock::StandAlone:
            ReadStandAlone(file, block);
            break;
    }
}

/// One that only waits for its first picture isn't: it comes by itself.
bool IsHeldUnseen(const CSceneRenderer &item) {
    // Stopped at a progress of 0.4, a transition already shows something, and the item counts as
    // seen.
    return item.HasTransition() && item.transition.stopped && item.transition.Progress() <= 0;
}

}  // namespace

void ReadTimeShow(CProjectXml &file, ProjectContent &content, Reading reading, QStringList *missing) {
    const AttributeReader io{file};
    CTimeLineSet &show = content.timeLines;
    // Both stay empty when a project is opened; the callback below then keeps the references that
    // ReadBlock found.
    std::optional<CImportedItems<CMatrixScene>> scenes;
    std::optional<CImportedItems<CTransition>> transitions;
    if (reading == Reading::Import) {
        // The names have to be known before the first block is read, so these lists come before
        // the time lines.
        scenes.emplace(file, "VNScenes", "VNScene", content.scenes);
        transitions.emplace(file, "VNTransitions", "VNTransition", content.transitions);
    }
    file.ForEachIn("VNTimeShow", "VNTimeLines", [&] {
        CTimeLineData &timeLine = show.timeLines.emplace_back();
        ReadTimeLine(io, timeLine, kFormat, reading == Reading::Open,
                     [&](const CTimeLineTrack &track, CTimeBlockRecord &block) {
                         block.kind = ReadBlockKind(file, track);
                         ReadBlock(file, content, reading, block);
                         if (scenes && block.kind == CTimeBlock::Scene) {
                             block.scene = scenes->Read(file, "VNTBScene", missing);
                         } else if (transitions && block.kind == CTimeBlock::Transition) {
                             block.transition = transitions->Read(file, "VNTBTrans", missing);
                         }
                     });
        ReadStandAlone(file, timeLine.standAlone);
    });
    // Imported time lines are added behind the existing ones. Tab, window and playing state remain
    // those of the project.
    if (reading == Reading::Import) {
        return;
    }
    file.Within("VNTimeShow", [&] {
        ForWindow(io, show);
        io(kPlaying, show.playing);
        io(kPaused, show.paused);
        file.ReadRect("VNTLRcVideo", show.videoRect);
    });
    // There is at least one time line after opening, so the last tab below is 0 or more. A stored
    // tab of 7 with three time lines becomes 2.
    if (show.timeLines.empty()) {
        show.timeLines.emplace_back().name = QStringLiteral("Line 1");
    }
    show.currentTab = std::min(show.currentTab, int(show.timeLines.size()) - 1);
}

// Leaves out what equals the default, which ReadStandAlone keeps if the attribute isn't there. A
// negative position means none and isn't stored.
void WriteStandAlone(CProjectXml &file, const SaSettings &settings) {
    if (!settings.enabled) {
        file.WriteBool("VNSAOutside", true);
    }
    if (settings.position >= 0) {
        file.WriteInt("VNSAPosition", settings.position);
    }
    if (settings.isDefault) {
        file.WriteBool("VNSADefault", true);
    }
    settings.trigger.Save(file);
}

void WriteTimeShow(CProjectXml &file, const ProjectContent &content) {
    const AttributeWriter io{file};
    const CTimeLineSet &show = content.timeLines;
    const ElementRef section = file.AddList(file.RootElement(), "VNTimeShow", int(show.timeLines.size()));
    ForWindow(io, show);
    if (show.playing) {
        io(kPlaying, true);
    }
    if (show.paused) {
        io(kPaused, true);
    }
    file.WriteRect("VNTLRcVideo", show.videoRect);
    for (const CTimeLineData &timeLine : show.timeLines) {
        // WriteTimeLine returns the element of the time line. The position has to go back there
        // from the blocks, or the stand-alone settings below would be written to the wrong
        // element.
        file.GoTo(WriteTimeLine(io, timeLine, kFormat, [&](const CTimeLineTrack &, const CTimeBlockRecord &block) {
            WriteBlock(file, content, block);
        }));
        WriteStandAlone(file, timeLine.standAlone);
        // The next time line belongs beside this one and not inside it.
        file.GoTo(section);
    }
}

std::vector<StoredSlot> ReadPlaySelections(CProjectXml &file) {
    std::vector<StoredSlot> stored;
    file.ForEachIn("VNPlaySelections", "VNPlaySelection", [&] {
        StoredSlot &slot = stored.emplace_back();
        ReadSelectionChild(file, slot.selection);
        // A scene without a readable number stays in the slot as -1, so whoever uses the slots has
        // to expect that.
        ForEachElement(file, "VNPlayScene", [&] { file.ReadInt("VNScene", slot.scenes.emplace_back(-1)); });
    });
    return stored;
}

// No tick may run in between: it would change the slots.
void WritePlaySelections(CProjectXml &file, const ProjectContent &content, const CPlaySlots &playSlots) {
    // Collected before anything is written, because the list elements need their counts, and with
    // nothing to store there is no section.
    std::vector<StoredSlot> stored;
    playSlots.ForEachItem([&](const CSceneRenderer &item) {
        // What was stopped and only fades out would play for ever after the next opening, and what waits unseen for the
        // hand that brings it in would cover the others.
        if (item.state != CSceneRenderer::State::Playing || item.IsStill() || IsHeldUnseen(item)) {
            return;
        }
        // Compares with the last slot alone, so just neighbours with the same selection share one:
        // items with the selections A, A, B, A make three slots. This keeps the order in which the
        // items come.
        if (stored.empty() || !stored.back().selection.IsSame(item.Selection())) {
            stored.emplace_back().selection.CopyAreas(item.Selection());
        }
        stored.back().scenes.push_back(content.scenes.IndexOf(&item.scene));
    });
    if (stored.empty()) {
        return;
    }
    const ElementRef section = file.AddList(file.RootElement(), "VNPlaySelections", int(stored.size()));
    for (const StoredSlot &slot : stored) {
        // The count covers the scenes; the selection is one more child beside them.
        const ElementRef element = file.AddList(section, "VNPlaySelection", int(slot.scenes.size()));
        WriteSelectionChild(file, slot.selection);
        for (const int scene : slot.scenes) {
            file.AddElement(element, "VNPlayScene");
            file.WriteInt("VNScene", scene);
        }
    }
}
