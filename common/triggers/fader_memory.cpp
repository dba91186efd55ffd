#include "common/triggers/fader_memory.h"

#include "common/triggers/trigger_match.h"

TriggerEvent CFaderMemory::Controller(int channel, int number, int value) {
    TriggerEvent event = MidiEvent(CMidiTrigger::Controller, channel, number, value);
    FaderPlace &place = controllers[{channel, number}];
    event.controller.before = place;
    place.MoveTo(value);
    event.controller.now = place;
    return event;
}

TriggerEvent CFaderMemory::Dmx(int universe, const quint8 *levels, int batch) {
    std::shared_ptr<const UniverseMoves> &last = universes[universe];
    auto moves = std::make_shared<UniverseMoves>();
    for (size_t i = 0; i < moves->size(); ++i) {
        FaderMove &move = (*moves)[i];
        move.before = last ? (*last)[i].now : FaderPlace{0};
        move.now = move.before;
        if (move.now.level != levels[i]) {
            move.now.MoveTo(levels[i]);
        }
    }
    last = moves;

    TriggerEvent event;
    event.kind = TriggerEvent::DmxInput;
    event.universe = universe;
    event.faders = std::move(moves);
    event.batch = batch;
    return event;
}
