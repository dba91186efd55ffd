#pragma once

#include <QString>
#include <array>

/// Something from outside that may fire triggers. Only the fields of its kind are set.
struct TriggerEvent {
    enum Kind { KeyPress, KeyRelease, Midi, Text, DmxInput, Buttons };

    Kind kind = KeyPress;

    int key = -1;
    QString keyText;                  // as ShortcutText has it: "a", "F5"
    mutable bool isKeyHeard = false;  // a trigger listens to it

    int midiKind = -1;  // 1 note, 2 control change, 3 program change
    int midiChannel = -1, midiNumber = -1;
    int midiValue = -1;  // note on 1, note off 0, a controller's value

    QString text;  // from a serial port or an interface

    int universe = -1;               // whose input changed
    const quint8 *levels = nullptr;  // its 512, where the program keeps them
    int batch = 0;                   // the same for all universes that changed in one tick

    std::array<quint8, 3> buttons{};  // codes that an interface reports, 0 for none
    bool newPress = false;            // one of them is new
    bool released = false;            // they were let go
};
