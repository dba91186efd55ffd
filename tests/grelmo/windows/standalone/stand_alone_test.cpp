/*
 * Tests the stand-alone dock from the click on a control to the bytes that arrive on a card or in
 * an interface. The fixture joins a small project, a main window, a time line window, a device
 * manager and a rack of simulated interfaces on loopback addresses. A test usually fills the time
 * line, connects models if it needs them, and calls Open, which shows the dock. It then writes,
 * and reads the result back with Image from the card or with Written from the memory of an
 * interface.
 */
#include <sys/resource.h>

#include <QDirIterator>
#include <QListWidget>
#include <QTabWidget>
#include <QTableWidget>
#include <QTemporaryDir>
#include <csignal>
#include <future>

#include "common/widgets/sliders/step_slider.h"
#include "common/widgets/tables/table_cells.h"
#include "common/widgets/times/duration_edit.h"
#include "common/windows/standalone/scenes/sa_modes.h"
#include "grelmo/effects/pictures/media_workers.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/windows/calendar/sa_pie_chart_selector.h"
#include "grelmo/windows/standalone/panels/calendar_device_ctrl.h"
#include "grelmo/windows/standalone/panels/olsa_device_ctrl.h"
#include "grelmo/windows/standalone/panels/ombra_device_ctrl.h"
#include "grelmo/windows/standalone/panels/w_chan_auto_wnd.h"
#include "grelmo/windows/standalone/scroll_sa_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/media_files.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/common/support/stand_alone_user.h"
#include "tests/common/support/widget_drag.h"
#include "tests/grelmo/support/effects.h"
#include "tests/grelmo/support/stand_alone_track.h"
#include "tests/standin/interface_rack.h"
#include "tests/standin/show_image.h"

namespace {

// The values are scene indices and follow the order of the AddScene calls in the constructor of
// the fixture.
enum Scene { Red, Blue };
// The values are tab indices for ShowTab, so they must keep the order of the tabs in the dock.
enum SceneTab { kDeviceTab, kTriggersTab, kTimeTab, kScheduleTab };
enum Block { kOptions = 0x20, kColors = 0xD0, kModes = 0xE0, kContacts = 0xF0, kAnimations = 0xF2, kPlay = 0xF4 };

const QString kImage = "artnetshowv2.sdq";

// Runs the event loop while it polls and returns as soon as the condition holds, so the minute is
// spent only on a failure.
bool Soon(const std::function<bool()> &isSo) {
    return QTest::qWaitFor(isSo, 60000);
}

/// Four pixels in the first universe and four in the third, the scenes Red and Blue, and a time line that is filled
/// before Open.
class StandAlone : public testing::Test, public CTestProject {
protected:
    StandAlone() {
        LoadTranslations(":/Grelmo/Resources/");
        CSkinManager::Load();
        AddMatrix({4, 1}, 0);
        // Universes have 512 channels, so channel 1024 is the first of the third one, and the
        // second stays without pixels.
        AddMatrix({4, 1}, 2 * 512);
        AddScene("Red", Qt::red);
        AddScene("Blue", Qt::blue);
        project.name = "Hall";
        TimeLine().tracks.resize(1);
        TimeLine().playFrom = false;
        mainWnd.Windows().Add(timeLines);
    }
    ~StandAlone() override {
        // The dock is shut down while the devices, the thread and the time lines it refers to
        // still exist.
        Close();
        ReadBoxes();
    }

