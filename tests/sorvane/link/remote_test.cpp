/*
 * Runs a whole CRemote over loopback against a scripted JSON device, the real desk server or a
 * relay, and checks both what the remote shows and what its peer has received. The tests act on
 * the remote, let its time and the datagrams run through the rig's Connect, Pass, Flush and Until,
 * and then compare the two sides. Silencing the device, closing a desk or advancing the remote in
 * one large step stands for lost messages, restarts and a sleeping tablet. A Desk answers from its
 * own fields, so a test changes these to change the show. Time given to Pass and Advance is in
 * milliseconds and the limits in the tests depend on it, so steps can't be reordered or shortened
 * freely.
 */
#include <QTemporaryDir>

#include "common/network/sp_server.h"
#include "sorvane/link/store/settings_file.h"
#include "tests/common/network/stand_in.h"
#include "tests/sorvane/support/remote_rig.h"
#include "tests/standin/relay.h"

using namespace sorvane;

namespace {

// The second value is the zone and the third the id within it: kFountain goes out as "id":2,"a":1.
// kNoon and kFountain share id 2 on purpose of no message, so only the zone tells them apart.
// Sunrise and Noon are the device's scenes[0] and scenes[1].
constexpr ButtonKey kSunrise{false, 0, 1}, kNoon{false, 0, 2}, kFountain{false, 1, 2};

// The rig needs a finished CRemote by reference, but a base is built before the members of its
// derived class. The constructors therefore make the remote first and pass its ownership through a
// parameter into the member.
class Remote : public testing::Test, public CRemoteRig {
protected:
    Remote() : Remote(std::make_unique<CRemote>()) {}
    // The base is initialised before the member, so *made is read while made still owns the
    // remote, and the move comes after it.
    explicit Remote(std::unique_ptr<CRemote> made) : CRemoteRig(*made), owned(std::move(made)) {}

    // A key that isn't in the list counts as off. A negative check therefore doesn't prove that
    // the scene exists.
    bool IsOn(const ButtonKey &key) const { return remote.scenes.Find(key) && remote.scenes.Find(key)->on; }
    // The value of the kind is the "typ" of the JSON text, for example 8 for Scene and 12 for
    // Channel. The texts are compared byte for byte in several tests.
    QByteArrayList Heard(SpKind kind) { return device.State().Heard(int(kind)); }
    // The device keeps its state while it is silent and notes what reached it in missed, which
    // lets a test wait until a message has really been lost before it ends the silence.
    void Silence(bool silent) {
        device.With([silent](JsonDeviceState &state) { state.isSilent = silent; });
    }

    std::unique_ptr<CRemote> owned;
};

/// A program with the real server.
struct Desk : SpStateSource {
    // Listens as soon as it is built. EXPECT is used since a constructor can't hold an ASSERT, so
    // a taken address marks the test as failed but lets it go on.
    explicit Desk(int host) : address(LoopbackAddress(host)) {
        EXPECT_TRUE(server.Open(address));
        // Ids count from 1, so id 2 is scenes[1], "Blue" at first. The name is looked up when the
        // request arrives; a test that shortens scenes must not have a higher id requested.
        QObject::connect(&server, &CSpServer::sceneRequested,
                         [this](int id, int, bool) { fired << scenes[id - 1].name; });
        QObject::connect(&server, &CSpServer::triggerRequested, [this] { fired << "a trigger"; });
    }
    // The server reads the state through these calls, and they return the fields as they are at
    // that moment. A test may therefore edit scenes, command or held directly, without telling the
    // desk.
    QVector<SpScene> Scenes() override { return scenes; }
    QVector<SpScene> Triggers() override { return {}; }
    SpColor Color() override { return {}; }
    SpCommand Command() override { return command; }
    QVector<SpChannel> HeldChannels() override { return held; }
    bool HasPages() override { return true; }

    const QString address;
    QVector<SpScene> scenes = {{"Red", 1, 0, 0, false}, {"Blue", 2, 0, 0, false}};
    SpCommand command;
    QVector<SpChannel> held;
    QStringList fired;
    // Stays the last member: it is given *this, so the fields it asks for must be built before it
    // and outlive it.
    CSpServer server{*this, kSpServerPort, kSpClientPort};
};

}  // namespace

// Covers both ends of a tap: a scene replaces the one in its own zone only, and a tap that the
// device doesn't confirm is undone.
TEST_F(Remote, PlaysScenesInTwoZonesAndTakesBackWhatIsNotConfirmed) {
    Connect();
    EXPECT_EQ(remote.scenes.ZoneCount(), 2);
    EXPECT_EQ(remote.scenes.Find({false, 0, 5})->look.name, QString::fromUtf8("Caf\u00e9 {late}"));
    for (const ButtonKey &key : {kSunrise, kFountain, kNoon}) {
        remote.scenes.Tap(key);
    }
    Flush(3);
    // Index 1 is the second tap, Fountain, so the messages go out in the order of the taps.
    EXPECT_EQ(Heard(SpKind::Scene).value(1), R"({"typ":8,"content":{"id":2,"a":1,"s":true}})");
    Pass(2000);
    // Sunrise and Noon are both in zone 0, where the later tap wins. Fountain in zone 1 is
    // untouched by that.
    EXPECT_TRUE(!IsOn(kSunrise) && IsOn(kNoon) && IsOn(kFountain));
    // Id 0 names no scene here: it ends whatever plays in zone 1 and leaves Noon in zone 0 alone.
    device.Press(1, 0, false);
    Flush();
    EXPECT_TRUE(IsOn(kNoon) && !IsOn(kFountain));

    Silence(true);
    remote.scenes.Tap(kSunrise);
    remote.scenes.Tap(kNoon);
    // Noon was on, so its tap asks for off, while that of Sunrise asks for on. Both show at once
    // though the device hears neither, and 2000 ms without a confirmation bring back the state
    // before the taps.
    EXPECT_TRUE(IsOn(kSunrise) && !IsOn(kNoon));
    Pass(2000);
    EXPECT_TRUE(!IsOn(kSunrise) && IsOn(kNoon));
}

// A countdown starts with the tap, or when the remote first sees a scene playing that somebody
// else started. Neither a new list nor a change of the zone may start it again, and an end that
// the device missed is made up for.
TEST_F(Remote, ATimedSceneRunsFromItsStartOrFromWhenItIsFoundPlaying) {
    Connect();
    for (const ButtonKey &key : {kSunrise, kFountain}) {
        ButtonCustom look = remote.scenes.Find(key)->look;  // a timer needs no look of the user's own
        // The last value is the time in ms after which the scene is ended, here one second.
        look.timing = {true, false, true, false, 1000};
        remote.store.SetButton(look);
    }
    // Storing a look doesn't yet change the list in use; this brings the stored looks into it.
    remote.scenes.ApplyCustom();
    device.Press(kFountain.zone, kFountain.id, true);
    // Fountain was started at the device, not by a tap, so this connection is where the remote
    // finds it playing and starts its 1000 ms.
    Connect();
    EXPECT_TRUE(IsOn(kFountain));
    Pass(1000);
    Flush(1);
    EXPECT_EQ(device.State().Playing(1), 0);

    remote.scenes.Tap(kSunrise);
    Flush(1);
    // 600 of the 1000 ms are used up before the list is read again. A countdown that began anew
    // with the list would lose them.
    Pass(600);
    device.With([](JsonDeviceState &state) { state.scenes[0].name = "Dawn"; });
    // Registering again makes the device send its list, which is how the new name arrives.
    remote.session.Send(SpKind::Register);
    Flush();
    ASSERT_EQ(remote.scenes.Find(kSunrise)->look.name, "Dawn");
    remote.zones.SetBlackOut(0, true);
    device.TellList();  // the same states again start nothing anew
    Flush(1);
    // Black-out and scene are independent: setting the one for zone 0 must not end or restart the
    // other.
    EXPECT_TRUE(IsOn(kSunrise) && remote.zones.Command(0).blackOut);
    Flush(2);
    EXPECT_EQ(device.State().Playing(0), 0);

    // Its end comes while the device can't hear it.
    remote.scenes.Tap(kSunrise);
    Flush(1);
    Silence(true);
    // Long enough for two things: the 1000 ms of Sunrise run out and the link is given up, so the
    // order to stop finds no listener.
    Pass(8000);
    ASSERT_TRUE(remote.session.IsOffline());
    Silence(false);
    // The scene still plays at the device when the link returns, so the remote has to end it then,
    // without a tap.
    EXPECT_TRUE(Until([this] {
        Pass(25);
        return device.State().Playing(0) == 0;
    }));
}

