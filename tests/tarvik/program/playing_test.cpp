#include <gtest/gtest.h>

#include <QFile>
#include <algorithm>

#include "tests/harness/program.h"
#include "tests/tarvik/program/artnet_node.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr QPoint kFirstButton{70, 130};  // on the page, in the maximised window

struct Playing : testing::Test {
    /// The desk plays a show with two scenes: "Red" fades in, and "Blue" has a key. It sends to the stand-in.
    void SetUp() override {
        const QString path = desk.Home() + "/Two scenes.ol3";
        {
            ShowBuilder show;
            CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
            CScene &red = show.AddScene("Red");
            show.AddStep(red, 0, 1000, {{par, {200, 0, 0}}});
            red.fadeIn = 1000;
            CScene &blue = show.AddScene("Blue");
            show.AddStep(blue, 0, 1000, {{par, {0, 0, 99}}});
            blue.triggers[0].SetShortCut("F5");
            show.show.saver.Save(path, {}, {});
            ASSERT_TRUE(show.show.saver.Wait().ok);

            COptionsStore options(desk.Folder());
            options.wizard.showStartPage = options.wizard.showDevicesPage = false;
            options.dmxMode = CAppSettings::ArtNet;
            options.localAddresses.artNet = desk.Address();
            ASSERT_TRUE(options.Save());
        }
        desk.Start({path});
        ASSERT_NE(desk.WaitForWindow("Two scenes"), 0u) << desk.Output().toStdString();
        ASSERT_TRUE(node.WaitForLevel(0, 0)) << "the desk found no node";
    }

    CArtNetNodeStandIn node;
    CProgramUnderTest desk{"Tarvik"};
};

}  // namespace

TEST_F(Playing, APressedButtonFadesTheLightIn) {
    desk.Display().Click(kFirstButton);
    const bool arrived = node.WaitForLevel(0, 200);
    if (!arrived) {
        desk.Display().Picture().save("playing.png");
    }
    ASSERT_TRUE(arrived);
    const QVector<int> levels = node.TakeLevels(0);
    EXPECT_TRUE(std::is_sorted(levels.begin(), levels.end()));
    EXPECT_GT(levels.size(), 20) << "a second of fading has forty frames";

    desk.Display().Click(kFirstButton);
    EXPECT_TRUE(node.WaitForLevel(0, 0));
    desk.Kill();
}

TEST_F(Playing, KeysAndSecondStartsPressButtonsToo) {
    desk.Display().Key("F5");
    EXPECT_TRUE(node.WaitForLevel(2, 99));
    desk.Display().Key("ctrl+e");  // releases all scenes
    node.TakeLevels(2);
    EXPECT_TRUE(node.WaitForLevel(2, 0));
    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_TRUE(node.WaitForLevel(2, 99));
    desk.Kill();
}
