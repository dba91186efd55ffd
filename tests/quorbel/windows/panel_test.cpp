/*
 * Exercises Quorbel's windows with real widgets but no network. The fixture joins a panel window
 * to a hand-played link: a test feeds in datagrams as if a desk had sent them, clicks or drags,
 * lets simulated time pass and compares the last datagram or the shared state. Joining first is
 * what gives the panel its scenes and programmes. The remaining tests need no link and look at the
 * network dialog and at the size of the main window.
 */
#include <gtest/gtest.h>

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>
#include <QTabBar>
#include <QTemporaryDir>
#include <QTest>

#include "common/base/texts.h"
#include "common/widgets/colors/color_wheel.h"
#include "common/widgets/sliders/spin_slider.h"
#include "quorbel/widgets/wide_slider.h"
#include "quorbel/windows/get_ni_dlg.h"
#include "quorbel/windows/live_buttons_wnd.h"
#include "quorbel/windows/quorbel.h"
#include "quorbel/windows/quorbel_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/window_faults.h"
#include "tests/harness/pointer.h"
#include "tests/harness/slipping_hand.h"
#include "tests/quorbel/support/panel_rig.h"

namespace {

struct Panel : testing::Test, PanelRig {
    Panel() {
        panel.resize(1300, 740);
        panel.show();
        EXPECT_TRUE(QTest::qWaitForWindowExposed(&panel));
    }
    /// Those that show, from the top.
    QVector<CLiveButtonsWnd *> Grids() {
        // Showing and layout may still wait in the event queue, and both visibility and positions
        // are read below.
        QCoreApplication::processEvents();
        QVector<CLiveButtonsWnd *> grids;
        for (QWidget *widget : panel.findChildren<QWidget *>()) {
            if (auto *grid = dynamic_cast<CLiveButtonsWnd *>(widget); grid && grid->isVisible()) {
                grids << grid;
            }
        }
        // The order of child objects says nothing about the screen, so the tests rely on this sort
        // when they take the first grid for the scenes.
        std::sort(grids.begin(), grids.end(),
                  [](QWidget *a, QWidget *b) { return a->mapToGlobal({}).y() < b->mapToGlobal({}).y(); });
        return grids;
    }
    static void Click(CLiveButtonsWnd *grid, int slot) {
        QTest::mouseClick(grid, Qt::LeftButton, {}, grid->CellRect(slot).center());
    }

    // Members are built in the order of their declaration: the texts have to be loaded before the
    // panel creates its labels. The link and the state come from a base class and exist even
    // earlier.
    const bool hasTexts = LoadTranslations(":/Quorbel/Resources/");
    CSkinManager skin;
    CLiveSettings settings;
    CQuorbelWnd panel{link, state, settings, 1080, nullptr};
};

}  // namespace

