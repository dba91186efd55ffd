#include <gtest/gtest.h>

#include "tests/tarvik/program/desk_program.h"

namespace {

const char kTitle[] = "Evening";

/// A show that takes a moment to be written.
void WriteLongShow(CDeskProgram &desk) {
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        const std::vector<CFixture *> pars = show.AddFixtures(GenericProfile::Rgb, 100);
        std::vector<FixtureLevels> levels;
        for (CFixture *par : pars) {
            levels.push_back({*par, {CDeskProgram::kRed, 1, 2}});
        }
        for (int i = 0; i < 60; ++i) {
            CScene &scene = show.AddScene(QStringLiteral("Scene %1").arg(i));
            for (int step = 0; step < 10; ++step) {
                show.AddStep(scene, 500, 500, levels);
            }
        }
    });
}

QRect WindowPlace(CDeskProgram &desk) {
    const QByteArray window = QByteArray::number(desk.WaitForWindow(kTitle));
    QMap<QByteArray, int> values;
    for (const QByteArray &line : desk.Display().Tool({"getwindowgeometry", "--shell", window}).split('\n')) {
        values[line.split('=').first()] = line.split('=').last().toInt();
    }
    return {values["X"], values["Y"], values["WIDTH"], values["HEIGHT"]};
}

}  // namespace

TEST(ClosingProgram, EndsInOrderWhateverItDoes) {
    CDeskProgram desk;
    WriteLongShow(desk);
    desk.StartDesk({"Evening.ol3"}, kTitle);
    const struct {
        const char *state;
        std::function<void(CDisplay &)> reach;
    } states[] = {
        {"a scene plays", [](CDisplay &display) { display.Click(CDeskProgram::kFirstButton); }},
        {"a dialog is open", [](CDisplay &display) { display.Key("ctrl+o"); }},
        {"a menu is open", [](CDisplay &display) { display.Click(CDeskProgram::kFirstButton, 3); }},
        {"the show is being saved",
         [](CDisplay &display) {
             display.Tool({"key", "ctrl+s", "alt+F4"});
         }},
    };
    for (const auto &[state, reach] : states) {
        SCOPED_TRACE(state);
        reach(desk.Display());
        ASSERT_EQ(desk.Close(), 0);
        desk.StartDesk({}, kTitle);  // the last show opens again
    }
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, ItsPasswordHoldsUpUsersButNotTheSystem) {
    CDeskProgram desk;
    desk.Configure([](COptionsStore &options) {
        options.LockFlag(1) = true;  // closing
        options.SetLockPassword("sesame");
    });
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Display().Key("alt+F4");
    ASSERT_NE(desk.WaitForWindow("^Lock$"), 0u);
    EXPECT_EQ(desk.Terminate(), 0);
}

TEST(ClosingProgram, EndsInOrderWhileItSearchesInterfaces) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.wizard.showStartPage = options.wizard.useEthernet = true;
        options.localAddresses.devices = desk.Address();
    });
    desk.StartDesk({}, "^Tarvik");
    desk.Display().Tool({"key", "Return", "alt+F4"});
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, WindowsComeBackWhereTheyWere) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    const auto restore = [&desk] { desk.Display().DoubleClick({900, 8}); };  // on the title bar
    const QRect full = WindowPlace(desk);
    restore();
    const QString window = QString::number(desk.WaitForWindow(kTitle));
    desk.Display().Tool({"windowsize", "--sync", window, "1100", "700"});
    desk.Display().Tool({"windowmove", "--sync", window, "210", "120"});
    const QRect place = WindowPlace(desk);
    ASSERT_NE(place.size(), full.size());
    ASSERT_EQ(desk.Close(), 0);

    desk.StartDesk({}, kTitle);
    EXPECT_EQ(WindowPlace(desk), full) << "it starts over the whole screen";
    restore();
    QThread::msleep(500);
    EXPECT_EQ(WindowPlace(desk), place);
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, AfterAPowerCutItStartsAsItWas) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.WriteFadingShow("Matinee.ol3");
    desk.StartDesk({"Matinee.ol3"}, "Matinee");
    ASSERT_EQ(desk.StartAgain({"Evening.ol3"}), 0);
    ASSERT_NE(desk.WaitForWindow(kTitle), 0u);
    const auto stored = [&desk] {
        COptionsStore options(desk.Folder());
        options.Load();
        return options.lastShow;
    };
    ASSERT_TRUE(Until([&] { return stored().path.endsWith("Evening.ol3"); }));
    desk.Kill();
    EXPECT_EQ(stored().recent.size(), 2);
    desk.StartDesk({}, kTitle);
    EXPECT_EQ(desk.Close(), 0);
}