// Storing a look applies all looks again, which must not touch the countdown of a scene whose own
// timing stayed the same.
TEST_F(Remote, KeepingALookStartsNoOtherCountdownAgain) {
    Connect();
    // Whichever button is edited, the result tells whether the countdown of Sunrise is running.
    const auto keep = [this](const ButtonKey &key, const SceneTiming &timing) {
        ButtonCustom look = remote.scenes.Find(key)->look;
        look.timing = timing;
        remote.store.SetButton(look);
        remote.scenes.ApplyCustom();
        return remote.scenes.Find(kSunrise)->IsRunningOut();
    };
    SceneTiming timing;
    timing.timed = true;
    timing.durationMs = 1000;
    keep(kSunrise, timing);
    remote.scenes.Tap(kSunrise);
    Flush(1);
    Pass(1000);
    // Without autoStop the scene plays on when its 1000 ms are over, so from here on it is on with
    // no countdown running.
    ASSERT_TRUE(IsOn(kSunrise));
    // Here Fountain is edited. True would mean that the finished countdown of Sunrise had begun
    // again.
    EXPECT_FALSE(keep(kFountain, timing));
    timing.autoStop = true;
    // Sunrise gets autoStop only now, after its time is over. It has to get a full new countdown,
    // as one counted from the tap would be over already.
    EXPECT_TRUE(keep(kSunrise, timing)) << "editing a scene doesn't end it";
}

// A sleep reaches the remote as one step of 27000 ms. It has to count for a scene that was playing
// long before, but not for one that was noticed right before the step.
TEST_F(Remote, TheTimeThatTheTabletSleptDoesNotCountForWhatCameAfterIt) {
    device.With([](JsonDeviceState &state) { state.scenes[1].on = true; });
    Connect();
    for (const ButtonKey &key : {kSunrise, kFountain}) {
        ButtonCustom look = remote.scenes.Find(key)->look;
        look.timing = {true, false, true, false, 10000};
        remote.store.SetButton(look);
    }
    remote.scenes.ApplyCustom();
    device.Press(kFountain.zone, kFountain.id, true);
    Flush();
    Pass(1000);

    device.With([](JsonDeviceState &state) { state.scenes[1].name = "Pyro"; });
    device.Press(kSunrise.zone, kSunrise.id, true);  // somebody else did, a moment ago
    ASSERT_TRUE(Until([this] { return IsOn(kSunrise); }));
    // Fountain has 1000 ms behind it and passes its 10000 within this step. Sunrise was seen only
    // just before, and charging it with the 27000 would end it wrongly.
    remote.Advance(27000);
    remote.scenes.Tap(kNoon);
    ASSERT_TRUE(Until([&] {
        Pass(25);
        return remote.scenes.Find(kNoon)->look.name == "Pyro";
    }));
    remote.scenes.Tap(kNoon);  // meant for what was read there
    Pass(100);
    Flush(5);
    // Sunrise must still play: its countdown was not used up by the sleep, and neither of the two
    // taps on Noon has replaced it.
    EXPECT_EQ(device.State().Playing(0), kSunrise.id);
    EXPECT_EQ(device.State().Playing(1), 0) << "this one played all the time";
}

// What the user does before the remote has caught up shows at once but is held back until the list
// has been read again. It is sent if the show is still the same and dropped otherwise.
TEST_F(Remote, WhatIsDoneWhileTheTabletIsHeldUpWaitsAndIsNeverSentToAnotherShow) {
    for (const bool isSameShow : {true, false}) {
        // Both rounds use the same device, so everything the first one left there has to go.
        device.With([](JsonDeviceState &state) { state = {}; });
        Connect();
        remote.channels.Hold(1, 3, 100);
        Flush(2);
        ASSERT_TRUE(remote.channels.IsHeld(1, 3));
        device.With([=](JsonDeviceState &state) {
            state.channels.clear();  // somebody else has let it go
            // "Noon" is the name the scene has anyway. A single different name is enough to make
            // it another show.
            state.scenes[1].name = isSameShow ? "Noon" : "Pyro";
        });
        remote.scenes.Tap(kNoon);  // before the timer has its turn, or after it
        // One step of 3000 ms, not many small ones: that is how the remote notices that it was
        // held up.
        remote.Advance(3000);
        remote.zones.SetBlackOut(1, true);
        remote.channels.Hold(0, 8, 255);
        EXPECT_TRUE(IsOn(kNoon) && remote.channels.IsHeld(0, 8)) << "it shows at once";
        Flush();
        Flush(3);
        // From here on each pair of checks asks both sides, so that a dropped action is neither
        // carried out at the device nor left showing on the remote.
        EXPECT_EQ(device.State().Playing(0), isSameShow ? kNoon.id : 0);
        EXPECT_EQ(IsOn(kNoon), isSameShow);
        EXPECT_EQ(device.State().commands[1]["bo"].toBool(), isSameShow);
        EXPECT_EQ(remote.zones.Command(1).blackOut, isSameShow);
        EXPECT_EQ(device.State().channels[0].value(8), isSameShow ? 255 : 0);
        EXPECT_EQ(remote.channels.IsHeld(0, 8), isSameShow);
        // Held before the pause and let go by somebody else during it: this must not be taken
        // again, not even when the show is the same.
        EXPECT_FALSE(remote.channels.IsHeld(1, 3));
    }
}

// A command carries all flags of a zone together with its dimmer. A fader moved right after a
// sleep would therefore send the black-out known from before along with the 70, unless the current
// command is read first.
TEST_F(Remote, ADimmerThatIsMovedAfterASleepBringsNoOldBlackOutBack) {
    device.With([](JsonDeviceState &state) {
        state.commands[0] = {{"bo", true}, {"dim", 50}, {"speed", 50}, {"a", 0}};
    });
    Connect();
    ASSERT_TRUE(remote.zones.Command(0).blackOut);
    device.With([](JsonDeviceState &state) { state.commands[0]["bo"] = false; });  // somebody else, while it slept
    remote.Advance(27000);
    remote.zones.SetDimmer(0, 70);
    Flush();
    Flush(3);
    EXPECT_FALSE(device.State().commands[0]["bo"].toBool());
    EXPECT_FALSE(remote.zones.Command(0).blackOut);
}

// Without a link an action is refused and not kept, so nothing happens by surprise when the device
// comes back.
TEST_F(Remote, NothingThatWasDoneWithoutALinkHappensLater) {
    Connect();
    Silence(true);
    Pass(6100);
    ASSERT_TRUE(remote.session.IsOffline());
    // Messages from this index on are those that arrived after the link was lost.
    const size_t before = device.State().heard.size();
    remote.scenes.Tap(kSunrise);
    remote.zones.SetWhite(0, true);
    remote.channels.Hold(0, 8, 255);
    EXPECT_FALSE(remote.device.Reboot());
    EXPECT_FALSE(IsOn(kSunrise) || remote.zones.Command(0).white || remote.channels.IsHeld(0, 8)) << "and it shows";
    Silence(false);
    ASSERT_TRUE(Until([this] {
        Pass(25);
        return !remote.session.IsOffline();
    }));
    Flush(5);
    QSet<int> kinds;
    const auto heard = device.State().heard;
    for (size_t i = before; i < heard.size(); ++i) {
        kinds << heard[i].typ;
    }
    // The taps would have shown up as 8 for the scene, 11 for the command or 12 for the channel.
    // None of these may be among the kinds heard.
    EXPECT_EQ(kinds, QSet<int>({1, 6, 20}));
}

