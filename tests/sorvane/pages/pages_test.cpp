#include <QApplication>
#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QMenu>
#include <QMessageBox>
#include <QPushButton>
#include <QStackedWidget>
#include <QTemporaryDir>

#include "sorvane/pages/channels/channels_grid.h"
#include "sorvane/pages/colors/color_circle.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/button.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider.h"
#include "sorvane/pages/editors/editor_tab.h"
#include "sorvane/pages/editors/icon_list.h"
#include "sorvane/pages/editors/scenes_list.h"
#include "sorvane/pages/params/server_list.h"
#include "sorvane/pages/scenes/scene_list.h"
#include "sorvane/pages/sorvane.h"
#include "tests/sorvane/support/remote_rig.h"
#include "tests/standin/relay.h"

using namespace sorvane;

namespace {

// The fields are a flag that is true for triggers, the zone counted from 0 and the id, so both are
// scenes of what the window calls Zone 1.
constexpr ButtonKey kSunrise{false, 0, 1}, kNoon{false, 0, 2};

/// The window beside a stand-in device. Controls are found by their names, among those that are shown.
class Pages : public testing::Test {
protected:
    static void SetUpTestSuite() { ApplyDarkStyle(); }
    Pages() { qputenv("XDG_CONFIG_HOME", folder.path().toUtf8()); }

    // The old window goes before the new one is built, because it writes its settings as it is
    // destroyed and the new one uses the same file. A plain assignment would build the new one
    // first. The rig comes last, as it takes the window's remote.
    void Open(int screenHeight = 1080) {
        rig.reset();
        window.reset();
        window = std::make_unique<Sorvane>(folder.filePath("Sorvane.ini"), screenHeight);
        rig = std::make_unique<CRemoteRig>(window->remote);
        window->show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(window.get(), 60000));
    }
    void OpenConnected() {
        Open();
        rig->Connect();
    }
    /// More tiles than the window shows, with the numbers from 10 to 49.
    void OpenWithFullPage() {
        Open();
        rig->device.With([](JsonDeviceState &state) {
            for (int id = 10; id < 50; ++id) {
                state.scenes.push_back({"More", 0, id});
            }
        });
        rig->Connect();
    }

    // Handles pending events first, so that a page opened by the last tap is laid out and visible.
    // Gives the first match among the window's descendants, without a name the first visible
    // widget of the type, and null if there is none.
    template <class Widget = QWidget>
    Widget *Find(const QString &name = {}) {
        QApplication::processEvents();
        for (QWidget *widget : window->findChildren<QWidget *>()) {
            auto *found = dynamic_cast<Widget *>(widget);
            if (found && found->isVisible() &&
                (name.isEmpty() || found->toolTip() == name || found->accessibleName() == name)) {
                return found;
            }
        }
        return nullptr;
    }
    // Throws instead of returning null, which ends the test at the missing control; GoogleTest
    // reports the exception as a failure.
    template <class Widget = QWidget>
    Widget &Shown(const QString &name = {}) {
        Widget *widget = Find<Widget>(name);
        if (!widget) {
            throw std::runtime_error("Not shown: " + name.toStdString() + " " + typeid(Widget).name());
        }
        return *widget;
    }
    static void Tap(QWidget &widget, const QPoint &point) { QTest::mouseClick(&widget, Qt::LeftButton, {}, point); }
    /// Right of their middles, where a switch is that has an icon.
    void Tap(const QStringList &names) {
        // Each name is looked up after the tap before it, so one list can lead through pages that
        // appear on the way. A control of 80 by 30 is tapped at 60, 15.
        for (const QString &name : names) {
            QWidget &widget = Shown(name);
            Tap(widget, {widget.width() * 3 / 4, widget.height() / 2});
        }
    }
    // To QTest a null point means the middle of the widget. If the click opens a menu, its first
    // entry is chosen; triggering an action doesn't close the menu, so that is done separately.
    void Edit(QWidget &widget, const QPoint &point = {}) {
        QTest::mouseClick(&widget, Qt::RightButton, {}, point);
        if (auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget())) {
            menu->actions().first()->trigger();
            menu->close();
        }
    }
    void EditTile(const ButtonKey &key) { Edit(Shown<CSceneList>(), Shown<CSceneList>().TileRect(key).center()); }
    void Type(const QString &name, const QString &text) {
        auto &field = Shown<QLineEdit>(name);
        field.selectAll();
        QTest::keyClicks(&field, text);
    }
    // The end is kept in global coordinates because the widget may move under the pointer. If a
    // list at the top is dragged from y 100 to 60 and scrolls to -40, the release arrives at y 100
    // in the list again. There is one move, straight to the end, so what lies between isn't
    // touched.
    static void Drag(QWidget &widget, const QPoint &from, const QPoint &to) {
        const QPoint end = widget.mapToGlobal(to);
        QTest::mousePress(&widget, Qt::LeftButton, {}, from);
        QMouseEvent move(QEvent::MouseMove, to, end, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(&widget, &move);
        QTest::mouseRelease(&widget, Qt::LeftButton, {}, widget.mapFromGlobal(end));
    }
    CDataStore &Store() { return window->remote.store; }
    JsonDeviceState Device(int queued) {
        rig->Flush(queued);
        return rig->device.State();
    }

    // Declared first so that it is destroyed last: the window writes its settings into this folder
    // as it goes.
    QTemporaryDir folder;
    std::unique_ptr<Sorvane> window;
    std::unique_ptr<CRemoteRig> rig;
};

}  // namespace

