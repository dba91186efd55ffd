/*
 * Turns a trigger set into text and back in two forms: attributes of a file element, through Load
 * and Save, and one line of settings, through ToSettingsText and FromSettingsText. Both share the
 * Parse and Format pairs, which write a MIDI or DMX part as numbers divided by "|". A part that
 * can't be read falls back to what Unset gives, so the set's options have to be in place through
 * Init before reading starts. SetShortCut keeps the key's name and its code in step for
 * MatchesKey.
 */
#include "common/triggers/trigger_set.h"

#include <QStringList>
#include <algorithm>

#include "common/base/universe.h"
#include "common/files/settings_text.h"
#include "common/files/vn_file.h"
#include "common/triggers/key_names.h"

namespace {

constexpr QLatin1Char kPartSeparator('|');
constexpr QLatin1Char kFieldSeparator(';');
/// Everything that may divide the line of settings that a set is part of.
constexpr char kSeparators[] = ";|#";
/// A tempo; its range may be set after the value was read.
constexpr int kHighestValue = 999;

// Bytes come out as digits, not characters: a quint8 is promoted to int before QString::number
// takes it.
template <class... Number>
QString Join(Number... numbers) {
    QStringList parts;
    (parts.append(QString::number(numbers)), ...);
    return parts.join(kPartSeparator);
}

// Yields at least one entry, since splitting an empty text leaves one empty part. The parsers
// therefore recognise an empty text by its wrong count, not by an empty list.
std::vector<int> Numbers(const QString &text) {
    std::vector<int> numbers;
    for (const QString &part : text.split(kPartSeparator)) {
        numbers.push_back(ToInt(part));
    }
    return numbers;
}

// Wraps rather than limits: 300 becomes 44 and -1 becomes 255.
quint8 LowByte(int value) {
    return static_cast<quint8>(value);
}

std::array<quint8, 3> ParseSaTrigger(const QString &text) {
    const std::vector<int> numbers = Numbers(text);
    if (numbers.size() != 3) {
        return {};
    }
    return {LowByte(numbers[0]), LowByte(numbers[1]), LowByte(numbers[2])};
}

QString FormatSaTrigger(const std::array<quint8, 3> &codes) {
    // One code other than 0 is enough for all three to be written: {0, 5, 0} gives "0|5|0".
    return codes == std::array<quint8, 3>{} ? QString() : Join(codes[0], codes[1], codes[2]);
}

CMidiTrigger MakeMidiTrigger(int kind, int channel, int number, int low, int high, bool autoRelease) {
    return {LowByte(channel), LowByte(number), LowByte(low), LowByte(high), autoRelease, kind};
}

}  // namespace

QString CMidiTrigger::GetText() const {
    static constexpr char kLetters[] = {'N', 'C', 'P'};
    // The kind may be any number that a text held, so it is checked before it indexes the letters.
    if (kind < Note || kind > ProgramChange) {
        return QString();
    }
    return QLatin1Char(kLetters[kind - Note]) + QString::number(number);
}

QString CDmxTrigger::GetText() const {
    if (kind == Level) {
        return QStringLiteral("C%1-%2").arg(channel + 1).arg(level);
    }
    if (kind == Scale) {
        return QStringLiteral("C%1-(%2-%3)").arg(channel + 1).arg(low).arg(high);
    }
    return QString();
}

void CTriggerSet::Init(const TriggerOptions &options) {
    *this = CTriggerSet();
    // Fills only the options part of the set. The options passed in must not be this set's own, as
    // the line above has already reset those.
    static_cast<TriggerOptions &>(*this) = options;
    // NotCopied keeps these out of the assignment above, so they are cleared one by one.
    timeTrigger = nullptr;
    holders = 0;
    // Only the low ends move, so a new MIDI range is 0 to 127 and a new DMX range 0 to 255.
    if (fullRange) {
        midiIn.low = midiOut.low = dmxIn.low = 0;
    }
    if (valueTrigger) {
        value = valueMax;
    }
}

void CTriggerSet::Init(bool withFullRange, bool withAutoRelease, bool withOutput, bool withOnOff) {
    TriggerOptions options;
    options.fullRange = withFullRange;
    options.canAutoRelease = withAutoRelease;
    options.hasOutput = withOutput;
    options.canOnOff = withOnOff;
    Init(options);
}

