/*
 * Turns one word of an old text profile into a preset by trying a chain of rules until one accepts
 * it. The word is split at its first "_", and joined and plain words have different chains. A rule
 * that accepts sets the type and details, from which Name then derives the name and picture. Words
 * that no rule takes go to Special, which finds a picture but no type; failing that, they become
 * the name of an undefined preset. The order of the rules matters, since many look only for a part
 * of the word.
 */
#include "common/profiles/preset_word.h"

#include <algorithm>
#include <array>

#include "common/files/settings_text.h"
#include "common/profiles/profile_channel.h"
#include "common/profiles/word_table.h"

namespace {

/// Presets whose word has no "_".
constexpr WordType kPlainPresetWords[] = {
    {"iris", PresetType::Iris},
    {"zoom", PresetType::Zoom},
    {"open", PresetType::ShutterOpen, true},
    {"close", PresetType::ShutterClosed, true},
    {"blackout", PresetType::ShutterClosed, true},
    {"strobe", PresetType::Strobe},
    {"frost", PresetType::Frost},
    {"speed", PresetType::Speed},
    {"prism", PresetType::Prism},
    {"smoke", PresetType::Smoke},
};

// Whole words that the later rules would read differently. Shutter, for one, would make a Strobe
// of "pulse_strobe", and Special would take "blackout_color" for a colour program.
constexpr WordType kJoinedPresetWords[] = {
    {"no_function", PresetType::ShutterOpen},
    {"pulse_open", PresetType::DimmerPulse},
    {"pulse_strobe", PresetType::DimmerPulse},
    {"pulse_close", PresetType::DimmerPulse},
    {"lamp_on", PresetType::LampOn},
    {"lamp_off", PresetType::LampOff},
    {"blackout_moves", PresetType::BlackoutMoving},
    {"blackout_color", PresetType::BlackoutColor},
    {"blackout_gobo", PresetType::BlackoutGobo},
};

// The half of a word that goes with "strobe" or "shutter".
constexpr WordType kShutterActions[] = {
    {"open", PresetType::ShutterOpen},
    {"close", PresetType::ShutterClosed},
    {"pulse", PresetType::Strobe},
    {"random", PresetType::Flash},
};

/// Black stands for "no colour".
QColor ColorFromName(const QString &word) {
    struct NamedColor {
        const char *name;
        QRgb color;
    };
    static constexpr NamedColor kColors[] = {
        {"red", 0xff0000},    {"green", 0x00ff00},   {"blue", 0x0000ff},     {"white", 0xffffff},
        {"cyan", 0x00ffff},   {"magenta", 0xff00ff}, {"yellow", 0xffff00},   {"pink", 0xff80c0},
        {"purple", 0x8000ff}, {"violet", 0x8000ff},  {"lavender", 0x8080ff}, {"turquoise", 0x80ffff},
        {"orange", 0xff8000}, {"cold", 0xffffe6},    {"warm", 0xffdcb9},
    };
    // An unknown name ends as black, so callers compare with black to see whether a colour was
    // found.
    for (const NamedColor &color : kColors) {
        if (word == QLatin1String(color.name)) {
            return QColor(color.color);
        }
    }
    return Qt::black;
}

bool Contains(const QString &text, const char *word) {
    return text.contains(QLatin1String(word));
}

// Works on its own copy of the text and removes each word wherever it occurs: "internal_program_3"
// leaves "3".
int NumberWithout(QString text, std::initializer_list<const char *> words) {
    for (const char *word : words) {
        text.remove(QLatin1String(word));
    }
    return ToInt(text);
}

/// The rules for one word. Each returns false when the word means nothing to it.
class PresetWord {
public:
    // Only the first "_" divides, so "iris_pulse_close" gives "iris" and "pulse_close". A "_" at
    // the very start does not divide, and the word then counts as plain.
    PresetWord(const QString &text, int channelType) : text(text), channelType(channelType) {
        const int split = text.indexOf(QLatin1Char('_'));
        if (split > 0) {
            prefix = text.left(split);
            suffix = text.mid(split + 1);
        }
    }

