#include "tarvik/windows/lamp_finder.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"

CLampFinder::CLampFinder() {
    GetDesk().state.identify = true;
    GetShow()->layers.ClearSceneOutput();
}

CLampFinder::~CLampFinder() {
    GetDesk().state.identify = false;
    GetShow()->layers.ClearSceneOutput();
}

void CLampFinder::Light(int universe, int address, int channels) {
    CShow &show = *GetShow();
    show.layers.ClearSceneOutput();
    for (int channel = address; channel < address + channels && show.Content().IsChannel(universe, channel);
         ++channel) {
        // Only universes in use are sent. It stays in use, so that the lamp also hears that it is off again.
        show.Content().universeUsed[size_t(universe)] = 1;
        show.layers.sceneLevels[size_t(universe)][size_t(channel)] = 255;
    }
}
