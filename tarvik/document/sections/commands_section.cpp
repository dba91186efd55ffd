/*
 * Saves and loads the custom channels together with the positions of the commands window. Each
 * channel has a common set of attributes, its triggers and then one kind of target, which
 * DrivesScenes chooses: scenes, or addresses by universe. Scenes are stored as page and scene
 * indices, so the pages must already be in the content when ReadCommands looks them up. Reading is
 * tolerant: targets that don't fit are dropped one by one and the rest is kept.
 */
#include "tarvik/document/sections/commands_section.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/files/attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/pages/page.h"

namespace {

template <class Io, class Channel>
void ForAttributes(const Io &io, Channel &channel) {
    // Copied before anything is read, because VNCustomMax overwrites channel.maximum halfway. All
    // three numbers are thus held against the same limit.
    const int highest = channel.maximum;  // of its type, when it is read
    io("VNName", channel.name);
    io("VNIcon", channel.picture);
    io("VNColor", channel.color);
    io("VNCustomMin", channel.minimum, 0, highest);
    io("VNCustomMax", channel.maximum, 0, highest);
    io("VNCustomValue", channel.value, 0, highest);
    io("VNCustomNoOverD", channel.noOverride);
}

void WriteAddresses(CTarvikFile &file, const CCustomChannel &channel) {
    // AddElement makes the new element the current one, so the channel's own is remembered as
    // parent for every universe.
    const ElementRef element = file.CurrentElement();
    for (const CCustomChannel::Addresses &target : channel.universes) {
        if (target.addresses.isEmpty()) {
            continue;
        }
        file.AddElement(element, "VNCustomUniv");
        file.WriteInt("VNUniverse", target.universe);
        file.WriteIntList("VNCustomAddr", target.addresses);
    }
}

void ReadAddresses(CTarvikFile &file, CCustomChannel &channel) {
    for (int i = 0; file.SelectElement("VNCustomUniv", i); ++i) {
        CCustomChannel::Addresses target;
        const bool complete =
            file.ReadInt("VNUniverse", target.universe) && file.ReadIntList("VNCustomAddr", target.addresses);
        // Bad addresses are removed singly; the universe is dropped only when no address is left
        // or its own number is out of range.
        EraseIf(target.addresses, [](int address) { return address < 0 || address >= kUniverseChannels; });
        if (complete && !target.addresses.isEmpty() && target.universe >= 0 && target.universe < kMaxUniverses) {
            channel.universes.push_back(target);
        }
        // Back to the channel's element, or the next index would be looked up inside this
        // universe.
        file.SelectElement("..");
    }
}

void WriteScenes(CTarvikFile &file, const CCustomChannel &channel) {
    if (channel.scenes.empty()) {
        return;
    }
    QVector<int> pages, scenes, starts, stops, levels;
    for (const CCustomChannel::SceneTarget &target : channel.scenes) {
        // The five lists are parallel. A missing page or scene is written as -1 instead of being
        // left out, which keeps the later entries aligned.
        pages.append(target.page ? target.page->pageIndex : -1);
        scenes.append(target.scene ? target.scene->pagePosition : -1);
        starts.append(target.start);
        stops.append(target.stop);
        levels.append(target.level);
    }
    file.WriteIntList("VNPages", pages);
    file.WriteIntList("VNScenes", scenes);
    file.WriteIntList("VNStart", starts);
    file.WriteIntList("VNStop", stops);
    file.WriteIntList("VNLevel", levels);
}

void ReadScenes(const CTarvikFile &file, CCustomChannel &channel, const ShowContent &content) {
    QVector<int> pages, scenes, starts, stops, levels;
    if (!file.ReadIntList("VNPages", pages) || !file.ReadIntList("VNScenes", scenes) || pages.size() != scenes.size()) {
        return;
    }
    file.ReadIntList("VNStart", starts);
    file.ReadIntList("VNStop", stops);
    file.ReadIntList("VNLevel", levels);
    const int count = pages.size();
    // Start, stop and level count only when all three lists match the number of pages. Otherwise
    // nothing starts or stops, and the level is the middle of the channel's range: 127 for 0 to
    // 255.
    const bool complete = starts.size() == count && stops.size() == count && levels.size() == count;
    for (int i = 0; i < count; ++i) {
        CCustomChannel::SceneTarget target;
        target.page = content.pages.At(pages[i]);
        target.scene = target.page ? target.page->scenes.At(scenes[i]) : nullptr;
        // Skipping by index doesn't shift the other lists, since they are all read at i.
        if (!target.scene) {
            continue;
        }
        target.start = complete && starts[i] == 1;
        target.stop = complete && stops[i] == 1;
        // std::clamp requires an upper bound not below the lower one, which a file doesn't
        // guarantee. With a minimum of 200 and a maximum of 100 the level becomes 200.
        target.level = complete ? std::clamp(levels[i], channel.minimum, std::max(channel.minimum, channel.maximum))
                                : (channel.minimum + channel.maximum) / 2;
        channel.scenes.push_back(target);
    }
}

}  // namespace

void WriteCommands(CTarvikFile &file, const ShowContent &content) {
    file.AddSection("VNCommands");
    file.WriteString("VNCmdPos", content.commandPositions);
    if (content.customChannels.IsEmpty()) {
        return;
    }
    const ElementRef list = file.AddElement("VNCustomChannels");
    for (const auto &channel : content.customChannels) {
        file.AddElement(list, "VNCustomChannel");
        file.WriteInt("VNCustomType", channel->type);
        ForAttributes(AttributeWriter{file}, *channel);
        channel->triggers.Save(file);
        if (channel->DrivesScenes()) {
            WriteScenes(file, *channel);
        } else {
            WriteAddresses(file, *channel);
        }
    }
}

void ReadCommands(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNCommands")) {
        return;
    }
    file.ReadString("VNCmdPos", content.commandPositions);
    if (!file.SelectElement("VNCustomChannels")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNCustomChannel", i); ++i) {
        int type = -1;
        file.ReadInt("VNCustomType", type);
        // A missing type stays -1 and is skipped like an unknown one; the loop still has to step
        // back out of the element.
        if (type >= CCustomChannel::Dmx && type <= CCustomChannel::Dimmer) {
            CCustomChannel &channel = *content.customChannels.Append(std::make_unique<CCustomChannel>(type));
            // Clears the colour that a new channel starts with, so that only the file can set one.
            channel.color = QColor();
            // Must come before ReadScenes, which fits the levels to the minimum and maximum read
            // here.
            ForAttributes(AttributeReader{file}, channel);
            file.ReadMediaPath("VNIcon", channel.picture, false);
            channel.triggers.Load(file);
            if (channel.DrivesScenes()) {
                ReadScenes(file, channel, content);
            } else {
                ReadAddresses(file, channel);
            }
        }
        file.SelectElement("..");
    }
}