// Two ways to lose an action: the device misses it but answers again soon, or it stays silent. In
// both the remote has to return to what the device really does.
TEST_F(Remote, WhatGotLostOnTheWayIsTakenBack) {
    Connect();
    Flush();
    Silence(true);
    const auto act = [this] {
        remote.zones.SetBlackOut(0, true);
        remote.channels.Hold(0, 8, 255);
        // The button is named by a pointer to the member of SpTimeLine that it switches.
        remote.timeLine.Press(&SpTimeLine::play);
    };
    const auto shows = [this](bool isActing) {
        return remote.zones.Command(0).blackOut == isActing && remote.channels.IsHeld(0, 8) == isActing &&
               remote.timeLine.State().play == isActing;
    };
    act();
    Pass(600);
    // Ending the silence earlier could let the device hear the last of the three messages after
    // all.
    ASSERT_TRUE(Until([this] { return device.State().missed.contains(int(SpKind::TimeLine)); }));
    Silence(false);
    ASSERT_TRUE(shows(true));
    // The link has survived, so the correction must come from what the device reports and not from
    // a connection made anew.
    EXPECT_TRUE(Until([&] {
        Pass(25);
        return !remote.zones.Command(0).blackOut;
    }));
    EXPECT_FALSE(remote.session.IsOffline());

    Flush();
    Silence(true);
    act();
    Pass(2100);
    EXPECT_TRUE(shows(false)) << "nobody answers at all";
}

// A channel differs from other actions: if its message is lost, it is not taken back but sent
// again, as part of a Channels message.
TEST_F(Remote, ADeviceGetsALostChannelLater) {
    Connect();
    // Lets 12 times 500 ms pass, six seconds with traffic, and returns how many Channels messages
    // there have been so far. Two equal results in a row mean that the repeating has ended.
    const auto settle = [this] {
        for (int i = 0; i < 12; ++i) {
            Pass(500);
            Flush();
        }
        return Heard(SpKind::Channels).size();
    };
    for (const int level : {255, 0}) {  // taken, then let go
        settle();
        Silence(true);
        // The first round loses a hold and the second a release, so the device has to end up at
        // 255 and then at 0.
        level > 0 ? remote.channels.Hold(0, 8, level) : remote.channels.Release(0, 8, 255);
        Pass(100);
        ASSERT_TRUE(Until([this] { return device.State().missed.contains(int(SpKind::Channel)); }));
        Silence(false);
        const int sent = settle();
        EXPECT_EQ(device.State().channels[0].value(8), level);
        EXPECT_EQ(remote.channels.IsHeld(0, 8), level > 0);
        // Another six seconds must bring no further message, or the remote would go on repeating
        // what the device already has.
        EXPECT_EQ(settle(), sent) << "and not for ever";
    }
}

// Undoing a tap on the screen isn't enough. Its message must also leave the queue, or the scene
// would start long after the button has gone dark.
TEST_F(Remote, ATapThatWaitsTooLongIsWithdrawn) {
    Connect();
    // These stand in the queue before the tap and keep it from being sent within its 2000 ms.
    for (int i = 0; i < 200; ++i) {
        remote.session.Queue(SpKind::GetName);
    }
    remote.scenes.Tap(kSunrise);
    Pass(2000);
    EXPECT_FALSE(IsOn(kSunrise));
    Flush(20);
    EXPECT_TRUE(Heard(SpKind::Scene).isEmpty());
}

// Messages for the pages must not crowd out the pings that keep the link alive.
TEST_F(Remote, LeafingThroughThePagesKeepsTheLink) {
    Connect();
    for (int i = 0; i < 20; ++i) {
        remote.session.Send(SpKind::Tab, SpObject({SpMember("tab", i % 5)}));
        Pass(500);
        Flush();
        EXPECT_FALSE(remote.session.IsOffline()) << i;
    }
    // There are 20 rounds of 500 ms, so 24 pings are more than one for each page.
    EXPECT_GE(Heard(SpKind::Ping).size(), 24) << "without those of the test";
}

// Two things that happen when the hall opens late: the tablet joins the network after the search
// has begun, and the desk has no place left at first.
TEST_F(Remote, SearchesOnWithTheCardsOfTheMomentAndAsksAFullDeskAgain) {
    Silence(true);
    QString card = LoopbackAddress(7);
    // Captures card by reference, so assigning it later is like joining another network.
    // RefreshInterfaces is called by hand only this once; afterwards the search has to ask for the
    // cards itself.
    remote.discovery.listInterfaces = [&card] {
        NetworkInterface found;
        found.address = found.display = card;
        return QVector<NetworkInterface>{found};
    };
    remote.discovery.RefreshInterfaces();
    remote.discovery.Start();
    Pass(20000);
    EXPECT_FALSE(remote.session.CurrentPeer());

    const Desk desk(1);
    std::vector<std::unique_ptr<StandIn>> others;
    for (int i = 0; i < 10; ++i) {
        others.push_back(std::make_unique<StandIn>(LoopbackAddress(20 + i), kSpClientPort));
        others.back()->Send(R"({"typ":6})", desk.address, kSpServerPort);
    }
    ASSERT_TRUE(Until([&desk] { return desk.server.GetNbClients() == 10; }));
    int refusals = 0;
    QObject::connect(&remote.session, &CSession::refused, [&refusals] { refusals++; });
    card = LoopbackAddress(1);
    const auto passUntil = [this](auto condition) {
        return Until([&] {
            Pass(25);
            return condition();
        });
    };
    ASSERT_TRUE(passUntil([this] { return remote.session.IsRefused(); }));
    // The remote goes on asking during these seconds, but the user is told of the refusal only
    // once.
    Pass(4000);
    Flush();
    EXPECT_EQ(refusals, 1);
    EXPECT_TRUE(remote.session.IsOffline());
    // This client gives up its place, and the remote must take it without any action of the user.
    others[3]->Send(R"({"typ":3})", desk.address, kSpServerPort);
    EXPECT_TRUE(passUntil([this] { return !remote.session.IsOffline(); }));
}

// While a fader moves, its waiting value is replaced by the newer one. Messages that carry a
// press, a release or another zone must survive, and in their order.
TEST_F(Remote, AFaderDropsItsOwnOldValuesAndNothingElse) {
    Connect();
    Flush();  // the device has heard all of that
    remote.zones.SetBlackOut(0, true);
    remote.zones.Next(2);
    remote.channels.Release(0, 7, 100);
    // 41 values for each of three faders make 123 calls. What remains of them is one message for
    // each fader, with 40.
    for (int value = 0; value <= 40; ++value) {
        remote.zones.SetDimmer(1, value);
        remote.zones.SetDimmer(2, value);
        remote.channels.Try(0, 8, value);
    }
    const size_t before = device.State().heard.size();
    Flush(7);
    // Builds the exact text expected, with the flags that differ put in at the first place.
    const auto command = [](const char *flags, int dimmer, int zone) {
        return QString(
                   R"({"typ":11,"content":{%1,"prev":false,"white":false,"hold":false,"dim":%2,"speed":50,"a":%3}})")
            .arg(flags)
            .arg(dimmer)
            .arg(zone)
            .toUtf8();
    };
    EXPECT_EQ(
        Heard(SpKind::Command),
        QByteArrayList({command(R"("bo":true,"next":false)", 50, 0), command(R"("bo":false,"next":true)", 50, 2),
                        command(R"("bo":false,"next":false)", 40, 1), command(R"("bo":false,"next":false)", 40, 2)}));
    EXPECT_EQ(Heard(SpKind::Channel),
              QByteArrayList({R"({"typ":12,"content":{"chan":7,"univ":0,"level":0,"s":false}})",
                              R"({"typ":12,"content":{"chan":8,"univ":0,"level":40,"s":true}})"}));
    // Four commands and two channels are six of these; the rest leaves room for what the link
    // itself needs.
    EXPECT_LE(device.State().heard.size() - before, 11u);

    const int commands = Heard(SpKind::Command).size();
    // Dropping old values must not mean waiting for the fader to stop. While it moves from 0 to 99
    // within a second, at least every 50 ms on average a value has to arrive.
    for (int ms = 0; ms < 1000; ms += CRemote::kStepMs) {
        remote.zones.SetDimmer(0, ms / 10);
        Pass(CRemote::kStepMs);
    }
    Flush();
    EXPECT_GE(Heard(SpKind::Command).size() - commands, 20) << "in a second";
}