    // The first rule that returns true ends the chain, and a rule that returns false has left the
    // preset untouched. Name is skipped only when Special has set the name and picture itself,
    // because it would overwrite both.
    void Apply(CProfilePreset &preset) const {
        const bool joined = !prefix.isEmpty();
        const bool known = joined
                               ? JoinedWord(preset) || Shutter(preset) || Rotation(preset) || Gobo(preset) ||
                                     Color(preset) || Prism(preset)
                               : PlainWord(preset) || Zoom(preset) || Rotation(preset) || Gobo(preset) || Color(preset);
        if (known || !Special(preset)) {
            Name(preset);
        }
    }

private:
    // Must run after the rules, as the picture depends on the effect type: "pulse_close" has
    // effect type 1 and so gets Dimmer/DimClose. Most types take their standard name in place of
    // the word, so "lamp_on" becomes "Lamp On".
    void Name(CProfilePreset &preset) const {
        switch (preset.type) {
            // The Gobo rule has already set the name and picture from the number.
            case PresetType::Gobo:
                return;
            // These keep the word as their name, and the picture stays as it was in the preset.
            case PresetType::Color:
            case PresetType::HalfColor:
            case PresetType::Pattern:
                preset.name = text;
                return;
            case PresetType::Undefined:
                preset.name = text;
                break;
            default:
                preset.name = GetPresetTypeName(preset.type);
        }
        preset.picture = GetPresetTypeIcon(preset.type, preset.effectType);
    }

    bool PlainWord(CProfilePreset &preset) const {
        if (text == QLatin1String("dimmer")) {
            // Old files call the whole range of any channel a dimmer.
            preset.type = channelType == ChannelType::Zoom    ? PresetType::Zoom
                          : channelType == ChannelType::Focus ? PresetType::Focus
                          : channelType == ChannelType::Iris  ? PresetType::Iris
                                                              : PresetType::Dimmer;
            return true;
        }
        const WordType *row = FindWord(kPlainPresetWords, text);
        if (!row) {
            return false;
        }
        preset.type = row->type;
        // The same effect type that the Prism rule gives to a word without a known digit.
        if (row->type == PresetType::Prism) {
            preset.effectType = 2;
        }
        return true;
    }

    bool JoinedWord(CProfilePreset &preset) const {
        const WordType *row = FindWord(kJoinedPresetWords, text);
        if (!row) {
            return false;
        }
        preset.type = row->type;
        preset.effectType = text == QLatin1String("pulse_close") ? 1 : 0;
        return true;
    }

    // Comes after PlainWord, which takes "zoom" itself for the whole range. A word that merely
    // contains it, such as "zoomwide", stands for one value.
    bool Zoom(CProfilePreset &preset) const {
        if (!Contains(text, "zoom")) {
            return false;
        }
        preset.type = PresetType::ZoomValue;
        return true;
    }

    // The halves may come in either order: "strobe_random" and "random_strobe" both become a
    // Flash.
    bool Shutter(CProfilePreset &preset) const {
        const auto isShutter = [](const QString &half) {
            return half == QLatin1String("strobe") || half == QLatin1String("shutter");
        };
        if (!isShutter(prefix) && !isShutter(suffix)) {
            return false;
        }
        // When both halves name the shutter, the suffix is looked up. "shutter_strobe" finds no
        // action that way and goes on to the next rules.
        const WordType *row = FindWord(kShutterActions, isShutter(prefix) ? suffix : prefix);
        if (!row) {
            return false;
        }
        preset.type = row->type;
        return true;
    }

    // The word tells only the kind of movement; the channel type tells what moves. Where the two
    // do not fit together the type stays undefined and the word is left to the later rules, so
    // "gobo12_rotate" can still become a gobo.
    bool Rotation(CProfilePreset &preset) const {
        // A range test that depends on the order of the ChannelType numbers: a type inserted
        // between these two would count as a gobo part.
        const bool goboPart = channelType >= ChannelType::GoboRotation && channelType <= ChannelType::GoboWheelRotation;
        const bool prismPart = channelType == ChannelType::Prism || channelType == ChannelType::PrismRotation;
        int type = PresetType::Undefined;
        bool back = false;
        if (Contains(text, "rotate") || Contains(text, "rotation")) {
            if (channelType == ChannelType::ColorWheel || channelType == ChannelType::ColorWheelRotation) {
                type = PresetType::ColorWheelRotation;
            } else if (channelType == ChannelType::GoboWheel) {
                type = PresetType::GoboWheelRotation;
            } else if (goboPart) {
                type = PresetType::GoboRotation;
            } else if (prismPart) {
                type = PresetType::PrismRotation;
            }
            back = Contains(text, "right") || Contains(text, "counter");
        } else if (Contains(text, "index")) {
            type = goboPart ? PresetType::GoboIndex : prismPart ? PresetType::PrismIndex : PresetType::Undefined;
        } else if (Contains(text, "pulse")) {
            // Other channel types have no pulse here. On an iris channel, "iris_pulse_close"
            // becomes an IrisPulse with effect type 1, which shows Iris/IrisPulsCl.
            static constexpr std::array<std::pair<int, int>, 5> kPulses{{
                {ChannelType::Dimmer, PresetType::DimmerPulse},
                {ChannelType::Iris, PresetType::IrisPulse},
                {ChannelType::Zoom, PresetType::ZoomPulse},
                {ChannelType::Shutter, PresetType::Strobe},
                {ChannelType::Frost, PresetType::FrostPulse},
            }};
            for (const auto &pulse : kPulses) {
                if (pulse.first == channelType) {
                    type = pulse.second;
                }
            }
            back = Contains(text, "close");
        }
        if (type == PresetType::Undefined) {
            return false;
        }
        preset.type = type;
        preset.effectType = back ? 1 : 0;
        return true;
    }