    CTimeLineData &TimeLine() { return project.content.timeLines.timeLines[0]; }
    void Play(int scene, int start, int length) {
        // The tests call Play before Open, while the one track made by the constructor is still
        // the last.
        CTimeBlockRecord &block = AddBlock(TimeLine().tracks.back(), CTimeBlock::Scene, start, length);
        block.scene = &Scene(scene);
        // The block takes the selection the project has at this moment, so a test that changes it
        // must do so before the call.
        block.selection.CopyAreas(project.choices.Selection());
    }
    // The overload below hides the one of the base class, so this one passes the call on.
    int AddScene(const QString &name, const QColor &color) { return CTestProject::AddScene(name, color); }
    // Makes a black scene first and then replaces its first layer, so the effect gets a complete
    // scene around it. The index returned is what Play takes.
    int AddScene(std::unique_ptr<CEffect> effect) {
        const int index = AddScene("Effect", Qt::black);
        Scene(index).layers[0] = std::move(effect);
        return index;
    }
    // Simulates the named models and lets the device manager find them by a real search over
    // loopback. It has to run before Open. A failed ASSERT leaves only this function, and the test
    // goes on.
    void Connect(std::initializer_list<const char *> models) {
        DeviceSearchPlan plan;
        for (const char *model : models) {
            // The count grows with each Add, so the first model gets address 2, the second 3, and
            // so on.
            plan.addresses += LoopbackAddress(rack.Count() + 2);
            rack.Add(plan.addresses.last(), FindInterfaceModel(model));
        }
        ASSERT_TRUE(devices.OpenNetworkSocket(LoopbackAddress()));
        // The spy has to listen before the search starts, or a quick end of the search could be
        // missed.
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        ASSERT_TRUE(finished.wait(60000));
        ASSERT_EQ(devices.OpenList().size(), rack.Count());
        devices.AssignUniverses(kUniverses);
        thread.StartOutput();
    }
    // The track must be in the data before ProjectLoaded, and the time line must be loaded before
    // the dock starts on it. The pairs are start and length in milliseconds.
    void Open(const std::vector<std::pair<int, int>> &blocks) {
        AddStandAloneTrack(TimeLine(), blocks);
        timeLines.ProjectLoaded(false);
        dock.Start();
        dock.resize(dock.sizeHint());
        dock.show();
        WaitForInterfaces();
        // Comes last, so that HasUnsaved later speaks only of what the test itself changed.
        mapper.state.changes.SetSaved();
    }
    // Ends the dock before the project under it closes. A test may call this in its middle and
    // then call Open again; the second Open then has to find its devices in the project.
    void Close() {
        dock.Shutdown();
        timeLines.ProjectClosing();
        dock.host.offline.Forget();
    }
    /// No effect is a tick late, as it is live when its picture comes from another thread.
    void TickWithPictures() {
        project.playSlots.ForEachItem([](const CSceneRenderer &item) {
            for (const EffectLayers &area : item.Layers()) {
                for (const auto &layer : area) {
                    // The cast gives null for an empty layer as well as for an effect of another
                    // kind, and both are passed over.
                    if (auto *awaited = dynamic_cast<CAwaitedEffect *>(layer.get())) {
                        AwaitPicture(*awaited);
                        // The step must equal that of the Tick below, so that the picture awaited
                        // next is the one this tick shows. The wait before it lets an earlier
                        // request finish first.
                        awaited->PlayAhead(40);
                        AwaitPicture(*awaited);
                    }
                }
            }
        });
        project.Tick(40);
    }
    // Waits until no open interface is paused any more; without devices it returns at once.
    void WaitForInterfaces() {
        for (const DeviceRef &record : devices.OpenList()) {
            EXPECT_TRUE(Soon([&] { return record->pauses == 0; }));
        }
    }

    QTableView &Table() { return Inside<CSaTableWnd>(dock); }
    void ClickCell(int row, int column) {
        // The table takes its clicks on the viewport, and visualRect is given in the coordinates
        // of the viewport too.
        QTest::mouseClick(Table().viewport(), Qt::LeftButton, {},
                          Table().visualRect(Table().model()->index(row, column)).center());
    }
    void Tick(int row) { ClickCell(row, CSaSceneModel::kTick); }
    void Select(int row) { ClickCell(row, CSaSceneModel::kName); }
    // Rows follow the list of scenes: the blocks in order, then the time line as the last row. A
    // row beyond them throws.
    CSaTimeTrigger &Trigger(size_t row) { return *dock.session.scenes.All().at(row).trigger; }
    // Returns the page, so that a test can look for a control on it alone and not meet a namesake
    // on another tab.
    QWidget &ShowTab(SceneTab tab) {
        auto &tabs = Called<QTabWidget>(dock, "scene tabs");
        tabs.setCurrentIndex(tab);
        return *tabs.currentWidget();
    }
    void ChooseDevice(int row) {
        Inside<QListWidget>(dock).setCurrentRow(row);
        WaitForInterfaces();
    }
    static void Click(QWidget &panel, QPoint point) { QTest::mouseClick(&panel, Qt::LeftButton, {}, point); }

    // Writes through the bar of the dock and returns what the user is told at the end; the tests
    // expect an empty text after a plain success. Without a folder it writes to the temporary
    // card.
    QString WriteCard(const QString &folder = {}) {
        return OutcomeOf(dock, [&](CSaWriter &) {
            Inside<CSaWriteBar>(dock).writeToFolder(folder.isEmpty() ? card.path() : folder, SaTarget::ArtNet);
        });
    }
    QString WriteConfig() {
        return OutcomeOf(dock, [](CSaWriter &writer) { writer.WriteDevices(false); });
    }
    // Without virtual devices the image lies directly on the card; with them it lies in a folder
    // for each device, whose name the test passes.
    ShowImage Image(const QString &folder = ".") {
        const ShowImage image = ShowImage::ReadFile(card.filePath(folder + '/' + kImage));
        EXPECT_EQ(image.fault, "");
        return image;
    }
    // The entries come sorted by name, so a whole listing can be compared with one text.
    QString OnCard() { return QDir(card.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot).join('|'); }
    // Two characters stand for one byte. The text is made inside With, so nothing refers to the
    // memory of the interface after the call.
    QByteArray Written(Block block, int interface = 0) {
        return rack.With(interface, [=](CWiredInterface &it) { return it.memory.Block(block).toHex(); });
    }