TEST_F(Panel, ShowsTheAreasAndProgrammesThatTheDeskHas) {
    QTabBar &tabs = *panel.findChild<QTabBar *>();
    const auto says = [this](Text text) {
        const QList<QLabel *> labels = panel.findChildren<QLabel *>();
        return std::any_of(labels.begin(), labels.end(), [text](const QLabel *label) {
            // A label shows the text with its placeholder filled in, so only the part before %1
            // can be compared.
            return label->isVisible() && label->text().startsWith(Translate(text).section("%1", 0, 0));
        });
    };
    link.Refresh();
    EXPECT_TRUE(says(Text::SearchingForDesks));
    // Nobody answers for six simulated seconds, which pass in steps of 25 ms without real waiting.
    Sent(6000);
    EXPECT_TRUE(says(Text::NobodyAnswersRemote));
    link.Refresh();
    Sent(350);
    Announce("0000", kDesk);
    EXPECT_TRUE(says(Text::WaitingForPeer));
    Hear(R"({"typ":2})");
    EXPECT_TRUE(says(Text::NoPlaceForRemote));
    Join();
    EXPECT_FALSE(says(Text::NoScenes));
    ASSERT_EQ(Grids().size(), 2);
    EXPECT_FALSE(tabs.isVisible());
    for (CLiveButtonsWnd *grid : Grids()) {
        Click(grid, 0);
        Click(grid, 1);
    }
    // The two areas differ: a click on Blue puts Red out, as only one scene of an area stays
    // active, while programmes A and B stay active together.
    EXPECT_EQ(Shown(0) + ", " + Shown(CLiveState::kPrograms), "Red [Blue], [A] [B]");

    // One entry with "a":2 is enough to bring up the tabs, and area 3, which has no entry, stays
    // hidden. The programme list is empty, so only one grid is left afterwards.
    HearState(R"({"id":1,"a":0},{"id":7,"a":2})", "");
    ASSERT_TRUE(tabs.isVisible());
    EXPECT_EQ(tabs.tabText(2), "Zone C");
    EXPECT_FALSE(tabs.isTabVisible(3));
    tabs.setCurrentIndex(2);
    ASSERT_EQ(Grids().size(), 1);
    Click(Grids()[0], 0);
    Sent();
    // The entry came without a name and goes back with an empty one. The keys are in alphabetical
    // order because QJsonObject sorts them.
    EXPECT_EQ(LastContent(), R"({"a":2,"id":7,"n":"","s":true})");

    // Now the scenes are gone and the programmes have the only grid. Number 3 is reported as on,
    // so the click has to send false.
    HearState("", R"({"id":3,"s":true})");
    ASSERT_EQ(Grids().size(), 1);
    Click(Grids()[0], 0);
    Sent();
    EXPECT_EQ(LastContent(), R"({"id":3,"n":"","s":false})");
}

TEST_F(Panel, ADraggedButtonChangesPlacesAndFiresNothing) {
    Join();
    CLiveButtonsWnd &grid = *Grids()[0];
    // The second drag starts from the result of the first. Red and Blue begin in slots 0 and 1 and
    // swap; then Blue, now in slot 0, goes to the empty slot 5 and Red stays in 1.
    for (const auto &[from, to, red, blue] : {std::tuple(0, 1, 1, 0), std::tuple(0, 5, 1, 5)}) {
        CPointer::MoveTo(grid.mapToGlobal(grid.CellRect(from).center()));
        CPointer::HoldKey("shift");
        CPointer::DragTo(grid.mapToGlobal(grid.CellRect(to).center()));
        CPointer::LetGoKey("shift");
        // Entries keep their index in the list and only their slot changes, so 0 is still Red and
        // 1 still Blue.
        EXPECT_EQ(state.Buttons(0)[0].slot, red);
        EXPECT_EQ(state.Buttons(0)[1].slot, blue);
    }
    EXPECT_EQ(Sent(), "");
}

