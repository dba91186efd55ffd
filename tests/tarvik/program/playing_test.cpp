#include <gtest/gtest.h>

#include <algorithm>

#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

/// The different levels that the first channel of an interface has had since its desk came, in order.
std::vector<quint8> History(CInterfaceRack &rack) {
    return rack.With(0, [](const CWiredInterface &interface) {
        std::vector<quint8> history;
        for (const CWiredInterface::Frame &frame : interface.frames) {
            const quint8 level = quint8(frame.levels.at(0));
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
    ASSERT_EQ(History(rack), std::vector<quint8>{0}) << "the desk found no interface";

    const auto isEverywhere = [&](quint8 level) {
        return wire.WaitForLevel(0, level) && Until([&] { return History(rack).back() == level; });
    };
    desk.Press("CPageWnd/Red");
    ASSERT_TRUE(isEverywhere(CDeskProgram::kRed));
    for (const std::vector<quint8> &rise : {wire.History(0), History(rack)}) {
        EXPECT_TRUE(std::is_sorted(rise.begin(), rise.end()));
        EXPECT_GT(rise.size(), 10u) << "a second of fading has forty frames, fewer on a busy machine";
        EXPECT_EQ(rise.back(), CDeskProgram::kRed);
    }

    desk.Press("CPageWnd/Red");
    ASSERT_TRUE(isEverywhere(0));
    for (const std::vector<quint8> &levels : {wire.History(0), History(rack)}) {
        EXPECT_GT(levels.size(), 20u);
        EXPECT_EQ(levels.back(), 0);
    }
    EXPECT_EQ(desk.Close(), 0);
    rack.With(0, [](const CWiredInterface &interface) {
        EXPECT_FALSE(interface.hasDesk) << "the desk left without a goodbye";
        EXPECT_TRUE(interface.complaints.isEmpty()) << interface.complaints.join(", ").toStdString();
    });
}