    // The order of the members matters: later ones are built from earlier ones, and the dock,
    // which refers to most of them, is built last and destroyed first.
    QTemporaryDir card, settings;
    COptionsStore options{settings.path()};
    CPublishedOptions publishedOptions{options};
    CMainWnd mainWnd;
    CPublishedMainWnd publishedWindow{mainWnd};
    CInterfaceRack rack{LoopbackAddress()};
    struct : DmxInputSink {
        void UniverseChanged(int) override {}
        void Buttons(const quint8 *, bool) override {}
        void Text(const QString &) override {}
    } silence;
    NoBus bus;
    CDeviceManager devices{DeviceManagerOptions::ForMapper(), TestDeviceKeys(), bus, nullptr};
    CDmxThread thread{devices, silence};
    CDockTimeLineWnd timeLines{nullptr};
    CScrollSaWnd dock{devices, thread, timeLines, nullptr};
};

}  // namespace

// The pictures come from other threads: without waiting for them, a fast writer would get black or old ones.
TEST_F(StandAlone, AnImageHoldsWhatTheTimeLinePlaysWithShadersAndVideoAndNothingThatPlayedBefore) {
    auto video = std::make_unique<CVideoEffect>();
    video->file = MakeMedia("greys.avi", Greys(2));
    video->stop = 2000;
    Play(AddScene(std::move(video)), 0, 400);
    AddBlock(TimeLine().tracks[0], CTimeBlock::Transition, 400, 400).transition = &AddTransition(1000);
    Play(AddScene(std::make_unique<CShaderEffect>()), 800, 800);
    // The first block holds 2000 / 40 = 50 frames. The second, with 39 ms, is shorter than one
    // frame and must give no scene.
    Open({{0, 2000}, {2000, 39}});

    std::vector<QByteArray> live;
    timeLines.Tab(0)->Transport().StartPlaying();
    for (int frame = 0; frame < 50; ++frame) {
        // The first frame shows time 0, so the fiftieth shows 49 * 40 = 1960 ms, the last one
        // before the end of the block.
        timeLines.AdvanceTime(frame == 0 ? 0 : 40);
        TickWithPictures();
        live.emplace_back(reinterpret_cast<const char *>(project.universes.output.data()), 512);
    }
    // Guards the comparison below: a still or black picture would match without proving anything.
    ASSERT_GT(QSet<QByteArray>(live.begin(), live.end()).size(), 30);

    timeLines.StopAll();
    // Something other than the time line has to play before the write, to show that the write
    // neither disturbs it nor ends it.
    project.playback.PlayScene(Red);
    Advance(1100);
    ASSERT_EQ(Sent(0), 0xFF0000u);
    mapper.state.changes.SetSaved();
    bool outputsChanged = false;
    QTimer outputs;
    // A timer of 0 ms fires on each turn of the event loop, so the output is sampled again and
    // again while the write runs. Only samples taken while the window is busy count.
    QObject::connect(&outputs, &QTimer::timeout, [&] { outputsChanged |= mainWnd.IsBusy() && Sent(0) != 0xFF0000u; });
    outputs.start(0);
    ASSERT_EQ(WriteCard(), "");
    const ShowImage image = Image();
    ASSERT_EQ(image.scenes.size(), 2u);
    EXPECT_EQ(image.scenes[0].name + '|' + image.scenes[1].name, "SA Block 1|Timeline");
    for (const ShowImage::Scene &scene : image.scenes) {
        // The time line reaches to 2039 ms, yet it also has 50 steps, as the last 39 ms do not
        // fill another.
        ASSERT_EQ(scene.steps.size(), 50u);
        for (size_t frame = 0; frame < live.size(); ++frame) {
            // Four pixels of three colours are 12 bytes; the rest of the universe is not compared.
            EXPECT_EQ(scene.steps[frame].levels[0].left(12).toHex(), live[frame].left(12).toHex()) << frame;
        }
    }
    EXPECT_FALSE(outputsChanged);
    EXPECT_FALSE(mainWnd.IsBusy() || mapper.state.changes.HasUnsaved());
    EXPECT_TRUE(project.playback.IsScenePlaying(Scene(Red)));
    Advance(100);
    EXPECT_EQ(Sent(0), 0xFF0000u) << "what played before goes on";
    EXPECT_EQ(project.name, "Hall");
}

