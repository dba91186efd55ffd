/*
 * Stores a profile as nested elements and attributes of a CVNFile, builds it again from them, and
 * picks out the few facts that a list of profiles shows. The For... templates take an
 * AttributeReader or an AttributeWriter and run the same sequence for both directions. Both act on
 * the current element of the file, which is the state that all functions share: each must stand on
 * the right element before it touches attributes, and go back after it has added children. Types
 * are handled before the values that depend on them. Reading fills a fresh profile, which replaces
 * the caller's only at the end.
 */
#include "common/profiles/profile_xml.h"

#include <algorithm>
#include <cmath>

#include "common/files/vn_file.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"

// Reading and writing share one list of attributes for each element: a template whose first argument either reads or
// writes. So both sides agree on the names, on the order and on what belongs to which type.

namespace {

/// No number in a profile comes near it; greater ones are damaged and would only overflow somewhere later.
constexpr int kLargestNumber = 1000000;
/// Cells across or down.
constexpr int kMostCells = 512;
// Limits the count that ReadProfileHeader takes from a file. ReadProfile doesn't use that count;
// it adds the modes it meets.
constexpr int kMostModes = 1000;
/// Beam positions are stored in hundredths.
constexpr int kBeamScale = 100;

// Fills values from the attributes of the current element. A number or colour that is missing or
// unusable leaves the value as it was, so callers set the default first.
struct AttributeReader {
    // Lets a shared template tell the directions apart where the condition for an attribute
    // depends on a value that reading has yet to fetch.
    static constexpr bool kReads = true;
    const CVNFile &file;

    void operator()(const char *name, QString &value) const { file.ReadString(name, value); }
    void operator()(const char *name, bool &value) const { file.ReadBool(name, value); }
    void operator()(const char *name, quint8 &value) const { file.ReadByte(name, value); }
    // The limits themselves are accepted: 1000000 is stored, 1000001 leaves the old value.
    void operator()(const char *name, int &value) const {
        int number = 0;
        if (file.ReadInt(name, number) && number >= -kLargestNumber && number <= kLargestNumber) {
            value = number;
        }
    }
    void operator()(const char *name, QColor &value) const {
        QColor color;
        if (file.ReadColor(name, color) && color.isValid()) {
            value = color;
        }
    }
};

// The counterpart of AttributeReader with the same overloads, so that a shared template compiles
// with either. It writes to whatever element is current.
struct AttributeWriter {
    static constexpr bool kReads = false;
    CVNFile &file;

