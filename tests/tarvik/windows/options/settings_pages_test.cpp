/*
 * Works the pages of the options dialog through their controls and checks what applying them
 * leaves in the options and managers. The usual path is to open a page, find controls by their
 * label, change them, apply, and then look at the stored values or at the message box that
 * follows. The fixture also takes the place of the trigger editor, so command buttons can be
 * pressed without a further dialog. Labels are in the language set at that moment, which matters
 * once a test has changed it.
 */
#include <QSpinBox>

#include "tarvik/widgets/program_look.h"
#include "tests/tarvik/windows/options/options_desk.h"

namespace {

struct SettingsPages : OptionsDesk, TriggerEditing {
    TriggerEditing &Triggers() override { return *this; }
    bool EditTrigger(CTriggerSet &set, QWidget *) override {
        // The address tells later which of the option sets a button edits; returning true counts
        // as accepted.
        edited += &set;
        set.shortCut = "F5";
        return true;
    }
    QString Stored() const {
        SettingsLines lines;
        options.Write(lines);
        QString text;
        for (const auto &[key, value] : lines) {
            text += key + '=' + value + '\n';
        }
        return text;
    }

    QVector<CTriggerSet *> edited;
};

}  // namespace

TEST_F(SettingsPages, LookingAtAllPagesAndPressingOkChangesNothing) {
    options.wizard.showDevicesPage = false;
    options.viewRender2D = 0;
    options.artNetOut.period = 30;
    options.localAddresses.artNet = "203.0.113.7";
    options.remoteServer.serverPort = 20000;
    options.themeFont.family = "Not Installed";
    ApplyProgramFont(options.themeFont);
    options.SetLockPassword("secret");
    serial.settings.baud = 31250;
    serial.ports = {{101}, {2}};
    const QString before = Stored();

    Open(COptionsDlg::General);
    // Showing a page may fill its controls from the options, so ApplyAll afterwards must give back
    // even values a control can't offer, such as a font that isn't installed.
    for (int row = COptionsDlg::Lock; row >= 0; row--) {
        dialog->ShowPage(row);
    }
    dialog->ApplyAll();
    EXPECT_EQ(Stored(), before);
    EXPECT_TRUE(options.CheckLockPassword("secret"));
    EXPECT_EQ(serial.settings.baud, 31250);
    EXPECT_EQ(serialPorts.openings, 0);
    EXPECT_FALSE(desk.desk.state.showChanges.HasUnsaved());
    EXPECT_TRUE(boxes.Said().isEmpty());
    // The program font outlives the fixture, so later tests would inherit the one set above.
    ApplyProgramFont(options.defaultFont);
}

TEST_F(SettingsPages, LanguageAndFontShowAtOnceOnAllPages) {
    QWidget &page = Open(COptionsDlg::Network);
    // Read before the language changes, to check at the end that Default brings back this wording
    // too.
    const QString firstInterface = Beside<QComboBox>(page, "Network Interface").itemText(0);
    dialog->ShowPage(COptionsDlg::General);
    Choose(Control<QComboBox>(page), "Deutsch");
    Control<QSpinBox>(page).setValue(12);
    Choose(Control<QComboBox>(Group(page, "DMX Universe")), "12 DMX Universe");
    dialog->Apply();
    EXPECT_EQ(NextBox(), Translate(Text::MustRestart));
    EXPECT_EQ(options.nbUniverses, 12);
    EXPECT_EQ(page.windowTitle(), "Optionen");
    CSkinManager::Load(4);
    EXPECT_EQ(page.font().pixelSize(), 16) << "also with another skin";

    Button(page, Translate(Text::Default)).click();
    dialog->Apply();
    EXPECT_EQ(QApplication::font().pixelSize(), 12);
    dialog->ShowPage(COptionsDlg::Network);
    EXPECT_EQ(Beside<QComboBox>(page, Translate(Text::NetworkInterface)).itemText(0), firstInterface);
}