TEST_F(StandAlone, TheProposedRangeHoldsAllUniversesAndWhatIsCutOffIsTold) {
    // The indices 4 to 10 are shown as U5 to U11. The range runs up to the last universe in use,
    // whether or not those between have pixels.
    for (int universe = 4; universe < 11; ++universe) {
        AddMatrix({4, 1}, universe * 512);
    }
    Play(Red, 0, 80);
    Open({});
    EXPECT_EQ(Beside<QComboBox>(dock, "ArtNet", 1).currentText(), "U11");
    EXPECT_TRUE(WriteCard().endsWith(
        "\n\nOnly the first 8 universes were written.\n\nUniverses that are not on the card: 9 - 11"));
    ::Choose(Beside<QComboBox>(dock, "ArtNet", 1), "U5");
    // With U5 as the end, the universes from 6 on are missing by the choice of the user, not by
    // the limit of 8.
    EXPECT_TRUE(WriteCard().endsWith("\n\nUniverses that are not on the card: 6 - 11"));
}

TEST_F(StandAlone, AWriteWaitsForLatePicturesWhileTheWindowLivesAndCanBeCancelled) {
    auto video = std::make_unique<CVideoEffect>();
    video->file = MakeMedia("greys.avi", Greys(2));
    video->stop = 2000;
    Play(AddScene(std::move(video)), 0, 400);
    Open({});
    std::promise<void> disk;
    // A shared future, so that all the blocked workers can wait for the one answer.
    const std::shared_future<void> answer = disk.get_future();
    for (int i = 0; i < 32; ++i) {  // as many as there are workers
        RunOnMediaWorker([answer] { answer.wait(); });
    }
    qint64 longestTurn = 0;
    QElapsedTimer sinceTurn;
    QTimer turns;
    // Measures the longest gap between two turns of the event loop. A write that blocked the
    // thread of the window would show up as one long gap.
    QObject::connect(&turns, &QTimer::timeout, [&] { longestTurn = std::max(longestTurn, sinceTurn.restart()); });
    sinceTurn.start();
    turns.start(0);
    const auto outcomeOfWrite = [this](const std::function<void()> &whileItWaits) {
        return OutcomeOf(dock, [&](CSaWriter &) {
            Inside<CSaWriteBar>(dock).writeToFolder(card.path(), SaTarget::ArtNet);
            EXPECT_TRUE(Soon([this] { return mainWnd.IsBusy(); }));
            // Time for the write to reach the picture it cannot get, as the workers are still
            // blocked.
            QTest::qWait(200);
            whileItWaits();
        });
    };
    // The workers stay blocked after this, so the next write starts under the same conditions and
    // ends only because its own step releases them.
    EXPECT_EQ(outcomeOfWrite([this] { Inside<CSaProgressDlg>(dock).reject(); }), "Writing was cancelled.");
    EXPECT_FALSE(OnCard().contains(kImage));
    EXPECT_EQ(outcomeOfWrite([&disk] { disk.set_value(); }), "");
    EXPECT_LT(longestTurn, 2500);

    const std::vector<ShowImage::Step> frames = Image().scenes.at(0).steps;
    // A clip of 400 ms gives 400 / 40 = 10 steps, and step 0 has to show frame 1.
    ASSERT_EQ(frames.size(), 10u);
    for (size_t i = 0; i < frames.size(); ++i) {
        EXPECT_EQ(FrameShown(quint8(frames[i].levels.at(0)[0])), int(i) + 1);
    }
}