    void operator()(const char *name, const QString &value) const { file.WriteString(name, value); }
    void operator()(const char *name, bool value) const { file.WriteBool(name, value); }
    void operator()(const char *name, quint8 value) const { file.WriteByte(name, value); }
    void operator()(const char *name, int value) const { file.WriteInt(name, value); }
    void operator()(const char *name, const QColor &value) const { file.WriteColor(name, value); }
};

// Profile is deduced as a const type when writing, so one list serves both directions. The names
// are the file format: changing one here makes existing files lose that value.
template <class Attribute, class Profile>
void ForProperties(const Attribute &attribute, Profile &profile) {
    attribute("VNFixtPath", profile.fixtPath);
    attribute("VNFixtType", profile.fixtType);
    attribute("VNShapeType", profile.shapeType);
    attribute("VNMatrixProfile", profile.matrixProfile);
    attribute("VNPictureIndex", profile.pictureIndex);
    attribute("VN3DObject", profile.object3D);
    attribute("VNBeamNumber", profile.beamNumber);
    attribute("VNBeamNumberY", profile.beamNumberY);
    attribute("VNBeamOpening", profile.beamOpening);
    attribute("VNPanTiltRot", profile.panTiltRot);
    attribute("VNAmpliPan", profile.ampliPan);
    attribute("VNAmpliTilt", profile.ampliTilt);
    attribute("VNTimePan", profile.timePan);
    attribute("VNTimeTilt", profile.timeTilt);
    attribute("VNDim", profile.dim);
    attribute("VNSizeX", profile.sizeX);
    attribute("VNSizeY", profile.sizeY);
    attribute("VNSizeZ", profile.sizeZ);
    attribute("VNIntensity", profile.intensity);
    attribute("VNBeamClr", profile.beamClr);
}

/// What follows the pair attributes of a channel that is no fine half.
template <class Attribute, class Channel>
void ForParameters(const Attribute &attribute, Channel &channel) {
    if (!channel.HasParameters()) {
        return;
    }
    attribute("VNChannelTarget", channel.targetIndex);
    attribute("VNChannelParamMin", channel.paramMin);
    attribute("VNChannelParamMax", channel.paramMax);
}

// Called after the type is known, since the channel itself says whether it has colours. For one
// that has none, nothing is read or written.
template <class Attribute, class Channel>
void ForColorRange(const Attribute &attribute, Channel &channel) {
    if (!channel.HasColorRange()) {
        return;
    }
    attribute("VNChannelColorMin", channel.colorMin);
    attribute("VNChannelColorMax", channel.colorMax);
}

// The type must come first, because it decides which of the later attributes belong to the preset.
// When reading, each condition below therefore tests values that were fetched a few lines earlier.
template <class Attribute, class Preset>
void ForPreset(const Attribute &attribute, Preset &preset) {
    attribute("VNPresetType", preset.type);
    attribute("VNPresetName", preset.name);
    attribute("VNPresetIcon", preset.picture);
    attribute("VNPresetDmxStart", preset.dmxStart);
    attribute("VNPresetDmxEnd", preset.dmxEnd);
    attribute("VNPresetDmxDefault", preset.dmxDefault);
    attribute("VNPresetDefaultPreset", preset.isDefault);

    const int fields = GetPresetFields(preset.type);
    // effectType is stored under one of two names, depending on the fields of the type: this one
    // or VNPresetEffectType.
    if (fields & PresetFields::PrismType) {
        attribute("VNPresetPrismType", preset.effectType);
    }
    // A writer leaves out a function of 0. A reader can't know the function yet and has to try;
    // the inner test then sees the value just read.
    if ((fields & PresetFields::Function) && (Attribute::kReads || preset.function > 0)) {
        attribute("VNPresetFunc", preset.function);
        if (preset.function > 0) {
            attribute("VNPresetParamMin", preset.paramMin);
            attribute("VNPresetParamMax", preset.paramMax);
            attribute("VNPresetEffectRot", preset.effectRotation);
        }
    }
    if (fields & PresetFields::Target) {
        attribute("VNPresetTarget", preset.targetIndex);
    }
    if (fields & PresetFields::ParamMin) {
        attribute("VNPresetParamMin", preset.paramMin);
    }
    if (fields & PresetFields::ParamMax) {
        attribute("VNPresetParamMax", preset.paramMax);
    }
    // Has to stand before the colours, because effectType also tells how many of them follow.
    if (fields & PresetFields::EffectType) {
        attribute("VNPresetEffectType", preset.effectType);
    }
    if (fields & (PresetFields::FirstColor | PresetFields::Colors)) {
        attribute("VNPresetColor", preset.colors[0]);
    }
    // The first colour is handled above for both kinds. With effectType 2 only the second follows,
    // with 3 the third as well, and from 4 on all four.
    if (fields & PresetFields::Colors) {
        attribute("VNPresetColor2", preset.colors[1]);
        if (preset.effectType >= 3) {
            attribute("VNPresetColor3", preset.colors[2]);
        }
        if (preset.effectType >= 4) {
            attribute("VNPresetColor4", preset.colors[3]);
        }
    }
}

// Turns stored hundredths back into positions: 29 becomes 0.29. A missing coordinate counts as 0,
// and the number of beams comes from the elements, not from VNNbBeam.
void ReadBeams(CVNFile &file, std::vector<QPointF> &beams) {
    const AttributeReader attribute{file};
    ForEachElement(file, "VNBeams", [&] {
        ForEachElement(file, "VNBeam", [&] {
            int x = 0;
            int y = 0;
            attribute("VNBeamPosX", x);
            attribute("VNBeamPosY", y);
            beams.emplace_back(double(x) / kBeamScale, double(y) / kBeamScale);
        });
    });
}

void ReadChannelBeams(CVNFile &file, std::vector<int> &beams) {
    ForEachElement(file, "VNBeams", [&] {
        ForEachElement(file, "VNBeam", [&] {
            // Starting at -1 makes a missing index look like a negative one, and both are dropped.
            // Indexes that are too high stay until ProfileTables::Build, which knows the number of
            // beams.
            int index = -1;
            AttributeReader{file}("VNBeamIndex", index);
            if (index >= 0) {
                beams.push_back(index);
            }
        });
    });
}

void ReadPresets(CVNFile &file, CProfileChannel &channel) {
    ForEachElement(file, "VNPresets", [&] {
        ForEachElement(file, "VNPreset", [&] {
            auto preset = std::make_unique<CProfilePreset>();
            // Taken before the preset is appended, so it equals the position that the preset gets:
            // the first has index 0.
            preset->index = channel.presets.Count();
            ForPreset(AttributeReader{file}, *preset);
            // Brings paths to one form: "a\b.png" becomes "a/b.png".
            preset->picture.replace(QLatin1Char('\\'), QLatin1Char('/'));
            channel.presets.Append(std::move(preset));
        });
    });
}

// The order matters: the type and the halves of a 16-bit pair decide what else is read.
// `pairIndex` remains a mere position here; the link to the other channel is resolved later.
void ReadChannel(CVNFile &file, CProfileChannel &channel) {
    const AttributeReader attribute{file};
    attribute("VNChannelType", channel.type);
    attribute("VNChannelName", channel.name);
    channel.name.remove(QChar(QChar::ReplacementCharacter));
    attribute("VNChannelCommon", channel.common);
    attribute("VNChannelMSB", channel.msb);
    // A channel can't be both halves. The coarse mark wins, and the fine one is then not even
    // looked at.
    if (!channel.msb) {
        attribute("VNChannelLSB", channel.lsb);
    }
    if (channel.msb || channel.lsb) {
        attribute("VNChannel16BitsIndex", channel.pairIndex);
    }
    ReadChannelBeams(file, channel.beams);
    // A fine half has no colours, parameters or presets of its own; WriteChannel stops at the same
    // place.
    if (channel.lsb) {
        return;
    }
    ForColorRange(attribute, channel);
    // The defaults go in before the attributes are read, so a file without a range, or with an
    // unusable one, keeps them.
    if (channel.HasParameters()) {
        channel.SetDefaultParameters(kDeskProfiles);  // the range of these types is the same for all
    }
    ForParameters(attribute, channel);
    ReadPresets(file, channel);
}

/// Drops further digits, but not a hundredth that binary fractions can't quite hold: 0.29 stays 29.
int ToHundredths(double position) {
    // 0.29 * 100 gives 28.999..., which the cast would cut to 28; with 0.001 added it gives 29.
    // The cast cuts towards zero, so a negative position needs the nudge downwards: -0.29 gives
    // -29. A position of 0.299 still gives 29.
    return static_cast<int>(position * kBeamScale + std::copysign(0.001, position));
}

// Adding an element makes it the current one, so the count must be written before the first beam
// is added. Beams are added to `list` by name of their parent, since the current element is by
// then the previous beam.
void WriteBeams(CVNFile &file, const std::vector<QPointF> &beams) {
    const ElementRef parent = file.CurrentElement();
    const ElementRef list = file.AddElement("VNBeams");
    file.WriteInt("VNNbBeam", static_cast<int>(beams.size()));
    for (const QPointF &beam : beams) {
        file.AddElement(list, "VNBeam");
        file.WriteInt("VNBeamPosX", ToHundredths(beam.x()));
        file.WriteInt("VNBeamPosY", ToHundredths(beam.y()));
    }
    file.GoTo(parent);
}

// No list at all stands for a channel without beams, and reading it back gives an empty vector
// again.
void WriteChannelBeams(CVNFile &file, const std::vector<int> &beams) {
    if (beams.empty()) {
        return;
    }
    const ElementRef channel = file.CurrentElement();
    const ElementRef list = file.AddElement("VNBeams");
    file.WriteInt("VNNbBeam", static_cast<int>(beams.size()));
    for (int beam : beams) {
        file.AddElement(list, "VNBeam");
        file.WriteInt("VNBeamIndex", beam);
    }
    file.GoTo(channel);
}

/// `pair` is the position of the other half, -1 for none.
void WriteChannel(CVNFile &file, const CProfileChannel &channel, int pair) {
    const AttributeWriter attribute{file};
    attribute("VNChannelType", channel.type);
    attribute("VNChannelName", channel.name);
    attribute("VNChannelCommon", channel.common);
    // A half whose partner isn't in the mode gets neither mark, so the file never points to a
    // missing channel. If both marks are set, coarse wins, as in ReadChannel.
    const bool coarse = channel.msb && pair >= 0;
    const bool fine = !coarse && channel.lsb && pair >= 0;
    attribute("VNChannelMSB", coarse);
    attribute("VNChannelLSB", fine);
    if (coarse || fine) {
        attribute("VNChannel16BitsIndex", pair);
    }
    if (channel.lsb) {
        WriteChannelBeams(file, channel.beams);
        return;
    }
    ForColorRange(attribute, channel);
    ForParameters(attribute, channel);
    // This goes back to the channel element at its end; the presets below would otherwise be added
    // in the wrong place.
    WriteChannelBeams(file, channel.beams);
    const ElementRef presets = file.AddElement("VNPresets");
    file.WriteInt("VNNbPreset", channel.presets.Count());
    for (const auto &preset : channel.presets) {
        file.AddElement(presets, "VNPreset");
        ForPreset(attribute, *preset);
    }
}

// An empty mode leaves no element, yet WriteProfile counts it: three modes with one empty give
// VNNbMode 3 and two VNMode elements.
void WriteMode(CVNFile &file, ElementRef modes, const CProfileChannelList &mode) {
    if (mode.IsEmpty()) {
        return;
    }
    const ElementRef element = file.AddElement(modes, "VNMode");
    file.WriteInt("VNNbChannel", mode.Count());
    // Pairs are stored as positions looked up in the mode as it stands now, not as the channels'
    // own `pairIndex`. A channel without a partner finds nothing and gets -1.
    const QHash<const CProfileChannel *, int> positions = GetChannelPositions(mode);
    for (const auto &channel : mode) {
        file.AddElement(element, "VNChannel");
        WriteChannel(file, *channel, positions.value(channel->pair, -1));
    }
}

/// Goes to the properties of the first profile below the current element.
bool SelectProperties(CVNFile &file) {
    return file.SelectElement("VNProfile") && file.SelectElement("VNProperties");
}

void ReadProperties(const CVNFile &file, CProfile &profile) {
    ForProperties(AttributeReader{file}, profile);
    // The type has to lie between Led and Other, both included; anything else is treated as Other.
    if (profile.fixtType < FixtureType::Led || profile.fixtType > FixtureType::Other) {
        profile.fixtType = FixtureType::Other;
    }
    // 0, negative numbers and 513 all become 1, so later code can count on 1 to 512 cells each
    // way.
    for (int *cells : {&profile.beamNumber, &profile.beamNumberY}) {
        if (*cells < 1 || *cells > kMostCells) {
            *cells = 1;
        }
    }
}

}  // namespace

