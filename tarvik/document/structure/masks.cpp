/*
 * Edits masks and keeps three things in step with them: the mask's own list of channels, the mask
 * layer that shows the current mask, and the active channels of the scenes that use it. Scenes are
 * reached through ForEachUser, both on the pages and in the states of the undo history. A new
 * level for a channel that the mask already has concerns only the mask and the layer.
 */
#include "tarvik/document/structure/masks.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"

namespace {

auto FindChannel(Mask &mask, int universe, int address) {
    return std::find_if(mask.channels.begin(), mask.channels.end(), [universe, address](const Mask::Channel &channel) {
        return channel.universe == universe && channel.address == address;
    });
}

/// Calls use(CScene &) for the scenes that have the mask: they control its channels. Undo brings none back as it was
/// with another mask.
template <class Use>
void ForEachUser(const ShowContent &content, const Mask *mask, Use use) {
    // The history calls this with a scene built from each state, and states can differ in their
    // masks, so the test is made for each one.
    const auto useIfMasked = [&](CScene &scene) {
        if (scene.masks.contains(mask)) {
            use(scene);
        }
    };
    for (const auto &page : content.pages) {
        for (const auto &scene : page->scenes) {
            useIfMasked(*scene);
        }
    }
    if (content.editHistory) {
        content.editHistory->ChangeStates(useIfMasked);
    }
}

}  // namespace

void CMasks::AddMask(const QString &name) {
    show.Content().masks.Append(std::make_unique<Mask>())->name = name;
}

void CMasks::RemoveMask(int index) {
    ShowContent &content = show.Content();
    const Mask *mask = content.masks.At(index);
    if (!mask) {
        return;
    }
    // Scenes and states hold plain pointers to the mask, so they must let go before it is taken
    // from the list below.
    ForEachUser(content, mask, [mask](CScene &scene) { scene.RemoveMask(mask); });
    if (content.currentMask == mask) {
        content.currentMask = nullptr;
        show.layers.ClearMaskLevels();
    }
    content.masks.Take(index);
    show.edit.UpdateEditLevels(true);
}

void CMasks::SetCurrentMask(Mask *mask) {
    ShowContent &content = show.Content();
    content.currentMask = mask;
    show.layers.ClearMaskLevels();
    // With a null mask the loop doesn't run, and the layer stays cleared. Channels that the show
    // doesn't have stay in the mask but aren't shown, since they can't serve as an index into the
    // layer.
    for (size_t i = 0; mask && i < mask->channels.size(); ++i) {
        const auto [universe, address, level] = mask->channels[i];
        if (content.IsChannel(universe, address)) {
            show.layers.maskLevels[size_t(universe)][size_t(address)] = level;
            // The mark tells a channel that the mask holds at 0 from one that it doesn't have.
            show.layers.maskMarks[size_t(universe)][size_t(address)] = 1;
        }
    }
}

void CMasks::SetMaskChannel(int universe, int address, quint8 level) {
    Mask *mask = show.Content().currentMask;
    if (!mask || !show.Content().IsChannel(universe, address)) {
        return;
    }
    const auto found = FindChannel(*mask, universe, address);
    // Noted now, because push_back makes `found` invalid.
    const bool isNew = found == mask->channels.end();
    if (isNew) {
        mask->channels.push_back({universe, address, level});
    } else {
        found->level = level;
    }
    show.layers.maskLevels[size_t(universe)][size_t(address)] = level;
    show.layers.maskMarks[size_t(universe)][size_t(address)] = 1;
    if (isNew) {
        ForEachUser(show.Content(), mask, [=](CScene &scene) { scene.active.Set(universe, address); });
        GetDesk().ViewsOutdated(View::MaskRow);
    }
}

void CMasks::ReleaseMaskChannel(int universe, int address) {
    Mask *mask = show.Content().currentMask;
    if (!mask) {
        return;
    }
    const auto found = FindChannel(*mask, universe, address);
    if (found == mask->channels.end()) {
        return;
    }
    // Erased before the scenes recompute the channel, so that they find the mask without it.
    mask->channels.erase(found);
    ForEachUser(show.Content(), mask, [=](CScene &scene) { scene.RecomputeChannelActive(universe, address); });
    show.layers.maskLevels[size_t(universe)][size_t(address)] = 0;
    show.layers.maskMarks[size_t(universe)][size_t(address)] = 0;
    GetDesk().ViewsOutdated(View::MaskRow);
}