TEST_F(StandAlone, EachVirtualDeviceGetsAFolderWithItsOwnUniversesAndStaysInTheProject) {
    // A model name the program does not know. It must not survive: three devices are added and one
    // is removed, and exactly two are expected below.
    project.content.devices = {{"Unheard of", {7, 8}}};
    Play(Red, 0, 80);
    Open({});
    for (int i = 0; i < 3; ++i) {
        Button(dock, "Add").click();
    }
    ::Choose(Beside<QComboBox>(dock, "DMX A"), "U3");
    ::Choose(Beside<QComboBox>(dock, "DMX B"), "U3");
    // Row 1 is the middle one of the three. The device set to U3 is the last one added and stays.
    ChooseDevice(1);
    Button(dock, "Remove").click();
    EXPECT_TRUE(mapper.state.changes.HasUnsaved() && devices.OpenList().isEmpty());

    Close();
    ASSERT_EQ(project.content.devices.size(), 2u);
    Open({});
    ASSERT_EQ(WriteCard(), "");
    EXPECT_TRUE(ReadBoxes().contains(card.filePath("SdCardShow_S_U3_U3")));
    // The second write must not replace the folders of the first, so it adds "(1)" to their names;
    // the backup of the project is there once.
    ASSERT_EQ(WriteCard(), "");
    EXPECT_EQ(OnCard(), "Hall_backup_" + QDate::currentDate().toString("yyyy_MM_dd") +
                            ".ol5|SdCardShow_M_U1_U2|SdCardShow_M_U1_U2 (1)|SdCardShow_S_U3_U3|SdCardShow_S_U3_U3 (1)");
    const ShowImage master = Image("SdCardShow_M_U1_U2"), slave = Image("SdCardShow_S_U3_U3 (1)");
    // Universes count from 0 here: U1 and U2 are first 0 and count 2. The slave has U3 on both
    // outputs, which is first 2 and count 1.
    EXPECT_EQ(std::tuple(master.isSlave, master.firstUniverse, master.universeCount), std::tuple(false, 0, 2));
    EXPECT_EQ(std::tuple(slave.slaveNumber, slave.firstUniverse, slave.universeCount), std::tuple(1, 2, 1));
    EXPECT_EQ(slave.scenes.at(0).steps.at(1).levels.at(0).left(3).toHex(), "ff0000");

    // Row 0 is the master, so the device that is left has to stop being a slave.
    ChooseDevice(0);
    Button(dock, "Remove").click();
    EXPECT_FALSE(dock.session.devices.Config().slave) << "without a master it would wait for ever";
}

TEST_F(StandAlone, AFullCardAndACancelledWriteAreToldAndLeaveNothingBehind) {
    // Ten minutes are 600000 / 40 = 15000 steps, far more than the 100000 bytes allowed below can
    // hold.
    Play(Red, 0, 600000);
    Open({});
    Button(dock, "Add").click();
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. The hard one is kept, because a process without privileges
    // could not raise it again.
    const rlimit full{100000, before.rlim_max};
    // Passing the limit raises this signal, which would end the process; when it is ignored, the
    // write fails with an error, much as on a full card.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const QString told = WriteCard();
    // Restored at once, as the limit holds for every file the process writes.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(told.contains("!! Error while writing SD file !!"));

    EXPECT_EQ(OutcomeOf(dock,
                        [this](CSaWriter &) {
                            Inside<CSaWriteBar>(dock).writeToFolder(card.path(), SaTarget::ArtNet);
                            // Rejecting makes sense only once the write has begun and its progress
                            // is shown.
                            Soon([this] { return mainWnd.IsBusy(); });
                            Inside<CSaProgressDlg>(dock).reject();
                        }),
              "Writing was cancelled.");
    EXPECT_FALSE(OnCard().contains("SdCardShow") || mainWnd.IsBusy());
    EXPECT_EQ(Playing(), "");
}

TEST_F(StandAlone, TriggersNameTheScenesOfTheImageAndGoBackIntoTheirBlocks) {
    Play(Red, 0, 200);
    Play(Blue, 200, 200);
    Open({{0, 120}, {200, 40}, {280, 80}});
    // Contacts and buttons are given to all the scenes here, before any is taken out. Clearing the
    // memory below leaves these triggers in place.
    Button(dock, "Drop all scenes and set contacts").click();
    Button(dock, "Drop all scenes and set buttons").click();
    {
        // Lives only for this block, so its answer serves the question of Clear and nothing later.
        CUser user;
        user.Will({Press(QMessageBox::Yes)});
        Button(dock, "Clear").click();
    }
    EXPECT_FALSE(Button(dock, "Save in Memory").isEnabled());
    // Puts all four scenes back; the two ticks then take out SA Block 1 and the time line. The
    // remote triggers dropped afterwards go only to the two that remain.
    Button(dock, "Select").click();
    Tick(0);
    Tick(3);
    Button(dock, "Drop all scenes and set remote triggers").click();
    OpenTab(dock, "Options");
    ::Choose(Beside<QComboBox>(dock, "Default start scene"), "SA Block 3");

    ASSERT_EQ(WriteCard(), "");
    const ShowImage image = Image();
    ASSERT_EQ(image.scenes.size(), 2u);
    EXPECT_EQ(image.scenes[0].steps.at(0).levels[0].left(3).toHex(), "0000ff");
    // The image numbers its scenes from 1, and 0 means none. SA Block 3 is the second one written,
    // so its button 2 and its contact 3 hold 2, each one index further on. Button 0 belongs to SA
    // Block 1, which was left out, so index 1 holds 0.
    EXPECT_EQ(std::tuple(image.defaultScenes[0], image.buttons[0][1], image.buttons[0][3], image.contacts[0][4],
                         image.remotes[0][1]),
              std::tuple(2, 0, 2, 2, 1));

    // The time line is locked while the dock is open, as the dock works on its blocks; Shutdown
    // unlocks it.
    EXPECT_FALSE(timeLines.CurrentTab()->isEnabled());
    dock.Shutdown();
    EXPECT_TRUE(timeLines.CurrentTab()->isEnabled());
    CLineEditor &editor = timeLines.CurrentTab()->Pane().parts.editor;
    // A commit followed by an undo must leave the triggers in the blocks.
    editor.Commit();
    editor.Undo();
    timeLines.StoreView();
    const auto &blocks = TimeLine().tracks[0].blocks;
    EXPECT_EQ(std::tuple(blocks[0].trigger.button, blocks[2].trigger.contact, int(blocks[2].trigger.remote)),
              std::tuple(0, 3, 2));
}