bool ReadProfile(CVNFile &file, CProfile &profile) {
    const ElementRef start = file.CurrentElement();
    CProfile read;
    // The first step may succeed and the second fail, which leaves the file on another element;
    // hence the way back before giving up.
    if (!SelectProperties(file)) {
        file.GoTo(start);
        return false;
    }
    ReadProperties(file, read);
    ReadBeams(file, read.beams);
    // VNModes stands beside VNProperties, not in it, so the search has to start from the profile
    // again.
    file.SelectElement("..");

    // A new CProfile may bring modes of its own, which must not stand before those from the file.
    read.modes.clear();
    if (file.SelectElement("VNModes")) {
        ForEachElement(file, "VNMode", [&] {
            CProfileChannelList &mode = read.modes.emplace_back();
            ForEachElement(file, "VNChannel", [&] {
                auto channel = std::make_unique<CProfileChannel>();
                channel->index = mode.Count();
                ReadChannel(file, *channel);
                mode.Append(std::move(channel));
            });
        });
    }
    // Whoever takes the first mode relies on there being one, so a file without modes yields a
    // single empty one.
    if (read.modes.empty()) {
        read.modes.emplace_back();
    }
    file.GoTo(start);
    profile = std::move(read);
    return true;
}

void WriteProfile(CVNFile &file, const CProfile &profile, bool allModes) {
    const ElementRef start = file.CurrentElement();
    const ElementRef element = file.AddElement("VNProfile");
    file.AddElement("VNProperties");
    ForProperties(AttributeWriter{file}, static_cast<const ProfileProperties &>(profile));
    // A single beam isn't written; the profile then comes back with an empty list of beams.
    if (profile.beams.size() > 1) {
        WriteBeams(file, profile.beams);
    }

    // Added to `element` explicitly, because the current element is still the properties.
    const ElementRef modes = file.AddElement(element, "VNModes");
    file.WriteInt("VNNbMode", allModes ? static_cast<int>(profile.modes.size()) : 1);
    if (allModes) {
        for (const CProfileChannelList &mode : profile.modes) {
            WriteMode(file, modes, mode);
        }
    } else if (const CProfileChannelList *mode = profile.Mode()) {
        WriteMode(file, modes, *mode);
    }
    file.GoTo(start);
}

// The start of the file up to VNModes is enough, since the count is an attribute of that element.
// If that way fails, the whole profile is loaded instead, and the count stays 1. On failure
// `header` is left as it was.
bool ReadProfileHeader(const QString &path, ProfileHeader &header, QString *error) {
    CProfile profile;
    int modeCount = 1;
    CVNFile file(QString::fromLatin1(kDeskProfiles.fileVersion));
    if (file.LoadStart(path, "VNModes", error) && SelectProperties(file)) {
        ReadProperties(file, profile);
        file.SelectElement("..");
        if (file.SelectElement("VNModes")) {
            AttributeReader{file}("VNNbMode", modeCount);
        }
    } else if (!profile.Load(path, kDeskProfiles, error)) {  // a text profile, or a file that can't be read
        return false;
    }
    // A count of 0 becomes 1 and one of 5000 becomes 1000.
    header = {profile.fixtType, profile.shapeType, profile.matrixProfile, std::clamp(modeCount, 1, kMostModes)};
    return true;
}
