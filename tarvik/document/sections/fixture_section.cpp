/*
 * Converts fixtures to and from the attributes of the current element. Writing stores only the
 * newest form of the group layouts and leaves out the name display and picture where they are at
 * their defaults. Reading also accepts the older forms, checks the patch data before a fixture is
 * made and then fills in look, layouts and default presets. The profile comes from the caller,
 * since only the patch and appearance are handled here.
 */
#include "tarvik/document/sections/fixture_section.h"

#include <QtCore/QtMath>

#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

constexpr int kLargestScale = 10'000;  // hundredths

void WritePlace(CTarvikFile &file, const CFixture &fixture) {
    file.WriteString("VNName", fixture.name);
    file.WriteInt("VNAddress", fixture.Address());
    file.WriteInt("VNUniverse", fixture.Universe());
    file.WriteInt("VNId", fixture.id);
    file.WriteBool("VNInvPan", fixture.invertPan);
    file.WriteBool("VNInvTilt", fixture.invertTilt);
}

GroupLayout MakeLayout(int x, int y, int scale, int drawMode) {
    // Scales are stored in hundredths: 150 becomes 1.5. Zero, negative or larger than
    // kLargestScale falls back to 1.
    return {{x, y}, scale > 0 && scale <= kLargestScale ? float(scale) / 100 : 1, drawMode};
}

void ReadLayouts(CTarvikFile &file, CFixture &fixture) {
    const AttributeReader io{file};
    int drawMode = 0, scale = 100;
    // One draw mode and zoom for the whole fixture; they fill in for what the rows below don't
    // say.
    io("VNDrawType", drawMode);
    io("VNZoom", scale);
    IntRows rows;
    // Each of these is younger than the next and says more of every group.
    int fields = 0;
    if (ReadIntRows(file, "VNGroupParams", rows)) {
        fields = 4;
    } else if (ReadIntRows(file, "VNGroupPos", rows)) {
        fields = 3;
    } else if (ReadIntRows(file, "VNPosition", rows)) {
        fields = 2;
    }
    for (const QVector<int> &row : rows) {
        // The row must have exactly the length of its form, which also makes row[0] and row[1]
        // valid. A row of three has its own scale but takes the common draw mode; a row of two
        // takes both common values.
        if (row.size() == fields) {
            fixture.AddGroupLayout(MakeLayout(row[0], row[1], row.value(2, scale), row.value(3, drawMode)));
        }
    }
    if (fields > 0) {
        return;
    }
    int x = 0, y = 0;  // the light edition has no groups
    io("VNPosX", x);
    io("VNPosY", y);
    fixture.AddGroupLayout(MakeLayout(x, y, scale, drawMode));
}

void ReadLook(CTarvikFile &file, CFixture &fixture) {
    // The colour is looked for only if the flag is in the file, matching WriteFixture, which
    // writes the two together or not at all.
    if (file.ReadBool("VNDisplayName", fixture.displayName)) {
        file.ReadColor("VNClrName", fixture.nameColor);
    }
    if (file.ReadBool("VNDefaultPic", fixture.defaultPicture)) {
        file.ReadMediaPath("VNPicture", fixture.picture, !fixture.defaultPicture);
    }
}

void WriteDefaultPresets(CTarvikFile &file, const CFixture &fixture) {
    const QVector<quint8> &values = fixture.defaultPresetValues;
    if (values.isEmpty()) {
        return;
    }
    // Values and states are parallel lists, one entry per preset; reading ignores both if either
    // is missing.
    file.WriteDecimalBytes("VNDefaultPresetsValue",
                           QByteArray(reinterpret_cast<const char *>(values.constData()), values.size()));
    file.WriteFlags("VNDefaultPresetsState", fixture.defaultPresetStates);
}

void ReadDefaultPresets(CTarvikFile &file, CFixture &fixture) {
    QByteArray values;
    QVector<bool> states;
    if (!file.ReadDecimalBytes("VNDefaultPresetsValue", values) || !file.ReadFlags("VNDefaultPresetsState", states) ||
        values.isEmpty()) {
        return;
    }
    for (const char value : qAsConst(values)) {
        fixture.defaultPresetValues.append(quint8(value));
    }
    // Brings the states to the number of values: surplus ones are cut off, missing ones become
    // false.
    states.resize(values.size());
    fixture.defaultPresetStates = states;
    fixture.FitDefaultPresets();
}

}  // namespace

void WriteFixture(CTarvikFile &file, const CFixture &fixture, const std::vector<GroupLayout> &layouts) {
    WritePlace(file, fixture);
    file.WriteInt("VNAngle", fixture.angle);
    if (fixture.displayName) {
        file.WriteBool("VNDisplayName", true);
        file.WriteColor("VNClrName", fixture.nameColor);
    }
    if (!fixture.defaultPicture) {
        file.WriteBool("VNDefaultPic", false);
        file.WriteString("VNPicture", fixture.picture);
    }
    IntRows rows;
    for (const GroupLayout &layout : layouts) {
        // Rounded, not cut off: a scale of 1.15 is inexact as a float and must still be stored as
        // 115.
        rows.push_back({layout.position.x(), layout.position.y(), qRound(layout.scale * 100), layout.drawMode});
    }
    WriteIntRows(file, "VNGroupParams", rows);
    WriteDefaultPresets(file, fixture);
}

void Write3DFixture(CTarvikFile &file, const CFixture &fixture, const QPoint &position) {
    WritePlace(file, fixture);
    // A single position instead of rows per group. ReadLayouts reads these two names when it finds
    // no group rows.
    file.WriteInt("VNPosX", position.x());
    file.WriteInt("VNPosY", position.y());
    file.WriteBool("VNUpdated", fixture.updated);
}

std::unique_ptr<CFixture> ReadFixture(CTarvikFile &file, CFixtureProfileData *profile) {
    const AttributeReader io{file};
    FixtureSetup setup;
    setup.profile = profile;
    // A file without VNId thus gives the fixture the number 0, which passes the check below.
    setup.id = 0;
    file.ReadString("VNName", setup.name);
    file.ReadInt("VNAddress", setup.address);
    file.ReadInt("VNUniverse", setup.universe);
    file.ReadInt("VNId", setup.id);
    io("VNInvPan", setup.invertPan);
    io("VNInvTilt", setup.invertTilt);
    io("VNAngle", setup.angle);
    // Universe and address serve as array indices elsewhere, so a fixture outside the ranges is
    // refused as a whole and the caller gets null.
    if (setup.id < 0 || setup.universe < 0 || setup.universe >= kMaxUniverses || setup.address < 0 ||
        setup.address >= kUniverseChannels) {
        return nullptr;
    }
    auto fixture = std::make_unique<CFixture>(setup);
    ReadLook(file, *fixture);
    ReadLayouts(file, *fixture);
    ReadDefaultPresets(file, *fixture);
    return fixture;
}