TEST_F(Pages, OnlyATapFiresAScene) {
    OpenWithFullPage();
    auto &list = Shown<CSceneList>();
    const QPoint sunrise = list.TileRect(kSunrise).center();
    Drag(list, sunrise, list.TileRect(kNoon).center());
    // The list scrolls along by 40 pixels, so the release falls on the sunrise tile again and
    // still must not fire it. The point stays valid afterwards, as it counts within the list.
    Drag(list, sunrise, sunrise - QPoint(0, 40));
    EXPECT_EQ(list.y(), -40);

    QTest::mousePress(&list, Qt::LeftButton, {}, sunrise);
    // The scene gets another name between press and release, and a release on what is now Pyro
    // must not fire it.
    rig->device.With([](JsonDeviceState &state) { state.scenes[0].name = "Pyro"; });
    window->remote.session.Send(SpKind::Register);
    rig->Flush();
    QTest::mouseRelease(&list, Qt::LeftButton, {}, sunrise);

    QTest::mousePress(&list, Qt::LeftButton, {}, sunrise);
    // Holding the button down opens the editor, and the release that follows fires nothing.
    EXPECT_TRUE(rig->Until([&] { return Find<CEditorTab>() != nullptr; }));
    QTest::mouseRelease(&list, Qt::LeftButton, {}, sunrise);
    Tap({"OK"});
    EXPECT_TRUE(Device(3).Heard(8).isEmpty());

    // Five pixels still count as a tap, where forty were a scroll.
    Drag(list, sunrise, sunrise - QPoint(0, 5));
    EXPECT_EQ(Device(1).Playing(0), kSunrise.id);
}

TEST_F(Pages, ColourAndCommandsGoToTheZoneThatIsShown) {
    OpenConnected();
    Tap({"Zone 2", "Colours and commands"});
    auto &wheel = Shown<CColorCircle>();
    // The end lies far outside the circle, so the colour is taken at its rim: red, with green and
    // blue at most 3.
    Drag(wheel, wheel.rect().center(), {5000, wheel.rect().center().y()});
    Tap({"Faders"});
    auto &white = Shown<CSlider>("White level");
    Tap(white, {5, white.height() / 2});  // the brightness, in a zone without white
    Tap({"Commands", "White", "Black-out", "Zone 1", "Pause"});
    const JsonDeviceState state = Device(3);
    const SpColor color = ReadSpColor(state.colors[1]);
    EXPECT_TRUE(color.on && color.b <= 3 && color.g <= 3 && color.w == 0);
    // The level was tapped at half its height, which gives half of 255, about 127.
    EXPECT_NEAR(color.r, 127, 2);
    // Black-out replaces White in zone 2, and Pause goes to zone 1 alone, which was chosen just
    // before it.
    const SpCommand first = ReadSpCommand(state.commands[0]), second = ReadSpCommand(state.commands[1]);
    EXPECT_TRUE(second.blackOut && !second.white && !second.hold && first.hold && !first.blackOut);

    // Black, as a desk begins, would darken the stage.
    rig->device.Tell(R"({"typ":10,"content":{"color":{"r":0,"g":0,"b":0,"w":0},"a":0}})");
    rig->Flush(2);
    Tap({"Colour on"});
    EXPECT_EQ(ReadSpColor(Device(2).colors[0]).g, 255);

    // What the device tells is shown and not sent back.
    rig->device.Tell(R"({"typ":11,"content":{"dim":20,"speed":50,"a":0}})");
    EXPECT_EQ(Device(2).Heard(11).size(), 2);
    EXPECT_EQ(Shown<CSlider>("Dimmer").Value(), 20);

    Tap({"Zone 2"});
    // Zone 2 is on the screen when the device loses it, so the next command has to go to zone 1.
    rig->device.With([](JsonDeviceState &now) { now.scenes.resize(3); });  // it has one zone left
    window->remote.session.Send(SpKind::Register);
    rig->Flush();
    Tap({"Black-out"});
    EXPECT_TRUE(ReadSpCommand(Device(1).commands[0]).blackOut);
}