TEST_F(Remote, HoldsChannelsInMessagesOf32AndLetsThemGo) {
    device.With([](JsonDeviceState &state) { state.channels[3][511] = 9; });
    Connect();
    Flush();
    EXPECT_TRUE(remote.channels.IsMasterOn() && remote.channels.Level(3, 511) == 9);
    ChannelSelection selection;
    // 33 channels are one more than a message holds, so each change of the selection takes two: 32
    // and 1.
    for (size_t channel = 0; channel < 33; ++channel) {
        selection[1].set(channel);
    }
    remote.channels.SetLevels(selection, 77);
    Flush(2);
    EXPECT_EQ(device.State().channels[1].values(), QVector<int>(33, 77).toList());
    // Off and on again follow each other with nothing sent between, so the two messages flushed
    // below have to carry the final state.
    remote.channels.Switch(selection, false);
    EXPECT_FALSE(remote.channels.IsHeld(1, 0) || remote.channels.AreOn(selection, false));
    remote.channels.Switch(selection, true);
    EXPECT_TRUE(remote.channels.IsHeld(1, 0) && remote.channels.AreOn(selection, false));
    Flush(2);
    remote.channels.SetMaster(false);
    Flush(3);
    // Two for the levels, two for switching, and three for the master: two for universe 1 and one
    // for channel 511 of universe 3, which the remote didn't take itself.
    EXPECT_EQ(Heard(SpKind::Channels).size(), 7);
    EXPECT_TRUE(device.State().channels[1].isEmpty() && device.State().channels[3].isEmpty());
}

// A selection that needs several messages must not starve its last part: if each new level began
// again with the first message, the later lamps would stand still until the fader stops.
TEST_F(Remote, AllLampsFollowALargeFaderWhileItMoves) {
    Connect();
    Flush();
    ChannelSelection selection, first;
    // 40 channels take two messages and the one in universe 2 a third. The checks below therefore
    // look at one channel from each.
    for (size_t channel = 0; channel < 40; ++channel) {
        selection[0].set(channel);
    }
    selection[2].set(5);
    first[0].set(0);
    for (int level = 1; level <= 40; ++level) {
        remote.channels.SetLevels(selection, level);
        Pass(CRemote::kStepMs);
    }
    Flush();
    const auto held = device.State().channels;
    // The fader ends at 40, so 30 allows a lag of up to ten steps.
    EXPECT_GE(held[0].value(0), 30);
    EXPECT_GE(held[0].value(39), 30);
    EXPECT_GE(held[2].value(5), 30);

    // What another fader did last counts.
    remote.channels.SetLevels(selection, 100);
    remote.channels.Switch(first, false);
    remote.channels.SetLevels(selection, 200);
    Flush(6);
    // Channel 0 was let go between the two levels. If that were sent after the 200, the lamp would
    // stay dark.
    EXPECT_EQ(device.State().channels[0].value(0), 200);
}

// Switching a selection off keeps its levels, so that switching it on brings them back, even after
// a new connection.
TEST_F(Remote, FadersLetGoWhatTheyHoldAndTakeItAgainAsItWas) {
    Connect();
    ChannelSelection all, left;
    for (size_t channel = 0; channel < 10; ++channel) {
        all[0].set(channel);
        // Only the lower five. Letting these go leaves the upper five held, which makes a
        // selection with both kinds.
        left[0].set(channel, channel < 5);
    }
    remote.channels.SetLevels(all, 77);
    remote.channels.Switch(left, false);
    // One held channel is enough for a selection to count as on.
    EXPECT_TRUE(remote.channels.AreOn(all, true) && !remote.channels.AreOn(left, true));
    remote.channels.Switch(all, false);
    Flush(3);
    EXPECT_TRUE(device.State().channels[0].isEmpty());
    Connect();
    Flush();
    EXPECT_FALSE(remote.channels.AreOn(all, true));
    // 77 can only come from the remote, as the device holds nothing any more.
    remote.channels.Switch(all, true);
    Flush(1);
    EXPECT_EQ(device.State().channels[0].values(), QVector<int>(10, 77).toList());

    remote.channels.SetMaster(false);
    remote.channels.SetLevels({}, 5);
    remote.channels.Switch({}, true);
    // An empty selection must leave no trace: when the master returns, exactly the ten channels
    // from before it do too.
    remote.channels.SetMaster(true);
    Flush(3);
    EXPECT_EQ(device.State().channels[0].size(), 10) << "a fader without channels touches nothing";

    // After a gap nobody speaks of a universe in which nothing is held.
    remote.channels.Switch(all, false);
    Flush(1);
    device.With([](JsonDeviceState &state) { state.channels.clear(); });
    Silence(true);
    Pass(3000);
    ASSERT_TRUE(remote.session.IsOffline());
    Silence(false);
    ASSERT_TRUE(Until([&] {
        Pass(25);
        return !remote.session.IsOffline();
    }));
    Flush(1);
    EXPECT_FALSE(remote.channels.AreOn(all, true));
}

// A trial overrides a channel for a while without counting as held. Channel 3 is held at 50 before
// and channel 8 isn't, so the end has to restore the one and let go of the other.
TEST_F(Remote, ATriedChannelIsAsBeforeAfterwards) {
    Connect();
    remote.channels.Hold(0, 3, 50);
    for (const int channel : {3, 8}) {
        remote.channels.Try(0, channel, 200);
        // Three seconds of reports from the device. The 200 in them must not be taken for a hold
        // of the user, nor replace the 50 to go back to.
        for (int i = 0; i < 6; ++i) {
            Pass(500);
            Flush();  // the device tells what it holds
        }
        ASSERT_EQ(device.State().channels[0].value(channel), 200);
        EXPECT_EQ(remote.channels.IsHeld(0, channel), channel == 3);
        remote.channels.EndTrial();
        Flush(1);
    }
    EXPECT_EQ(device.State().channels[0], (QMap<int, int>{{3, 50}}));
}

// The trial is still active at the device when the link breaks, and both ways to finish it are
// tried without effect. Afterwards the remote has to show what is really there: channel 8 held at
// 200.
TEST_F(Remote, ATriedChannelThatCouldNotBeSetWithoutALinkShowsAsItIs) {
    for (const bool isOff : {true, false}) {
        Connect();
        remote.channels.Try(0, 8, 200);
        Flush(1);
        Silence(true);
        Pass(3000);
        ASSERT_TRUE(remote.session.IsOffline());
        isOff ? remote.channels.Release(0, 8, 200) : remote.channels.Hold(0, 8, 200);
        Silence(false);
        ASSERT_TRUE(Until([this] {
            Pass(25);
            return !remote.session.IsOffline();
        }));
        Flush(1);
        EXPECT_TRUE(remote.channels.IsMasterOn() && remote.channels.IsHeld(0, 8)) << isOff;
        EXPECT_EQ(remote.channels.Level(0, 8), 200);
        // With the link back the same call works, which also leaves the channel free for the
        // second round.
        remote.channels.Release(0, 8, 200);
        Flush(1);
        EXPECT_TRUE(device.State().channels[0].isEmpty());
    }
}

// Of eight presses five are sent. The first stop and pause find nothing running, and the play
// right after go brings no message of its own.
TEST_F(Remote, TheTimeLineTakesOnlyPressesThatMakeSense) {
    Connect();
    for (const auto button : {&SpTimeLine::stop, &SpTimeLine::pause, &SpTimeLine::go, &SpTimeLine::play,
                              &SpTimeLine::pause, &SpTimeLine::next, &SpTimeLine::stop, &SpTimeLine::play}) {
        remote.timeLine.Press(button);
    }
    Flush(8);
    QStringList sent;
    for (const QByteArray &text : Heard(SpKind::TimeLine)) {
        const QJsonObject content = ReadSpMessage(text).content;
        // QJsonObject gives its keys sorted, so the joined text is "next+pause+play" whatever was
        // pressed first. The flags that are false are taken out.
        QStringList flags = content.keys();
        flags.erase(std::remove_if(flags.begin(), flags.end(), [&](auto &key) { return !content[key].toBool(); }),
                    flags.end());
        sent << flags.join('+');
    }
    EXPECT_EQ(sent, QStringList({"go", "pause+play", "next+pause+play", "stop", "play"}));
}

// One late answer is no reason to go offline: the link survives 1400 ms of silence but not 3600.
TEST_F(Remote, ASilentDeviceIsOfflineUntilItAnswers) {
    Connect();
    Silence(true);
    Pass(1400);
    EXPECT_FALSE(remote.session.IsOffline());
    Pass(2200);
    // Asking again in vain must not make the state flicker, so it is checked after every second.
    for (int second = 0; second < 15; ++second) {
        Pass(1000);
        EXPECT_TRUE(remote.session.IsOffline()) << second;
    }
    // Pressed while the remote can't know of it, so being online again isn't enough: the list has
    // to be read anew.
    device.Press(0, kNoon.id, true);
    Silence(false);
    EXPECT_TRUE(Until([&] {
        Pass(200);
        return IsOn(kNoon) && !remote.session.IsOffline();
    }));
}

