#pragma once

#include <QString>
#include <array>
#include <optional>

#include "common/base/not_copied.h"

class CTimeTrigger;
class CVNFile;

/// A MIDI message that fires a trigger or is sent by one.
struct CMidiTrigger {
    enum Kind : int { None, Note, Controller, ProgramChange };

    /// 0 to 15.
    quint8 channel = 0;
    /// The note, controller or program.
    quint8 number = 68;
    /// The range of a controller. Sent notes have the velocity low, sent controllers the value high.
    quint8 low = 64;
    quint8 high = 127;
    bool autoRelease = false;
    int kind = None;

    /// What windows show: "N60", "C7", "P3", or nothing.
    QString GetText() const;
};

/// A level on a DMX input that fires a trigger.
struct CDmxTrigger {
    enum Kind : int { None, Level, Scale };

    /// Both counted from 0.
    int universe = 0;
    int channel = 0;
    /// The threshold of the kind Level.
    quint8 level = 127;
    /// The range of the kind Scale.
    quint8 low = 127;
    quint8 high = 255;
    int kind = None;

    /// What windows show: "C10-200", "C10-(10-250)", or nothing.
    QString GetText() const;
};

/// What the owner of a trigger set offers in the trigger dialog, and with which ranges the set starts.
struct TriggerOptions {
    /// The set drives a value, such as a slider, rather than a button.
    bool valueTrigger = false;
    bool canAutoRelease = false;
    bool hasOutput = false;
    bool canOnOff = false;
    /// New MIDI and DMX ranges start at 0 rather than in the middle.
    bool fullRange = false;
    int valueMin = 0;
    int valueMax = 100;
};

/// Everything that fires one control without the mouse - a key, MIDI, DMX, RS232, a stand-alone device - and what the
/// control sends back. Copying leaves out the calendar trigger and who holds it.
class CTriggerSet : public TriggerOptions {
public:
    /// The set is one of a numbered series; the dialog then offers consecutive values for the following ones.
    bool inList = false;
    int listIndex = -1;
    int value = 100;
    /// The code of the shortcut key, -1 when the key is matched by its text.
    int keyCode = -1;
    QString shortCut;
    CMidiTrigger midiIn;
    CMidiTrigger midiOut;
    QString rs232In;
    QString rs232Out;
    CDmxTrigger dmxIn;
    /// The codes of a stand-alone device; 0 for none.
    std::array<quint8, 3> saTrigger{};
    /// Not owned: set by the owner while the trigger dialog edits the set.
    NotCopied<CTimeTrigger *> timeTrigger;
    /// The sources that hold what the set drives, for `trigger_match.h` alone.
    NotCopied<int> holders;
    /// Where its fader stood when something else took its value over, for `trigger_match.h` alone.
    NotCopied<std::optional<int>> leftAt;
    /// Releasing the key stops what pressing it started.
    bool autoRelease = false;
    /// Firing again stops a running control.
    bool onOff = true;
    /// The MIDI message that came in is sent back, in place of midiOut.
    bool midiFeedBack = false;

    CTriggerSet() = default;
    explicit CTriggerSet(const TriggerOptions &options) { Init(options); }

    /// Starts anew, with nothing set.
    void Init(const TriggerOptions &options);
    /// The set of a button.
    void Init(bool fullRange, bool canAutoRelease, bool hasOutput, bool canOnOff);
    /// The set of a value, which starts at the maximum.
    void Init(int minimum, int maximum);
    /// A set with the same options, and nothing set.
    CTriggerSet Unset() const { return CTriggerSet(static_cast<const TriggerOptions &>(*this)); }
    /// Takes over another set, but keeps the own choice of ranges.
    void Copy(const CTriggerSet &other);

    /// True when anything fires the set. What it sends doesn't count.
    bool HasTrigger() const;
    bool HasMidiOutput() const;
    /// A letter is the same key whether the dialog learned it as "a" or a key press names it "A".
    bool MatchesKey(int key, const QString &text) const;
    /// Sets the shortcut by the name or text of its key.
    void SetShortCut(const QString &name);

    /// Reads and writes attributes of the file's current element. What the element doesn't have stays as it is.
    void Load(const CVNFile &file);
    void Save(CVNFile &file) const;

    /// One line for a settings file. Characters that divide settings are escaped, so every text survives.
    QString ToSettingsText() const;
    void FromSettingsText(const QString &text);

    /// What trigger buttons show: "[ F1 / N60 ]", or "[...]".
    QString GetText() const;

    // The parts of a set as texts with "|" between the numbers. Texts that can't be read give a part that fires
    // nothing.
    void ParseMidiTrigger(const QString &text);
    QString FormatMidiTrigger() const;
    void ParseMidiOutTrigger(const QString &text);
    QString FormatMidiOutTrigger() const;
    void ParseDmxTrigger(const QString &text);
    QString FormatDmxTrigger() const;
};
