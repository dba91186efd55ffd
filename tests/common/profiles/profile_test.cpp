/*
 * Checks that profiles survive being written to element trees and files under both kDeskProfiles
 * and kMapperProfiles, and that damaged input ends in usable values. Most round trips compare
 * profiles through Content, which turns a profile into XML text, so a field that WriteProfile
 * leaves out isn't compared. FromXml goes the other way: it feeds a handwritten fragment to
 * ReadProfile and then derives the dependent fields. Tests on ProfileFiles work in a temporary
 * folder, those on Profile purely in memory. The later tests cover links between channels, which
 * exist both as a pointer and as an index and must agree.
 */
#include "common/profiles/profile.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include "common/files/vn_file.h"
#include "common/profiles/profile_policy.h"
#include "common/profiles/profile_xml.h"
#include "tests/common/support/generic_profiles.h"

namespace {

/// All that a profile stores.
std::string Content(const CProfile &profile) {
    CVNFile file("2.0");
    file.NewDocument();
    // With false, WriteProfile stores only the mode in use, as AShowStoresTheModeInUse checks, so
    // comparing whole profiles needs true.
    WriteProfile(file, profile, true);
    return file.GetXml(1).toStdString();
}

/// A profile from the elements within "VNProfile".
CProfile FromXml(const QByteArray &content) {
    CVNFile file("2.0");
    QString error;
    // ASSERT_TRUE can't be used in a function that returns a value, so a failed load is reported
    // here and the test still goes on with the profile it gets.
    EXPECT_TRUE(file.LoadXml("<VNFile><VNProfile>" + content + "</VNProfile></VNFile>", &error)) << error.toStdString();
    CProfile profile;
    EXPECT_TRUE(ReadProfile(file, profile));
    profile.UpdateDerived();
    return profile;
}

// GoogleTest builds a new fixture for each test, so files that one test damages or overwrites
// don't reach the next. QTemporaryDir deletes the folder with the fixture.
class ProfileFiles : public testing::Test {
protected:
    ProfileFiles() {
        // mkpath creates Profiles along with Acme, so the folder is there before the generic
        // profiles are written into it.
        EXPECT_TRUE(QDir(folder.path()).mkpath("Profiles/Acme"));
        EXPECT_TRUE(WriteGenericProfiles(Path("")));
    }
    QString Path(const QString &name) const { return folder.filePath("Profiles/" + name); }
    void Write(const QString &name, const QByteArray &content) const {
        QFile file(Path(name));
        // A failure here returns from Write only, and the calling test runs on. On success the
        // QFile closes at the end of the function, so the bytes are on disk before the caller
        // loads them.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
    }

