#include "tests/common/support/generic_profiles.h"

#include <QDir>
#include <QFile>
#include <QXmlStreamWriter>
#include <vector>

namespace {

struct Preset {
    int type;
    const char *name;
    const char *picture;
    int start;
    int end;
    /// Red + 256 x green + 65536 x blue.
    int color = -1;
};

struct Channel {
    int type;
    const char *name;
    std::vector<Preset> presets = {};
    /// The index of the other half of a 16-bit channel, and whether this one is the fine half.
    int pair = -1;
    bool fine = false;
    /// The channel that a rotation acts on.
    int target = -1;
};

struct Fixture {
    const char *name;
    int fixtType;
    const char *object;
    std::vector<Channel> channels;
};

const std::vector<Preset> kDimmer{{4, "Dimmer", "Dimmer/Dimmer", 0, 255}};
const std::vector<Preset> kShutter{{20, "Shutter closed", "Shutter/ShutterClose", 0, 9},
                                   {19, "Shutter open", "Shutter/ShutterOpen", 10, 19},
                                   {21, "Strobe", "Shutter/ShutterStrob", 20, 255}};
const std::vector<Preset> kColorWheel{{1, "White", "Color", 0, 19, 0xffffff},
                                      {1, "Red", "Color", 20, 39, 0x0000ff},
                                      {1, "Blue", "Color", 40, 59, 0xff0000},
                                      {3, "Color wheel Rotation", "Rotation/ColorRotRight", 128, 255}};
const std::vector<Preset> kGobos{
    {7, "Open", "Undef", 0, 19}, {7, "Dots", "Undef", 20, 39}, {7, "Bars", "Undef", 40, 59}};

Fixture GetFixture(GenericProfile profile) {
    switch (profile) {
        case GenericProfile::Dimmer:
            return {"Dimmer", 1, "TRAD/TRAD1", {{7, "Dimmer", kDimmer}}};
        case GenericProfile::Rgb:
            return {"RGB", 0, "LED/LED1", {{25, "Red"}, {26, "Green"}, {27, "Blue"}}};
        case GenericProfile::Rgbw:
            return {"RGBW",
                    0,
                    "LED/LED1",
                    {{7, "Dimmer", kDimmer},
                     {15, "Shutter", kShutter},
                     {25, "Red"},
                     {26, "Green"},
                     {27, "Blue"},
                     {31, "White"}}};
        case GenericProfile::Scanner:
            return {"Scanner",
                    2,
                    "SCAN/SCAN1",
                    {{1, "Pan"},
                     {2, "Tilt"},
                     {5, "Color wheel", kColorWheel},
                     {8, "Gobo wheel", kGobos},
                     {15, "Shutter", kShutter},
                     {7, "Dimmer", kDimmer}}};
        case GenericProfile::MovingHead:
            break;
    }
    return {"Moving Head",
            3,
            "MH/MH1",
            {{1, "Pan", {}, 1},
             {1, "Pan", {}, 0, true},
             {2, "Tilt", {}, 3},
             {2, "Tilt", {}, 2, true},
             {18, "Speed", {{28, "Speed", "Speed/Speed", 0, 255}}},
             {7, "Dimmer", kDimmer},
             {15, "Shutter", kShutter},
             {5, "Color wheel", kColorWheel},
             {8, "Gobo wheel", kGobos},
             {9, "Gobo Rot", {{8, "Gobo Rotation", "Rotation/GoboRotRight", 0, 255}}, -1, false, 8},
             {19, "Prism", {{0, "Off", "Undef", 0, 127}, {31, "Prism", "Prism/Prism3F", 128, 255}}},
             {16, "Focus", {{24, "Focus", "Focus/Focus", 0, 255}}},
             {14, "Zoom", {{15, "Zoom", "Zoom/Zoom", 0, 255}}}}};
}

class XmlText {
public:
    explicit XmlText(QByteArray &text) : xml(&text) { xml.setAutoFormatting(true); }
    void Start(const char *element) { xml.writeStartElement(QLatin1String(element)); }
    void End() { xml.writeEndElement(); }
    void Write(const char *name, const QString &value) { xml.writeAttribute(QLatin1String(name), value); }
    void Write(const char *name, int value) { Write(name, QString::number(value)); }

private:
    QXmlStreamWriter xml;
};

void WritePreset(XmlText &xml, const Preset &preset) {
    xml.Start("VNPreset");
    xml.Write("VNPresetType", preset.type);
    xml.Write("VNPresetName", QLatin1String(preset.name));
    xml.Write("VNPresetIcon", QStringLiteral("System/Presets/%1.png").arg(QLatin1String(preset.picture)));
    xml.Write("VNPresetDmxStart", preset.start);
    xml.Write("VNPresetDmxEnd", preset.end);
    const bool wholeRange = preset.type == 4 || preset.type == 15;
    xml.Write("VNPresetDmxDefault", wholeRange ? preset.end : (preset.start + preset.end) / 2);
    xml.Write("VNPresetDefaultPreset", preset.type == 4 || preset.type == 19);
    if (preset.color >= 0) {
        xml.Write("VNPresetColor", preset.color);
    }
    if (preset.type == 4 || preset.type == 24) {
        xml.Write("VNPresetParamMin", 0);
        xml.Write("VNPresetParamMax", 100);
    }
    xml.End();
}

void WriteChannel(XmlText &xml, const Channel &channel) {
    xml.Start("VNChannel");
    xml.Write("VNChannelType", channel.type);
    xml.Write("VNChannelName", QLatin1String(channel.name));
    xml.Write("VNChannelCommon", 1);
    xml.Write("VNChannelMSB", channel.pair >= 0 && !channel.fine);
    xml.Write("VNChannelLSB", channel.pair >= 0 && channel.fine);
    if (channel.pair >= 0) {
        xml.Write("VNChannel16BitsIndex", channel.pair);
    }
    if (channel.target >= 0) {
        xml.Write("VNChannelTarget", channel.target);
    }
    if (!channel.fine) {
        xml.Start("VNPresets");
        for (const Preset &preset : channel.presets) {
            WritePreset(xml, preset);
        }
        xml.End();
    }
    xml.End();
}

}  // namespace

