#pragma once

/// What changed in the steps that are edited. Changes of one kind in a row are one undo entry of the scene editor.
namespace UndoKind {

enum Group { Color = 4, PanTilt, Preset, Level, Release, Defaults, Groups = 16 };

/// Each channel is a kind of its own, whatever it is set with.
constexpr int OfChannel(Group group, int universe, int address) {
    constexpr int kChannels = 512;
    return group + Groups * (universe * kChannels + address);
}

}  // namespace UndoKind