TEST_F(StandAlone, WhatWasChosenIsThereWhenTheModeIsOpenedAgain) {
    Play(Red, 0, 200);
    Open({{0, 120}, {120, 80}});
    Tick(0);
    Button(dock, "Drop all scenes and set buttons").click();
    OpenTab(dock, "Options");
    ::Choose(Beside<QComboBox>(dock, "Default start scene"), "Timeline");
    // Each row is the name, whether the scene is in memory, and its button. The first scene was
    // taken out before the buttons were dropped, so it keeps -1 and the numbering starts at the
    // second.
    const auto shown = [this] {
        QStringList rows;
        for (const SaEntry &scene : dock.session.scenes.All()) {
            rows += QString("%1 %2 %3").arg(scene.name).arg(*scene.isInMemory).arg(scene.trigger->button);
        }
        return rows.join('|') + " / " + Beside<QComboBox>(dock, "Default start scene").currentText();
    };
    const QString before = shown();
    EXPECT_EQ(before, "SA Block 1 0 -1|SA Block 2 1 0|Timeline 1 1 / Timeline");
    dock.Shutdown();
    dock.Start();
    EXPECT_EQ(shown(), before);
}

TEST_F(StandAlone, WhatChangesNoBlockIsNoStepOfTheTimeLine) {
    Open({{0, 40}});
    OpenTab(dock, "Options");
    ::Choose(Beside<QComboBox>(dock, "Default start scene"), "Timeline");
    // The default scene belongs to no block, so leaving the dock must not add an undo step to the
    // editor.
    dock.Shutdown();
    EXPECT_FALSE(timeLines.CurrentTab()->Pane().parts.editor.CanUndo());
}

TEST_F(StandAlone, ASmallModelLeavesScenesOutOfTheWriteAndSaysSo) {
    Connect({"OLSA 1024"});
    // Renamed after the search, so that an interface the rack can simulate counts as a small
    // model.
    devices.OpenList()[0]->modelName = "VN 32";
    std::vector<std::pair<int, int>> blocks;
    // 13 blocks and the time line make 14 scenes, two above the limit of 12.
    while (blocks.size() < 13) {
        blocks.emplace_back(blocks.size() * 40, 40);
    }
    Open(blocks);
    EXPECT_TRUE(WriteConfig().contains("limited to 12 scenes"));
    EXPECT_TRUE(WriteCard().contains("limited to 12 scenes"));
    EXPECT_EQ(Image().scenes.size(), 12u);
    // Only the write is cut short; the choice of the user keeps all 14.
    EXPECT_EQ(dock.session.scenes.InMemory().size(), 14u);
}

