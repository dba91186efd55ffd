/*
 * Builds a profile with one mode from lines of the form "key = value". Reader properties go
 * straight into the profile; a Channel line adds a channel, whose type is looked up by word and
 * whose presets are taken from the lines after it. Fine halves are paired at once with a channel
 * read before them, which is why the order of lines matters. Beams are given out last, because
 * that takes the numbers of pans and colours in the whole mode.
 */
#include "common/profiles/text_profile.h"

#include <QStringList>
#include <algorithm>
#include <array>

#include "common/base/text_encoding.h"
#include "common/files/settings_text.h"
#include "common/profiles/preset_word.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "common/profiles/word_table.h"

namespace {

// Rows marked true match inside a longer word, the others only the whole word, and the first match
// wins. So "strobe_speed" is a shutter, since "strobe" stands before "speed", and "color_macro" is
// a macro, since "color" has to match as a whole.
constexpr WordType kChannelWords[] = {
    {"pan", ChannelType::Pan},
    {"tilt", ChannelType::Tilt},
    {"red", ChannelType::Red},
    {"green", ChannelType::Green},
    {"blue", ChannelType::Blue},
    {"white", ChannelType::White},
    {"cyan", ChannelType::Cyan},
    {"magenta", ChannelType::Magenta},
    {"yellow", ChannelType::Yellow},
    {"hue", ChannelType::Hue},
    {"saturation", ChannelType::Saturation},
    {"value", ChannelType::Value},
    {"color", ChannelType::ColorWheel},
    {"color_rotate", ChannelType::ColorWheelRotation},
    {"dimmer", ChannelType::Dimmer},
    {"gobo", ChannelType::GoboWheel},
    {"gobo_rotate", ChannelType::GoboRotation},
    {"iris", ChannelType::Iris},
    {"zoom", ChannelType::Zoom},
    {"shutter", ChannelType::Shutter},
    {"strobe", ChannelType::Shutter, true},
    {"focus", ChannelType::Focus},
    {"prism", ChannelType::Prism},
    {"prism_rotate", ChannelType::PrismRotation},
    {"speed", ChannelType::Speed, true},
    {"macro", ChannelType::Macro, true},
    {"control", ChannelType::Control, true},
    {"reset", ChannelType::Reset, true},
};

class TextProfileReader {
public:
    // Keeps a reference to the first mode, so the profile must have one already, and its list of
    // modes must not change while the reader works.
    TextProfileReader(CProfile &profile, const ProfilePolicy &policy)
        : profile(profile), mode(profile.modes.front()), policy(policy) {}

    void Read(const QString &text) {
        const QStringList lines = TextLines(text);
        for (int i = 0; i < lines.size(); ++i) {
            // "key = value": the characters on both sides of the sign don't belong to either.
            const int sign = lines[i].indexOf(QLatin1Char('='));
            // Skips lines without a sign and lines that start with it, which have no key.
            if (sign <= 0) {
                continue;
            }
            // In "Channel = pan" the sign is at 8: the first 7 characters are the key, and the
            // value starts at 10.
            const QString key = lines[i].left(sign - 1);
            const QString value = lines[i].mid(sign + 2);
            if (key != QLatin1String("Channel")) {
                ReadProperty(key, value);
                continue;
            }
            QString presets;
            // Takes the lines up to the next empty one as presets, even those with a sign in them.
            // They are joined as they are, and ReadPresets splits the result at spaces. The outer
            // loop then steps over the empty line.
            while (++i < lines.size() && !lines[i].isEmpty()) {
                presets += lines[i];
            }
            ReadChannel(value, presets);
        }
        AssignBeams();
    }

private:
    // Keys that aren't known are ignored. The beam angle is also used for the presets of channels,
    // so it affects only channels that come after it.
    void ReadProperty(const QString &key, const QString &value) {
        static constexpr WordType kViews[] = {
            {"VIEW_TYPE_COLOR_CHANGER", FixtureType::Led},
            {"VN_FX_OTHER", FixtureType::Scanner},
            {"OL_FX_OTHER", FixtureType::Scanner},
            {"VIEW_TYPE_HEAD", FixtureType::MovingHead},
        };
        if (key == QLatin1String("ViewType")) {
            const WordType *view = FindWord(kViews, value);
            profile.fixtType = view ? view->type : FixtureType::Other;
        } else if (key == QLatin1String("ViewAnglePan")) {
            profile.ampliPan = ReadAngle(value);
        } else if (key == QLatin1String("ViewAngleTilt")) {
            profile.ampliTilt = ReadAngle(value);
        } else if (key == QLatin1String("ViewAngleBeam")) {
            profile.beamOpening = ReadAngle(value);
        }
    }

    // Keeps damaged angles within 100 turns either way: 40000 becomes 36000.
    static int ReadAngle(const QString &value) {
        constexpr int kMostDegrees = 36000;
        return std::clamp(ToInt(value), -kMostDegrees, kMostDegrees);
    }