TEST_F(Pages, AChannelAndAFaderOfTheUsersOwn) {
    OpenConnected();
    Tap({"Channels", "Universe 2", "Next channels"});
    // Cells are numbered by channel from 0 and not anew on each page, so 35 is found after Next
    // channels and reaches the device as 35.
    Tap(Shown<CChannelsGrid>(), Shown<CChannelsGrid>().CellRect(35).center());
    Tap(Shown<CSlider>("Level"), {5, 1});
    // The level is confirmed while another universe is shown and still has to land in universe 2,
    // index 1, where the fader was opened.
    Tap({"Universe 3", "OK"});
    EXPECT_EQ(Device(1).channels[1], (QMap<int, int>{{35, 255}}));
    Tap({"Universe 2"});
    Tap(Shown<CChannelsGrid>(), Shown<CChannelsGrid>().CellRect(35).center());
    Tap(Shown<CSlider>("Level"), {5, Shown<CSlider>("Level").height() - 1});
    EXPECT_EQ(Device(1).channels[1], (QMap<int, int>{{35, 0}}));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_FALSE(Find("Cancel")) << "it closes the fader, not the program";
    EXPECT_EQ(Device(1).channels[1], (QMap<int, int>{{35, 255}}));

    Tap({"Custom channels", "Add fader"});
    Edit(Shown<CButton>("Fader 1"));
    auto &picker = Shown<CChannelsWnd>();
    // The drag makes one jump from cell 0 to cell 9, so these two are chosen and the eight between
    // them are not.
    Drag(picker, picker.CellRect(0).center(), picker.CellRect(9).center());
    Shown<CValueEdit>("Highest level").SetValue(200, true);
    Tap({"OK"});
    Tap(Shown<CSlider>("Fader 1"), {5, 1});
    EXPECT_EQ(Device(1).channels[0], (QMap<int, int>{{0, 200}, {9, 200}}));
    Edit(Shown<CButton>("Fader 1"));
    Tap(picker, picker.CellRect(9).center());
    Store().standIn = "10002";  // its desk has come; faders belong to none
    Tap({"OK"});
    EXPECT_EQ(Device(1).channels[0], (QMap<int, int>{{0, 200}})) << "what is taken out goes out";
    Tap({"Fader 1 on"});
    EXPECT_TRUE(Device(1).channels[0].isEmpty());
}

TEST_F(Pages, FadersThatShareChannelsPutOutOnlyWhatNoOtherHolds) {
    Open();
    auto &faders = Store().customChannels[0];
    // Fader 1 gets channels 0 to 9 and Fader 2 gets 0 to 4, so five are shared. Raising Fader 2
    // gives 5 channels, and Fader 1 then adds 5 to 9, which makes 10.
    for (size_t channel = 0; channel < 10; ++channel) {
        faders[0].channels[0].set(channel);
        faders[1].channels[0].set(channel, channel < 5);
    }
    faders[0].used = faders[1].used = true;
    rig->Connect();
    Tap({"Channels", "Custom channels", "Page 1"});
    Tap(Shown<CSlider>("Fader 2"), {5, 1});
    EXPECT_EQ(Device(1).channels[0].size(), 5);
    Tap({"Fader 1 on"});
    EXPECT_EQ(Device(1).channels[0].size(), 10) << "it wasn't on yet";

    Edit(Shown<CButton>("Fader 1"));
    auto &picker = Shown<CChannelsWnd>();
    // Takes cells 0 and 9 out of Fader 1. Channel 9 goes out, but 0 has to stay, being one of
    // Fader 2's.
    Drag(picker, picker.CellRect(0).center(), picker.CellRect(9).center());
    Tap({"OK"});
    const QMap<int, int> held = Device(1).channels[0];
    EXPECT_TRUE(held.contains(0) && !held.contains(9)) << "the other fader has the first one, too";

    Tap({"Fader 2 on"});
    EXPECT_EQ(Device(1).channels[0].size(), 4);
    Tap({"Fader 1 on"});
    EXPECT_TRUE(Device(1).channels[0].isEmpty());
}

TEST_F(Pages, TheColourPageKeepsItsZoneOverAGap) {
    OpenConnected();
    Tap({"Colours and commands", "Zone 2", "Commands"});
    rig->device.With([](JsonDeviceState &state) { state.isSilent = true; });
    // Long enough without an answer for the session to go offline; the page still has to command
    // zone 2 after the new connection.
    rig->Pass(21000);
    ASSERT_TRUE(window->remote.session.IsOffline());
    rig->device.With([](JsonDeviceState &state) { state.isSilent = false; });
    rig->Connect();
    Tap({"Black-out"});
    const JsonDeviceState state = Device(1);
    EXPECT_TRUE(ReadSpCommand(state.commands[1]).blackOut && !ReadSpCommand(state.commands[0]).blackOut);
}