void CTriggerSet::Init(int minimum, int maximum) {
    TriggerOptions options;
    options.valueTrigger = true;
    options.fullRange = true;
    options.hasOutput = true;
    options.valueMin = minimum;
    options.valueMax = maximum;
    Init(options);
}

void CTriggerSet::Copy(const CTriggerSet &other) {
    // The assignment overwrites the options too; fullRange is put back because Unset, and with it
    // each failed parse, takes its starting ranges from it.
    const bool ownRange = fullRange;
    *this = other;
    fullRange = ownRange;
}

bool CTriggerSet::HasTrigger() const {
    return !shortCut.isEmpty() || midiIn.kind > 0 || !rs232In.isEmpty() || dmxIn.kind > 0 ||
           saTrigger != std::array<quint8, 3>{};
}

bool CTriggerSet::HasMidiOutput() const {
    return midiOut.kind > 0 || (midiIn.kind > 0 && midiFeedBack);
}

bool CTriggerSet::MatchesKey(int key, const QString &text) const {
    if (keyCode == Qt::Key_Return && key == Qt::Key_Enter) {
        return true;  // that of the number pad
    }
    // Qt's own comparison takes the two small letters of a Greek sigma for one.
    return keyCode > 0 ? key == keyCode : text.toLower() == shortCut.toLower();
}

void CTriggerSet::SetShortCut(const QString &name) {
    shortCut = name;
    // A code of -1 makes MatchesKey fall back to comparing texts, so the code has to be renewed
    // with each new name.
    keyCode = ShortcutKeys().Code(name).value_or(-1);
}

void CTriggerSet::Load(const CVNFile &file) {
    QString text;
    if (file.ReadString("VNShortCut", text)) {
        SetShortCut(text);
    }
    if (file.ReadString("VNMidiTrigger", text)) {
        ParseMidiTrigger(text);
    }
    if (file.ReadString("VNMidiOutTrigger", text)) {
        ParseMidiOutTrigger(text);
    }
    if (file.ReadString("VNDmxTrigger", text)) {
        ParseDmxTrigger(text);
    }
    if (valueTrigger) {
        file.ReadInt("VNSliderValue", value);
    } else {
        file.ReadString("VNRS232Trigger", rs232In);
        file.ReadString("VNRS232OutTrigger", rs232Out);
        if (file.ReadString("VNSATrigger", text)) {
            saTrigger = ParseSaTrigger(text);
        }
        file.ReadBool("VNAutoRelease", autoRelease);
        file.ReadBool("VNOnOff", onOff);
    }
    file.ReadBool("VNMidiFeedBack", midiFeedBack);
}

void CTriggerSet::Save(CVNFile &file) const {
    const auto writeText = [&file](const char *name, const QString &text) {
        if (!text.isEmpty()) {
            file.WriteString(name, text);
        }
    };
    writeText("VNShortCut", shortCut);
    writeText("VNMidiTrigger", FormatMidiTrigger());
    writeText("VNMidiOutTrigger", FormatMidiOutTrigger());
    writeText("VNDmxTrigger", FormatDmxTrigger());
    if (valueTrigger) {
        file.WriteInt("VNSliderValue", value);
    } else {
        writeText("VNRS232Trigger", rs232In);
        writeText("VNRS232OutTrigger", rs232Out);
        writeText("VNSATrigger", FormatSaTrigger(saTrigger));
        // Written even when false, because onOff starts as true and Load leaves a missing
        // attribute alone.
        file.WriteBool("VNAutoRelease", autoRelease);
        file.WriteBool("VNOnOff", onOff);
    }
    // Left out when false, so loading gives back the saved state only in a set that starts without
    // feedback.
    if (midiFeedBack) {
        file.WriteBool("VNMidiFeedBack", true);
    }
}

QString CTriggerSet::ToSettingsText() const {
    const auto escaped = [](const QString &text) { return EscapeSetting(text, kSeparators); };
    QStringList fields{FlagText(autoRelease), FlagText(onOff),    FlagText(midiFeedBack),    escaped(shortCut),
                       FormatMidiTrigger(),   FormatDmxTrigger(), FormatSaTrigger(saTrigger)};
    const bool setsValue = valueTrigger && HasTrigger();
    // The reader finds fields by position. A value has to be the eleventh, so it brings the three
    // output fields along even when they are empty; a line thus has 7, 10 or 11 fields.
    if (HasMidiOutput() || !rs232In.isEmpty() || !rs232Out.isEmpty() || setsValue) {
        fields << FormatMidiOutTrigger() << escaped(rs232In) << escaped(rs232Out);
    }
    if (setsValue) {
        fields << QString::number(value);
    }
    return fields.join(kFieldSeparator);
}

