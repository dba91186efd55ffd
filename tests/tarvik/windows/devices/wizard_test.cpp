/*
 * Plays the start wizard through as a user would, with fake interfaces and MIDI ports. A test sets
 * the options, calls Open, clicks buttons by their tips and then reads the table, the labels and
 * the signals. The options that show or skip pages must be set before Open, which decides by them
 * whether to wait for the window and whether to start the search. WaitForSearch has to come before
 * the results are read, because the search runs in the event loop.
 */
#include "tarvik/windows/devices/wizard_dlg.h"

#include <gtest/gtest.h>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QMessageBox>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include "common/widgets/numbers/switch_ctrl.h"
#include "common/windows/devices/device_scan.h"
#include "common/windows/devices/device_table.h"
#include "common/windows/devices/interface_combo.h"
#include "tarvik/windows/main_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/widget_drag.h"
#include "tests/tarvik/windows/devices/wizard_desk.h"

namespace {

// An upper limit; the waits end as soon as their condition holds.
constexpr int kWaitMs = 20000;

class Wizard : public testing::Test {
protected:
    /// As the main window does it.
    void Open() {
        // A second call replaces the wizard, and the new spies below count from zero again.
        wizard = std::make_unique<CWizardDlg>(2, desk.devices, desk.midiIn, desk.midiOut, nullptr);
        // Keeps the search short. A test that wants to catch it halfway raises this after Open.
        wizard->Scan().lineMs = 1;
        ok = std::make_unique<QSignalSpy>(wizard.get(), &CWizardDlg::ok);
        cancel = std::make_unique<QSignalSpy>(wizard.get(), &CWizardDlg::cancel);
        // With neither page the wizard stays hidden, and waiting for it to be exposed would fail.
        if (Settings().showStartPage || Settings().showDevicesPage) {
            wizard->CenterOnScreen();
            EXPECT_TRUE(QTest::qWaitForWindowExposed(wizard.get()));
        }
        // Without the start page there is no Next to click, so the search is started here.
        if (!Settings().showStartPage) {
            wizard->StartSearch();
        }
    }
    /// Also one that isn't shown.
    QPushButton &ButtonOf(const QString &tip) {
        const QList<QPushButton *> buttons = wizard->findChildren<QPushButton *>();
        // A button with this tip must exist, as the result is dereferenced at once. The tips are
        // compared in English.
        return **std::find_if(buttons.begin(), buttons.end(), [&](auto *button) { return button->toolTip() == tip; });
    }
    void Click(const QString &tip) { QTest::mouseClick(&ButtonOf(tip), Qt::LeftButton); }
    bool WaitForSearch() {
        // Next is hidden while the search runs, so its return marks the end. Without the devices
        // page the wizard sends ok instead.
        return QTest::qWaitFor([this] { return !ok->isEmpty() || ButtonOf("Next").isVisible(); }, kWaitMs);
    }
    CDeviceTable &Table() { return *wizard->findChild<CDeviceTable *>(); }
    std::string Texts() {
        QStringList texts;
        for (const QLabel *label : wizard->findChildren<QLabel *>()) {
            // Labels of the page that isn't open are left out, so a missing hint can be told from
            // a hidden one.
            if (label->isVisible()) {
                texts += label->text();
            }
        }
        return texts.join('\n').toStdString();
    }
    decltype(CAppSettings::wizard) &Settings() { return desk.options.wizard; }

    // Declared before the wizard and so destroyed after it, since the wizard works with the desk's
    // managers.
    WizardDesk desk;
    std::unique_ptr<CWizardDlg> wizard;
    std::unique_ptr<QSignalSpy> ok, cancel;
};

}  // namespace

TEST_F(Wizard, EndsAtOnceWhenNothingIsToBeSearched) {
    Open();
    EXPECT_FALSE(ButtonOf("Previous").isVisible());
    // Enter alone must not go on; that takes a click on Next.
    QTest::keyClick(wizard.get(), Qt::Key_Enter);
    EXPECT_EQ(ok->size(), 0);
    Click("Next");
    EXPECT_EQ(ok->size(), 1);
    EXPECT_FALSE(wizard->InterfacesOpened());
    EXPECT_EQ(cancel->size(), 0);
}

