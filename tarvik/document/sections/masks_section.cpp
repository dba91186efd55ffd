/*
 * Stores the masks of a show, each with a name and a list of channel levels, and reads them back.
 * The channel helpers work below whatever element is current and take the element name from the
 * caller, so other sections can store such lists too.
 */
#include "tarvik/document/sections/masks_section.h"

#include "common/files/attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"

void WriteMasks(CTarvikFile &file, const ShowContent &content) {
    if (content.masks.IsEmpty()) {
        return;
    }
    file.AddSection("VNMasks");
    file.WriteInt("VNNumber", content.masks.Count());
    const ElementRef masks = file.CurrentElement();
    for (const auto &mask : content.masks) {
        file.AddElement(masks, "VNMask");
        file.WriteString("VNName", mask->name);
        WriteChannels(file, "VNMaskLevel", mask->channels);
    }
}

void ReadMasks(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNMasks")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNMask", i); ++i) {
        Mask &mask = *content.masks.Append(std::make_unique<Mask>());
        file.ReadString("VNName", mask.name);
        ReadChannels(file, "VNMaskLevel", mask.channels, content);
        file.SelectElement("..");
    }
}

void WriteChannels(CTarvikFile &file, const char *element, const std::vector<Mask::Channel> &channels) {
    const ElementRef parent = file.CurrentElement();
    for (const Mask::Channel &channel : channels) {
        file.AddElement(parent, element);
        file.WriteInt("VNUniverse", channel.universe);
        file.WriteInt("VNChannel", channel.address);
        file.WriteInt("VNLevel", channel.level);
    }
    // Back to the parent, so that the caller can go on writing to the element it was in.
    file.GoTo(parent);
}

void ReadChannels(CTarvikFile &file, const char *element, std::vector<Mask::Channel> &channels,
                  const ShowContent &content) {
    for (int i = 0; file.SelectElement(element, i); ++i) {
        Mask::Channel channel;
        // An entry counts only if its three values can be read and the show has such a channel.
        // Others are skipped, and the good ones are appended to what `channels` already holds.
        if (file.ReadInt("VNUniverse", channel.universe) && file.ReadInt("VNChannel", channel.address) &&
            file.ReadByte("VNLevel", channel.level) && content.IsChannel(channel.universe, channel.address)) {
            channels.push_back(channel);
        }
        file.SelectElement("..");
    }
}
