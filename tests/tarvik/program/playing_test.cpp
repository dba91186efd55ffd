#include <gtest/gtest.h>

#include <algorithm>

#include "tests/harness/program.h"
#include "tests/tarvik/program/wire.h"
#include "tests/tarvik/support/show_builder.h"

static constexpr QPoint kFirstButton{70, 130};  // on the page, in the maximised window

TEST(PlayingProgram, APressedButtonFadesTheLightInAndOut) {
    CProgramUnderTest desk{"Tarvik"};
    {
        ShowBuilder show;
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &scene = show.AddScene("Red");
        show.AddStep(scene, 0, 1000, {{par, {200, 0, 0}}});
        scene.fadeIn = scene.fadeOut = 1000;
        show.show.saver.Save(desk.Home() + "/Evening.ol3", {}, {});
        ASSERT_TRUE(show.show.saver.Wait().ok);

        COptionsStore options(desk.Folder());
        options.wizard.showStartPage = options.wizard.showDevicesPage = false;
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        ASSERT_TRUE(options.Save());
    }
    CWire wire;
    desk.Start({"Evening.ol3"});
    ASSERT_NE(desk.WaitForWindow("Evening"), 0u) << desk.Output().toStdString();
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << "the desk found no node";

    desk.Display().Click(kFirstButton);
    ASSERT_TRUE(wire.WaitForLevel(0, 200));
    const std::vector<quint8> rise = wire.History(0);
    EXPECT_TRUE(std::is_sorted(rise.begin(), rise.end()));
    EXPECT_GT(rise.size(), 20u) << "a second of fading has forty frames";

    desk.Display().Click(kFirstButton);
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    EXPECT_GT(wire.History(0).size(), rise.size() + 20);
    desk.Kill();
}