TEST_F(StandAlone, ThePanelOfKeysTakesScenesAndColoursAndTheInterfaceGetsThem) {
    Connect({"OLSA 1024"});
    Open({{0, 40}, {40, 40}});
    auto &panel = Inside<OLSADeviceCtrl>(dock);
    const QPoint back = PlaceIn(panel, 0.74, 0.56), forward = PlaceIn(panel, 0.85, 0.48);
    Tick(1);
    Click(panel, back);
    constexpr int kOnLastPage = 72;
    const QPoint firstKey = OnButton(panel, kOnLastPage), secondKey = OnButton(panel, kOnLastPage + 1);
    // There is no key at this point, so the drop is refused.
    EXPECT_FALSE(DropScene(panel, {10, 10}));
    EXPECT_TRUE(DropScene(panel, secondKey));
    EXPECT_EQ(std::pair(Trigger(1).button, dock.session.scenes.InMemory().size()), std::pair(73, size_t(3)));
    EXPECT_EQ(RightClick(panel, secondKey, "Display scenes list"), "Remove|Display scenes list");
    Click(panel, forward);
    // The same point on another page holds no scene, so its menu offers no Remove.
    EXPECT_EQ(RightClick(panel, secondKey, "Display buttons"), "Display buttons");
    Click(panel, back);
    RightClick(panel, secondKey, "Remove");
    EXPECT_EQ(Trigger(1).button, -1);

    // An optional, so that it can be ended in mid-test, before another box is answered in a
    // different way.
    std::optional<CUser> user(std::in_place);
    const auto pick = [](QDialog &box) { Inside<OLColorPicker>(box).ColorWnd().SetFullColor({255, 128, 0, 9}); };
    // One answer for each box, in order: the colour for the second key is accepted, the one for
    // the first key is rejected, and the box of Master / Slave is cancelled.
    user->Will(
        {[&](QDialog &box) { pick(box), box.accept(); }, [&](QDialog &box) { pick(box), box.reject(); }, kCancel});
    Click(panel, secondKey);
    Click(panel, firstKey);
    OpenTab(dock, "Master / Slave");
    Button(dock, "Master / Slave").click();

    user.reset();

    QAbstractButton &write = Button(dock, "Save in Memory");
    // Has to be queued before the click: the question runs its own event loop inside click, and
    // the timer fires there.
    QTimer::singleShot(0, [] {
        auto &question = dynamic_cast<QDialog &>(*QApplication::activeModalWidget());
        Button(question, "Update SA Config").click();
        question.accept();
    });
    EXPECT_EQ(OutcomeOf(dock, [&](CSaWriter &) { write.click(); }), "");
    // Two colours of four bytes. The first key keeps ff0000ff, as its box was rejected; the second
    // has 255, 128, 0 and 9 as ff800009.
    EXPECT_EQ(Written(kColors).left(16), "ff0000ffff800009");
    EXPECT_EQ(Written(kModes), "000102030406ff");

    // With other universes it needs a new card first.
    OpenTab(dock, "In / Out Config");
    ::Choose(Beside<QComboBox>(dock, "DMX A"), "U3");
    EXPECT_FALSE(dock.session.devices.allowsConfigOnly);
    // Takes one scene out, so the number written further down has to be the one of this new image.
    Tick(0);
    ASSERT_EQ(WriteCard(), "");
    EXPECT_TRUE(dock.session.devices.allowsConfigOnly);
    const size_t count = Image().scenes.size();
    EXPECT_EQ(WriteConfig(), "") << "no question about one's own show";
    // Characters 8 to 11 are bytes 4 and 5, which hold the number of scenes with the high byte
    // first.
    EXPECT_EQ(Written(kOptions).mid(8, 4).toInt(nullptr, 16), int(count));

    EXPECT_EQ(OutcomeOf(dock, [](CSaWriter &writer) { writer.ResetMemory(); }), "");
    EXPECT_TRUE(dock.session.devices.allowsConfigOnly) << "its scenes are on the card, and it needs its settings again";
}

TEST_F(StandAlone, TheDiscsChooseTheDaysOfATimeTrigger) {
    Open({{0, 40}});
    QWidget &page = ShowTab(kTimeTab);
    Button(page, "Start schedule :").click();
    Button(page, "Repeat every year").click();
    for (const char *disc : {"months", "week days"}) {
        auto &sectors = Called<CSaPieChartSelector>(page, disc);
        Click(sectors, PlaceIn(sectors, 0.55, 0.15));  // the first lies right of the top
    }
    ASSERT_EQ(WriteCard(), "");
    const ShowImage::Scene scene = Image().scenes.at(0);
    // Each click takes the first sector out of a full disc: twelve months without bit 0 are 0xFFE,
    // seven days without bit 0 are 0x7E.
    EXPECT_EQ(std::pair(scene.months & 0xFFF, scene.weekDays), std::pair(0xFFE, 0x7E));
}