    QTemporaryDir folder;
};

TEST_F(ProfileFiles, EitherProgramSavesWhatTheOtherWrote) {
    for (GenericProfile generic : kGenericProfiles) {
        const QString path = GetGenericProfilePath(generic);
        CProfile profile;
        ASSERT_TRUE(profile.Load(Path(path), kDeskProfiles));
        // Load was given the full path, but the profile remembers only the part below the Profiles
        // folder.
        EXPECT_EQ(profile.fixtPath, path);
        // Taken before the first save, so that the readings after the first and the second save
        // are both measured against the same text.
        const std::string content = Content(profile);

        ASSERT_TRUE(profile.Save(Path(path), kDeskProfiles));
        CProfile inMapper;
        ASSERT_TRUE(inMapper.Load(Path(path), kMapperProfiles));
        EXPECT_EQ(Content(inMapper), content);
        ASSERT_TRUE(inMapper.Save(Path(path), kMapperProfiles));
        CProfile inDesk;
        ASSERT_TRUE(inDesk.Load(Path(path), kDeskProfiles));
        EXPECT_EQ(Content(inDesk), content);
    }
}

TEST_F(ProfileFiles, TheDeskKeepsWhatOnlyTheMapperKnows) {
    CProfile profile;
    profile.matrixProfile = true;
    profile.shapeType = 3;
    for (int type : {ChannelType::HotWhite, ChannelType::Uv}) {
        CProfileChannel *channel = profile.modes[0].Append(std::make_unique<CProfileChannel>());
        channel->type = type;
        channel->SetDefaultParameters(kMapperProfiles);
        channel->AddDimmerPreset(3, 200, true);
    }
    const std::string content = Content(profile);
    // Makes sure that the content really holds such an element. Without it the comparison below
    // could pass with nothing at stake.
    EXPECT_NE(content.find("VNChannelColorMax"), std::string::npos);
    ASSERT_TRUE(profile.Save(Path("M.op1"), kMapperProfiles));
    CProfile read;
    ASSERT_TRUE(read.Load(Path("M.op1"), kDeskProfiles));
    // Load fills fixtPath, which was still empty when content was taken, so it has to be cleared
    // before the comparison.
    read.fixtPath.clear();
    EXPECT_EQ(Content(read), content);
}

TEST_F(ProfileFiles, PresetsOfEveryTypeSurvive) {
    CProfile profile;
    CProfileChannel *channel = profile.modes[0].Append(std::make_unique<CProfileChannel>());
    for (int type = 0; type < PresetType::Count; ++type) {
        CProfilePreset *preset = channel->presets.Append(std::make_unique<CProfilePreset>());
        preset->type = type;
        // Quotes, angle brackets and the ampersand have a meaning in XML, and the umlaut takes
        // more than one byte in UTF-8, so both escaping and encoding are tested.
        preset->name = QString::fromUtf8("<\"Gobo\" & ümläut>");
        preset->dmxEnd = 255;
        preset->effectType = 4;
        preset->function = 2;
        preset->effectRotation = 3;
        preset->paramMin = -5;
        preset->paramMax = 6;
        // Index 0 is valid because the mode has one channel, the preset's own. An index outside
        // the mode would give no target, as in DamagedContentIsSkipped.
        preset->targetIndex = 0;
        preset->colors = {Qt::red, Qt::blue, Qt::green, Qt::yellow};
    }
    const std::string content = Content(profile);
    ASSERT_TRUE(profile.Save(Path("P.op1"), kDeskProfiles));
    CProfile read;
    ASSERT_TRUE(read.Load(Path("P.op1"), kDeskProfiles));
    read.fixtPath.clear();
    EXPECT_EQ(Content(read), content);
}

TEST_F(ProfileFiles, AnUnreadableFileLeavesTheProfileAlone) {
    // The first file isn't XML, the second is well-formed but has no VNProfile, and the third has
    // a ViewType line like a text profile without being one.
    Write("damaged.op1", QByteArray(1000, '\x42'));
    Write("other.op1", "<VNFile Version=\"2.0\"><VNShow/></VNFile>");
    Write("notes.txt", "ViewType = what we need to buy\n");
    CProfile profile;
    // Starts from a filled profile, so that a Load which clears or partly overwrites it before
    // noticing the error would show up in the comparison.
    ASSERT_TRUE(profile.Load(Path("Generic/RGB.op1"), kDeskProfiles));
    const std::string content = Content(profile);
    for (const char *name : {"damaged.op1", "other.op1", "notes.txt", "missing.op1", "missing.txt"}) {
        QString error;
        EXPECT_FALSE(profile.Load(Path(name), kDeskProfiles, &error)) << name;
        EXPECT_FALSE(error.isEmpty()) << name;
        EXPECT_EQ(Content(profile), content) << name;
    }
}

TEST_F(ProfileFiles, PathsFollowOnlyAFileThatWasWritten) {
    CProfile profile;
    profile.fixtPath = "Old.op1";
    QString error;
    // Save doesn't create missing folders. The failed attempt must leave fixtPath on the file that
    // the profile last belonged to.
    EXPECT_FALSE(profile.Save(Path("missing folder/X.op1"), kDeskProfiles, &error));
    EXPECT_FALSE(error.isEmpty());
    EXPECT_EQ(profile.fixtPath, "Old.op1");

    // A text profile is saved beside the old file, since only an element tree holds all of it.
    ASSERT_TRUE(profile.Save(Path("Acme/Spot 2.5.txt"), kDeskProfiles));
    // Only the suffix .txt is exchanged. The dot in "Spot 2.5" belongs to the name and stays.
    EXPECT_EQ(profile.fixtPath, "Acme/Spot 2.5.op1");
    EXPECT_TRUE(QFile::exists(Path("Acme/Spot 2.5.op1")));
    EXPECT_FALSE(QFile::exists(Path("Acme/Spot 2.5.txt")));
    // The suffix is appended here. Treating ".5" as a suffix to replace would give "Spot 2.op1".
    EXPECT_EQ(CProfile::FilePath("Spot 2.5"), "Spot 2.5.op1");
    EXPECT_EQ(CProfile::GetProfileName(profile.fixtPath), "Spot 2.5");
}

TEST_F(ProfileFiles, AnElementTreeUnderAnOldSuffixIsRead) {
    ASSERT_TRUE(QFile::copy(Path("Generic/RGB.op1"), Path("RGB.txt")));
    CProfile profile;
    // The suffix says text profile but the content is XML, so Load has to go by the content to
    // find the three channels.
    ASSERT_TRUE(profile.Load(Path("RGB.txt"), kDeskProfiles));
    EXPECT_EQ(profile.GetChannelCount(), 3);
}

TEST_F(ProfileFiles, HeadersAreReadAlone) {
    ProfileHeader header;
    ASSERT_TRUE(ReadProfileHeader(Path("Generic/Scanner.op1"), header));
    EXPECT_EQ(header.fixtType, FixtureType::Scanner);
    EXPECT_EQ(header.modeCount, 1);
    Write("old.txt", "ViewType = VIEW_TYPE_HEAD\nChannel = pan\n\n");
    ASSERT_TRUE(ReadProfileHeader(Path("old.txt"), header));
    EXPECT_EQ(header.fixtType, FixtureType::MovingHead);
    // A stored count of -7 must be reported as 1, in line with the rule that a profile has at
    // least one mode.
    Write("many.op1", "<VNFile><VNProfile><VNProperties/><VNModes VNNbMode=\"-7\"></VNModes></VNProfile></VNFile>");
    ASSERT_TRUE(ReadProfileHeader(Path("many.op1"), header));
    EXPECT_EQ(header.modeCount, 1);
    EXPECT_FALSE(ReadProfileHeader(Path("missing.op1"), header));
}

TEST(Profile, ModesLoadOneByOneAndThereIsAlwaysOne) {
    EXPECT_EQ(FromXml("<VNProperties/>").modes.size(), 1U);
    EXPECT_EQ(FromXml("<VNProperties/><VNModes/>").modes.size(), 1U);
    // The announced counts, 900000000 modes and -4 channels, must not steer any loop or
    // allocation. What counts is the elements found: two modes, the second with two channels.
    const CProfile two = FromXml(
        "<VNProperties/><VNModes VNNbMode='900000000'><VNMode VNNbChannel='-4'><VNChannel/></VNMode>"
        "<VNMode><VNChannel/><VNChannel/></VNMode></VNModes>");
    ASSERT_EQ(two.modes.size(), 2U);
    EXPECT_EQ(two.modes[1].Count(), 2);
    EXPECT_EQ(two.currentMode, 0);
}

TEST(Profile, DamagedContentIsSkipped) {
    const CProfile profile = FromXml(
        "<VNProperties VNFixtType='99' VNPictureIndex='-3' VNBeamNumber='2147483647' VNBeamNumberY='-2' VNFuture='x'"
        " VNSizeX='99999999999' VNBeamClr='999|0|0'>"
        "<VNBeams VNNbBeam='5'><VNBeam VNBeamPosX='100'/><VNBeam VNBeamPosY='2147483647'/></VNBeams></VNProperties>"
        "<VNFuture><VNMode/></VNFuture>"
        "<VNModes><VNMode>"
        "<VNChannel VNChannelType='1' VNChannelMSB='1' VNChannel16BitsIndex='0'/>"
        "<VNChannel VNChannelType='2' VNChannelLSB='1' VNChannel16BitsIndex='0'/>"
        "<VNChannel VNChannelType='9' VNChannelTarget='-70000'><VNBeams><VNBeam VNBeamIndex='-1'/><VNBeam/></VNBeams>"
        "<VNPresets><VNPreset VNPresetType='-12' VNPresetTarget='3000'/></VNPresets></VNChannel>"
        "<VNChannel VNChannelType='4000' VNChannelName='&#xFFFD;Lamp'/></VNMode></VNModes>");
    EXPECT_EQ(profile.fixtType, FixtureType::Other);
    EXPECT_EQ(profile.symbolIndex, 40);
    // A number out of range isn't cut to the nearest limit: 2147483647 gives 1, just as -2 does
    // for beamNumberY.
    EXPECT_EQ(profile.beamNumber, 1);
    EXPECT_EQ(profile.beamNumberY, 1);
    // One part above 255 discards the colour as a whole. Clamping would have given red.
    EXPECT_EQ(profile.beamClr, QColor(0, 255, 0));
    // Two VNBeam elements decide, not the announced five. The second one stays with its bad
    // coordinate set to 0, so the positions of later beams in the list wouldn't shift.
    ASSERT_EQ(profile.beams.size(), 2U);
    EXPECT_EQ(profile.beams[1], QPointF(0, 0));
    // A VNMode taken from the unknown VNFuture element would come first and be empty, so the count
    // of four also shows that it was passed over.
    ASSERT_EQ(profile.GetChannelCount(), 4);
    for (int i = 0; i < 4; ++i) {
        const CProfileChannel &channel = *profile.GetChannel(i);
        // Channel 0 names itself as its other half, and channel 1 names channel 0, which has
        // another type and doesn't point back. Such halves lose their flags as well as their
        // links. A beam index of -1 or none at all adds no beam.
        EXPECT_TRUE(!channel.msb && !channel.lsb && !channel.pair && !channel.target && channel.beams.empty()) << i;
    }
    // The preset itself is kept. Only its target is dropped, as 3000 lies beyond the four
    // channels.
    EXPECT_EQ(profile.GetChannel(2)->presets.At(0)->target, nullptr);
    EXPECT_EQ(profile.GetChannel(3)->name, "Lamp");
    EXPECT_EQ(profile.GetChannel(4), nullptr);
}

TEST(Profile, BeamPositionsDontWander) {
    CProfile profile;
    profile.beams = {{0.257, -0.5}, {1.239, 2.567}};
    // Reads into the same profile that was written, so it also shows that ReadProfile replaces the
    // old beams instead of adding to them.
    const auto readBack = [&profile] {
        CVNFile file("2.0");
        file.NewDocument();
        WriteProfile(file, profile, true);
        EXPECT_TRUE(ReadProfile(file, profile));
    };
    readBack();
    ASSERT_EQ(profile.beams.size(), 2U);
    // Positions are stored in hundredths and further digits are cut off, not rounded: 0.257
    // becomes 0.25 and 2.567 becomes 2.56.
    EXPECT_EQ(profile.beams[0], QPointF(0.25, -0.5));
    EXPECT_EQ(profile.beams[1], QPointF(1.23, 2.56));
    profile.beams.clear();
    // Every hundredth from -20.00 to 19.99 has to come back unchanged. Plain cutting would fail
    // here: 0.29 * 100 is 28.999999999999996 in a double and would end as 28, moving the beam with
    // each save.
    for (int i = -2000; i < 2000; ++i) {
        profile.beams.emplace_back(i / 100.0, 0);
    }
    const auto beams = profile.beams;
    readBack();
    EXPECT_EQ(profile.beams, beams);
    // A list with a single beam isn't kept but comes back empty, so readers can't count on an
    // entry for it.
    profile.beams.resize(1);
    readBack();
    EXPECT_TRUE(profile.beams.empty());
}

TEST(Profile, AShowStoresTheModeInUse) {
    CProfile profile;
    profile.modes.resize(2);
    profile.modes[1].Append(std::make_unique<CProfileChannel>())->name = "Used";
    profile.currentMode = 1;
    CVNFile file("2.0");
    file.NewDocument();
    const ElementRef root = file.CurrentElement();
    WriteProfile(file, profile, false);
    // Writing and reading must both return to the element they started from, so that a caller can
    // go on with its own elements beside the profile.
    EXPECT_EQ(file.CurrentElement(), root);
    CProfile read;
    ASSERT_TRUE(ReadProfile(file, read));
    EXPECT_EQ(file.CurrentElement(), root);
    // The mode had index 1 in the original but is the only one stored, so it's mode 0 after
    // reading and GetChannel finds it there.
    ASSERT_EQ(read.modes.size(), 1U);
    EXPECT_EQ(read.GetChannel(0)->name, "Used");
}

TEST(Profile, LinksOfACopyPointIntoTheCopy) {
    auto original = std::make_unique<CProfile>(FromXml(
        "<VNProperties/><VNModes><VNMode><VNChannel VNChannelType='1' VNChannelMSB='1' VNChannel16BitsIndex='1'>"
        "<VNPresets><VNPreset VNPresetType='3' VNPresetTarget='1'/></VNPresets></VNChannel>"
        "<VNChannel VNChannelType='1' VNChannelLSB='1' VNChannel16BitsIndex='0'/></VNMode></VNModes>"));
    const CProfile copy = *original;
    CProfile assigned;
    assigned = *original;
    // With the original gone, a link that was merely copied would point to freed memory instead of
    // to a channel of the copy.
    original.reset();
    // The cast gives both entries the same type, without which the list's type can't be deduced.
    for (const CProfile *profile : {&copy, static_cast<const CProfile *>(&assigned)}) {
        const CProfileChannel *coarse = profile->GetChannel(0);
        EXPECT_EQ(coarse->pair, profile->GetChannel(1));
        EXPECT_EQ(coarse->pair->pair, coarse);
        // The XML names only the preset's target. Its partner follows from the pairing of the
        // channel that it sits in.
        EXPECT_EQ(coarse->presets.At(0)->partner, profile->GetChannel(1));
        EXPECT_EQ(coarse->presets.At(0)->target, profile->GetChannel(1));
    }
}

TEST(Profile, LinksFollowChannelsThatMove) {
    CProfile profile = FromXml(
        "<VNProperties/><VNModes><VNMode><VNChannel VNChannelType='8'/>"
        "<VNChannel VNChannelType='9' VNChannelTarget='0'/>"
        "<VNChannel VNChannelType='1' VNChannelMSB='1' VNChannel16BitsIndex='3'/>"
        "<VNChannel VNChannelType='1' VNChannelLSB='1' VNChannel16BitsIndex='2'/></VNMode></VNModes>");
    CProfileChannelList &mode = profile.modes[0];
    // Moves the first channel to the end, so old channels 1, 2, 3, 0 now stand at 0 to 3. The
    // pointers are still right but the indices are stale, and RelinkChannels must derive the
    // indices from the pointers: going by the old targetIndex of 0, the channel would target
    // itself.
    mode.Append(mode.Take(0));
    RelinkChannels(mode);
    EXPECT_EQ(mode.At(0)->target, mode.At(3));
    EXPECT_EQ(mode.At(0)->targetIndex, 3);
    EXPECT_EQ(mode.At(1)->pairIndex, 2);
    EXPECT_EQ(mode.At(1)->pair, mode.At(2));

    // The higher index goes first, since taking 2 would move channel 3 down. This removes the
    // target and the LSB half, to which the two remaining channels refer until RelinkChannels
    // runs.
    mode.Take(3);
    mode.Take(2);
    RelinkChannels(mode);
    EXPECT_EQ(mode.At(0)->target, nullptr);
    EXPECT_EQ(mode.At(0)->targetIndex, -1);
    // An MSB channel without its other half becomes an ordinary channel.
    EXPECT_FALSE(mode.At(1)->msb);
}

TEST(Profile, PicturesBelongToTheFixtureType) {
    CProfile profile;
    profile.fixtType = FixtureType::MovingHead;
    profile.pictureIndex = 8;
    profile.object3D = "System/3D/LED/LED4.png";
    profile.UpdateDerived();
    // The LED picture doesn't fit a moving head, so UpdateDerived puts MH1 in its place. A picture
    // from the MH folder, such as MH6 below, is left as chosen.
    EXPECT_EQ(profile.object3D, "System/3D/MH/MH1.png");
    EXPECT_EQ(profile.symbolIndex, 24);
    profile.object3D = "System/3D/MH/MH6.png";
    profile.UpdateDerived();
    EXPECT_EQ(profile.object3D, "System/3D/MH/MH6.png");
}

}  // namespace