// Tap, name and reboot wait in the queue when the user changes to another device, and have to be
// thrown away with the old link.
TEST_F(Remote, WhatWaitsNeverReachesAnotherDevice) {
    JsonDeviceState other;
    other.serial = "13";
    CJsonDevice second(LoopbackAddress(3), {}, other);
    Connect();
    // Becomes the second peer, so index 1 chooses it. Nothing is flushed before that choice, or
    // the old device would get the messages.
    remote.discovery.OnAnswer({{"serial", "13"}}, LoopbackAddress(3), true);
    remote.scenes.Tap(kNoon);
    remote.device.SetName("Wrong");
    remote.device.Reboot();
    remote.discovery.Choose(1);
    Flush();
    Flush(5);
    EXPECT_TRUE(Until([&] { return Heard(SpKind::Leave).size() == 1; }));
    const JsonDeviceState state = second.State();
    EXPECT_TRUE(state.reboots == 0 && state.name == "Foyer" && state.Playing(0) == 0);
}

// Node settings replace those of the device as a whole, so they may go out only after its own have
// been read and while the address typed in is complete.
TEST_F(Remote, NodeSettingsGoOutOnlyWhenKnownAndWhole) {
    Connect();
    CDeviceSettings &settings = remote.device;
    EXPECT_FALSE(settings.SendNode());
    // A reboot needs no settings. As none are known yet, it goes out alone.
    EXPECT_TRUE(settings.Reboot());
    Flush(3);
    EXPECT_TRUE(Heard(SpKind::SetNode).isEmpty() && device.State().reboots == 1);

    // A half typed address. The settings arriving from the device have to leave it as it is, since
    // the user is still typing.
    settings.node.address = "10.0.0.";
    settings.AskNode();
    Flush();
    EXPECT_FALSE(settings.Reboot());
    settings.node.address += "99";
    // The edited settings go along with the reboot: SendNode isn't called again, yet the device
    // hears one SetNode message with 10.0.0.99.
    EXPECT_TRUE(settings.Reboot());
    EXPECT_FALSE(settings.SetClock({QDate(2019, 12, 31), QTime(1, 2)}));
    Flush(3);
    EXPECT_EQ(
        Heard(SpKind::SetNode),
        QByteArrayList{R"({"typ":30,"content":{"shortname":"Foyer","longname":"Foyer and garden","ip":"10.0.0.99",)"
                       R"("mask":"255.0.0.0","subnet":2,"universe":4,"universe2":5,"universe3":0,"universe4":0,)"
                       R"("config":3,"dhcp":false}})"});
    EXPECT_EQ(device.State().reboots, 2);
}

// Messages count only if they come from the peer, and those of the peer only if they are complete
// and within range.
TEST_F(Remote, ForeignAndBrokenDatagramsChangeNothing) {
    Connect();
    int refusals = 0;
    QObject::connect(&remote.session, &CSession::refused, [&] { refusals++; });
    // Would start Sunrise if it were accepted, so IsOn at the end tells whether any form of it got
    // through.
    const QByteArray start = R"({"typ":8,"content":{"id":1,"a":0,"s":true}})";
    StandIn stranger(LoopbackAddress(9), kSpDevicePort);
    for (const QByteArray &datagram : {start, QByteArray(R"({"typ":2})"), QByteArray(R"({"typ":7,"content":{}})"),
                                       QByteArray(R"({"typ":101,"content":{"ip":"127.0.0.9","port":8011}})"),
                                       QByteArray(R"({"typ":102,"content":{"ip":"127.0.0.9","serial":"1"}})")}) {
        stranger.Send(datagram, LoopbackAddress(1), kSpDeviceClientPort);
    }
    // Each beginning of the message, from empty to one byte short, alone and marked as a piece.
    // The full text is left out because from the device it would be right to obey it.
    for (int size = 0; size < start.size(); ++size) {
        device.Tell(start.left(size));
        device.Tell(start.left(size) + kSpPieceMark);
    }
    // Wrong types, missing content, negative or huge numbers and channel 512, one past the last
    // valid 511. The two large ones are nested too deeply and not UTF-8.
    for (const QByteArray &datagram : QByteArrayList{
             R"({"typ":7})", R"({"typ":8,"content":{"id":1,"a":2147483647,"s":true,"dim":1e99}})",
             R"({"typ":10,"content":{"a":5}})", R"({"typ":22,"content":[7,{"a":-1},[]]})",
             R"({"typ":12,"content":{"chan":0,"univ":4,"s":true}})", R"({"typ":13,"content":{"universe":-1}})",
             R"({"typ":13,"content":{"universe":3,"channels":[{"c":512,"s":true}]}})",
             R"({"typ":18,"content":{"scn":{"content":[{"id":-2147483648,"a":9}]},"trg":3}})",
             R"({"typ":32,"content":{"month":13}})", QByteArray(60000, '['), QByteArray(60000, '\xff')}) {
        device.Tell(datagram);
    }
    Flush();
    EXPECT_TRUE(remote.scenes.Tiles().size() == 7 && !IsOn(kSunrise) && !remote.channels.IsMasterOn());
    EXPECT_TRUE(refusals == 0 && remote.discovery.Peers().size() == 1 && Heard(SpKind::Scene).isEmpty());
}

// Desks all report the same serial, so only their address and history tell them apart. The own
// desk is followed through a restart and two changes, while the twin keeps answering and must not
// be chosen.
TEST_F(Remote, FollowsADeskToAnotherShowAndAnotherAddress) {
    auto desk = std::make_unique<Desk>(5);
    const Desk twin(6);
    Silence(true);
    remote.store.peerAddress = desk->address;
    remote.discovery.UpdateSingleIp();
    ASSERT_TRUE(Until([&] { return remote.discovery.Peers().size() == 1; }));
    remote.discovery.OnAnswer({{"serial", "10002"}}, twin.address, true);
    EXPECT_EQ(remote.discovery.Peers().size(), 2) << "desks share their serial";
    Pass(500);
    Flush();

    // The desk keeps its black-out when a scene starts, and lets several scenes play.
    desk->command.blackOut = desk->scenes[0].on = desk->scenes[1].on = true;
    desk->server.SendCommands();
    desk->server.SendList();
    Flush(1);
    EXPECT_TRUE(IsOn(kSunrise) && IsOn(kNoon) && remote.zones.Command(0).blackOut);

    desk.reset();
    Pass(7000);
    ASSERT_TRUE(remote.session.IsOffline());
    // Has no link and must leave nothing behind: after the restart the desk will have fired "Blue"
    // alone.
    remote.scenes.Tap(kSunrise);  // "Red"
    desk = std::make_unique<Desk>(5);
    desk->scenes[0].name = "Pyro";
    Flush();
    Flush(2);
    ASSERT_EQ(remote.scenes.Find(kSunrise)->look.name, "Pyro");
    remote.scenes.Tap(kNoon);
    Flush(2);
    EXPECT_EQ(desk->fired, QStringList("Blue"));
    desk->scenes = {{"White", 1}, {"Pyro", 2}, {"Blue", 3}};
    // Nobody calls SendList here, so the server has to notice the changed scenes itself.
    ASSERT_TRUE(Until([this] { return remote.scenes.Find(kNoon)->look.name == "Pyro"; }));
    for (int tap = 0; tap < 2; ++tap) {
        remote.scenes.Tap(kNoon);
        Flush(3);
        // The first tap comes right after the name has changed under the finger and is ignored, so
        // the count stays at 1. The second one was made on "Pyro" and makes it 2.
        EXPECT_EQ(desk->fired.size(), 1 + tap) << "at first \"Blue\" was read there";
    }

    // A copy, as the desk takes its own address with it.
    const QString before = desk->address;
    desk.reset();
    const auto passUntil = [this](auto condition) {
        return Until([&] {
            Pass(25);
            return condition();
        });
    };
    Pass(19000);
    ASSERT_TRUE(passUntil([this] { return remote.discovery.IsSearching(); }));
    remote.discovery.OnAnswer({{"serial", "10002"}}, twin.address, true);
    ASSERT_TRUE(passUntil([this] { return !remote.discovery.IsSearching(); }));
    EXPECT_EQ(remote.session.CurrentPeer()->address, before) << "not the other desk";
    // Answers as the twin while a search is on, again and again, so that the own desk has to be
    // preferred and not just be the first.
    const auto twinAnswers = [&] {
        if (remote.discovery.IsSearching()) {
            remote.discovery.OnAnswer({{"serial", "10002"}}, twin.address, true);
        }
    };
    desk = std::make_unique<Desk>(1);
    Pass(19000);
    ASSERT_TRUE(passUntil([&] {
        twinAnswers();
        return !remote.session.IsOffline();
    }));
    const QString moved = desk->address;
    EXPECT_EQ(remote.session.CurrentPeer()->address, moved);

    desk.reset();  // once more, before the new address is remembered
    // 1200 steps of 25 ms are 30 seconds, enough for several searches that find nobody but the
    // twin.
    for (int step = 0; step < 1200; ++step) {
        twinAnswers();
        Pass(25);
    }
    EXPECT_EQ(remote.session.CurrentPeer()->address, moved) << "still not the other desk";
}

