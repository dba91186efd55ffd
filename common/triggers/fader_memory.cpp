/*
 * Turns raw controller values and DMX levels into events that tell both where a fader was and
 * where it is now. Each call reads the remembered place, moves it and stores it for the next call,
 * so messages must come in their order.
 */
#include "common/triggers/fader_memory.h"

#include "common/triggers/trigger_match.h"

namespace {

/// Nobody taps faster, and no held button repeats itself more slowly.
constexpr qint64 kShortestPauseMs = 200;

}  // namespace

TriggerEvent CFaderMemory::Controller(int channel, int number, int value, qint64 nowMs) {
    TriggerEvent event = MidiEvent(CMidiTrigger::Controller, channel, number, value);
    Sender &sender = controllers[{channel, number}];
    event.controller.before = sender.place;
    sender.place.MoveTo(value);
    event.controller.now = sender.place;

    // The same level after 200 ms or more is a new press. The time is renewed by every message, so
    // a button that repeats each 100 ms stays held.
    event.newPress = event.controller.before.level == value && nowMs - sender.lastMs >= kShortestPauseMs;
    sender.lastMs = nowMs;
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
    // Memory and event share this array. The next call makes a new one, so events still in use
    // keep their levels.
    last = moves;

    TriggerEvent event;
    event.kind = TriggerEvent::DmxInput;
    event.universe = universe;
    event.faders = std::move(moves);
    event.batch = batch;
    return event;
}
