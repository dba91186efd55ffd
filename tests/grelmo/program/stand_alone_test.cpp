/*
 * Drives the real mapper program through its windows and checks what its stand-alone mode writes,
 * first to the card of a virtual device and then to a simulated network interface. Start stores
 * options and a project and then calls Open, which launches the program and enters the mode; the
 * other helpers need the program in that state. BeginCard sets a write going, and WriteCard also
 * confirms the warning and reads the resulting file back. After a restart the first test calls
 * Open alone, so that the program works from what it saved itself.
 */
#include "tests/grelmo/program/mapper_program.h"
#include "tests/grelmo/support/stand_alone_track.h"
#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"
#include "tests/standin/show_image.h"

namespace {

constexpr int kOptionsBlock = 0x20, kContactsBlock = 0xF0, kDisplayOffAt = 8;

struct MapperStandAlone : MapperProgram {
    /// Red fades to blue for the 2 s of a stand-alone block that begins at 1 s.
    void Start(bool withNetwork) {
        // Options and project must be on disk before Open launches the program, which reads them
        // from there.
        Configure([=](COptionsStore &options) {
            options.wizard = {false, withNetwork, false, withNetwork};
            options.localAddresses.artNet = options.localAddresses.devices = mapper.Address();
        });
        WriteProject("Hall.ol4", [](CTestProject &made) {
            CTimeLineData &timeLine = made.project.content.timeLines.timeLines[0];
            timeLine.tracks.resize(1);
            CTimeLineTrack &track = timeLine.tracks[0];
            AddBlock(track, CTimeBlock::Scene, 0, 1000).scene = &made.Scene(made.AddScene("Red", Qt::red));
            // The three blocks join without a gap: red from 0 to 1000 ms, the fade from 1000 to
            // 3000, blue from 3000 to 4000. The first stand-alone block covers exactly the fade.
            AddBlock(track, CTimeBlock::Transition, 1000, 2000).transition = &made.AddTransition(500);
            AddBlock(track, CTimeBlock::Scene, 3000, 1000).scene = &made.Scene(made.AddScene("Blue", Qt::blue));
            for (CTimeBlockRecord &block : track.blocks) {
                block.selection.CopyAreas(made.project.choices.Selection());
            }
            AddStandAloneTrack(timeLine, {{1000, 2000}, {3000, 12000}});
        });
        Open();
    }

    void Open() {
        const QString liveLayout = mapper.Folder() + "/Live.lay3";
        // With the old layout file gone, its return shows that the program has carried out the
        // switch to stand-alone mode.
        QFile::remove(liveLayout);
        mapper.Start({"Hall.ol4"});
        GoThroughWizard();
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - Hall"), 0u);
        Press({"QMenuBar/Tools", "QMenu/Stand alone mode"});
        ASSERT_TRUE(Until([&] { return QFile::exists(liveLayout); }));
    }

    void Save() {
        const QFileInfo project(mapper.Home() + "/Hall.ol4");
        // The old time has to be read before the key is sent, or a quick save could go unnoticed.
        const QDateTime before = project.lastModified();
        mapper.Display().Key("ctrl+s");
        ASSERT_TRUE(Until([&] { return QFileInfo(project.filePath()).lastModified() != before; }));
    }

    /// For the virtual device.
    void BeginCard() {
        Press({"CSaWriteBar/Save in Memory", "CWriteMemoryDlg/Ok"});
        ASSERT_NE(mapper.WaitForWindow("^Select a SD Card drive"), 0u);
        mapper.Display().Type(mapper.Home());
        ASSERT_TRUE(
            Until([this] { return !IsShown("^Select a SD"); }, [this] { mapper.Display().Key("Return"); }, 2000));
    }
    // The image comes back through a parameter because the fatal assertions of GoogleTest need a
    // function that returns void.
    void WriteCard(const QString &folder, ShowImage &image) {
        ASSERT_NO_FATAL_FAILURE(BeginCard());
        ASSERT_NE(mapper.WaitForWindow("^Warning"), 0u) << "the matrix has more universes than the device";
        mapper.Display().Key("Return");
        ASSERT_TRUE(Until([this] { return !IsShown("^Warning"); }));
        const QString path = mapper.Home() + '/' + folder + "/artnetshowv2.sdq";
        image = ShowImage::ReadFile(path);
        ASSERT_EQ(image.fault, "");
        ASSERT_EQ(image.scenes.size(), 1u);
    }
};

}  // namespace

