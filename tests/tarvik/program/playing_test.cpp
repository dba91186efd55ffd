/*
 * Plays scenes from their buttons and judges them by the levels that leave the desk. One test
 * fades a light up and down on Art-Net and on an interface at the same time and compares both
 * histories. The other gives each cue its own number as a level, so the history of one channel
 * spells out the order of play, before and after a cue is dragged elsewhere and the show is
 * reopened.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr int kButtonWidth = 140;

/// The different levels that the first channel of an interface has had since its desk came, in order.
std::vector<quint8> History(CInterfaceRack &rack) {
    return rack.With(0, [](const CWiredInterface &interface) {
        std::vector<quint8> history;
        for (const CWiredInterface::Frame &frame : interface.frames) {
            const quint8 level = quint8(frame.levels.at(0));
            // Frames of other ports are left out and repeats are merged: 0, 0, 5, 5, 0 becomes 0,
            // 5, 0.
            if (frame.port == 0 && (history.empty() || history.back() != level)) {
                history.push_back(level);
            }
        }
        return history;
    });
}

}  // namespace

TEST(PlayingProgram, APressedButtonFadesTheLightOnEveryWire) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::InterfacesAndArtNet;
        options.localAddresses.artNet = options.localAddresses.devices = desk.Address();
        options.wizard.useEthernet = true;
    });
    CWire wire;
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << "the desk found no node";
    // There must be a first frame before isEverywhere is used, as it reads the last entry of this
    // history.
    ASSERT_TRUE(Until([&rack] { return !History(rack).empty(); })) << "the desk found no interface";
    EXPECT_EQ(History(rack), std::vector<quint8>{0});

    const auto isEverywhere = [&](quint8 level) {
        return wire.WaitForLevel(0, level) && Until([&] { return History(rack).back() == level; });
    };
    desk.Press("CPageWnd/Red");
    ASSERT_TRUE(isEverywhere(CDeskProgram::kRed));
    for (const std::vector<quint8> &rise : {wire.History(0), History(rack)}) {
        // A sorted history means that the light never dipped on its way up.
        EXPECT_TRUE(std::is_sorted(rise.begin(), rise.end()));
        EXPECT_GT(rise.size(), 10u) << "a second of fading has forty frames, fewer on a busy machine";
        EXPECT_EQ(rise.back(), CDeskProgram::kRed);
    }

    desk.Press("CPageWnd/Red");
    ASSERT_TRUE(isEverywhere(0));
    for (const std::vector<quint8> &levels : {wire.History(0), History(rack)}) {
        // The history now holds the way up and the way down, hence twice the number.
        EXPECT_GT(levels.size(), 20u);
        EXPECT_EQ(levels.back(), 0);
    }
    EXPECT_EQ(desk.Close(), 0);
    rack.With(0, [](const CWiredInterface &interface) {
        EXPECT_FALSE(interface.hasDesk) << "the desk left without a goodbye";
        EXPECT_TRUE(interface.complaints.isEmpty()) << interface.complaints.join(", ").toStdString();
    });
}

TEST(PlayingProgram, CuesFollowTheirListAndOneThatIsInsertedKeepsItsPlaceAndItsButtons) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Cues.ol3", [](ShowBuilder &builder) {
        CFixture &par = builder.AddFixture(GenericProfile::Rgb, 0, 0);
        // Their buttons were moved about: Q1 Q3, and below them Q2 Q4.
        for (const int cue : {1, 2, 3, 4}) {
            CScene &scene = builder.AddScene("Q" + QString::number(cue));
            builder.AddStep(scene, 0, 1000, {{par, {quint8(cue), 0, 0}}});
            // Each cue plays once and hands over to the next in the list; after the last one comes
            // the first.
            scene.loops = 1;
            scene.jumpMode = Jump::NextScene;
            // Q1 and Q2 go to column 0, Q3 and Q4 to column 1; odd cues are in row 0, even ones in
            // row 1.
            scene.button.column = cue > 2;
            scene.button.row = cue % 2 == 0;
        }
        CTriggerButtonData &button = builder.Page().AddTriggerButton("Fourth");
        button.scenes.push_back({0, 3, &builder.Page(), builder.Page().scenes.At(3), true});
    });
    CWire wire;
    desk.StartDesk({"Cues.ol3"}, "Cues");
    const auto playsFrom = [&](const QString &button, const std::vector<quint8> &cues) {
        // The channel is dark now, so the first cue adds the entry at this index. With a history
        // of 0 alone, before is 1 and five cues are compared with entries 1 to 5.
        const size_t before = wire.History(0).size();
        desk.Press("CPageWnd/" + button);
        const bool came = Until([&] { return wire.History(0).size() >= before + cues.size(); });
        desk.Press("Release All");
        const std::vector<quint8> levels = wire.History(0);
        // If too few levels came, the comparison is skipped, as it would read past the end.
        // Waiting for 0 leaves the channel dark for the next call.
        return came && wire.WaitForLevel(0, 0) && std::equal(cues.begin(), cues.end(), levels.begin() + long(before));
    };
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    EXPECT_TRUE(playsFrom("Q1", {1, 2, 3, 4, 1}));

    CRemote remote(desk.Address());
    const QPoint edge(kButtonWidth + 3, 20);  // between Q1 and Q3
    desk.DragAndDrop(desk.Find("CPageWnd/Q4").center(), desk.Find("CPageWnd").topLeft() + edge);
    EXPECT_TRUE(remote.Hears(R"("n":"Q4","id":3)"));
    // Dropped in front of Q3, Q4 now comes third in the list.
    EXPECT_TRUE(playsFrom("Q1", {1, 2, 4, 3, 1}));
    desk.Display().Key("ctrl+s");
    EXPECT_EQ(desk.Close(), 0);
    desk.StartDesk({"Cues.ol3"}, "Cues");
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    // The button must still start Q4, although the fourth place in the list now belongs to Q3.
    EXPECT_TRUE(playsFrom("Fourth", {4, 3, 1, 2, 4}));
    EXPECT_EQ(desk.Close(), 0);
}
