#include <gtest/gtest.h>

#include <QFile>

#include "tests/harness/program.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

/// A show with a single scene.
void WriteShow(const QString &path) {
    ShowBuilder desk;
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    desk.AddStep(desk.AddScene("Red"), 0, 1000, {{par, {255, 0, 0}}});
    desk.show.saver.Save(path, {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok);
}

struct Program : testing::Test {
    void StartWithoutWizard(const QStringList &arguments = {}) {
        COptionsStore options(desk.Folder());
        options.Load();
        options.wizard.showStartPage = options.wizard.showDevicesPage = false;
        ASSERT_TRUE(options.Save());
        desk.Start(arguments);
        ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u) << desk.Output().toStdString();
    }

    CProgramUnderTest desk{"Tarvik"};
};

}  // namespace

TEST_F(Program, RemembersTheShowThatItWasStartedWith) {
    const QString show = desk.Home() + "/Evening.ol3";
    WriteShow(show);
    StartWithoutWizard({"Evening.ol3"});
    EXPECT_EQ(desk.Close(), 0);
    COptionsStore options(desk.Folder());
    options.Load();
    EXPECT_EQ(options.lastShow.path, show);
    EXPECT_TRUE(options.geometry.isValid());

    QFile::remove(show);
    StartWithoutWizard();  // one that is gone doesn't keep the desk from starting
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(Program, ASecondStartHandsOverItsArgumentAndEnds) {
    StartWithoutWizard();
    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_EQ(desk.StartAgain({}), 0);
    EXPECT_TRUE(desk.Runs());
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(Program, TheWizardLeadsToTheDeskOrOut) {
    const auto width = [this](qulonglong window) {
        return desk.Display().Tool({"getwindowgeometry", "--shell", QString::number(window)}).contains("WIDTH=720");
    };
    desk.Start();
    qulonglong window = desk.WaitForWindow("^Tarvik");
    ASSERT_TRUE(width(window)) << "the wizard comes first";
    desk.Display().Key("Escape");
    EXPECT_EQ(desk.Close(), 0);

    desk.Start();
    window = desk.WaitForWindow("^Tarvik");
    desk.Display().Key("Return");
    for (int i = 0; i < 100 && (!window || width(window)); i++) {
        QThread::msleep(100);
        window = desk.WaitForWindow("^Tarvik");
    }
    EXPECT_FALSE(width(window));
    EXPECT_EQ(desk.Close(), 0);
}
