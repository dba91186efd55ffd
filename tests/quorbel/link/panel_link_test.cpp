/*
 * Plays servers to a panel's link and checks whom it joins, what it sends and what its buttons
 * show. A test mostly starts a search with Refresh, lets servers answer through Announce and
 * completes the connection with HearState; Join gives a test that state at once. Sent lets the
 * given milliseconds pass and returns what went out since the last call, as type>address:port, so
 * a call whose result is dropped also clears the record. Time comes from the tests, apart from a
 * few real sleeps. The last test takes a settings file through Load and Save instead.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QThread>

#include "common/base/password.h"
#include "quorbel/link/live_settings.h"
#include "tests/quorbel/support/panel_rig.h"

namespace {

// Stands in the place of an area's number in Shown, Switch, Buttons and MoveButton, and there
// picks the list that HearState takes second. Numbers from 0 pick the areas of the first list.
constexpr int kPrograms = CLiveState::kPrograms;

// The rig is a base class, so a test reaches link, state, last and port directly, and gtest builds
// a new one for each test.
struct Link : testing::Test, PanelRig {};

}  // namespace

TEST_F(Link, LooksForDevicesAndDesksUntilOneAnswers) {
    link.Refresh();
    // The search goes to both kinds of server: devices hear it at port 8011, desks at 8093.
    EXPECT_EQ(Sent(1400), "14>10.0.0.255:8011 25>10.0.0.255:8093 14>10.0.0.255:8093 14>10.0.0.255:8011");
    EXPECT_TRUE(last.contains('\n')) << "by this a desk knows a live panel";
    EXPECT_EQ(port, 8012);
    Announce("12", "10.0.0.9");
    EXPECT_EQ(Sent(1000), "25>10.0.0.255:8093 14>10.0.0.255:8093") << "a desk would come first";
    // 6> asks for the state. The device had answered a second before, but is asked only when the
    // time for desks is over.
    EXPECT_EQ(Sent(400), "6>10.0.0.9:8011");
    EXPECT_EQ(port, 8012);
    Sent(4000);
    EXPECT_FALSE(link.IsAlone());
    Sent(6000);
    EXPECT_TRUE(link.IsAlone());
}

/// The panel was there before the desk's server.
TEST_F(Link, TheArrowFindsADeskBesideADevice) {
    QString left;
    // Both searches last 1400 ms, and a desk answers after the first 350. The state then comes
    // from whomever the link has chosen, so the returned address is the link's own choice.
    const auto search = [&](bool hasDesk) {
        link.Refresh();
        Announce("12", "10.0.0.9");
        Sent(350);
        if (hasDesk) {
            Announce("0000", kDesk);
        }
        left = Sent(1050);
        HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, link.RemoteAddress());
        return link.RemoteAddress().toString();
    };
    EXPECT_EQ(search(false), "10.0.0.9");
    EXPECT_TRUE(link.IsConnected());
    EXPECT_EQ(search(true), kDesk);
    EXPECT_TRUE(left.contains("3>10.0.0.9:8011")) << left.toStdString();
    ASSERT_EQ(link.Servers().size(), 2);
    link.ChooseServer(0);
    EXPECT_EQ(Sent(), "3>10.0.0.5:8093 6>10.0.0.9:8011");
    EXPECT_EQ(port, 8012);
    EXPECT_EQ(search(true), "10.0.0.9") << "the user's choice stays";
}

// The home is set beforehand, as if remembered from an earlier run, and stays at kDesk while
// others stand in. A device is left for a desk with the home's number, 10002, and that one for the
// home itself; the mapper's 10005 moves nothing.
TEST_F(Link, ADeviceStandsInForItsDeskUntilThatAnswers) {
    link.SetHome(CPanelLink::Server{{}, QHostAddress(kDesk), false, "10002"});
    link.Refresh();
    Announce("12", "10.0.0.9");
    Sent(350);
    Announce("10005", "10.0.0.6");  // the mapper starts faster than the desk, too
    EXPECT_EQ(Sent(1050), "6>10.0.0.9:8011");
    const auto join = [this](const char *server) {
        EXPECT_EQ(link.RemoteAddress().toString(), server);
        HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, QHostAddress(server));
        EXPECT_TRUE(link.IsConnected());
        EXPECT_EQ(link.Home()->address.toString(), kDesk);
        // Until it looks who else is there.
        for (int ms = 0; ms < 10000 && !last.contains("14"); ms += 25) {
            link.Advance(25);
        }
        EXPECT_TRUE(Sent().contains("14>10.0.0.255:8093"));
    };
    join("10.0.0.9");
    Announce("10005", "10.0.0.66", kSpClientPort);
    EXPECT_EQ(link.RemoteAddress().toString(), "10.0.0.9");
    Announce("10002", "10.0.0.4", kSpClientPort);
    EXPECT_EQ(Sent(), "3>10.0.0.9:8011 6>10.0.0.4:8093") << "another desk is better than none";
    join("10.0.0.4");
    Announce("10002", kDesk);
    join(kDesk);
}

TEST_F(Link, AnybodyStandsInForAChosenDeviceUntilThatAnswers) {
    link.SetHome(CPanelLink::Server{{}, QHostAddress("10.0.0.9"), true, "12"});
    const auto join = [this](const char *server) {
        EXPECT_EQ(link.RemoteAddress().toString(), server);
        HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, QHostAddress(server));
        EXPECT_EQ(link.Home()->program, "12");
        // Until it looks who else is there.
        for (int ms = 0; ms < 10000 && !last.contains("14"); ms += 25) {
            link.Advance(25);
        }
        EXPECT_TRUE(Sent().contains("14>10.0.0.255:8011"));
    };
    for (const char *another : {"13", "10002"}) {
        const bool isDevice = another == QByteArray("13");
        link.Refresh();
        // A device answers before the first 350 ms and a desk after them, and either way the link
        // has joined it by the end of the 1400.
        isDevice ? Announce(another, "10.0.0.13") : void();
        Sent(350);
        isDevice ? void() : Announce(another, kDesk);
        Sent(1050);
        join(isDevice ? "10.0.0.13" : kDesk);
        Announce("12", isDevice ? "10.0.0.9" : "10.0.0.99", kSpDeviceClientPort);
        join(isDevice ? "10.0.0.9" : "10.0.0.99");
    }
    EXPECT_EQ(link.Home()->address.toString(), "10.0.0.99") << "where it has moved";
    Sent(30000);
    Announce("14", "10.0.0.14");
    EXPECT_EQ(link.Home()->program, "12") << "this one has only started first after a power cut";
}

TEST_F(Link, TalksToOneServerAndLeavesTheOneBefore) {
    link.Refresh();
    Sent(350);
    Announce("B12", "10.0.0.7");
    Announce("0000", "10.0.0.8");
    Announce("A99", kDesk);
    Announce("A99", kDesk);
    // The choice moves while answers come in: B12 is asked at once, 0000 doesn't displace it, and
    // A99 does, so B12 gets a 3>, the goodbye, before A99 is asked.
    EXPECT_EQ(Sent(), "6>10.0.0.7:8093 3>10.0.0.7:8093 6>10.0.0.5:8093");
    // Four answers make three entries, as A99 came twice. They aren't in the order of arrival: B12
    // is at 1 and 0000 at 2, which leaves 0 to A99.
    ASSERT_EQ(link.Servers().size(), 3);
    EXPECT_EQ(link.Servers()[2].label, "Server - 10.0.0.8");
    HearState(R"({"n":"Red","id":1,"a":0})", "");
    Sent(2000);

    Announce("A00", "10.0.0.66");
    // This comes from a server that the link has left, so it must not switch Red on. Shown puts a
    // button that is on in brackets.
    Hear(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})", "10.0.0.7");
    EXPECT_EQ(Sent(), "") << "nobody takes the panel over in the middle of a show";
    EXPECT_EQ(Shown(0), "Red");

    // The black-out is still unsent when the server changes. Had it been kept, an 11> would follow
    // the new server's state.
    state.SetBlackOut(true);
    link.ChooseServer(1);
    Hear(R"({"typ":7,"content":{}})", "10.0.0.7");
    EXPECT_EQ(Sent(), "3>10.0.0.5:8093 6>10.0.0.7:8093") << "and not the black-out that was meant for the other";
}

TEST_F(Link, SendsTheNewestMessageAndTakesBackWhatHasNoAnswer) {
    Join();
    // Settings wait for the next sending and replace each other there, so 10 doesn't go out and a
    // single 11> carries 20.
    state.SetDimmer(10);
    state.SetDimmer(20);
    EXPECT_EQ(Sent(), "11>10.0.0.5:8093");
    EXPECT_EQ(Last()["content"]["dim"].toInt(), 20);
    state.Switch(0, 1, true);
    EXPECT_EQ(Shown(0), "[Red] Blue");
    // The button lit up at once, before any answer. After 1500 ms of silence the link still holds,
    // after 2100 it is lost, and dimmer and button fall back to what the desk last told.
    Sent(1500);
    EXPECT_TRUE(link.IsConnected());
    Sent(600);
    EXPECT_FALSE(link.IsConnected());
    EXPECT_EQ(state.Commands().dim, 50);
    EXPECT_EQ(Shown(0), "Red Blue");

    state.SetSpeed(70);
    state.Switch(0, 1, true);
    EXPECT_EQ(state.Commands().speed, 50);
    EXPECT_EQ(Shown(0), "Red Blue") << "and shows that nothing comes of it";
    // A sign of life after a loss isn't enough to go on with: the link first asks for the whole
    // state. Blue is on because the desk says so, and neither press on Red is sent later.
    Echo();
    EXPECT_EQ(Sent(), "6>10.0.0.5:8093");
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0,"s":true})", "");
    EXPECT_TRUE(link.IsConnected());
    EXPECT_EQ(Sent() + Shown(0), "Red [Blue]");
}

TEST_F(Link, AsksForTheStateWhenSomethingGotLost) {
    Join();
    // The number in an echo counts what the desk has sent, the echo included. After 7, the state
    // is 8 and the next echo 9, so nothing is missing. Then 10 is due, and 12 means that 10 and 11
    // got lost. The state that is asked for is 13, so 14 fits again.
    const auto ping = [this](int sent) {
        EXPECT_EQ(Sent(5050).count("1>"), 1) << "a quiet link costs no more";
        Echo(sent);
        return Sent();
    };
    ping(7);
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0})", "");
    EXPECT_EQ(ping(9), "");
    EXPECT_EQ(ping(12), "6>10.0.0.5:8093") << "two messages are missing";
    EXPECT_EQ(Sent(700), "6>10.0.0.5:8093 6>10.0.0.5:8093") << "again and again";
    HearState(R"({"n":"Red","id":1,"a":0,"s":true})", "");
    EXPECT_EQ(ping(14), "");
    EXPECT_EQ(ping(0), "") << "an earlier desk doesn't count";
}

TEST_F(Link, FindsALostDeskAtAnotherAddressButNotItsNeighbour) {
    link.Refresh();
    Sent(350);
    Announce("0000", "10.0.0.4");
    Announce("0000", kDesk);
    link.ChooseServer(1);
    HearState(R"({"n":"Red","id":1,"a":0})", "");
    Sent(5050);
    Echo();
    Announce("0000", "10.0.0.3");  // has started since
    EXPECT_EQ(link.RemoteAddress().toString(), kDesk);
    EXPECT_EQ(link.Servers()[link.ChosenServer()].address.toString(), kDesk);
    Sent(5050);
    Echo();
    Announce("0000", "10.0.0.70");  // before the panel notices that the desk has moved
    Sent(27000);
    Announce("0000", "10.0.0.3", kSpClientPort);
    Announce("0000", "10.0.0.4", kSpClientPort);
    EXPECT_EQ(link.RemoteAddress().toString(), kDesk);
    Announce("0000", "10.0.0.70", kSpClientPort);
    EXPECT_EQ(Sent(), "3>10.0.0.5:8093 6>10.0.0.70:8093");
    EXPECT_EQ(link.Servers()[link.ChosenServer()].label, "Server - 10.0.0.70");
}

TEST_F(Link, FindsADeskThatMovesBackAndForthEachTime) {
    Join();
    Echo();
    for (const char *address : {"10.0.0.75", kDesk, "10.0.0.75"}) {
        // The QByteArray makes this compare the text; two const char pointers would be compared by
        // address.
        const bool isNoticed = address != QByteArray(kDesk);
        Sent(isNoticed ? 27000 : 0);  // going home, it answers before it is missed
        Announce("0000", address, kSpClientPort);
        ASSERT_EQ(link.RemoteAddress().toString(), address);
        HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, link.RemoteAddress());
        for (int ms = 0; ms < 10000 && !last.contains("14"); ms += 25) {  // until it looks who else is there
            link.Advance(25);
        }
    }
}

TEST_F(Link, WhoeverAnswersInThePlaceOfALostDeskStandsInUntilThatIsBack) {
    const auto joins = [this](const char *server) {
        // This has to be read before the state comes in, which is sent from whatever address the
        // link has by then and would connect it in any case.
        const bool isChosen = link.RemoteAddress() == QHostAddress(server);
        HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, link.RemoteAddress());
        for (int ms = 0; ms < 10000 && !last.contains("14"); ms += 25) {  // until it looks who else is there
            link.Advance(25);
        }
        return isChosen && link.IsConnected();
    };
    Join();
    Echo();
    Sent(27000);
    Announce("0000", "10.0.0.75", kSpClientPort);
    EXPECT_TRUE(joins("10.0.0.75")) << "it may have moved";

    // The panel is started again, and hears of another hall's desk first.
    PanelRig restarted;
    restarted.link.SetHome(link.Home(), link.StandIn());
    restarted.link.Refresh();
    restarted.Sent(350);
    restarted.Announce("0000", "10.0.0.4");
    restarted.Announce("0000", "10.0.0.75");
    restarted.Sent(1050);
    EXPECT_EQ(restarted.link.RemoteAddress().toString(), "10.0.0.75");

    Announce("0000", kDesk, kSpClientPort);
    EXPECT_TRUE(joins(kDesk)) << "it had only restarted, and the other one was another hall's";
    EXPECT_FALSE(link.StandIn());
    Announce("0000", "10.0.0.75", kSpClientPort);
    Echo();
    Sent(27000);
    Announce("0000", "10.0.0.75", kSpClientPort);
    EXPECT_EQ(link.RemoteAddress().toString(), kDesk) << "the other one is still there";
}

TEST_F(Link, ADevicePlaysOnWhenTheDesksComputerHasGoneHome) {
    Join();
    // Heard while the desk still answers, this one is known as a neighbour. That is why its answer
    // further down doesn't draw the link away from the device, while kDesk's does.
    Announce("0000", "10.0.0.4");
    Echo();
    Sent(19000);
    EXPECT_FALSE(Sent(8000).contains(">10.0.0.255:8011 14>10.0.0.255:8011")) << "rarely";
    Announce("12", "10.0.0.9", kSpDeviceClientPort);
    EXPECT_EQ(Sent(), "3>10.0.0.5:8093 6>10.0.0.9:8011");
    HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, QHostAddress("10.0.0.9"));
    EXPECT_TRUE(link.IsConnected());
    for (int ms = 0; ms < 10000 && !last.contains("14"); ms += 25) {  // until it looks who else is there
        link.Advance(25);
    }
    Sent();
    Announce("0000", "10.0.0.4", kSpClientPort);
    EXPECT_TRUE(link.IsDevice()) << "it was another one before, too";
    Announce("0000", kDesk, kSpClientPort);
    EXPECT_EQ(Sent(), "3>10.0.0.9:8011 6>10.0.0.5:8093");
}

TEST_F(Link, WhatIsForAnotherZoneIsNotItsOwn) {
    link.Refresh();
    Announce("12", kDesk);
    Sent(1400);
    HearState(R"({"n":"Red","id":1,"a":0,"s":true},{"n":"Blue","id":2,"a":0},{"n":"Green","id":1,"a":1})", "");
    ASSERT_TRUE(link.IsDevice());
    state.SetPause(true);
    Sent();
    // Area 1 isn't the panel's own here: its black-out and colour must leave the panel's commands
    // alone, and hold stays on. The button message does reach Green, the button with id 1 in area
    // 1, and not Red, which has the same id in area 0.
    Hear(R"({"typ":11,"content":{"bo":true,"a":1}})");
    Hear(R"({"typ":10,"content":{"color":{"r":1},"s":true,"a":1}})");
    Hear(R"({"typ":8,"content":{"id":1,"a":1,"s":true}})");
    EXPECT_TRUE(state.Commands().hold && !state.Commands().blackOut && !state.Color().on);
    // The id 0 means all buttons of the area, so Red goes off and Green stays on.
    Hear(R"({"typ":8,"content":{"id":0,"a":0,"s":false}})");
    EXPECT_EQ(Shown(0) + Shown(1), "Red Blue[Green]") << "all of the first zone have ended";
}

TEST_F(Link, AsksWhatElseASceneHasChangedOnADevice) {
    link.Refresh();
    Announce("12", kDesk);
    Sent(1400);
    const QByteArray scene = R"({"n":"Red","id":1,"a":0,"s":true})";
    HearState(scene, "", R"(,"cmd":{"content":{"dim":0}},"clr":{"content":{"color":{"g":0,"b":0},"s":true}})");
    Sent(2000);
    Hear(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    // That a scene is on says nothing about dimmer and colour, which it may have changed, so the
    // link asks for the whole state.
    EXPECT_EQ(Sent(), "6>10.0.0.5:8011");
    HearState(scene, "", R"(,"cmd":{"content":{"dim":50}},"clr":{"content":{"s":false}})");
    EXPECT_TRUE(!state.Color().on && state.Color().g == 0) << "the wheel stays red";
    // An 11> carries all settings and not only the changed one. With the dim of 0 from the first
    // state, the pause would have put the stage in the dark.
    state.SetPause(true);
    EXPECT_EQ(Sent(), "11>10.0.0.5:8011");
    EXPECT_EQ(Last()["content"]["dim"].toInt(), 50) << "a pause darkens no stage";
}

TEST_F(Link, TakesNoMapperForItsDesk) {
    // A program answers twice, first with its number and then with 0000. The second answer alone
    // doesn't tell a desk from a mapper, so the link has to remember the first for that address.
    const auto announce = [this](const char *program, const char *address) {
        Announce(program, address);
        Announce("0000", address);
    };
    link.Refresh();
    Sent(350);
    announce("10002", kDesk);
    announce("10005", "10.0.0.6");
    HearState(R"({"n":"Red","id":1,"a":0})", "");
    ASSERT_EQ(link.Home()->program, "10002");

    // Both are off, and come back with other addresses.
    Sent(30000);
    announce("10005", "10.0.0.76");
    Sent(5000);
    EXPECT_EQ(link.Home()->address.toString(), kDesk);
    announce("10002", "10.0.0.75");
    HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, QHostAddress("10.0.0.75"));
    EXPECT_TRUE(Sent(5050).contains("25>10.0.0.5:8093 14>10.0.0.5:8093 14>10.0.0.255:8093"))
        << "only the first answer tells a mapper, and by the last question a desk numbers its buttons";
    announce("10005", kDesk);
    EXPECT_EQ(link.RemoteAddress().toString(), "10.0.0.75") << "the mapper has got the address of the desk";

    // The same while the panel is off.
    link.Refresh();
    Sent(350);
    announce("10005", "10.0.0.86");
    Sent(1050);
    // The mapper alone is no choice, even with no desk in sight.
    EXPECT_LT(link.ChosenServer(), 0);
    Sent(350);
    announce("10002", "10.0.0.85");
    Sent(1050);
    HearState(R"({"n":"Red","id":1,"a":0})", "", {}, 7, QHostAddress("10.0.0.85"));
    EXPECT_TRUE(link.IsConnected());
    EXPECT_EQ(link.Home()->address.toString(), kDesk) << "which may only need longer";
    // The message keeps the link alive from second to second. After a little over five minutes the
    // desk's new address replaces the old one as the home's.
    for (int second = 0; second < 301; ++second) {
        Hear(R"({"typ":1,"content":{"sent":0}})", "10.0.0.85");
        Sent(1000);
    }
    EXPECT_EQ(link.Home()->address.toString(), "10.0.0.85");

    link.Refresh();
    Sent(350);
    // The mapper now sits at the very address that is stored for the home, and the desk elsewhere.
    // The number 10002 must weigh more than the address.
    announce("10005", "10.0.0.85");
    announce("10002", "10.0.0.95");
    Sent(1050);
    EXPECT_EQ(link.RemoteAddress().toString(), "10.0.0.95") << "the mapper has got the address of the desk";
}

TEST_F(Link, APressRightAfterTheButtonsMovedMeansNoOtherOne) {
    Join();
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Green","id":2,"a":0},{"n":"Blue","id":3,"a":0})", "");
    Sent();
    // This pause is real time, unlike that of Sent. Id 2 is Green until the next state gives it to
    // Blue, and a press on 2 right after that is dropped. Id 1 is Red in both lists, so its press
    // counts at once.
    QThread::msleep(550);
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":2,"a":0})", "");
    Sent();
    state.Switch(0, 2, true);
    EXPECT_EQ(Sent() + Shown(0), "Red Blue") << "Green was read there";
    state.Switch(0, 1, true);
    EXPECT_EQ(Shown(0), "[Red] Blue");
    Sent();
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":2,"a":0},{"n":"White","id":3,"a":0})", "");
    state.Switch(0, 2, true);
    EXPECT_EQ(Shown(0), "Red Blue White") << "what has changed beside it since makes it no older";
    QThread::msleep(550);
    state.Switch(0, 2, true);
    EXPECT_EQ(Shown(0), "Red [Blue] White");
}

TEST_F(Link, APressWhileTheTabletSleptMeansWhatWasShown) {
    Join();
    state.Switch(0, 1, true);  // waited in the screen's queue
    // A single long step plays a sleep, while Sent plays time that the panel is awake. The press
    // from before it is held until a new state shows what its button is now: id 1 has become Pyro,
    // so it is dropped. Further down id 4 is still Blue after 2500 ms, and that press goes out as
    // 8>.
    link.Advance(27000);
    EXPECT_EQ(Sent(100), "6>10.0.0.5:8093");
    Announce("12", "10.0.0.9", kSpDeviceClientPort);
    EXPECT_EQ(Sent(), "") << "the desk has time to answer";
    HearState(R"({"n":"Pyro","id":1,"a":0},{"n":"Blue","id":4,"a":0})", "");
    EXPECT_EQ(Sent() + Shown(0), "Pyro Blue");
    state.Switch(0, 4, true);
    link.Advance(2500);
    EXPECT_EQ(Sent(100), "6>10.0.0.5:8093");
    HearState(R"({"n":"Pyro","id":1,"a":0},{"n":"Blue","id":4,"a":0})", "");
    EXPECT_EQ(Sent() + Shown(0), "8>10.0.0.5:8093Pyro [Blue]") << "a slow tablet loses no press";

    // The desk moves twice, first during a sleep out of a live connection, then during one that 8
    // seconds of silence came before.
    for (const auto &[address, lostMs] : {std::pair("10.0.0.75", 0), {"10.0.0.76", 8000}}) {
        Sent(lostMs);
        link.Advance(27000);
        Sent(3000);
        Announce("0000", address);
        EXPECT_EQ(link.RemoteAddress().toString(), address) << "where it has moved meanwhile";
        HearState("", "", {}, 7, link.RemoteAddress());
    }
}

TEST_F(Link, ADeskThatAnswersLateAfterASleepIsLeftForNobody) {
    Join();
    Echo();
    // Eight hours are 28800000 ms, which an int still holds. Taken as silence of the desk, they
    // would leave the link free for the neighbour or the device below.
    link.Advance(8 * 3600 * 1000);
    Sent(3000);  // the wireless network comes back
    Announce("0000", kDesk, kSpClientPort);
    Announce("0000", "10.0.0.4", kSpClientPort);  // another hall's, which has started meanwhile
    Announce("12", "10.0.0.9", kSpDeviceClientPort);
    EXPECT_EQ(link.RemoteAddress().toString(), kDesk);
}

TEST_F(Link, ABlackOutAfterASleepIsMeantForWhateverPlays) {
    Join();
    Sent(2000);
    link.Advance(27000);
    state.SetBlackOut(true);
    EXPECT_EQ(Sent(100), "6>10.0.0.5:8093");
    // The lists have changed, which can cost a button's press its meaning, but a black-out names
    // no button and is sent once the state is there.
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"New","id":2,"a":0})", "", R"(,"cmd":{"content":{"dim":50}})");
    EXPECT_EQ(Sent(), "11>10.0.0.5:8093");
    EXPECT_TRUE(Last()["content"]["bo"].toBool());
}

TEST_F(Link, ADimmerThatIsMovedAfterASleepBringsNoOldBlackOutBack) {
    Join();
    const auto hear = [this](const char *commands) { HearState(R"({"n":"Red","id":1,"a":0})", "", commands); };
    hear(R"(,"cmd":{"content":{"bo":true,"dim":50}})");
    Sent(2000);
    ASSERT_TRUE(state.Commands().blackOut);
    link.Advance(27000);
    // The dimmer would go out together with the other settings, among them the black-out from
    // before the sleep. So the desk's newer settings win, and no 11> follows the 6>.
    state.SetDimmer(70);
    hear(R"(,"cmd":{"content":{"bo":false,"dim":50}})");  // somebody else has ended it meanwhile
    EXPECT_EQ(Sent(100), "6>10.0.0.5:8093");
    EXPECT_FALSE(state.Commands().blackOut);
}

TEST_F(Link, APressAfterASleepIsNotSentWhenAFullServerHasRoomAgain) {
    Join();
    link.Advance(27000);
    state.Switch(0, 1, true);
    // Five refusals put ten seconds between the press and the state. The lists come back
    // unchanged, so here it is not a changed button that rules the press out, as it was with Pyro.
    for (int i = 0; i < 5; ++i) {
        Hear(R"({"typ":2})");
        EXPECT_TRUE(Sent(2000).contains("6>10.0.0.5:8093"));
    }
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0})", R"({"n":"A","id":1},{"n":"B","id":2})");
    EXPECT_EQ(Sent(100) + Shown(0), "Red Blue");
}

TEST_F(Link, APressThatGotLostIsTakenBack) {
    Join();
    state.Switch(0, 1, true);
    EXPECT_EQ(Sent(550) + Shown(0), "8>10.0.0.5:8093 1>10.0.0.5:8093[Red] Blue");
    // The echo draws the line. A state from before it may be older than the press, so Red stays
    // on; after it the link asks again, and a state that still lacks Red means that the press got
    // lost.
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0})", R"({"n":"A","id":1},{"n":"B","id":2})");
    EXPECT_EQ(Shown(0), "[Red] Blue") << "the state may have left the desk before the press came";
    Echo();
    EXPECT_EQ(Sent(550), "6>10.0.0.5:8093");
    int rebuilds = 0;
    QObject::connect(&state, &CLiveState::listsReplaced, [&rebuilds] { rebuilds++; });
    HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0})", R"({"n":"A","id":1},{"n":"B","id":2})");
    EXPECT_EQ(Shown(0), "Red Blue");
    EXPECT_EQ(rebuilds, 0) << "the user stays on his page";
    EXPECT_EQ(Sent(5050), "14>10.0.0.255:8093 1>10.0.0.5:8093") << "and it looks who else is there";
}

TEST_F(Link, AsksAFullDeskAgainAndWarnsOnce) {
    int refusals = 0;
    QObject::connect(&link, &CPanelLink::refused, [&refusals] { refusals++; });
    link.Refresh();
    Sent(350);
    Announce("0000", kDesk);
    // Each refusal is answered with a new request within about two seconds, but the signal comes
    // only for the first. The link counts as refused until a state arrives.
    for (int i = 0; i < 3; ++i) {
        Hear(R"({"typ":2})");
        EXPECT_TRUE(link.IsRefused());
        EXPECT_TRUE(Sent(2050).contains("6>10.0.0.5:8093"));
    }
    EXPECT_EQ(refusals, 1);
    HearState("", "");
    EXPECT_TRUE(link.IsConnected() && !link.IsRefused());
}

TEST_F(Link, SendsWhatTheUserDoesAndNothingOfWhatItHears) {
    // Set before there is a connection, this must not go out after Join. Neither may the next that
    // the state brings: it is false again in what the cases send, except where Next is called.
    state.SetBlackOut(true);
    Join(R"(,"cmd":{"content":{"hold":true,"next":true,"dim":30}},"clr":{"content":{"rgbw":true,"s":true}})");
    EXPECT_EQ(Sent(), "");
    // The cases build on each other, so their order counts. Dim 30 and hold come from Join, full
    // white ends the black-out before it, and Next still carries the white. The keys are in
    // alphabetical order, as QJsonObject writes them.
    const std::pair<std::function<void()>, const char *> cases[] = {
        {[this] { state.SetBlackOut(true); },
         R"({"bo":true,"dim":30,"hold":true,"next":false,"prev":false,"speed":50,"white":false})"},
        {[this] { state.SetFullWhite(true); },
         R"({"bo":false,"dim":30,"hold":true,"next":false,"prev":false,"speed":50,"white":true})"},
        {[this] {
             state.SetColor({1, 2, 3, 4}, true);
         },
         R"({"color":{"b":3,"g":2,"r":1,"w":4},"rgbw":true,"s":true})"},
        {[this] {
             state.SetColor({1, 2, 3, 4}, false);
         },
         R"({"color":{"b":0,"g":0,"r":0,"w":0},"rgbw":true,"s":false})"},
        {[this] { state.Switch(0, 4, true); }, R"({"a":0,"id":4,"n":"Blue","s":true})"},
        {[this] { state.Next(); },
         R"({"bo":false,"dim":30,"hold":true,"next":true,"prev":false,"speed":50,"white":true})"},
        {[this] { state.Switch(kPrograms, 2, false); }, R"({"id":2,"n":"B","s":false})"},
    };
    for (const auto &[deed, content] : cases) {
        deed();
        EXPECT_NE(Sent(), "");
        EXPECT_EQ(LastContent(), content);
    }
    EXPECT_EQ(Shown(0), "[Red] Blue") << "the next after the last";

    Hear(R"({"typ":10,"content":{"s":true}})");
    Hear(R"({"typ":9,"content":{"id":1,"s":true}})");
    EXPECT_TRUE(state.Color().on) << "a program keeps it";
    EXPECT_EQ(Sent(), "");
}

TEST_F(Link, ListsKeepNamesAndPlacesButTheFirstAfterAPressIsDropped) {
    Join();
    // B goes to the first place, which pushes A to slot 1. A stays first in the list that Buttons
    // returns; only its slot changes, and neither new lists nor a new state may reset that.
    state.MoveButton(kPrograms, 2, 0);
    state.Switch(kPrograms, 1, true);
    const auto hearList = [this] { HearState(R"({"id":4,"a":0,"s":true})", R"({"id":1},{"id":2,"s":true})", {}, 18); };
    hearList();
    EXPECT_EQ(Shown(kPrograms), "[A] B");
    hearList();
    EXPECT_EQ(Shown(kPrograms) + ", " + Shown(0), "A [B], Red [Blue]");
    EXPECT_EQ(state.Buttons(kPrograms)[0].slot, 1);
    HearState(R"({"n":"Red","id":1,"a":0})", R"({"n":"A","id":1},{"n":"B","id":2})");
    EXPECT_EQ(state.Buttons(kPrograms)[0].slot, 1) << "the state once more, as after a lost link";

    // An entry without an area and one with an absurd number are left out. C in area 2 makes three
    // areas, 0 to 2, of which the first is empty. Counting up to the far one would mean two
    // billion areas.
    HearState(R"({"n":"No area","id":1},{"n":"Far","id":1,"a":2000000000},{"n":"C","id":1,"a":2})", "");
    EXPECT_EQ(Sent(), "") << "the press meant a button of the old lists";
    EXPECT_EQ(state.AreaCount(), 3);
    EXPECT_EQ(Shown(0), "");
}

TEST_F(Link, JoinsPiecesAndSurvivesRubbish) {
    Join();
    // In the raw string the escape stays as it is for the JSON parser, while the compiler resolves
    // the one in the expected text. The brace in the name would mislead a parser that only counts
    // braces.
    const QByteArray whole =
        R"({"typ":7,"content":{"scn":{"content":[{"n":"{Caf\u00e9","id":1,"a":0,"s":true}]},"prg":{}}})";
    // The fixed seed makes the 5000 spoilt messages the same in each run, so a failure can be
    // repeated.
    QRandomGenerator random(1);
    for (int i = 0; i < 5000; ++i) {
        QByteArray spoilt = whole.left(random.bounded(whole.size()) + 1) + (i % 2 ? "!#(" : "}}");
        spoilt[random.bounded(spoilt.size())] = char(random.bounded(128));
        Hear(spoilt);
    }
    // A piece ends with !#( and the last one completes the message. The cuts at 30 and 55 fall
    // inside a key and right behind the name. The first piece must also start afresh after the
    // rubbish before it.
    Hear(whole.left(30) + "!#(");
    Hear(whole.mid(30, 25) + "!#(");
    Hear(whole.mid(55) + "!#(");
    EXPECT_EQ(Shown(0), QString::fromUtf8("[{Caf\u00e9]"));
}

TEST(LiveSettings, AreKeptButThePasswordOnlyProtected) {
    const QTemporaryDir folder;
    QFile file(folder.filePath("Quorbel.ini"));
    CLiveSettings settings;
    // Writes the text, loads it into fresh settings and returns what Save makes of it. What was
    // loaded stays in settings, so a test can look at it afterwards.
    const auto through = [&](const QByteArray &text) {
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
        file.close();
        settings = {};
        settings.Load(file.fileName());
        EXPECT_TRUE(settings.Save(file.fileName()) && file.open(QIODevice::ReadOnly));
        const QByteArray written = file.readAll();
        file.close();
        return written;
    };
    // The first line has five fields where four are written, and the presets one where sixteen
    // are, so both fall back to their defaults.
    EXPECT_EQ(through("Quorbel=0|0|1|a|b\nClrPresets=5\n"),
              "Quorbel=1|0|0|\nLiveOptions=1|1|1|1|1|0\nLiveBack=0||0|0||0\nClrPresets=-1" +
                  QByteArray("|-1").repeated(15) + "\n");
    // A switch that isn't 1 is read as 0, here the 2 in the first field and the yes, while the
    // last option is a number and stays 2. The name a=b.png shows that only the first equals sign
    // of a line separates.
    const QByteArray written =
        through("Quorbel=2|1|1|sesame\nLiveOptions=1|0|yes|1|0|2\nLiveBack=1|a=b.png|1|0|c.png|2\n");
    EXPECT_TRUE(written.startsWith("Quorbel=0|1|1|"));
    EXPECT_TRUE(written.contains("\nLiveOptions=1|0|0|1|0|2\nLiveBack=1|a=b.png|1|0|c.png|2\n"));
    EXPECT_FALSE(written.contains("sesame"));
    // A second round must change nothing: the password that is already protected isn't protected
    // once more, or sesame would no longer match it.
    EXPECT_EQ(through(written), written);
    EXPECT_TRUE(settings.GuardsClosing() && MatchesPassword("sesame", settings.password));
    for (const QByteArray standIn : {"", "|10.0.0.75"}) {
        const QByteArray wayToDesk = "Network=10.0.0.7|wlan0\nServer=10.0.0.5|0|10002" + standIn + "\n";
        EXPECT_TRUE(through(wayToDesk).endsWith(wayToDesk));
    }
}