// After a gap the remote asks for the held channels. If the question gets lost, no answer must not
// be read as nothing held.
TEST_F(Remote, HeldChannelsOfADeskStayOnWhenTheQuestionForThemIsLostAfterAGap) {
    Silence(true);
    Desk desk(5);
    desk.held = {{0, 8, 200, true}};
    remote.store.peerAddress = desk.address;
    remote.discovery.UpdateSingleIp();
    // Looks before it lets time pass, unlike the helpers of other tests. The question for the
    // channels thus still waits in the queue when the link is back, and can be withdrawn.
    const auto passUntilOnline = [this] {
        return Until([this] {
            const bool isOnline = !remote.session.IsOffline();
            isOnline ? void() : Pass(25);
            return isOnline;
        });
    };
    ASSERT_TRUE(passUntilOnline());
    Flush(1);
    ASSERT_TRUE(remote.channels.IsHeld(0, 8));
    // An ASSERT that fails in here leaves the lambda only, and the test goes on.
    const auto gap = [&] {
        desk.server.Close();
        Pass(4000);
        ASSERT_TRUE(remote.session.IsOffline());
        ASSERT_TRUE(desk.server.Open(desk.address));
        ASSERT_TRUE(passUntilOnline());
    };
    gap();
    remote.session.Withdraw(SpKind::HeldChannels);
    Flush(1);
    EXPECT_TRUE(remote.channels.IsMasterOn() && remote.channels.IsHeld(0, 8));
    // This time the question isn't withdrawn, so an empty answer arrives and does count.
    desk.held.clear();
    gap();
    Flush(1);
    EXPECT_FALSE(remote.channels.IsMasterOn()) << "let go meanwhile";
}

// Starts at 5, restarts there and then changes between two addresses. The address remembered last
// must not keep the remote from finding the desk at the one before.
TEST_F(Remote, ADeskThatMovesBackAndForthIsFoundEachTime) {
    Silence(true);
    auto desk = std::make_unique<Desk>(5);
    remote.store.peerAddress = desk->address;
    remote.discovery.UpdateSingleIp();
    for (const int host : {5, 1, 5, 1}) {
        // Has to come before make_unique: assigning alone would build the new desk while the old
        // one still has the address, which matters in the first round.
        desk.reset();
        desk = std::make_unique<Desk>(host);
        ASSERT_TRUE(Until([&] {
            Pass(25);
            return !remote.session.IsOffline() && remote.session.CurrentPeer()->address == desk->address;
        })) << host;
    }
}

// A desk that once filled in must not gain any right from it. When the own desk goes away again,
// the remote stays with that one although the other answers.
TEST_F(Remote, AnotherHallsDeskStandsInOnlyOnce) {
    Silence(true);
    auto desk = std::make_unique<Desk>(5);
    const QString address = desk->address;
    remote.store.peerAddress = address;
    remote.discovery.UpdateSingleIp();
    const auto plays = [this](const QString &where) {
        return Until([&] {
            Pass(25);
            return !remote.session.IsOffline() && remote.session.CurrentPeer()->address == where;
        });
    };
    ASSERT_TRUE(plays(address));
    desk.reset();
    Pass(19000);
    const Desk other(1);  // has started while the own one restarts
    ASSERT_TRUE(plays(other.address));
    desk = std::make_unique<Desk>(5);
    ASSERT_TRUE(plays(address));
    // Short steps with a little real time after each, so that datagrams over the sockets keep up
    // with the simulated time.
    const auto pass = [this](int ms) {
        for (; ms > 0; ms -= 25) {
            Pass(25);
            QTest::qWait(1);
        }
    };
    pass(6000);
    desk.reset();
    pass(30000);
    EXPECT_EQ(remote.session.CurrentPeer()->address, address) << "the other one is still there";
}

// A foreign desk that began after the link was made proves itself foreign, since the own one was
// running at the same time. Later it must not be taken as the moved own desk.
TEST_F(Remote, ADeskOfAnotherHallThatWasStartedAfterTheLinkIsNotTakenForTheOwnOne) {
    QVector<NetworkInterface> interfaces(2);
    interfaces[0].address = interfaces[0].display = LoopbackAddress(1);
    interfaces[1].address = interfaces[1].display = LoopbackAddress(7);
    remote.discovery.listInterfaces = [&interfaces] { return interfaces; };
    remote.discovery.RefreshInterfaces();
    Silence(true);
    auto desk = std::make_unique<Desk>(5);
    const QString address = desk->address;
    remote.store.peerAddress = address;
    remote.discovery.UpdateSingleIp();
    const auto pass = [this](int ms) {
        for (; ms > 0; ms -= 25) {
            Pass(25);
            QTest::qWait(1);
        }
    };
    // An empty text means offline, so one comparison checks both the link and its address.
    const auto played = [this] { return remote.session.IsOffline() ? "" : remote.session.CurrentPeer()->address; };
    // Whatever happened while the desk was away, it has to be played again within 12 seconds of
    // its return.
    const auto restart = [&](const auto &meanwhile) {
        desk.reset();
        meanwhile();
        desk = std::make_unique<Desk>(5);
        pass(12000);
        ASSERT_EQ(played(), address);
    };
    pass(3000);
    restart([&] { pass(25000); });  // all cards are searched
    Desk other(1);
    pass(12000);
    for (const bool hasDevice : {false, true}) {
        restart([&] {
            Silence(!hasDevice);
            other.server.Close();  // what it answers at first gets lost
            pass(25000);
            other.server.Open(other.address);
            pass(25000);
            // The foreign desk answers again by now, but a silent device leaves the remote without
            // a peer, and one that answers is preferred to that desk.
            EXPECT_EQ(played(), hasDevice ? LoopbackAddress(2) : "");
        });
    }
}

// Three cases in which an address has a past: a mapper answered from it, the desk itself was there
// earlier, or another desk stood in and then leaves.
TEST_F(Remote, ADeskIsFoundWhereAMapperHasBeenOrItselfAndBesideAnotherThatGoesHome) {
    Silence(true);
    auto desk = std::make_unique<Desk>(5);
    remote.store.peerAddress = desk->address;
    remote.discovery.UpdateSingleIp();
    const auto pass = [this](int ms) {
        for (; ms > 0; ms -= 25) {
            Pass(25);
            QTest::qWait(1);
        }
    };
    const auto answer = [this](const QString &serial, const QString &address) {
        remote.discovery.OnAnswer({{"serial", serial}}, address, true);
    };
    const auto played = [this] { return remote.session.IsOffline() ? "" : remote.session.CurrentPeer()->address; };
    const QString here = LoopbackAddress(1);
    const auto move = [&](int host) {
        desk.reset();
        desk = std::make_unique<Desk>(host);
    };
    pass(6000);
    // Makes the address known with the serial of a mapper, right before the desk moves there. What
    // was learnt about it must not shut out the desk.
    answer("10005", here);
    move(1);
    pass(30000);
    ASSERT_EQ(played(), here) << "the mapper's computer is the desk's now";

    move(6);
    pass(6000);
    answer("10002", desk->address);
    const QVector<Peer> &peers = remote.discovery.Peers();
    const auto isThere = [&](const Peer &peer) { return peer.address == desk->address; };
    // The order of the peers isn't fixed, so the index is found by address. The answer just given
    // makes sure that there is one to find.
    remote.discovery.Choose(int(std::find_if(peers.begin(), peers.end(), isThere) - peers.begin()));
    pass(3000);
    ASSERT_EQ(played(), desk->address);
    move(1);
    pass(30000);
    ASSERT_EQ(played(), here) << "where it was before the user chose it";

    desk.reset();
    auto other = std::make_unique<Desk>(7);
    for (int ms = 0; ms < 30000; ms += 100) {
        // The other desk answers only during a search, as it would in reality.
        remote.discovery.IsSearching() ? answer("10002", other->address) : void();
        pass(100);
    }
    ASSERT_EQ(played(), other->address);
    desk = std::make_unique<Desk>(1);
    // Both desks are there for 12 seconds, which lets the remote go back to its own one before the
    // other disappears.
    for (int ms = 0; ms < 12000; ms += 1000) {
        answer("10002", other->address);
        pass(1000);
    }
    other.reset();
    pass(30000);
    EXPECT_EQ(played(), here) << "the other one only stood in";
}