TEST_F(StandAlone, ASlotOfTheCalendarHoldsFiveScenesEachOnce) {
    Open({{0, 40}, {40, 40}, {80, 40}, {120, 40}, {160, 40}});
    ShowTab(kScheduleTab);
    auto &panel = Inside<CCalendarDeviceCtrl>(dock);
    const QPoint fourthRow = OnButton(panel, 3), forward = PlaceIn(panel, 0.62, 0.07);
    // Scene 0 is dropped twice and must count once. With scenes 1 to 4 the slot is full, so the
    // sixth, the time line in row 5, is refused.
    for (const int row : {0, 0, 1, 2, 3, 4, 5}) {
        Select(row);
        DropScene(panel, fourthRow);
    }
    Click(panel, forward);
    Select(0);
    DropScene(panel, fourthRow);
    // The same place one page further on is slot 11, eight after slot 3.
    EXPECT_EQ(Trigger(0).calendarButtons, QVector({3, 11}));
    EXPECT_EQ(std::pair(Trigger(4).calendarButtons.size(), Trigger(5).calendarButtons.size()), std::pair(1, 0));
    EXPECT_EQ(RightClick(panel, forward), "");
    RightClick(panel, fourthRow, "Remove");
    EXPECT_EQ(Trigger(0).calendarButtons, QVector({3}));
    EXPECT_TRUE(mapper.state.changes.HasUnsaved());
}

TEST_F(StandAlone, TheControllerWithTheWheelGetsItsSwitchesAndAnimations) {
    Connect({"TAVRON-E 255", "VNSA TRIG"});
    Open({{0, 40}});
    auto &panel = Inside<COMBRADeviceCtrl>(dock);
    // The list of devices may come in another order than the rack, so the row is looked up. In the
    // rack, and so for Written, the controller stays interface 0.
    const int wheel = IsOmbra(devices.OpenList()[0]) ? 0 : 1;
    ChooseDevice(wheel);
    EXPECT_TRUE(panel.isVisible() && !Inside<OLSADeviceCtrl>(dock).isVisible());
    const QPoint thirdPage = PlaceIn(panel, 0.28, 0.13);
    Click(panel, thirdPage);
    DropScene(panel, OnButton(panel, 18));
    EXPECT_EQ(Trigger(0).button, 18);
    auto &tabs = Inside<QTabWidget>(panel);
    auto &list = dynamic_cast<CSaDeviceCtrl &>(*tabs.widget(0));
    // The first tab shows the same keys in another form, so a scene dropped on the panel can be
    // removed there.
    EXPECT_EQ(RightClick(list, OnButton(list, 18), "Remove"), "Remove");
    EXPECT_EQ(Trigger(0).button, -1);

    Click(panel, PlaceIn(panel, 0.375, 0.87));  // the second switch
    OpenTab(panel, "Parameters");
    Button(panel, "Warm White").click();
    emit Inside<CDurationEdit>(panel).timeChanged(200500);
    auto &table = Inside<QTableWidget>(panel);
    for (const int row : {1, 14}) {
        Inside<QCheckBox>(*table.cellWidget(row, 0)).click();
    }
    ASSERT_EQ(WriteConfig(), "");
    // Rows 1 and 14 set bits 1 and 14, which is 0x4002 and is stored with the low byte first as
    // 0240. The time of 200500 ms becomes 200 seconds, c8, and is not rounded up.
    EXPECT_EQ(Written(kModes) + ' ' + Written(kAnimations), "0100010100000100 0240c8");

    WaitForInterfaces();
    for (const int row : {7, 3}) {
        Click(*table.cellWidget(row, 2), table.cellWidget(row, 2)->rect().center());
    }
    EXPECT_TRUE(static_cast<CMarkCheckBox *>(table.cellWidget(7, 2))->IsChecked());
    EXPECT_GT(devices.OpenList()[wheel]->pauses, 0);
    const auto lastTold = [this] { return rack.With(0, [](auto &it) { return it.memory.Block(kPlay).toHex(); }); };
    // The animation clicked last, row 3, is the one the interface was told to play; 01 starts it,
    // and 00 stops it after the shutdown below.
    EXPECT_TRUE(Soon([&] { return lastTold() == "0301"; }));

    // Red is pressed twice and keeps 40, green is switched off and becomes -1, and blue is
    // switched on and takes 70 from the slider.
    options.whiteAutomation[2] = {2, {40, 10, -1}};
    Called<QPushButton>(panel, "edit UV").click();
    Button(panel, "White balance").click();
    for (const char *box : {"R", "R", "G", "B"}) {
        Button(panel, box).click();
    }
    emit Called<CHSlider>(panel, "B").sliderMoved(70);
    Button(panel, "Ok").click();
    EXPECT_EQ(std::pair(options.whiteAutomation[2].mode, options.whiteAutomation[2].values),
              std::pair(1, std::array{40, -1, 70}));

    // Nobody could stop the animation afterwards, and the interface would get no levels.
    dock.Shutdown();
    EXPECT_TRUE(Soon([&] { return lastTold() == "0300"; }));
    // The interface is paused while an animation plays, so this ends only once the stop has given
    // the output back.
    WaitForInterfaces();
}
