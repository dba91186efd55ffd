#include <gtest/gtest.h>

#include <QDir>
#include <QFile>

#include "tests/harness/program.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

/// A show with a single scene, in the folder where the program is started.
void WriteShow(const QString &path) {
    ShowBuilder desk;
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    desk.AddStep(desk.AddScene("Red"), 0, 1000, {{par, {255, 0, 0}}});
    desk.show.saver.Save(path, {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok);
}

struct Program : testing::Test {
    /// A line of the settings file.
    QString Setting(const QByteArray &key) {
        QFile file(desk.Folder() + "/Tarvik.ini");
        file.open(QFile::ReadOnly);
        for (const QByteArray &line : file.readAll().split('\n')) {
            if (line.startsWith(key + '=')) {
                return QString::fromUtf8(line.mid(key.size() + 1)).trimmed();
            }
        }
        return {};
    }

    CProgramUnderTest desk{"Tarvik"};
};

}  // namespace

TEST_F(Program, RemembersTheShowThatItWasStartedWith) {
    WriteShow(desk.Home() + "/Evening.ol3");
    desk.Start({"Evening.ol3"});
    ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u) << desk.Output().toStdString();
    EXPECT_EQ(desk.Close(), 0);
    EXPECT_TRUE(Setting("LastShow").contains(desk.Home() + "/Evening.ol3")) << Setting("LastShow").toStdString();
    EXPECT_FALSE(Setting("Geometry").isEmpty());

    QFile::remove(desk.Home() + "/Evening.ol3");
    desk.Start();
    EXPECT_NE(desk.WaitForWindow("^Tarvik"), 0u) << "a show that is gone doesn't keep the desk from starting";
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(Program, ASecondStartHandsOverItsArgumentAndEnds) {
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u) << desk.Output().toStdString();
    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_EQ(desk.StartAgain({}), 0);
    EXPECT_TRUE(desk.Runs());
    EXPECT_EQ(desk.Close(), 0);
}