TEST_F(MapperStandAlone, ABlockGoesOntoTheCardOfAVirtualDeviceBesideABackupAndAgainAfterARestart) {
    Start(false);
    Press({"CStandAloneWnd/Add", "CStandAloneWnd/Clear", "CMessageBox/Yes", "CSaTableWnd[0,0]"});
    ShowImage image;
    ASSERT_NO_FATAL_FAILURE(WriteCard("SdCardShow_M_U1_U2", image));
    EXPECT_TRUE(IsShown("^Grelmo - Hall - "));
    // This refers into `image`, so the card written later is read into another object; reusing
    // `image` would replace the frames it is compared with.
    const std::vector<ShowImage::Step> &frames = image.scenes[0].steps;
    ASSERT_EQ(frames.size(), 50u);
    for (int i = 0; i < 50; ++i) {
        const QByteArray &levels = frames[size_t(i)].levels.at(1);
        // Fifty frames for 2000 ms are 40 ms each. Frame 0 is pure red, frame 25 is (128, 0, 127)
        // and frame 49 is (6, 0, 249), so full blue lies just past the block.
        const QRgb wanted = qRgb(255 - i * 255 / 50, 0, i * 255 / 50);
        EXPECT_TRUE(IsNear(qRgb(quint8(levels[0]), quint8(levels[1]), quint8(levels[2])), wanted)) << i;
    }

    CTestProject backup;
    const QStringList backups = QDir(mapper.Home()).entryList({"Hall_backup_*.ol5"});
    ASSERT_TRUE(backup.project.files.Open(mapper.Home() + '/' + backups.value(0)).ok);
    EXPECT_EQ(backup.project.content.devices.at(0).universes, QVector({0, 1}));

    ASSERT_NO_FATAL_FAILURE(Save());
    ASSERT_EQ(mapper.Close(), 0);
    ASSERT_NO_FATAL_FAILURE(Open());
    Press({"CStandAloneWnd/Clear", "CMessageBox/Yes", "CSaTableWnd[0,0]"});
    ShowImage again;
    ASSERT_NO_FATAL_FAILURE(WriteCard("SdCardShow_M_U1_U2 (1)", again));
    // Iterates over the first card's frames; `at` makes a shorter second card fail instead of
    // reading past its end.
    for (size_t i = 0; i < frames.size(); ++i) {
        EXPECT_EQ(again.scenes[0].steps.at(i).levels, frames[i].levels) << i;
    }

    mapper.Press("CSaTableWnd[1,0]");
    ASSERT_NO_FATAL_FAILURE(Save());
    // WriteCard would wait for the finished file, but here the program has to be ended while the
    // progress window is up. The added block lasts 12 s, six times as long as the first.
    ASSERT_NO_FATAL_FAILURE(BeginCard());
    EXPECT_FALSE(mapper.Find("CSaProgressDlg/Writing Scene 'SA Block 2'").isNull());
    EXPECT_EQ(mapper.Terminate(), 0);
    again = ShowImage::ReadFile(mapper.Home() + "/SdCardShow_M_U1_U2 (2)/artnetshowv2.sdq");
    EXPECT_EQ(std::pair(again.fault, again.scenes.size()), std::pair(QString(), size_t(2))) << "the write comes first";
}

TEST_F(MapperStandAlone, AnInterfaceGetsItsOptionsItsContactsAndTheTime) {
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress, FindInterfaceModel("OLSA 1024"));
    // The inner lambda returns the memory by value, so each call looks at a fresh copy, not into
    // the rack while it works.
    const auto memory = [&rack] { return rack.With(0, [](const CWiredInterface &it) { return it.memory; }); };
    Start(true);
    Press({"CSaDeviceTabs/Clock", "Set current Date and Time"});
    // Polled, since the interface gets the time some while after the press. NowUs counts
    // microseconds, hence the division by 1000.
    EXPECT_TRUE(Until([&] { return memory().Clock(CInterfaceRack::NowUs() / 1000).date() == QDate::currentDate(); }));
    Press({"CSaDeviceTabs/Options", "Turn off LED display after 4s", "CSaDeviceTabs/Triggers"});
    const QString dimmerUp = "CSaDeviceTriggersTab/Dimmer + :";
    const auto turnWheel = [&] { mapper.Display().Click(mapper.Find(dimmerUp).center(), kWheelDown); };
    turnWheel();  // scrolls at most: nobody has clicked the list yet
    mapper.Press(dimmerUp);
    mapper.Display().Key("Escape");
    // The same turn counts this time, as the list was clicked and closed again in between.
    turnWheel();
    Press({"CSaWriteBar/Save in Memory", "CWriteMemoryDlg/Update SA Config", "CWriteMemoryDlg/Ok"});
    mapper.Press("CMessageBox/OK");  // says where the show is now
    ASSERT_TRUE(Until([this] { return !IsShown("^Save in Memory"); }));
    EXPECT_EQ(memory().Block(kContactsBlock).left(3).toHex(), "000100");
    EXPECT_EQ(memory().Block(kOptionsBlock).mid(kDisplayOffAt, 1).toHex(), "01");
    // Joined into one text so that a failure prints the complaints themselves.
    EXPECT_EQ(rack.With(0, [](auto &it) { return it.complaints.join(", "); }), "");
    EXPECT_EQ(mapper.Close(), 0);
}