TEST_F(Pages, AnEditorAsksBeforeChangesAreLostAndTheLooksLast) {
    OpenConnected();
    EditTile(kSunrise);
    Tap({"Name and picture"});
    Type("Name", "Forgotten");
    Tap({"Scenes"});
    // Escape leaves the editor and its changes as they are, so the question has to come again, and
    // No then drops the name Forgotten.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);  // is no answer
    Tap({"Scenes", "No"});
    EditTile(kNoon);
    Tap({"Scenes"});
    EXPECT_FALSE(Find("No")) << "nothing has changed";
    // Below, the name is typed without a tap on its panel: the editor opens on the panel that was
    // used last.
    EditTile(kNoon);
    Type("Name", "Midday");
    Tap({"Channels", "Yes"});
    EXPECT_TRUE(Find("Channel grid"));
    Tap({"Scenes"});
    EditTile({true, 0, 1});
    Type("Name", "Gong");
    Tap({"Outdoors"});
    Tap(Shown<CIconList>(), Shown<CIconList>().CellRect(5).center());
    Tap({"OK"});
    Edit(Shown("Zone 1"));
    Type("Name", "Hall");
    Tap({"Shown scenes"});
    Tap(Shown<CScenesList>(), Shown<CScenesList>().RowRect(1).center());
    Tap({"OK"});

    // A restart with the same file and a fresh device. The first scene follows the device's new
    // name, as Forgotten was dropped, while the confirmed names remain.
    Open();
    rig->device.With([](JsonDeviceState &state) { state.scenes[0].name = "Renamed"; });
    rig->Connect();
    const CSceneBoard &board = window->remote.scenes;
    EXPECT_EQ(board.Find(kSunrise)->look.name, "Renamed");
    EXPECT_EQ(board.Find(kNoon)->look.name, "Midday");
    EXPECT_EQ(board.Find({true, 0, 1})->look.name, "Gong");
    EXPECT_TRUE(board.Find({true, 0, 1})->look.icon == (IconRef{2, 5}));
    EXPECT_TRUE(Shown<CSceneList>().TileRect(kNoon).isNull());
    EXPECT_EQ(Shown<CPageTitle>().text(), "Hall");
}

TEST_F(Pages, ALookFollowsItsSceneAndGoesToNoOtherShow) {
    OpenConnected();
    const CSceneBoard &board = window->remote.scenes;
    const auto showBecomes = [this](const QStringList &names) {
        rig->device.With([&names](JsonDeviceState &state) {
            for (int i = 0; i < names.size(); ++i) {
                state.scenes[size_t(i)].name = names[i];
            }
        });
        window->remote.session.Send(SpKind::Register);
        rig->Flush();
    };
    EditTile(kNoon);
    Tap({"Name and picture", "Outdoors"});
    Tap(Shown<CIconList>(), Shown<CIconList>().CellRect(5).center());
    showBecomes({"Sunrise", "Midday"});
    // The editor was opened on Noon. As no name was typed, OK keeps the chosen icon and lets the
    // name follow the device to Midday.
    Tap({"OK"});
    EXPECT_TRUE(board.Find(kNoon)->look.name == "Midday" && board.Find(kNoon)->look.icon == (IconRef{2, 5}));

    Edit(Shown("Zone 1"));
    Tap({"Shown scenes"});
    Tap(Shown<CScenesList>(), Shown<CScenesList>().RowRect(0).center());
    // The six names change under the open editor, so OK concerns the former show: Sunrise is
    // hidden there and stays visible in this one, and one show is stored, not two.
    showBecomes({"Red", "Green", "Blue", "White", "Black", "Grey"});
    Tap({"OK"});
    EXPECT_TRUE(board.Find(kSunrise)->look.visible);
    EXPECT_EQ(Store().devices[0].shows.size(), 1);
    showBecomes({"Sunrise", "Midday", "Cafe", "Garden", "Fountain", "Night"});
    EXPECT_FALSE(board.Find(kSunrise)->look.visible) << "hidden in the show that was edited";
}