TEST_F(Wizard, TheUserChoosesAmongTheInterfacesThatWereFound) {
    desk.Plug("X16A01B00001");
    desk.Plug("X16A01A00009");
    desk.Plug("X16A01A00002");
    // Interfaces are remembered by the last six characters of their serial number. This one was
    // unticked earlier and must come up unticked.
    desk.options.devicesOpen = {{"A00009", false}};
    DeviceConfig stored;
    stored.deviceId = 1;
    // Universes count from 0, so this 3 is shown as 4 in the table.
    stored.ports[0] = {kPortOutput, 3, 512, 100};
    desk.options.deviceConfigs = {stored};
    Open();
    auto *usb = wizard->findChild<CSwitchCtrl *>("USB");
    QTest::mouseClick(usb, Qt::LeftButton);
    EXPECT_TRUE(Settings().useUsb);
    // The switch is on by now. A click on its picture turns it off and one on its words turns it
    // on again, which the search below needs.
    for (const auto &[words, isOn] : {std::pair("", false), std::pair("USB", true)}) {  // its picture has none
        // A structured binding can't be captured by name before C++20, hence the copy.
        const auto isMeant = [usb, words = words](auto &label) {
            return label.buddy() == usb && label.text() == words;
        };
        QTest::mouseClick(&Visible<QLabel>(*wizard, isMeant), Qt::LeftButton);
        EXPECT_EQ(Settings().useUsb, isOn);
        EXPECT_EQ(usb->State(), isOn);
    }
    Click("Next");
    ASSERT_TRUE(WaitForSearch());

    ASSERT_EQ(Table().rowCount(), 3);
    QStringList serials;
    for (int row = 0; row < 3; ++row) {
        serials += Table().item(row, 3)->text() + (Table().IsKept(row) ? " kept" : "");
    }
    // Sorted by serial number, though they were plugged in another order.
    EXPECT_EQ(serials, (QStringList{"A00002 kept", "A00009", "B00001 kept"}));
    EXPECT_EQ(Table().item(2, 7)->text(), Translate(Text::DmxUniverse) + " 4") << "as it was stored";
    EXPECT_EQ(desk.options.nbUniverses, 6) << "one for each port";

    // The box that hides this page next time is a direct child of the wizard; the search option
    // passes over boxes further inside.
    wizard->findChild<QCheckBox *>(QString(), Qt::FindDirectChildrenOnly)->click();
    Click("Next");
    EXPECT_EQ(ok->size(), 1);
    EXPECT_TRUE(wizard->InterfacesOpened());
    EXPECT_FALSE(Settings().showDevicesPage);
    // Two of the three were kept, and the choice is remembered for both kinds.
    EXPECT_EQ(desk.devices.OpenList().size(), 2);
    EXPECT_FALSE(desk.options.IsDeviceOpen("A00009"));
    EXPECT_TRUE(desk.options.IsDeviceOpen("B00001"));
}

TEST_F(Wizard, IsDraggedByItsFreePlaces) {
    Open();
    constexpr QPoint kWay(30, 20);
    const auto dragged = [this, kWay](const QPoint &from) {
        const QPoint before = wizard->pos();
        // The press has to go to the child under the point, in that child's own coordinates, just
        // as a real one would.
        QWidget *held = wizard->childAt(from);
        const QPoint place = held->mapFrom(wizard.get(), from);
        Drag(held, place, place + kWay);
        return wizard->pos() - before;
    };
    const auto *usb = wizard->findChild<CSwitchCtrl *>("USB");
    const QPoint box = usb->mapTo(wizard.get(), usb->rect().center());
    EXPECT_EQ(dragged({5, 5}), kWay);
    // The switch and its picture take the press themselves, so the wizard stays where it is. Each
    // drag still counts as a click, and two of them leave the switch off.
    EXPECT_EQ(dragged(box), QPoint());
    EXPECT_EQ(dragged(box + QPoint(usb->width() + 30, 0)), QPoint()) << "its picture";
    EXPECT_FALSE(Settings().useUsb) << "switched twice";
}

