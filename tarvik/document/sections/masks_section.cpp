#include "tarvik/document/sections/masks_section.h"

#include "tarvik/document/sections/attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"

void WriteMasks(CTarvikFile &file, const ShowContent &content) {
    if (content.masks.IsEmpty())
        return;
    file.AddSection("VNMasks");
    file.WriteInt("VNNumber", content.masks.Count());
    const ElementRef masks = file.CurrentElement();
    for (const auto &mask : content.masks) {
        const ElementRef element = file.AddElement(masks, "VNMask");
        file.WriteString("VNName", mask->name);
        for (const Mask::Channel &channel : mask->channels) {
            file.AddElement(element, "VNMaskLevel");
            file.WriteInt("VNUniverse", channel.universe);
            file.WriteInt("VNChannel", channel.address);
            file.WriteInt("VNLevel", channel.level);
        }
    }
}

void ReadMasks(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNMasks"))
        return;
    for (int i = 0; file.SelectElement("VNMask", i); ++i) {
        Mask &mask = *content.masks.Append(std::make_unique<Mask>());
        file.ReadString("VNName", mask.name);
        for (int j = 0; file.SelectElement("VNMaskLevel", j); ++j) {
            Mask::Channel channel;
            if (file.ReadInt("VNUniverse", channel.universe) && file.ReadInt("VNChannel", channel.address) &&
                file.ReadByte("VNLevel", channel.level) && content.IsChannel(channel.universe, channel.address))
                mask.channels.push_back(channel);
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
}