TEST_F(Pages, WhatWasConfirmedIsKeptWhereItWasEdited) {
    OpenConnected();
    const CSceneBoard &board = window->remote.scenes;
    const auto rename = [this](size_t scene, const QString &name) {
        rig->device.With([&](JsonDeviceState &state) { state.scenes[scene].name = name; });
        window->remote.session.Send(SpKind::Register);
        rig->Flush();
    };
    const auto connectTo = [this](const QString &serial) {
        rig->device.With([&serial](JsonDeviceState &state) { state.serial = serial; });
        rig->Connect();
    };
    EditTile(kNoon);
    Tap({"Name and picture"});
    Type("Name", "Lunch");
    rename(1, "Midday");
    rename(0, "Dawn");
    Tap({"OK"});
    EXPECT_EQ(board.Find(kNoon)->look.name, "Lunch");
    EditTile(kNoon);
    rename(1, "Pyro");
    Tap({"OK"});
    EXPECT_EQ(board.Find(kNoon)->look.name, "Pyro") << "nobody has called this one so";

    EditTile(kSunrise);
    Type("Name", "Rose");
    // The same scenes under another serial. Rose was typed for 12 but is confirmed while 34 is
    // connected, so 34 goes on showing Dawn, and 12 has Rose when it is back.
    connectTo("34");  // stands in
    Tap({"OK"});
    EXPECT_EQ(board.Find(kSunrise)->look.name, "Dawn");
    connectTo("12");
    EXPECT_EQ(board.Find(kSunrise)->look.name, "Rose");

    Edit(Shown("Zone 1"));
    Type("Name", "Hall");
    Tap({"Shown scenes"});
    Tap(Shown<CScenesList>(), Shown<CScenesList>().RowRect(1).center());
    connectTo("34");
    // Yes stores the zone's name and the hidden Noon for 12, although 34 is connected by now.
    Tap({"Channels", "Yes", "Scenes"});
    EXPECT_TRUE(board.Find(kNoon)->look.visible && Store().GetZone(0).name.isEmpty());
    connectTo("12");
    EXPECT_TRUE(!board.Find(kNoon)->look.visible && Store().GetZone(0).name == "Hall");
    EXPECT_EQ(board.Find(kSunrise)->look.name, "Rose");
}

TEST_F(Pages, TheWindowsCrossAsksBeforeChangesAreLost) {
    OpenConnected();
    EditTile(kNoon);
    Tap({"Name and picture"});
    Type("Name", "Midday");
    // The close is refused while the question is open; Yes then stores the look and closes. The
    // window object lives on in the fixture, so its board can still be read.
    window->close();
    EXPECT_TRUE(window->isVisible());
    Tap({"Yes"});
    EXPECT_FALSE(window->isVisible());
    EXPECT_EQ(window->remote.scenes.Find(kNoon)->look.name, "Midday");
}

TEST_F(Pages, PiledPressesOpenOneFileDialog) {
    OpenConnected();
    EditTile(kNoon);
    Tap({"Name and picture"});
    QWidget &picture = Shown("Picture file");
    int dialogs = 0;
    QTimer closer;
    // A modal dialog may hold the click in an event loop of its own, so a timer has to dismiss it.
    // It looks every 50 ms and counts what it rejects; the 500 ms at the end give a second or
    // third dialog time to show up.
    closer.callOnTimeout([&dialogs] {
        if (auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget())) {
            dialogs++;
            dialog->reject();
        }
    });
    closer.start(50);
    for (int press = 0; press < 3; ++press) {
        QTest::mouseClick(&picture, Qt::LeftButton, {}, {picture.width() * 3 / 4, picture.height() / 2});
    }
    QTest::qWait(500);
    EXPECT_EQ(dialogs, 1);
}

TEST_F(Pages, HidingASceneLeavesTheOthersTheirLooks) {
    OpenConnected();
    EditTile(kSunrise);
    Tap({"Name and picture"});
    Type("Name", "Dawn");
    Tap({"OK"});
    const auto editZone = [this](const QStringList &controls) {
        Edit(Shown("Zone 1"));
        Tap(controls);
    };
    const auto sunriseName = [this] { return window->remote.scenes.Find(kSunrise)->look.name; };
    // Hiding Noon must not touch Sunrise's name. Custom look switched on keeps Dawn, too, and
    // switching it off brings back the name from the device.
    editZone({"Shown scenes"});
    Tap(Shown<CScenesList>(), Shown<CScenesList>().RowRect(1).center());
    Tap({"OK"});
    EXPECT_EQ(sunriseName(), "Dawn");
    editZone({"Custom look", "OK"});
    EXPECT_EQ(sunriseName(), "Dawn");
    editZone({"Custom look", "OK"});  // off again, for all that is in the zone
    EXPECT_EQ(sunriseName(), "Sunrise");
}

