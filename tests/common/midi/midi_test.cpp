/*
 * Checks how raw MIDI bytes become events, how time code is sent and read back, and how ports are
 * opened, lost and found again. FakeMidi takes the place of the system: it lists port names, keeps
 * the receivers of the inputs and records what was sent to each output. The managers share a
 * MidiPortChoices with their owner and write back to it what is wanted for each port. Input may
 * come in on another thread and is reported through signals, so tests process events before they
 * look. CEchoes is tested with times passed in by hand, without a clock.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>
#include <QThread>

#include "common/midi/echoes.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "tests/common/support/fake_midi.h"

namespace {

// Makes events comparable and failures readable. No event gives an empty text, so "nothing
// expected" compares like the rest.
QString Text(const std::optional<MidiEvent> &event) {
    return event ? QString("%1: %2 %3 %4 %5").arg(event->kind).arg(event->a).arg(event->b).arg(event->c).arg(event->d)
                 : QString();
}

}  // namespace

TEST(MidiDecoder, Messages) {
    // The lower half of the first byte is the channel: 0x93 is a note on channel 3. A wheel joins
    // two pieces of 7 bits, low one first, and counts from the middle: 0x00, 0x40 is 64 * 128 -
    // 8192 = 0. A note on with velocity 0 counts as its release. Messages that are too short, or
    // that start without a status byte, give nothing.
    const std::pair<Bytes, std::optional<MidiEvent>> cases[] = {
        {{0x93, 60, 100}, MidiEvent{MidiEvent::NoteOn, 3, 60, 100}},
        {{0x93, 60, 0}, MidiEvent{MidiEvent::NoteOff, 3, 60, 0}},
        {{0x80, 60, 5}, MidiEvent{MidiEvent::NoteOff, 0, 60, 5}},
        {{0xA1, 60, 5}, MidiEvent{MidiEvent::PolyKey, 1, 60, 5}},
        {{0xBF, 7, 127}, MidiEvent{MidiEvent::Control, 15, 7, 127}},
        {{0xC0, 9}, MidiEvent{MidiEvent::Program, 0, 9}},
        {{0xD0, 9}, MidiEvent{MidiEvent::ChannelKey, 0, 9}},
        {{0xE3, 0x00, 0x40}, MidiEvent{MidiEvent::Wheel, 3, 0}},
        {{0xE3, 0x7F, 0x7F}, MidiEvent{MidiEvent::Wheel, 3, 8191}},
        {{0xE3, 0x00, 0x00}, MidiEvent{MidiEvent::Wheel, 3, -8192}},
        {{}, {}},
        {{0x90}, {}},
        {{0x90, 60}, {}},
        {{0xC0}, {}},
        {{0xF1}, {}},
        {{0xFE}, {}},
        {{60, 100, 3}, {}},
    };
    for (const auto &[message, event] : cases) {
        // A new decoder for each case keeps one message from influencing the next.
        EXPECT_EQ(Text(MidiDecoder().Feed(message)), Text(event));
    }
}

TEST(MidiDecoder, ABeatIsEveryTwentyFourthClock) {
    MidiDecoder decoder;
    const auto clocks = [&decoder](int count) {
        QString beats;
        for (int i = 0; i < count; ++i) {
            beats += decoder.Feed({0xF8}) ? 'x' : '.';
        }
        return beats;
    };
    // The first clock is a beat and so is the 25th; five more leave the count in the middle of a
    // beat.
    EXPECT_EQ(clocks(30), "x" + QString(23, '.') + "x.....");
    // A start message sets the count back, so the very next clock is a beat. Without it the next
    // one would come with the 19th clock from here.
    decoder.Feed({0xFA});
    EXPECT_EQ(clocks(2), "x.");
}

namespace {

/// What arrives when the output manager runs for the frames of a time that starts at `ms`.
QStringList TimesOf(int rateCode, int rate, int ms, int frames) {
    FakeMidi midi;
    MidiPortChoices choices;
    CMidiOutManager output(choices, nullptr, midi);
    output.OpenDevices();
    output.SetTimeCodeRate(rateCode);
    for (int i = 0; i < frames; ++i) {
        // Rounds up, so that each time lies within its frame. At 24 frames per second frame 1
        // starts at 41.67 ms: 42 is in it, 41 would still be in frame 0.
        output.SendTimeCode(ms + (i * 1000 + rate - 1) / rate);
    }
    MidiDecoder decoder;
    QStringList times;
    for (const Bytes &message : midi.sent["Keys"]) {
        // Most messages carry just a piece of a time, and the decoder answers only once it knows a
        // whole one.
        if (const auto event = decoder.Feed(message)) {
            times << QString("%1:%2:%3.%4").arg(event->a).arg(event->b).arg(event->c).arg(event->d);
        }
    }
    return times;
}

}  // namespace

TEST(MidiTimeCode, IsCountedFromFrameToFrame) {
    // 3723000 ms are 1:02:03. A whole time takes eight pieces, which are spread over two frames,
    // so the first one known is frame 2 at 80 ms. After that each frame of 40 ms gives a time,
    // four out of six frames.
    EXPECT_EQ(TimesOf(1, 25, 3723000, 6), QStringList({"1:2:3.80", "1:2:3.120", "1:2:3.160", "1:2:3.200"}));
    EXPECT_EQ(TimesOf(0, 24, 0, 4), QStringList({"0:0:0.83", "0:0:0.125"}));
    // Over the end of a minute the time never steps back.
    EXPECT_EQ(TimesOf(2, 30, 59900, 8),
              QStringList({"0:0:59.966", "0:1:0.0", "0:1:0.33", "0:1:0.66", "0:1:0.100", "0:1:0.133"}));
}

TEST(MidiTimeCode, NothingBeforeAWholeTimeOrWithoutARate) {
    MidiDecoder decoder;
    // Starting at piece 4, the first run lacks the pieces 0 to 3, and the second stops one short
    // of complete. The number of the piece is in the upper half of the byte.
    for (const int piece : {4, 5, 6, 7, 0, 1, 2, 3, 4, 5, 6}) {
        EXPECT_FALSE(decoder.Feed({0xF1, (unsigned char)(piece << 4)})) << piece;
    }
    EXPECT_FALSE(decoder.Feed({0xF1, 0x7F}));  // no such rate
    EXPECT_FALSE(decoder.Feed({0xF1, 0x00}));
}

TEST(MidiInManager, OpensWhatTheUserWants) {
    FakeMidi midi;
    MidiPortChoices choices{{"Pads", "Gone"}, {false, true}};
    CMidiInManager manager(choices, nullptr, midi);
    EXPECT_TRUE(manager.OpenDevices());
    EXPECT_EQ(manager.GetNbDevices(), 3);
    EXPECT_TRUE(manager.IsDeviceOpen(0));
    EXPECT_FALSE(manager.IsDeviceOpen(1));
    EXPECT_FALSE(manager.IsDeviceOpen(2));
    EXPECT_EQ(manager.GetDeviceName(-1), "");
    // Ports not yet known are added behind the old choices: Keys was opened, Broken couldn't be.
    // Gone keeps its wish although no such port is there, and Pads stays closed as chosen.
    EXPECT_EQ(choices.names, QStringList({"Pads", "Gone", "Keys", "Broken"}));
    EXPECT_EQ(choices.open, QVector<bool>({false, true, true, false}));

    // Devices are numbered as the system lists them, choices as they were stored: device 2 is
    // Pads, the first choice, and device 0 is Keys, the third. Number 3 is past the last device
    // and changes nothing.
    manager.SetDeviceOpen(2, true);
    manager.SetDeviceOpen(0, false);
    manager.SetDeviceOpen(3, true);
    EXPECT_TRUE(manager.IsDeviceOpen(2));
    EXPECT_EQ(choices.open, QVector<bool>({true, true, false, false}));

    midi.complaint = "in use";
    QString error;
    manager.SetDeviceOpen(1, true);
    // The refresh reports the port that failed and still keeps the others open.
    EXPECT_FALSE(manager.RefreshDevices(&error));
    EXPECT_EQ(error, "in use");
    EXPECT_TRUE(manager.IsDeviceOpen(2)) << "one port's trouble isn't the others'";

    midi.complaint.clear();
    midi.error = "driver gone";
    EXPECT_FALSE(manager.RefreshDevices(&error));
    EXPECT_EQ(error, "driver gone");
    manager.SetDeviceOpen(0, true);
    EXPECT_FALSE(manager.IsDeviceOpen(0));
}

TEST(Echoes, AFastHandIsNoLoopAndASlowLoopIsNoHand) {
    const MidiEvent on{MidiEvent::Control, 0, 20, 127}, off{MidiEvent::Control, 0, 20, 0};
    CEchoes pad;
    // Expect notes what was sent, and Take tells whether something that arrived is that message
    // coming back. Here a release that was never sent arrives first, so this port is taken for a
    // hand, and even the matching press at 1030 is kept as real.
    pad.Expect(on, true, 1000);
    EXPECT_FALSE(pad.Take(off, 1010));
    EXPECT_FALSE(pad.Take(on, 1030)) << "a double tap is the first thing that is heard of it";
    EXPECT_FALSE(pad.Take(off, 1100));
    for (const qint64 lamp : {1200, 1300, 1400}) {
        pad.Expect(on, true, lamp);
        EXPECT_FALSE(pad.Take(off, lamp + 1));
        EXPECT_FALSE(pad.Take(on, lamp + 5)) << "the program was busy before it lit the lamp";
        pad.Expect(off, true, lamp + 6);
    }

    CEchoes loop;
    // What comes back first is exactly what was sent first, so the port is taken for a loop. Being
    // late doesn't matter here, 45 ms for the second message, but each one sent is used up by one
    // that returns.
    loop.Expect(on, true, 1000);
    loop.Expect(off, true, 1000);
    loop.Expect(on, true, 1900);  // a busy program, which hears of the first ones only now
    EXPECT_TRUE(loop.Take(on, 1002));
    EXPECT_TRUE(loop.Take(off, 1045)) << "many lamps changed at once";
    EXPECT_TRUE(loop.Take(on, 1940));
    EXPECT_FALSE(loop.Take(on, 1941)) << "each comes back once";
    // With false a message may come back but doesn't have to. These three never do, and they must
    // not stand in the way of the next one that does.
    loop.Expect(off, false, 2000);  // for a port that has just opened, which isn't the loop's
    loop.Expect(off, false, 2000);
    loop.Expect(off, false, 2000);
    loop.Expect(on, true, 3000);
    EXPECT_TRUE(loop.Take(on, 3002));

    pad.Expect(on, true, 2000);
    EXPECT_TRUE(pad.Take(on, 2001)) << "it has just been told to return all";
    // The same flag the other way round: a message that wasn't sure to return is still recognised
    // when it does.
    pad.Expect(on, false, 3000);
    EXPECT_TRUE(pad.Take(on, 3002)) << "the loop's output has just been opened";
}

TEST(MidiInManager, ReportsOnItsOwnersThread) {
    FakeMidi midi;
    MidiPortChoices choices;
    CMidiInManager manager(choices, nullptr, midi);
    manager.OpenDevices();
    QStringList heard;
    QObject::connect(&manager, &CMidiInManager::noteOn, [&](uchar channel, uchar note, uchar velocity) {
        EXPECT_EQ(QThread::currentThread(), manager.thread());
        heard << QString("%1 %2 %3").arg(channel).arg(note).arg(velocity);
    });
    // Calls the receivers from another thread, as a driver does. The list needs no lock, because
    // the signals are delivered on the manager's thread, where the test also reads it.
    std::unique_ptr<QThread> driver(QThread::create([&] {
        midi.receivers["Keys"]({0x91, 60, 100});
        midi.receivers["Pads"]({0x92, 61, 1});
    }));
    driver->start();
    driver->wait();
    // The owner's thread was blocked in wait(), so the signals can arrive only now that events are
    // processed.
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard.size() == 2; }));
    EXPECT_EQ(heard, QStringList({"1 60 100", "2 61 1"}));
}

TEST(MidiInManager, APulledPlugLetsGoOfWhatItHeldAndWorksWhenItReturns) {
    FakeMidi midi;
    // The numbers at the end change when a device is plugged in again, so the tests below bring
    // Keys back as 28:0 and expect it to be known as the same one.
    midi.names = QStringList{"Keys 20:0", "Pads 24:0"};
    MidiPortChoices choices{{"Pads 24:0"}, {false}};
    CMidiInManager manager(choices, nullptr, midi);
    QStringList heard;
    QObject::connect(&manager, &CMidiInManager::noteOn, [&](int, int note) { heard << QString("%1 on").arg(note); });
    QObject::connect(&manager, &CMidiInManager::noteOff, [&](int, int note) { heard << QString("%1 off").arg(note); });
    QObject::connect(&manager, &CMidiInManager::controlChange,
                     [&](int, int control, int value) { heard << QString("C%1 %2").arg(control).arg(value); });
    manager.OpenDevices();
    // Changes the list of ports, lets the manager notice and returns what was heard since the last
    // call. The list is emptied on the way, so each step is checked alone.
    const auto follow = [&](const QStringList &names) {
        midi.names = names;
        manager.FollowPlugs();
        QCoreApplication::processEvents();
        return std::exchange(heard, {}).join(", ");
    };

    const auto &keys = midi.receivers["Keys 20:0"];
    for (const Bytes &message : std::initializer_list<Bytes>{{0x90, 60, 100},  // held
                                                             {0x90, 62, 100},
                                                             {0x80, 62, 0},
                                                             {0xB0, 20, 127},  // a button, held
                                                             {0xB0, 7, 90},    // a fader, raised
                                                             {0xB0, 7, 127}}) {
        keys(message);
    }
    // When the port is lost, note 60 is released, but 62 already was. Control 20 went straight to
    // 127 like a button and is set back to 0. Control 7 passed 90 on its way, so it is a fader and
    // stays where it is.
    EXPECT_EQ(follow({}), "60 on, 62 on, 62 off, C20 127, C7 90, C7 127, 60 off, C20 0");
    EXPECT_TRUE(manager.HasFailed());
    EXPECT_EQ(manager.GetDeviceName(0), "Keys 20:0") << "the user sees what is missing";

    // Pads now comes first in the system's list, yet it keeps number 1 in the manager, and Keys
    // keeps 0 under its new name.
    EXPECT_EQ(follow({"Pads 24:0", "Keys 28:0"}), "");
    EXPECT_FALSE(manager.HasFailed());
    EXPECT_FALSE(manager.IsDeviceOpen(1)) << "which the user doesn't want";
    midi.receivers["Keys 28:0"]({0x90, 61, 1});
    // Pads is gone again, but it wasn't wanted, so that is no failure, and its entry still counts
    // among the two devices.
    EXPECT_EQ(follow({"Keys 28:0"}), "61 on");
    EXPECT_FALSE(manager.HasFailed());
    EXPECT_EQ(manager.GetNbDevices(), 2);
}

TEST(MidiOutManager, SendsToAllOpenPortsWithinTheLimits) {
    FakeMidi midi;
    MidiPortChoices choices;
    CMidiOutManager manager(choices, nullptr, midi);
    manager.OpenDevices();
    manager.SetDeviceOpen(1, false);
    manager.SendNote(2, 60, 0);
    // Values outside the range are moved to its edge: channel 16 becomes 15, control 300 becomes
    // 127 and -1 becomes 0. A note with velocity 0 goes out as it is, not as a note off.
    manager.SendControl(16, 300, -1);
    manager.SendProgram(0, 5);
    const std::vector<Bytes> expected = {{0x92, 60, 0}, {0xBF, 127, 0}, {0xC0, 5}};
    EXPECT_EQ(midi.sent["Keys"], expected);
    EXPECT_EQ(midi.sent["Pads"], expected);
    EXPECT_TRUE(midi.sent["Broken"].empty());
}

TEST(MidiOutManager, AControllerThatReturnsIsToldItsLamps) {
    FakeMidi midi;
    midi.names = QStringList{"Keys 20:0", "Pads 24:0"};
    MidiPortChoices choices;
    CMidiOutManager manager(choices, nullptr, midi);
    manager.OpenDevices();
    manager.SendNote(0, 60, 90);
    manager.SendNote(0, 61, 90);
    manager.SendControl(0, 7, 30);
    manager.SendProgram(0, 5);
    midi.names = QStringList{"Pads 24:0"};
    manager.FollowPlugs();
    // Both changes happen while Keys is away, so it can learn of them only when it returns.
    manager.SendNote(0, 60, 0);
    manager.KeepControl(0, 7, 100);
    midi.sent.clear();
    midi.names = QStringList{"Pads 24:0", "Keys 28:0"};
    manager.FollowPlugs();
    // The second call finds nothing new and must not send the lamps again.
    manager.FollowPlugs();
    // The latest value of each note and control is sent, also the 0 of a lamp that went out, as
    // the device may still show it lit. The program change isn't repeated.
    EXPECT_EQ(midi.sent["Keys 28:0"], std::vector<Bytes>({{0x90, 60, 0}, {0x90, 61, 90}, {0xB0, 7, 100}}));
    EXPECT_TRUE(midi.sent["Pads 24:0"].empty()) << "a note may start something there";
}

TEST(MidiOutManager, AnAnswerReachesNoOtherProgram) {
    // ALSA's own port, which passes what it gets on to whoever listens, so a message sent there
    // can reach other programs or come back.
    const QString loop = "Midi Through:Midi Through Port-0 14:0";
    FakeMidi midi;
    midi.names = QStringList{"Pads 24:0", loop};
    MidiPortChoices choices;
    CMidiOutManager manager(choices, nullptr, midi);
    manager.OpenDevices();
    // The last argument marks the note as an answer to input, which goes to controllers but not to
    // the loop. The next note is no answer and goes to both.
    manager.SendNote(0, 60, 90, true);
    manager.SendNote(0, 61, 90);
    EXPECT_EQ(midi.sent["Pads 24:0"], std::vector<Bytes>({{0x90, 60, 90}, {0x90, 61, 90}}));
    EXPECT_EQ(midi.sent[loop], std::vector<Bytes>({{0x90, 61, 90}}));

    midi.sent.clear();
    // A refresh tells the controller both lamps again, though one was lit by an answer, and leaves
    // the loop out altogether.
    manager.RefreshDevices();
    EXPECT_EQ(midi.sent["Pads 24:0"].size(), 2u);
    EXPECT_TRUE(midi.sent[loop].empty()) << "nothing was pressed just now";
}

TEST(SystemMidi, AMachineWithoutMidiIsNoError) {
    MidiPortChoices choices;
    QString error;
    // No fake is passed here, so the managers use the MIDI of the machine, which may have no ports
    // at all.
    CMidiInManager input(choices);
    EXPECT_TRUE(input.OpenDevices(&error)) << error.toStdString();
    CMidiOutManager output(choices);
    EXPECT_TRUE(output.OpenDevices(&error)) << error.toStdString();
    // Sending has to work with no port open, too.
    output.SendNote(0, 60, 1);
    EXPECT_EQ(SystemMidi().OpenOutput("none", nullptr), nullptr);
}