void CTriggerSet::FromSettingsText(const QString &text) {
    const QStringList fields = text.split(kFieldSeparator);
    // A line too short for the seven fixed fields changes nothing at all.
    if (fields.size() < 7) {
        return;
    }
    autoRelease = ToFlag(fields[0]);
    onOff = ToFlag(fields[1]);
    midiFeedBack = ToFlag(fields[2]);
    SetShortCut(UnescapeSetting(fields[3]));
    // An empty field clears its part here, whereas the fields after the seventh keep their old
    // content when the line ends before them.
    ParseMidiTrigger(fields[4]);
    ParseDmxTrigger(fields[5]);
    saTrigger = ParseSaTrigger(fields[6]);
    if (fields.size() > 7) {
        ParseMidiOutTrigger(fields[7]);
    }
    if (fields.size() > 8) {
        rs232In = UnescapeSetting(fields[8]);
    }
    if (fields.size() > 9) {
        rs232Out = UnescapeSetting(fields[9]);
    }
    if (fields.size() > 10 && valueTrigger) {
        value = std::clamp(ToInt(fields[10]), 0, kHighestValue);
    }
}

QString CTriggerSet::GetText() const {
    QStringList parts{shortCut, midiIn.GetText(), dmxIn.GetText()};
    parts.removeAll(QString());
    return parts.isEmpty() ? QStringLiteral("[...]")
                           : QStringLiteral("[ ") + parts.join(QLatin1String(" / ")) + QLatin1String(" ]");
}

void CTriggerSet::ParseMidiTrigger(const QString &text) {
    const std::vector<int> n = Numbers(text);
    switch (n.size()) {
        case 6:
            // For example, "1|0|60|64|127|0" is note 60 on channel 0, which GetText shows as
            // "N60".
            midiIn = MakeMidiTrigger(n[0], n[1], n[2], n[3], n[4], n[5] == 1);
            break;
        case 5:
            midiIn = MakeMidiTrigger(n[0], n[1], n[2], n[3], n[4], midiIn.autoRelease);
            break;
        case 4:  // files from before triggers had a channel
            midiIn = MakeMidiTrigger(n[0], 0, n[1], n[2], n[3], midiIn.autoRelease);
            break;
        default:
            midiIn = Unset().midiIn;
    }
}

QString CTriggerSet::FormatMidiTrigger() const {
    const CMidiTrigger &m = midiIn;
    return m.kind > 0 ? Join(m.kind, m.channel, m.number, m.low, m.high, int(m.autoRelease)) : QString();
}

void CTriggerSet::ParseMidiOutTrigger(const QString &text) {
    const std::vector<int> n = Numbers(text);
    midiOut = n.size() == 5 ? MakeMidiTrigger(n[0], n[1], n[2], n[3], n[4], midiOut.autoRelease) : Unset().midiOut;
}

QString CTriggerSet::FormatMidiOutTrigger() const {
    const CMidiTrigger &m = midiOut;
    // With feedback alone the kind is 0 and is written all the same: an untouched output gives
    // "0|0|68|64|127", or a low of 0 with fullRange.
    return HasMidiOutput() ? Join(m.kind, m.channel, m.number, m.low, m.high) : QString();
}

void CTriggerSet::ParseDmxTrigger(const QString &text) {
    const std::vector<int> n = Numbers(text);
    // Starts from the defaults, so a text that fails the check leaves the kind at None.
    // "1|0|9|200|127|255" passes and is shown as "C10-200".
    CDmxTrigger read = Unset().dmxIn;
    if (n.size() == 6 && n[1] >= 0 && n[2] >= 0 && n[2] < kUniverseChannels) {
        read.kind = n[0];
        read.universe = n[1];
        read.channel = n[2];
        read.level = LowByte(n[3]);
        read.low = LowByte(n[4]);
        read.high = LowByte(n[5]);
    }
    dmxIn = read;
}

QString CTriggerSet::FormatDmxTrigger() const {
    const CDmxTrigger &d = dmxIn;
    return d.kind > 0 ? Join(d.kind, d.universe, d.channel, d.level, d.low, d.high) : QString();
}