TEST_F(Pages, TheLockHoldsOverARestart) {
    OpenConnected();
    Tap({"Parameters", "Options", "Scenes page"});
    Type("Lock password", "key");
    Tap({"Lock"});
    // Set before the window is built again, so that the new one starts with another config folder.
    // The lock and its password have to hold without what lay in the first.
    qputenv("XDG_CONFIG_HOME", folder.filePath("another computer").toUtf8());
    OpenConnected();
    EXPECT_TRUE(Find("Wheel") && !Find("Scenes"));
    Edit(Shown("Zone 1"));
    EXPECT_FALSE(Find<CEditorTab>());
    Tap({"Parameters", "Network"});
    EXPECT_FALSE(Find("Login"));
    Tap({"Options"});
    // The check at the head of the loop runs before each password, so its second round shows that
    // kex has opened nothing.
    for (const QString password : {"kex", "key"}) {
        EXPECT_FALSE(Find("Scenes page"));
        Type("Lock password", password);
        Tap({"Lock"});
    }
    EXPECT_TRUE(Find("Scenes page"));
}

TEST_F(Pages, ATypedAddressSurvivesTheOtherPaneAndGoesOutWithTheRestart) {
    OpenConnected();
    Tap({"Timeline or device", "Name and address"});
    rig->Flush();
    Type("IP address", "10.299.0.8");
    Tap({"Mode and ports", "NODE sACN"});
    rig->Flush();
    EXPECT_FALSE(Find("sACN universe of port 3"));
    QTest::keyClick(&Shown("sACN universe of port 2"), Qt::Key_End);
    Tap({"Restart the device"});
    const JsonDeviceState state = Device(3);
    EXPECT_EQ(state.reboots, 1);
    EXPECT_EQ(state.node, QJsonObject({{"shortname", "Foyer"},
                                       {"longname", "Foyer and garden"},
                                       {"ip", "10.29.0.8"},
                                       {"mask", "255.0.0.0"},
                                       {"subnet", 0},
                                       {"universe", 1},
                                       {"universe2", 255},
                                       {"config", 4},
                                       {"dhcp", false}}));
}

TEST_F(Pages, TheDevicePageOutlastsAGapAndShowsOnlyWhatWasSent) {
    OpenConnected();
    Tap({"Timeline or device", "Name and address"});
    rig->Flush();
    Type("Name", "Gard");
    const bool wasOn = Shown<CSwitchCtrl>("Master / slave").State();
    rig->device.With([](JsonDeviceState &state) { state.isSilent = true; });
    // Two presses that the device doesn't answer. After each, the switch has to show the old
    // state, since it follows what the device reports and not the press.
    for (int press = 0; press < 2; ++press) {  // at first it isn't known to be silent
        Tap({"Master / slave"});
        rig->Pass(6000);
        EXPECT_EQ(Shown<CSwitchCtrl>("Master / slave").State(), wasOn);
    }
    rig->device.With([](JsonDeviceState &state) { state.isSilent = false; });
    rig->Connect();
    EXPECT_EQ(Shown<QLineEdit>("IP address").text(), "10.0.0.77");
    EXPECT_EQ(Shown<QLineEdit>("Name").text(), "Gard");
    Tap({"Master / slave"});
    // One switch, not three: the presses made during the silence aren't sent later.
    EXPECT_EQ(Device(1).signalSwitches, 1);
    rig->Pass(1000);
    ASSERT_TRUE(rig->Until([&] {
        rig->Pass(25);
        return window->remote.session.CurrentPeer()->signal != wasOn;
    }));
    EXPECT_EQ(Shown<CSwitchCtrl>("Master / slave").State(), !wasOn);
}

TEST_F(Pages, ApplySendsTheNameAndTheAddress) {
    OpenConnected();
    Tap({"Timeline or device", "Name and address"});
    rig->Flush();
    Type("Name", "Garden");
    Type("IP address", "10.0.0.8");
    Tap({"Apply"});
    const JsonDeviceState state = Device(2);
    EXPECT_EQ(state.name, "Garden");
    EXPECT_EQ(state.node["ip"].toString(), "10.0.0.8");
}

TEST_F(Pages, ALookIsStoredWhileTheProgramRuns) {
    OpenConnected();
    EditTile(kSunrise);
    Tap({"Name and picture"});
    Type("Name", "Dawn");
    Tap({"OK"});
    // Reads the file while the window is alive, so the look has to be written by the running
    // program within 20 seconds and not just at its end.
    const auto isStored = [this] {
        QFile settings(folder.filePath("Sorvane.ini"));
        return settings.open(QIODevice::ReadOnly) && settings.readAll().contains("Dawn");
    };
    EXPECT_TRUE(QTest::qWaitFor(isStored, 20000));
}