// After a sleep the remote must not wait as long as it does when a desk falls silent while it is
// awake.
TEST_F(Remote, ADeskThatMovedWhileTheTabletSleptIsFoundSoon) {
    Silence(true);
    auto desk = std::make_unique<Desk>(5);
    remote.store.peerAddress = desk->address;
    remote.discovery.UpdateSingleIp();
    int ms = 0;
    // Each call moves the clock by 25 ms and counts it, so ms is simulated time and doesn't depend
    // on the speed of the computer.
    const auto isOnline = [&] {
        Pass(25);
        ms += 25;
        return !remote.session.IsOffline();
    };
    ASSERT_TRUE(Until(isOnline));
    desk.reset();
    desk = std::make_unique<Desk>(1);
    remote.Advance(27000);
    ms = 0;
    // isOnline has to stand first: it is what lets time pass, and the peer is asked only once
    // there is a link.
    ASSERT_TRUE(Until([&] { return isOnline() && remote.session.CurrentPeer()->address == desk->address; }));
    EXPECT_LT(ms, 10000);
}

// The wanted serial is that of a desk. A device may fill in until it comes, while a mapper is
// listed but never played, neither before nor during that.
TEST_F(Remote, ADeviceStandsInForItsDeskAndNoMapperDoes) {
    remote.store.serial = "10002";
    remote.discovery.Start();
    remote.discovery.OnAnswer({{"serial", "10005"}}, LoopbackAddress(9), true);
    const auto passUntilItHas = [this](const QString &address) {
        return Until([&] {
            Pass(25);
            return !remote.session.IsOffline() && remote.session.CurrentPeer()->address == address;
        });
    };
    ASSERT_TRUE(passUntilItHas(LoopbackAddress(2)));
    EXPECT_TRUE(remote.scenes.Find(kFountain));
    // Standing in leaves the choice of the user as it is, which is why the desk is taken as soon
    // as it appears.
    EXPECT_EQ(remote.store.serial, "10002");
    remote.discovery.OnAnswer({{"serial", "10005"}}, LoopbackAddress(10), true);
    EXPECT_EQ(remote.session.CurrentPeer()->address, LoopbackAddress(2));
    const Desk desk(1);
    EXPECT_TRUE(passUntilItHas(desk.address));

    for (int i = 0; i < remote.discovery.Peers().size(); ++i) {
        if (remote.discovery.Peers()[i].IsDevice()) {
            remote.discovery.Choose(i);
        }
    }
    EXPECT_TRUE(remote.store.serial != "10002" && remote.store.standIn.isEmpty()) << "now it belongs to the device";
}

// The stored address stays that of the own desk while somebody else fills in, so the remote can
// return to it.
TEST_F(Remote, AnotherDeskStandsInUntilTheOwnOneAnswersAndADeviceWhenItHasGone) {
    const auto passUntilItHas = [this](const QString &address) {
        return Until([&] {
            Pass(25);
            return !remote.session.IsOffline() && remote.session.CurrentPeer()->address == address;
        });
    };
    Silence(true);
    remote.store.serial = "10002";
    remote.store.peerAddress = LoopbackAddress(5);
    auto stranger = std::make_unique<Desk>(1);  // in another hall
    remote.discovery.Start();
    ASSERT_TRUE(passUntilItHas(stranger->address));
    EXPECT_EQ(remote.store.peerAddress, LoopbackAddress(5));
    auto own = std::make_unique<Desk>(5);
    ASSERT_TRUE(passUntilItHas(own->address));
    EXPECT_TRUE(remote.store.standIn.isEmpty());

    own.reset();
    stranger.reset();
    Silence(false);
    EXPECT_TRUE(passUntilItHas(LoopbackAddress(2))) << "the device plays on";
    own = std::make_unique<Desk>(5);
    ASSERT_TRUE(passUntilItHas(own->address));

    // One that has moved while this program was off is remembered after some minutes.
    stranger = std::make_unique<Desk>(1);
    own.reset();
    // Nobody is at this address, as if the desk had moved while the program was off.
    remote.store.peerAddress = LoopbackAddress(6);
    remote.discovery.RefreshAllNi();
    ASSERT_TRUE(passUntilItHas(stranger->address));
    EXPECT_EQ(remote.store.peerAddress, LoopbackAddress(6));
    for (int second = 0; second < 301; ++second) {
        remote.discovery.Advance(1000);
    }
    EXPECT_EQ(remote.store.peerAddress, stranger->address);
}

// The stored address may still be the old one when the program ends, so the settings also have to
// tell where the desk was found last.
TEST_F(Remote, AfterARestartADeskThatHasJustMovedIsNotTakenForItsNeighbour) {
    Silence(true);
    remote.store.serial = "10002";
    remote.store.peerAddress = LoopbackAddress(5);
    // Gives the answers in the order of hosts, then half a second for the choice. Returns an empty
    // text if nobody was chosen.
    const auto finds = [](CRemote &one, const QStringList &hosts) {
        one.discovery.Start();
        for (const QString &host : hosts) {
            one.discovery.OnAnswer({{"serial", "10002"}}, host, true);
        }
        for (int ms = 0; ms < 500; ms += CRemote::kStepMs) {
            one.Advance(CRemote::kStepMs);
        }
        return one.session.CurrentPeer() ? one.session.CurrentPeer()->address : QString();
    };
    const QString moved = LoopbackAddress(6), neighbour = LoopbackAddress(7);
    ASSERT_EQ(finds(remote, {moved}), moved);
    const QTemporaryDir folder;
    const QString settings = folder.filePath("Sorvane.ini");
    EXPECT_TRUE(SaveSettings(remote.store, settings));

    CRemote restarted;
    LoadSettings(restarted.store, settings);
    EXPECT_EQ(restarted.store.peerAddress, LoopbackAddress(5)) << "which may only need longer";
    restarted.discovery.listInterfaces = remote.discovery.listInterfaces;
    restarted.discovery.RefreshInterfaces();
    // The neighbour answers first and loses. The second remote is new, so its preference can only
    // come from the settings file.
    EXPECT_EQ(finds(restarted, {neighbour, moved}), moved);
}

// The same rule as for desks, with a device as the wanted peer: a desk fills in, and the device
// takes over when it answers, even from a new address while the desk still runs.
TEST_F(Remote, AnybodyStandsInForAChosenDeviceUntilThatAnswers) {
    const auto passUntilItHas = [this](const QString &address) {
        return Until([&] {
            Pass(25);
            return !remote.session.IsOffline() && remote.session.CurrentPeer()->address == address;
        });
    };
    remote.store.serial = "12";
    Silence(true);
    auto desk = std::make_unique<Desk>(1);
    remote.discovery.Start();
    ASSERT_TRUE(passUntilItHas(desk->address));
    EXPECT_EQ(remote.store.serial, "12");
    Silence(false);
    ASSERT_TRUE(passUntilItHas(LoopbackAddress(2)));
    EXPECT_TRUE(remote.store.standIn.isEmpty());

    Silence(true);
    const CJsonDevice moved(LoopbackAddress(3), LoopbackAddress(1));
    EXPECT_TRUE(passUntilItHas(LoopbackAddress(3)));
}

