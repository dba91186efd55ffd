/*
 * Writes the settings and shows that the desk finds at its start, starts it, and works its
 * dialogs. Settings and shows go through the program's own classes into the folders of the program
 * under test, so they have to be written before the start that is to read them. A failed ASSERT
 * leaves only the method it stands in, and the test goes on.
 */
#include "tests/tarvik/program/desk_program.h"

#include <gtest/gtest.h>

#include <QTest>

CDeskProgram::CDeskProgram() : CProgramUnderTest("Tarvik") {
    Configure([](COptionsStore &options) { options.wizard.showStartPage = options.wizard.showDevicesPage = false; });
}

void CDeskProgram::Configure(const std::function<void(COptionsStore &)> &change) {
    COptionsStore options(Folder());
    // Loading first keeps what earlier calls have set, such as the wizard pages that the
    // constructor turns off.
    options.Load();
    change(options);
    ASSERT_TRUE(options.Save());
}

void CDeskProgram::JoinNetwork() {
    Configure([this](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = Address();
    });
}

void CDeskProgram::WriteShow(const QString &name, const std::function<void(ShowBuilder &)> &fill) {
    ShowBuilder desk;
    fill(desk);
    desk.show.saver.Save(Home() + '/' + name, {}, {});
    // The result comes from Wait, so the saving is over before a start can look for the file.
    ASSERT_TRUE(desk.show.saver.Wait().ok);
}

void CDeskProgram::WriteFadingShow(const QString &name) {
    WriteShow(name, [](ShowBuilder &desk) {
        CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &scene = desk.AddScene("Red");
        desk.AddStep(scene, 0, 1000, {{par, {kRed, 0, 0}}});
        scene.fadeIn = scene.fadeOut = 1000;
    });
}

void CDeskProgram::StartDesk(const QStringList &arguments, const QString &title) {
    Start(arguments);
    ASSERT_NE(WaitForWindow(title), 0u) << Output().toStdString();
}

void CDeskProgram::Patch(const QString &profile, int count) {
    if (!IsFound("CAddFixturesDlg")) {
        Press("CCustomToolBar/Add");
    }
    Press("CAddFixturesDlg/" + profile);
    Enter("CAddFixturesDlg/Number of fixtures :", QString::number(count));
    Press("CPatchTab/Patch");
}

void CDeskProgram::CloseDialog(const QString &title, const QString &key) {
    const qulonglong window = WaitForWindow(title);
    ASSERT_NE(window, 0u) << title.toStdString();
    Display().Key(key);
    // It looks for the number of this window, so a following one with the same title doesn't
    // prolong the wait.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !Display().Windows(title).contains(window); }, kLongestWaitMs));
}
