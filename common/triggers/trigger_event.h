#pragma once

#include <QString>
#include <array>
#include <memory>

#include "common/triggers/fader_move.h"

/// Something from outside that may fire triggers. Only the fields of its kind are set.
struct TriggerEvent {
    enum Kind { KeyPress, KeyRelease, Midi, Text, DmxInput, Buttons };

    Kind kind = KeyPress;

    int key = -1;
    QString keyText;                  // as ShortcutText has it: "a", "F5"
    mutable bool isKeyHeard = false;  // a trigger listens to it
    bool isTapped = false;            // by a script, which never lets go

    int midiKind = -1;  // 1 note, 2 control change, 3 program change
    int midiChannel = -1, midiNumber = -1;
    int midiValue = -1;    // note on 1, note off 0, a controller's value
    FaderMove controller;  // the way to that value

    QString text;  // from a serial port or an interface

    int universe = -1;                            // whose input changed
    std::shared_ptr<const UniverseMoves> faders;  // all of it
    int batch = 0;                                // the same for all universes that changed in one tick

    std::array<quint8, 3> buttons{};  // the code of an interface's button, remote key or contact, at its place
    bool newPress = false;            // it wasn't held already
    bool letGo = false;

    bool portClosed = false;  // of the controller that held it: no hand has let go
    /// It only lets go of what was held, for those that may start nothing at the moment.
    bool endsOnly = false;
};