TEST_F(SettingsPages, OnlyWhoKnowsThePasswordChangesTheLockAndItIsNeverShown) {
    options.SetLockPassword("old");
    QWidget &page = Open(COptionsDlg::Lock);
    QLineEdit &password = Beside<QLineEdit>(page, "Password");
    EXPECT_EQ(password.text(), "");
    const auto change = [&] {
        Button(Group(page, "Buttons"), "Edition locked").click();
        Button(page, "Lock the live panel").click();
        password.setText("new");
        dialog->Apply();
    };
    // The answers are queued before the first Apply: a wrong password, Ok for the box that says
    // so, and the right one for the second Apply.
    boxes.Type("a guess").Press(QMessageBox::Ok).Type("old");
    change();
    EXPECT_EQ(boxes.Said(), QStringList({Translate(Text::Lock), Translate(Text::WrongPassword)}));
    EXPECT_TRUE(options.CheckLockPassword("old"));
    change();
    // The queued answers are used up, so applying again must not ask for the password once more.
    dialog->Apply();
    EXPECT_TRUE(options.CheckLockPassword("new"));
    std::array<bool, 18> flags{};
    flags[1] = flags[2] = flags[8] = true;
    EXPECT_EQ(options.lockFlags, flags);

    Button(page, "Remove").click();
    EXPECT_TRUE(options.CheckLockPassword("new")) << "he may still cancel";
    dialog->Apply();
    EXPECT_TRUE(options.CheckLockPassword(""));
}

TEST_F(SettingsPages, TheTempoRangeIsAlwaysOne) {
    QWidget &page = Open(COptionsDlg::AudioMidi);
    const struct {
        const char *lowest, *highest;
        // Minimum, maximum and tempo after Apply. Swapped bounds 200 and 80 are stored as 80 and
        // 200; equal or empty ones leave that as it was; 0 to 70 is taken and pulls the tempo down
        // from 80 to 70.
        QVector<int> stored;
    } cases[] = {{"200", "80", {80, 200, 80}},
                 {"90", "90", {80, 200, 80}},
                 {"", "150", {80, 200, 80}},
                 {"0", "70", {0, 70, 70}}};
    for (const auto &one : cases) {
        Beside<QLineEdit>(page, "BPM Min").setText(one.lowest);
        Beside<QLineEdit>(page, "BPM Max").setText(one.highest);
        dialog->Apply();
        EXPECT_EQ(QVector<int>({options.beat.minBpm, options.beat.maxBpm, options.beat.bpm}), one.stored) << one.lowest;
    }
}

TEST_F(SettingsPages, MidiPortsComeAndGoAndThoseThatStayClosedAreNamed) {
    QWidget &page = Open(COptionsDlg::AudioMidi);
    Button(page, "Keys").click();
    Button(page, "Broken").click();
    dialog->Apply();
    EXPECT_EQ(NextBox(), "Cannot open midi device(s) :\n- Broken");
    EXPECT_FALSE(midiIn.IsDeviceOpen(0));
    EXPECT_TRUE(midiOut.IsDeviceOpen(0));

    midi.names.clear();
    Button(page, "Update").click();
    EXPECT_NO_THROW(Visible<QLabel>(page, [](const QLabel &label) { return label.text() == "!! NO MIDI OUTPUT !!"; }));
    EXPECT_ANY_THROW(Button(page, "Keys"));
}

TEST_F(SettingsPages, NoPortIsZeroAndRefusedSerialSettingsAreTold) {
    serial.Start();
    // Waits until a port is open, so that the failure below is due to the new data size, which the
    // fake refuses at 4.
    ASSERT_TRUE(Soon([this] { return serial.IsOpen(); }));
    QWidget &page = Open(COptionsDlg::Network);
    Beside<QSpinBox>(page, "Port In").setValue(0);
    Choose(Beside<QComboBox>(page, "Data size"), "4");
    dialog->Apply();
    // The dialog is gone before the box is awaited, so the message must not depend on it.
    dialog.reset();
    EXPECT_GT(options.remoteServer.serverPort, 0);
    EXPECT_EQ(NextBox(), "Cannot open serial port(s) with these settings :\n- COM101 (ttyUSB0)");
}

TEST_F(SettingsPages, EachCommandHasItsOwnButton) {
    QWidget &page = Open(COptionsDlg::Commands);
    for (int i = 0; i < COptionsStore::kCommands - 1; ++i) {
        QTest::mousePress(&Control<QPushButton>(page, i), Qt::LeftButton);
        EXPECT_EQ(Control<QPushButton>(page, i).text(), "[ F5 ]");
    }
    // The set drops repeated addresses, so this size proves that no two buttons edit the same
    // command; ReleaseCommands is the one without a button.
    EXPECT_EQ(QSet<CTriggerSet *>(edited.begin(), edited.end()).size(), COptionsStore::kCommands - 1);
    EXPECT_FALSE(edited.contains(&options.commandTriggers[COptionsStore::ReleaseCommands]));
    QTest::mousePress(&Beside<QPushButton>(Group(page, "Commands"), "Pause"), Qt::LeftButton);
    EXPECT_EQ(edited.last(), &options.commandTriggers[COptionsStore::CommonPause]);
}