TEST_F(Panel, TheDesksColourIsOnlyShownAndTheUsersIsSent) {
    Join(R"(,"clr":{"content":{"color":{"r":9,"g":128,"b":128,"w":77},"rgbw":true}},"cmd":{"content":{"dim":80}})");
    EXPECT_EQ(Called<CSliderCtrl>(panel, "white").Value(), 77);
    // What the desk reports moves the sliders, and that must not be taken for the user's hand, or
    // the panel would send the desk's own values back.
    EXPECT_EQ(Sent(), "");

    panel.findChild<QCheckBox *>()->click();
    Called<CSliderCtrl>(panel, "red").findChild<QSpinBox *>()->setValue(128);
    Sent();
    // Only red was set, yet white has left the 77 that the desk reported: after the click on the
    // box it comes out at 128, like the three colours.
    EXPECT_EQ(LastContent(), R"({"color":{"b":128,"g":128,"r":128,"w":128},"rgbw":true,"s":true})");
    panel.findChild<CColorWheelCtrl *>()->findChild<QPushButton *>()->click();
    Sent();
    EXPECT_FALSE(Last()["content"]["s"].toBool());

    Hear(R"({"typ":10,"content":{"color":{"r":0,"g":0,"b":0}}})");
    panel.findChild<CColorWheelCtrl *>()->findChild<QPushButton *>()->click();
    Sent();  // black, as a desk begins, would darken the stage
    EXPECT_EQ(Last()["content"]["color"]["g"].toInt(), 255);

    CWideSlider &dimmer = *panel.findChild<CWideSlider *>();
    EXPECT_EQ(dimmer.Value(), 80);
    dimmer.resize(60, 200);
    // The ends lie inside the widget's 200 pixels: a click at 40 already gives 100 and one at 190
    // gives 0. Halfway between these two, at 115, the value is 49.
    for (const auto &[y, percent] : {std::pair(40, 100), std::pair(190, 0), std::pair(115, 49)}) {
        const CSlippingHand::CPause still;
        QTest::mouseClick(&dimmer, Qt::LeftButton, {}, {30, y});
        Sent();
        EXPECT_EQ(Last()["content"]["dim"].toInt(), percent);
    }
    dimmer.parentWidget()->findChild<QPushButton *>()->click();
    // The last click left 49, so 50 can only come from the button.
    EXPECT_EQ(state.Commands().dim, 50);
}

TEST_F(Panel, FitsOnLowScreensAndNamesItsButtons) {
    Join();
    ExpectNamed(panel);
    for (const QSize screen : {QSize(800, 480), QSize(1024, 600), QSize(1366, 768)}) {
        CQuorbelWnd small(link, state, settings, screen.height(), nullptr);
        // The size is asked for only after the desk has reported RGBW, so that it covers the panel
        // in that mode.
        Hear(R"({"typ":10,"content":{"rgbw":true}})");
        const QSize needed = small.minimumSizeHint();
        EXPECT_LE(needed.width(), screen.width());
        // Thirty pixels are left for the title bar: on a screen 480 high the panel may need 450 at
        // most.
        EXPECT_LE(needed.height(), screen.height() - 30) << "with its title bar";
    }
}

TEST(InterfaceChooser, OffersTheNetworksOfLightingAndSearchesInTheFirst) {
    const auto offered = [](const QStringList &addresses) {
        QVector<NetworkInterface> interfaces(addresses.size());
        for (int i = 0; i < addresses.size(); ++i) {
            interfaces[i].address = addresses[i];
            interfaces[i].netmask = "255.255.255.0";
        }
        CGetNiDlg dialog(interfaces, {});
        QComboBox &list = *dialog.findChild<QComboBox *>();
        QStringList choices;
        for (int i = 0; i < list.count(); ++i) {
            // The choice is read back from the dialog for each entry, as "address>broadcast".
            list.setCurrentIndex(i);
            choices << dialog.Chosen().address + '>' + dialog.Chosen().broadcast;
        }
        return choices.join(' ');
    };
    EXPECT_EQ(offered({"169.254.3.4", "192.168.1.20", "10.0.0.5", "127.0.0.1"}),
              ">192.168.1.255 192.168.1.20>192.168.1.255 10.0.0.5>10.0.0.255 127.0.0.1>127.0.0.1");
    EXPECT_EQ(offered({}), ">127.0.0.1 127.0.0.1>127.0.0.1");
    EXPECT_EQ(CGetNiDlg({}, "127.0.0.1").Chosen().address, "127.0.0.1") << "that of last time is marked";
}

TEST(Quorbel, FitsEvenOnAScreenWithoutRoomForThePanel) {
    // Declared before the window, so that the folder is removed only after the window is gone.
    const QTemporaryDir folder;
    Quorbel window(folder.filePath("Quorbel.ini"), 460);
    window.resize(800, 460);
    // A widget can't be resized below its minimum, so an unchanged size proves that the minimum
    // fits into 460 pixels.
    EXPECT_EQ(window.size(), QSize(800, 460));
}