QString GetGenericProfilePath(GenericProfile profile) {
    return QStringLiteral("Generic/%1.op1").arg(QLatin1String(GetFixture(profile).name));
}

QByteArray GetGenericProfileXml(GenericProfile profile) {
    const Fixture fixture = GetFixture(profile);
    QByteArray text;
    XmlText xml(text);
    xml.Start("VNFile");
    xml.Write("Version", QStringLiteral("2.0"));
    xml.Start("VNProfile");
    xml.Start("VNProperties");
    xml.Write("VNFixtPath", GetGenericProfilePath(profile));
    xml.Write("VNFixtType", fixture.fixtType);
    xml.Write("VN3DObject", QStringLiteral("System/3D/%1.png").arg(QLatin1String(fixture.object)));
    xml.End();
    xml.Start("VNModes");
    xml.Write("VNNbMode", 1);
    xml.Start("VNMode");
    xml.Write("VNNbChannel", static_cast<int>(fixture.channels.size()));
    for (const Channel &channel : fixture.channels) {
        WriteChannel(xml, channel);
    }
    xml.End();
    xml.End();
    xml.End();
    xml.End();
    return text.trimmed();
}

bool WriteGenericProfiles(const QString &profilesFolder) {
    const QDir folder(profilesFolder);
    if (!folder.mkpath(QStringLiteral("Generic"))) {
        return false;
    }
    for (GenericProfile profile : kGenericProfiles) {
        QFile file(folder.filePath(GetGenericProfilePath(profile)));
        const QByteArray xml = GetGenericProfileXml(profile);
        if (!file.open(QIODevice::WriteOnly) || file.write(xml) != xml.size()) {
            return false;
        }
    }
    return true;
}