    void ReadChannel(const QString &word, const QString &presets) {
        CProfileChannel &channel = *mode.Append(std::make_unique<CProfileChannel>());
        channel.index = mode.Count() - 1;
        // "upan" is the fine half of the "pan" before it.
        const bool fine = word.startsWith(QLatin1Char('u'));
        // For "upan" the table is asked for "pan", so both halves get the same type, by which they
        // are paired.
        const WordType *row = FindWord(kChannelWords, fine ? word.mid(1) : word);
        channel.type = row ? row->type : ChannelType::Undefined;
        // A known or empty word is replaced by the name of the type; an unknown one is kept as the
        // name, so that the user still sees it.
        channel.name = row || word.isEmpty() ? GetChannelTypeName(channel.type, policy) : word;
        // A fine half without a partner goes on as a channel of its own, but gets no presets.
        if (fine && PairWithCoarse(channel)) {
            return;
        }
        // From now on a later fine half of this type may choose this channel.
        unpaired[static_cast<size_t>(channel.type)].push_back(channel.index);
        if (!fine && !word.isEmpty() && channel.HasPresets()) {
            ReadPresets(channel, presets);
        }
    }

    /// The fine half of a pair belongs to the last channel of its type that has none yet.
    bool PairWithCoarse(CProfileChannel &fine) {
        // The list works as a stack: after "pan", "pan", "upan", "upan" the first "upan" goes to
        // the second pan and the second "upan" to the first. Removing the chosen channel keeps it
        // from getting two fine halves.
        std::vector<int> &candidates = unpaired[static_cast<size_t>(fine.type)];
        if (candidates.empty()) {
            return false;
        }
        CProfileChannel &coarse = *mode.At(candidates.back());
        candidates.pop_back();
        coarse.msb = true;
        coarse.pairIndex = fine.index;
        fine.lsb = true;
        fine.pairIndex = coarse.index;
        return true;
    }

    // Each piece is a word, a first and a last DMX value, such as "open,0,10". Pieces that don't
    // split into such fields are skipped, and the index counts only the presets kept.
    void ReadPresets(CProfileChannel &channel, const QString &presets) {
        if (channel.HasParameters()) {
            channel.SetDefaultParameters(policy);
        }
        for (const QString &piece : presets.split(QLatin1Char(' '))) {
            const std::optional<QStringList> fields = Fields(piece, QLatin1Char(','), 3);
            if (!fields) {
                continue;
            }
            auto preset = std::make_unique<CProfilePreset>();
            preset->index = channel.presets.Count();
            GuessPreset(fields->at(0), channel.type, *preset);
            preset->dmxStart = static_cast<quint8>(ToInt(fields->at(1)));
            preset->dmxEnd = static_cast<quint8>(ToInt(fields->at(2)));
            // The defaults come last, when the type and the DMX range of the preset are set.
            preset->SetDefaultValue();
            preset->SetDefaultParams(profile.beamOpening, policy);
            channel.presets.Append(std::move(preset));
        }
    }

    /// Several pans or colours mean several beams, in the order of the channels.
    void AssignBeams() {
        // None equals Groups, one past the real groups, and the array has a slot for it. So every
        // channel can be counted without a test, and that last count is simply not used.
        enum Group { Pan, Tilt, First, Second, Third, Groups, None = Groups };
        const auto groupOf = [](int type) {
            switch (type) {
                case ChannelType::Pan:
                    return Pan;
                case ChannelType::Tilt:
                    return Tilt;
                case ChannelType::Red:
                case ChannelType::Cyan:
                case ChannelType::Hue:
                    return First;
                case ChannelType::Green:
                case ChannelType::Magenta:
                case ChannelType::Saturation:
                    return Second;
                case ChannelType::Blue:
                case ChannelType::Yellow:
                case ChannelType::Value:
                    return Third;
                default:
                    return None;
            }
        };
        std::array<int, Groups + 1> count{};
        for (const auto &channel : mode) {
            if (!channel->lsb) {
                ++count[groupOf(channel->type)];
            }
        }
        // Two reds and one pan give two beams; one of each gives one, which needs no assignment.
        const int beams = std::max(count[Pan], count[First]);
        if (beams < 2) {
            return;
        }
        // Several colours override the type read from ViewType; several pans alone leave it.
        if (count[First] > 1) {
            profile.fixtType = FixtureType::Led;
            profile.object3D = QStringLiteral("System/3D/LED/LED5.png");
            profile.beamNumber = count[First];
        }
        for (int beam = 0; beam < beams; ++beam) {
            profile.beams.emplace_back(beam, 0);
        }
        // The same array now holds the next beam of each group: with red, green, blue, red, green,
        // blue, the first three get beam 0 and the others beam 1.
        count.fill(0);
        for (const auto &channel : mode) {
            const Group group = groupOf(channel->type);
            if (group == None) {
                continue;
            }
            // A fine half belongs to the beam of its coarse half, which stands before it.
            if (channel->lsb) {
                // Fine halves take no number of their own, which would shift the beams of the
                // channels after them.
                channel->beams = mode.At(channel->pairIndex)->beams;
            } else {
                channel->beams.push_back(count[group]++);
            }
        }
    }

    CProfile &profile;
    CProfileChannelList &mode;
    // Holds positions in the mode, with one list for each type.
    const ProfilePolicy &policy;
    /// The channels of each type that may still get a fine half.
    std::array<std::vector<int>, ChannelType::Count> unpaired;
};

}  // namespace

void ReadTextProfile(const QString &text, CProfile &profile, const ProfilePolicy &policy) {
    profile.Reset();
    TextProfileReader(profile, policy).Read(text);
}