// The relay introduces the two to each other. If punching works they talk directly, otherwise the
// relay passes everything on; the user must not notice which.
TEST_F(Remote, ReachesADeviceThroughTheRelayWithAndWithoutPunching) {
    for (const bool punchingFails : {false, true}) {
        RelayState state;
        state.accounts["crew"] = {"stage", {}, {"12"}};
        state.punchingFails = punchingFails;
        CRelay relay(LoopbackAddress(50), state);
        device.RegisterAt(LoopbackAddress(50));
        ASSERT_TRUE(Until([&] { return relay.State().heard.size() == 1; }));
        remote.store.lan = false;
        remote.store.internet = true;
        remote.store.relayAddress = LoopbackAddress(50);
        remote.store.account = {"crew", "stage", {}};
        int introductions = 0;
        // Both connections below are bound to this object and end with it after each round, before
        // the variables their lambdas refer to are gone.
        QObject listener;
        QObject::connect(&remote.links, &CLinks::received, &listener,
                         [&](const SpMessage &message) { introductions += message.kind == SpKind::RelayPeer; });

        remote.discovery.RefreshAllNi();
        ASSERT_TRUE(Until([&] { return remote.discovery.Peers().size() == 1; }));
        Pass(500);
        ASSERT_TRUE(Until([&] { return introductions == 1; }));
        // Failed punching takes longer, since it has to be tried before the remote asks for the
        // way through the relay.
        Pass(punchingFails ? 2000 : 1000);
        ASSERT_TRUE(Until([&] { return !remote.session.IsLoading(); }));
        EXPECT_EQ(remote.session.IsPunching(), !punchingFails);
        // The last login tells the relay by "hp" whether punching is still wanted: true in the
        // first round, false once it has failed.
        EXPECT_EQ(relay.State().heard.back().bytes,
                  QByteArray(R"({"typ":15,"content":{"login":"crew","pwd":"stage","serial":"12","hp":)") +
                      (punchingFails ? "false}}" : "true}}"));

        // A request on the account doesn't make the relay the peer.
        QString status;
        QObject::connect(&remote.account, &CRelayAccount::statusChanged, &listener, [&](auto &text) { status = text; });
        remote.account.Send(SpKind::CheckAccount, {});
        EXPECT_TRUE(Until([&] { return status == "Login Ok."; }));
        // Another scene in each round, because tapping Sunrise again would switch it off and its
        // id could also be left from the first round.
        const ButtonKey key = punchingFails ? kNoon : kSunrise;
        remote.scenes.Tap(key);
        Flush(2);
        EXPECT_EQ(device.State().Playing(0), key.id);
    }
    // The password belongs to the relay alone and may not appear in anything that reached the
    // device, in neither round.
    for (const auto &message : device.State().heard) {
        EXPECT_FALSE(message.bytes.contains("stage"));
    }
}

// The rows build on each other: "crew" is unknown until CreateAccount succeeds in the fifth, so a
// lost password fails before it and a wrong one is noticed after it.
TEST_F(Remote, AccountRequestsAreCheckedAndTheirRepliesWorded) {
    const CRelay relay(LoopbackAddress(50));
    const struct {
        SpKind request;
        Account account;
        const char *status;
    } cases[] = {
        {SpKind::CheckAccount, {"crew", "", ""}, "Invalid login or password."},
        {SpKind::PasswordLost, {"", "stage", ""}, "Invalid login or email."},
        {SpKind::CreateAccount, {"crew", "stage", "nowhere"}, "Invalid email."},
        {SpKind::PasswordLost, {"crew", "", ""}, "Invalid user login."},
        {SpKind::CreateAccount, {"crew", "stage", "a@b"}, "Email sent."},
        {SpKind::CheckAccount, {"crew", "wrong", ""}, "Invalid login or password."},
        {SpKind::AddSerial, {"crew", "stage", ""}, "Invalid serial number."},
        {SpKind::RemoveAccount, {"crew", "stage", ""}, "Email sent."},
    };
    QString status;
    QObject::connect(&remote.account, &CRelayAccount::statusChanged, [&](const QString &text) { status = text; });
    remote.store.relayAddress = LoopbackAddress(51);
    remote.store.account = {"crew", "stage", ""};
    remote.account.Send(SpKind::CheckAccount, {});
    // Nobody is at 51, so the request has to end by itself after about three seconds, with a
    // status that names the address.
    remote.account.Advance(3100);
    EXPECT_EQ(status, "Nobody answers at " + LoopbackAddress(51) + ".");
    remote.store.relayAddress = LoopbackAddress(50);
    for (const auto &row : cases) {
        remote.store.account = row.account;
        // A request that Check turns down is not sent, and the status then has to come from Check
        // itself.
        if (remote.account.Check(row.request)) {
            remote.account.Send(row.request, {});
        }
        // Relies on the status being emptied with each new request. Otherwise the text of the row
        // before would end the wait at once.
        EXPECT_TRUE(Until([&] { return !status.isEmpty(); }));
        EXPECT_EQ(status, row.status);
    }
}

// The cards are tried in order. Nobody is on the first, the device answers on the second, and that
// one is kept without going on to the third.
TEST_F(Remote, TheScanStopsAtTheFirstInterfaceWithAnAnswer) {
    QVector<NetworkInterface> interfaces(3);
    interfaces[0].address = LoopbackAddress(7);
    interfaces[1].address = LoopbackAddress(1);
    interfaces[2].address = LoopbackAddress(8);
    remote.store.internet = true;
    remote.discovery.listInterfaces = [&interfaces] { return interfaces; };
    remote.discovery.RefreshInterfaces();
    remote.discovery.Start();
    Pass(500);
    ASSERT_TRUE(Until([&] { return remote.discovery.Peers().size() == 1; }));
    Pass(500);
    EXPECT_TRUE(remote.session.IsDevice());
    EXPECT_EQ(remote.store.interfaceAddress, LoopbackAddress(1));
}

// An answer from somebody else doesn't end the scan: a mapper on the first card must not hide the
// desk on the second.
TEST_F(Remote, TheScanGoesOnUntilAWantedPeerHasAnswered) {
    QVector<NetworkInterface> interfaces(2);
    interfaces[0].address = interfaces[0].display = LoopbackAddress(7);
    interfaces[1].address = interfaces[1].display = LoopbackAddress(1);
    remote.discovery.listInterfaces = [&interfaces] { return interfaces; };
    remote.discovery.RefreshInterfaces();
    Silence(true);
    remote.store.serial = "10002";
    remote.discovery.Start();
    const Desk desk(1);
    EXPECT_TRUE(Until([&] {
        // An empty list during a search means that the scan is still at its first card, so the
        // mapper is noted as being there.
        if (remote.discovery.IsSearching() && remote.discovery.Peers().isEmpty()) {
            remote.discovery.OnAnswer({{"serial", "10005"}}, LoopbackAddress(9), true);  // a mapper on the first card
        }
        Pass(25);
        return !remote.session.IsOffline();
    }));
    EXPECT_EQ(remote.store.interfaceAddress, LoopbackAddress(1));
    ASSERT_EQ(remote.discovery.Peers().size(), 2);
    // The mapper answered first but is second in the list. Choosing it has to change the card as
    // well, since the peers are on different ones.
    remote.discovery.Choose(1);
    EXPECT_EQ(remote.store.interfaceAddress, LoopbackAddress(7)) << "where the mapper is";
}

TEST_F(Remote, NoDeviceStandsInFromWhereTheDeskWouldNotBeHeard) {
    QVector<NetworkInterface> interfaces(2);
    interfaces[0].address = interfaces[0].display = LoopbackAddress(7);
    interfaces[1].address = interfaces[1].display = LoopbackAddress(1);
    remote.discovery.listInterfaces = [&interfaces] { return interfaces; };
    remote.discovery.RefreshInterfaces();
    Silence(true);
    auto desk = std::make_unique<Desk>(1);
    remote.discovery.RefreshAllNi();
    const auto isOnline = [this] {
        Pass(25);
        return !remote.session.IsOffline();
    };
    ASSERT_TRUE(Until(isOnline));
    ASSERT_EQ(remote.store.interfaceAddress, LoopbackAddress(1));
    desk.reset();
    // 30 seconds in which only the device with serial 77 answers. The desk has to remain the
    // current peer though it is gone.
    for (int step = 0; step < 1200; ++step) {
        if (remote.discovery.IsSearching() && remote.discovery.Peers().isEmpty()) {
            remote.discovery.OnAnswer({{"serial", "77"}}, LoopbackAddress(9), true);  // on the first card
        }
        Pass(25);
    }
    EXPECT_EQ(remote.session.CurrentPeer()->serial, "10002");
    // The link comes back only if the remote still listens on the card of the desk.
    desk = std::make_unique<Desk>(1);
    EXPECT_TRUE(Until(isOnline));
}
