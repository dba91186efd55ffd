#pragma once

#include "common/files/attributes.h"

// What scenes, effect scenes and command buttons store alike. Io is AttributeReader or AttributeWriter.

template <class Io, class Button>
void ForPlace(const Io &io, Button &button) {
    io("VNPosX", button.column, -1);
    io("VNPosY", button.row, -1);
}

template <class Io, class Button>
void ForLook(const Io &io, Button &button) {
    io("VNDisplayInfos", button.displayInfos);
    io("VNDisplayClr", button.color);
    io("VNDefaultButPic", button.defaultPicture);
    io.Media("VNButPic", button.picture, !button.defaultPicture);
}

/// The settings that the user turns while a scene plays.
template <class Io, class Scene>
void ForLiveSettings(const Io &io, Scene &scene) {
    io("VNSpeed", scene.speed, 0, 100);
    io("VNDimmer", scene.dimmer, 0, 100);
    io("VNPhasing", scene.phasing, 0, 100);
    io("VNPause", scene.paused);
    io("VNBlOut", scene.blackOut);
    io("VNBeamOn", scene.beamOn);
    io("VNLiveColor", scene.liveColor);
    io("VNColor", scene.color);
}