TEST_F(Wizard, OnlyPreviousLeavesTheSearch) {
    Settings().useUsb = true;
    for (const char *serial : {"X16A01B00001", "X16A01B00002", "X16A01B00003"}) {
        desk.Plug(serial);
    }
    Open();
    // A minute for each line holds the search in the middle, so the keys below meet it while it
    // runs. It has to follow Open, which sets 1.
    wizard->Scan().lineMs = 60000;
    Click("Next");
    ASSERT_TRUE(QTest::qWaitFor([this] { return Texts().find("X16A01B00001") != std::string::npos; }, kWaitMs));
    // None of these three may end or confirm a running search.
    QTest::keyClick(wizard.get(), Qt::Key_Return);
    QTest::keyClick(wizard.get(), Qt::Key_Escape);
    wizard->close();
    EXPECT_TRUE(wizard->isVisible());
    EXPECT_FALSE(ButtonOf("Next").isVisible() || ButtonOf("Close").isVisible());

    Click("Previous");
    // Going back closes what had been opened already and stops the search, without telling the
    // owner anything. On the start page Escape works again.
    EXPECT_TRUE(desk.devices.OpenList().isEmpty());
    EXPECT_FALSE(desk.devices.IsSearching());
    EXPECT_EQ(ok->size() + cancel->size(), 0);
    QTest::keyClick(wizard.get(), Qt::Key_Escape);
    EXPECT_EQ(cancel->size(), 1);
}

TEST_F(Wizard, SaysWhatIsMissing) {
    Settings().useUsb = true;
    Open();
    Click("Next");
    ASSERT_TRUE(WaitForSearch());
    EXPECT_FALSE(ButtonOf("Next").isDown());
    // Just the kind of connection that was searched gets a hint, so nothing is said about the
    // network.
    EXPECT_NE(Texts().find("Check the USB cable"), std::string::npos);
    EXPECT_EQ(Texts().find("Check the Network cable"), std::string::npos);
    // Going back and searching again must work too. Finding nothing is no obstacle: Next still
    // sends ok, with no interface opened.
    Click("Previous");
    Click("Next");
    ASSERT_TRUE(WaitForSearch());
    Click("Next");
    EXPECT_EQ(ok->size(), 1);
    EXPECT_FALSE(wizard->InterfacesOpened());
}

TEST_F(Wizard, AnotherNetworkIsSearchedAtOnce) {
    Settings().useEthernet = true;
    desk.options.localAddresses.devices = "127.0.0.1";
    Open();
    Click("Next");
    ASSERT_TRUE(WaitForSearch());
    ASSERT_NE(Texts().find("Check the Network cable"), std::string::npos);
    for (CInterfaceCombo *list : wizard->findChildren<CInterfaceCombo *>()) {
        if (list->isVisible()) {
            ASSERT_EQ(list->Address(), "127.0.0.1");
            // Choosing another network needs a second entry in the list.
            if (list->count() < 2) {
                GTEST_SKIP() << "This machine has one network interface.";
            }
            // The change of the entry starts the search by itself, without a click on Next.
            list->setCurrentIndex(0);
            break;
        }
    }
    EXPECT_FALSE(ButtonOf("Next").isVisible()) << "it searches";
    EXPECT_NE(desk.options.localAddresses.devices, "127.0.0.1");
    EXPECT_TRUE(WaitForSearch());
}

TEST_F(Wizard, WithoutPagesItGoesOnWithWhateverIsThere) {
    Settings().showStartPage = Settings().showDevicesPage = false;
    Settings().useUsb = true;
    Open();
    ASSERT_TRUE(WaitForSearch());
    // Nothing is plugged in, yet the hidden wizard ends with ok by itself.
    EXPECT_FALSE(wizard->isVisible());
    EXPECT_EQ(ok->size(), 1);
    EXPECT_FALSE(wizard->InterfacesOpened());

    desk.Plug("X16A01B00001");
    desk.Plug("X16A01B00002");
    // The second is here but unticked, the third is unticked and absent. The first has no entry
    // and is opened.
    desk.options.devicesOpen = {{"B00002", false}, {"B00003", false}};
    Open();
    ASSERT_TRUE(WaitForSearch());
    EXPECT_FALSE(wizard->isVisible());
    EXPECT_EQ(ok->size(), 1);
    EXPECT_TRUE(wizard->InterfacesOpened());
    ASSERT_EQ(desk.devices.OpenList().size(), 1) << "what was unticked stays untouched";
    EXPECT_EQ(desk.devices.OpenList()[0]->serialText, "B00001");
    EXPECT_FALSE(desk.options.IsDeviceOpen("B00003")) << "though it isn't here now";
}