    // Traced for "gobo12_shake": the two characters after "gobo" give 12, so the name is
    // "Gobo0012.png", the picture lies in System/Gobos/ and the function is 3.
    bool Gobo(CProfilePreset &preset) const {
        const int position = text.indexOf(QLatin1String("gobo"));
        if (position < 0) {
            return false;
        }
        // The limit keeps a minus sign out of the file name: "gobo-1" counts as gobo 0.
        const int number = std::max(0, ToInt(text.mid(position + 4, 2)));
        preset.type = PresetType::Gobo;
        preset.name = QStringLiteral("Gobo%1.png").arg(number, 4, 10, QLatin1Char('0'));
        preset.picture = QLatin1String("System/Gobos/") + preset.name;
        preset.function = Contains(text, "rotate") ? 1 : Contains(text, "index") ? 2 : Contains(text, "shake") ? 3 : 0;
        return true;
    }

    // Handles one colour ("red"), two colours ("red_blue") and a shade of one ("dark_red").
    // Nothing is written to the preset until the whole word is understood.
    bool Color(CProfilePreset &preset) const {
        const QColor none = Qt::black;
        QColor first = ColorFromName(prefix.isEmpty() || suffix.isEmpty() ? text : prefix);
        QColor second = none;
        if (!prefix.isEmpty() && !suffix.isEmpty()) {
            second = ColorFromName(suffix);
            // The second half must always be a colour, as the shades below are computed from it.
            if (second == none) {
                return false;
            }
            // The prefix is no colour here but changes the second one, which then moves to the
            // first place. "dark_red" is red at half its brightness, and clearing the second makes
            // it a plain Color.
            const bool light = prefix == QLatin1String("light");
            if (light || prefix == QLatin1String("dark") || prefix == QLatin1String("deep")) {
                first = light ? second.lighter(150) : second.darker(200);
                second = none;
            }
        }
        if (first == none) {
            return false;
        }
        preset.type = second == none ? PresetType::Color : PresetType::HalfColor;
        preset.colors[0] = first;
        if (second != none) {
            // For a half colour the effect type is the number of colours stored, here 2.
            preset.colors[1] = second;
            preset.effectType = 2;
        }
        return true;
    }

    // The effect type is one less than the digit in the word: "prism_4" gives 3. Digits are tested
    // before "close", and a word with neither counts as a 3.
    bool Prism(CProfilePreset &preset) const {
        if (!Contains(text, "prism")) {
            return false;
        }
        preset.type = PresetType::Prism;
        preset.effectType = Contains(text, "2")       ? 1
                            : Contains(text, "4")     ? 3
                            : Contains(text, "5")     ? 4
                            : Contains(text, "close") ? 0
                                                      : 2;
        return true;
    }

    // Leaves the type as it is, so a new preset stays undefined but still shows a fitting picture.
    // "macro_12" gets System/Presets/Auto/Auto12.png.
    bool Special(CProfilePreset &preset) const {
        QString picture;
        if (Contains(text, "reset")) {
            picture = QStringLiteral("Lamp/Reset");
        } else if (Contains(text, "stop")) {
            picture = QStringLiteral("Rotation/RotOff");
        } else if (Contains(text, "audio") || Contains(text, "sound")) {
            picture = QStringLiteral("Sound");
        } else if (Contains(text, "macro")) {
            picture = QStringLiteral("Auto/Auto%1").arg(NumberWithout(text, {"macro", "_"}));
        } else if (Contains(text, "program")) {
            picture = QStringLiteral("Auto/Auto%1").arg(NumberWithout(text, {"internal", "program", "_"}));
        } else if (Contains(text, "color")) {
            picture = QStringLiteral("Auto/Color%1").arg(NumberWithout(text, {"color", "_"}));
        } else {
            return false;
        }
        preset.name = text;
        preset.picture = QLatin1String("System/Presets/") + picture + QLatin1String(".png");
        return true;
    }

    // Refers to the caller's string, so a PresetWord must not outlive it. GuessPreset uses it up
    // within one statement.
    const QString &text;
    int channelType;
    /// Both empty unless a "_" divides the word.
    QString prefix;
    QString suffix;
};

}  // namespace

// The preset should be new: the rules set only what the word tells them, and older details would
// remain beside the new type.
void GuessPreset(const QString &word, int channelType, CProfilePreset &preset) {
    PresetWord(word, channelType).Apply(preset);
}