TEST_F(Pages, SlavesLieBehindOneTileAndCannotBeChosen) {
    Open();
    rig->device.With([](JsonDeviceState &state) { state.signal = true; });
    rig->Connect();
    for (const char *serial : {"10", "11"}) {
        window->remote.discovery.OnAnswer({{"serial", serial}, {"signal", true}}, LoopbackAddress(9), true);
    }
    window->remote.discovery.OnAnswer({{"serial", "10002"}}, LoopbackAddress(8), true);  // a desk is no slave
    Tap({"Parameters"});
    auto &list = Shown<CServerList>();
    // Device 12, the desk and one tile for both slaves make three. Tapping that tile opens it,
    // which makes four, and the second tap at the same index meets a slave and must not change the
    // serial.
    for (const int tiles : {3, 4}) {
        EXPECT_EQ(list.TileCount(), tiles);
        Tap(list, list.TileRect(2).center());
    }
    EXPECT_EQ(Store().serial, "12");
}

TEST_F(Pages, OneWarningAtATimeAndNoExitWithoutConsent) {
    OpenConnected();
    QTest::keyClick(window.get(), Qt::Key_Escape);
    Tap({"Cancel"});
    Tap({"Parameters", "Network", "Exit"});
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_FALSE(Find("Cancel"));
    EXPECT_EQ(QApplication::focusWidget(), window.get());
    EXPECT_TRUE(window->isVisible());
    rig->device.Tell(R"({"typ":2})");
    rig->device.Tell(R"({"typ":2})");
    // Counts the boxes that exist, shown or not, so a warning has to be deleted and not merely
    // hidden to bring this to 0.
    const auto warnings = [this] { return window->findChildren<QMessageBox *>().size(); };
    ASSERT_TRUE(rig->Until([&] { return warnings() > 0; }));
    EXPECT_EQ(warnings(), 1);
    EXPECT_TRUE(rig->Until([&] {
        rig->Pass(25);
        return warnings() == 0;
    })) << "the device has a place again";
    Tap({"Exit", "OK"});
    EXPECT_FALSE(window->isVisible());
}

TEST_F(Pages, ASecondClickReachesNothingBehindTheAnswer) {
    OpenWithFullPage();
    Tap({"Exit"});
    QWidget &cancel = Shown("Cancel");
    auto &list = Shown<CSceneList>();
    // Cancel's rectangle in the list's coordinates, to find a tile that lies partly under the
    // button.
    const QRect button(list.mapFromGlobal(cancel.mapToGlobal(QPoint())), cancel.size());
    for (int id = 10; id < 50; ++id) {
        const QRect both = list.TileRect({false, 0, id}) & button;
        if (!both.isEmpty()) {
            const QPoint point = list.mapTo(window.get(), both.center());
            // Goes through the window handle, so Qt itself decides which widget gets each press.
            // The first click closes the question; the second falls on the same point, where the
            // tile now lies open, and must not fire it.
            QTest::mouseDClick(window->windowHandle(), Qt::LeftButton, {}, point);
            EXPECT_FALSE(Find("Cancel"));
            EXPECT_TRUE(Device(0).Heard(8).isEmpty());
            QTest::mouseClick(window->windowHandle(), Qt::LeftButton, {}, point, 2000);
            EXPECT_EQ(Device(1).Playing(0), id);
            return;
        }
    }
    FAIL() << "no tile lies behind it";
}

TEST_F(Pages, TheSerialThatTheQuestionNamesLeavesTheAccount) {
    RelayState state;
    state.accounts["crew"] = {"stage", {}, {"12", "34"}};
    CRelay relay(LoopbackAddress(50), state);
    OpenConnected();
    Tap({"Parameters", "Network", "Internet"});
    Type("Relay server", LoopbackAddress(50));
    Type("Login", "crew");
    Type("Password", "stage");
    // The question is asked while 34 stands in, and the store changes before OK. The serial has to
    // be the one from the question, so 34 goes and 12 stays.
    Store().standIn = "34";
    Tap({"Devices", "Remove the serial from the account"});
    Store().standIn.clear();
    Tap({"OK"});
    EXPECT_TRUE(rig->Until([&] { return relay.State().accounts["crew"].serials == QStringList("12"); }));
}