TEST_F(Wizard, SpeaksTheChosenLanguageAtOnce) {
    Open();
    const auto *hideBox = wizard->findChild<QCheckBox *>(QString(), Qt::FindDirectChildrenOnly);
    const QString english = hideBox->text();
    auto &languages = Control<QComboBox>(*wizard);
    ASSERT_EQ(languages.count(), kLanguages);
    // The texts must change in the open window. The language is global and is set back when the
    // desk is destroyed.
    languages.setCurrentIndex(2);
    EXPECT_EQ(GetLanguage(), 2);
    EXPECT_NE(hideBox->text(), english);
}

TEST_F(Wizard, NamesTheMidiPortsThatCannotBeOpened) {
    desk.midi.inputs = QStringList{"Keys", "Busy"};
    desk.midiIn.OpenDevices();
    desk.Plug("X16A01B00001");
    Settings().showStartPage = false;
    Open();
    ASSERT_TRUE(WaitForSearch());
    for (QCheckBox *box : wizard->findChildren<QCheckBox *>()) {
        if (box->text() == "Keys" || box->text() == "Busy") {
            // A click flips the box: "Keys" was open and is given up, "Busy" could not be opened
            // and is now asked for.
            box->click();
        }
    }
    QString message;
    CUser user;
    // Has to be arranged before the click on Next, which doesn't return until the message box is
    // closed.
    user.Will({[&message](QDialog &box) {
        message = dynamic_cast<QMessageBox &>(box).text();
        box.accept();
    }});
    Click("Next");
    EXPECT_EQ(message, "Cannot open midi device(s) :\n- Busy");
    EXPECT_FALSE(desk.midiIn.IsDeviceOpen(0)) << "the user unchecked it";
    // A port that fails is reported but doesn't keep the wizard from going on.
    EXPECT_EQ(ok->size(), 1);
}

TEST_F(Wizard, IsLockedWhileAnInterfaceGetsItsFirmware) {
    desk.Plug("X16A01B00001").version = QByteArray("\x02\x04\x01\x02", 4);
    Settings().showStartPage = false;
    Open();
    ASSERT_TRUE(WaitForSearch());

    // The question, then the result: there is no firmware to send, so the update fails.
    QStringList messages;
    // The boxes run event loops of their own, and a timer goes on firing inside them, so it can
    // answer them while the click below is still being handled.
    QTimer boxes;
    QObject::connect(&boxes, &QTimer::timeout, [&] {
        auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        if (!box) {
            return;
        }
        messages += box->text();
        // The second box is up, so the update isn't over: neither the keys nor Previous may leave
        // the page or send a signal.
        if (messages.size() == 2) {
            QTest::keyClick(wizard.get(), Qt::Key_Escape);
            QTest::keyClick(wizard.get(), Qt::Key_Return);
            Click("Previous");
            EXPECT_TRUE(wizard->isVisible() && Table().isVisible());
            EXPECT_EQ(ok->size() + cancel->size(), 0);
        }
        // Comes last, as it closes the box; each box is therefore noted once.
        box->button(QMessageBox::Ok)->click();
    });
    boxes.start(20);
    // The rectangle is in coordinates of the viewport, so the click goes there and not to the
    // table.
    const QRect cell = Table().visualItemRect(Table().item(0, 5));
    QTest::mouseClick(Table().viewport(), Qt::LeftButton, {}, cell.center());
    // The wizard ends with cancel after the update, even a failed one.
    EXPECT_TRUE(QTest::qWaitFor([this] { return cancel->size() == 1; }, 60000));
    ASSERT_EQ(messages.size(), 2);
    EXPECT_EQ(messages[0], Translate(Text::UpdateFirmware));
}