TEST_F(Pages, IconsOfQtsControlsAreGreyedAndLargeEnough) {
    OpenConnected();
    Tap({"Timeline or device", "Clock"});
    QWidget &month = Shown("Month");
    // The lightest grey in the middle row of the plus button tells how brightly its icon is drawn:
    // below 150 while the time can't be set, above 200 once it can.
    const auto brightest = [&month] {
        const QImage plus = month.findChild<QPushButton *>("plus")->grab().toImage();
        int level = 0;
        for (int x = 0; x < plus.width(); ++x) {
            level = std::max(level, qGray(plus.pixel(x, plus.height() / 2)));
        }
        return level;
    };
    EXPECT_LT(brightest(), 150);
    Tap({"Set the time by hand"});
    EXPECT_GT(brightest(), 200);

    Tap({"Scenes"});
    QTest::mouseClick(&Shown("Zone 1"), Qt::RightButton);
    QWidget *menu = QApplication::activePopupWidget();
    ASSERT_TRUE(menu);
    const QImage picture = menu->grab().toImage();
    QRect ink;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width() / 2; ++x) {
            // Grows a rectangle around the light pixels in the left half of the menu, where the
            // icon is; an empty QRect adds nothing to it.
            ink |= qGray(picture.pixel(x, y)) > 150 ? QRect(x, y, 1, 1) : QRect();
        }
    }
    EXPECT_GT(ink.height(), 20);
    menu->close();
}

/// With SORVANE_PICTURES=folder it leaves a picture of each page there.
TEST_F(Pages, AllFitASmallAndALargeScreen) {
    for (const int screenHeight : {480, 728, 1400}) {
        window.reset();  // writes the settings
        // Removed after the window has written it; otherwise the next height would begin with the
        // looks and faders of the last one.
        QFile::remove(folder.filePath("Sorvane.ini"));
        Open(screenHeight);
        int number = 0;
        // Taps its way to a page, then checks that each visible widget lies within its parent.
        // Windows have their geometry in screen coordinates and scroll children may be larger than
        // their frame, so both are left out. Before the connection the serial isn't 12 yet, and
        // nothing is flushed.
        const auto look = [&](const QStringList &taps = {}) {
            Tap(taps);
            if (Store().serial == "12") {
                rig->Flush();
            }
            QApplication::processEvents();
            for (QWidget *widget : window->findChildren<QWidget *>()) {
                const bool mayOverhang = qobject_cast<CScrollChild *>(widget) || widget->isWindow();
                EXPECT_TRUE(!widget->isVisible() || mayOverhang ||
                            widget->parentWidget()->rect().contains(widget->geometry()))
                    << screenHeight << " page " << number << " " << widget->metaObject()->className() << " "
                    << widget->toolTip().toStdString();
            }
            if (const QString pictures = qEnvironmentVariable("SORVANE_PICTURES"); !pictures.isEmpty()) {
                window->grab().save(pictures + QString::asprintf("/%d-%02d.png", screenHeight, number));
            }
            number++;
        };
        look();
        look({"Timeline or device"});
        rig->device.With([](JsonDeviceState &state) {
            state.scenes.push_back({"A rather long name for a scene", 0, 6, true});
            state.node["universe3"] = 6;
            state.node["universe4"] = 255;
            state.channels[0] = {{0, 255}, {1, 128}, {10, 0}, {11, 230}};
        });
        rig->Connect();
        for (const char *pane : {"Clock", "Mode and ports", "Name and address"}) {
            look({pane});
        }
        const QString photo = folder.filePath("photo.png");
        Picture("ColorPicker.png").copy(200, 100, 400, 300).save(photo);
        // Scene 2 gets a photo and scene 5 none, so both kinds of look are drawn. SetButton
        // changes the store; ApplyCustom below brings the looks to the board.
        for (const int id : {2, 5}) {
            ButtonCustom custom = window->remote.scenes.Find({false, 0, id})->look;
            custom.name = "Custom";
            custom.custom = true;
            custom.picture = id == 2 ? photo : QString();
            custom.color = Qt::yellow;
            custom.timing = {true, false, false, true, 3000};
            Store().SetButton(custom);
        }
        window->remote.scenes.ApplyCustom();
        window->remote.scenes.Tap({false, 0, screenHeight < 1000 ? 5 : 1});
        rig->Flush(1);
        rig->Pass(1000);
        look({"Scenes"});
        EditTile(kSunrise);
        for (const char *panel : {"Colour", "Name and picture", "Time"}) {
            look({panel});
        }
        Tap({"OK"});
        Edit(Shown("Zone 1"));
        look({"Shown scenes"});
        look({"Colours and commands"});
        look({"Faders"});
        look({"Commands", "Black-out"});
        look({"Channels"});
        Tap(Shown<CChannelsGrid>(), Shown<CChannelsGrid>().CellRect(1).center());
        look();
        look({"Custom channels"});
        look({"Add fader", "Add fader", "Add fader", "Add fader", "Add fader", "Fader 2 on"});
        Edit(Shown<CButton>("Fader 1"));
        look();
        for (const char *page : {"Parameters", "Network", "Options", "About", "Exit"}) {
            look({page});
        }
        look({"Cancel", "Options", "One scene in a row", "All zones together", "Scenes"});
    }
}
