/*
 * Plays the mapper live, by key, mouse, MIDI pad, sACN and remote control, and judges it mostly by
 * the ArtNet frames that it sends. Each test writes a small project, starts the program with it,
 * and waits for levels of a few pixels. Where a fade matters, a `CWireRecord` collects frames on a
 * thread of its own while the test presses keys. It is started before the press, and ended before
 * its frames are read.
 */
#include <atomic>
#include <random>
#include <set>
#include <thread>

#include "common/profiles/channel_types.h"
#include "tests/grelmo/program/mapper_program.h"
#include "tests/standin/midi/controller.h"
#include "tests/tarvik/program/remote.h"

namespace {

/// The first column of the matrix: the red of a pixel in the band, if one below the band is dark. Else -1.
int RedInBand(const QByteArray &packet) {
    constexpr int kInBand = 3, kBelowBand = 30;
    const QByteArray levels = packet.mid(kArtNet.levelsAt);
    // With three channels a pixel, these are the levels 90 and 9. A scene on the whole matrix
    // lights pixel 30 too and gives -1, so it can't pass for one in the band. The cast keeps a
    // full 255 from reading as -1 where char is signed.
    return levels[3 * kBelowBand] == '\0' ? quint8(levels[3 * kInBand]) : -1;
}

bool BandShows(int red, int timeoutMs = 30000) {
    return Arrives(
        kArtNet, [red](const QByteArray &packet) { return RedInBand(packet) == red; }, timeoutMs);
}

bool FirstPixelIs(QRgb color) {
    return Arrives(kArtNet, [color](const QByteArray &packet) {
        // The colour's name without its "#" is the three bytes in wire order: green, "#00ff00",
        // becomes 00 ff 00.
        return packet.mid(kArtNet.levelsAt, 3) == QByteArray::fromHex(QColor(color).name().mid(1).toLatin1());
    });
}

struct LiveProgram : MapperProgram {
    void StartOnWire(const QString &project) {
        Configure([this](COptionsStore &options) {
            options.wizard = {false, false};
            // Filled by position, so this depends on the order of the fields.
            options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
            options.dmx.artNetOut.allUniverses = true;
        });
        mapper.Start({project + ".ol4"});
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - " + project), 0u);
    }

    void CloseDialog(const QString &title) {
        ASSERT_NE(mapper.WaitForWindow(title), 0u);
        mapper.Display().Key("Return");
        // Until the dialog is gone, it could take the next key for itself.
        ASSERT_TRUE(Until([&] { return !IsShown(title); }));
    }

    /// As another desk would.
    void SendSacn(quint8 firstLevel) {
        // The sender's id is 16 bytes of 1; `fromHex` skips the blanks in the hex text.
        QByteArray bytes = QByteArray::fromHex("0010 0000 4153432d45312e3137000000 726e 00000004") + QByteArray(16, 1);
        bytes += QByteArray::fromHex("7258 00000002") + QByteArray("Desk").leftJustified(64, 0);
        // In turn, among others: priority 64 hex, which is 100, sequence number 0 and universe 1.
        // The count 0201 hex is 513: the start code, which is the last 00, and 512 levels.
        bytes += QByteArray::fromHex("64 0000 01 00 0001  720b 02 a1 0000 0001 0201 00");
        // The first channel gets the level, and the rest of the universe is padded with zeros.
        bytes += QByteArray(1, char(firstLevel)).leftJustified(kUniverseChannels, 0);
        QUdpSocket().writeDatagram(bytes, QHostAddress(mapper.Address()), kSacn.port);
    }
};

/// Keeps every frame on the wire, for as long as it lives.
class CWireRecord {
public:
    CWireRecord() : listener([this] { Listen(); }) {}
    // A thread that is still joinable when destroyed would end the whole test program.
    ~CWireRecord() { End(); }

    // Can be called twice: after the first join the thread isn't joinable, so the destructor does
    // nothing more. Joining is also what makes `packets` readable, as no lock guards it.
    void End() {
        ended = true;
        if (listener.joinable()) {
            listener.join();
        }
    }
    /// After End.
    std::vector<QByteArray> packets;

private:
    void Listen() {
        Arrives(kArtNet, [this](const QByteArray &packet) {
            packets.push_back(packet);
            // Returning false keeps `Arrives` listening. The frame that comes after `ended` is set
            // is still kept, and is the last.
            return ended.load();
        });
    }

    // Set by the test's thread and read by the listener's, hence atomic.
    std::atomic<bool> ended{false};
    // Declared last, so that `packets` and `ended` exist before the thread starts to use them.
    std::thread listener;
};

}  // namespace

// Thirty presses at uneven intervals, each starting a fade to another of three colours. The wire
// must show neither a dark gap nor a jump, and end on the colour of the last press.
TEST_F(LiveProgram, AsInAClubTheNextSceneComesBeforeTheLastOneIsIn) {
    constexpr QRgb kColors[] = {qRgb(255, 0, 0), qRgb(0, 255, 0), qRgb(0, 0, 255)};
    WriteProject("Club.ol4", [&](CTestProject &club) {
        for (int i = 0; i < 3; ++i) {
            club.Scene(club.AddScene(QString::number(i), kColors[i]))
                .triggers.SetShortCut(QStringLiteral("F%1").arg(5 + i));
        }
    });
    StartOnWire("Club");
    mapper.Press("CTransitionsWnd/Fade 1");
    mapper.Display().Key("F5");
    ASSERT_TRUE(FirstPixelIs(kColors[0]));

    // A fixed seed gives the same presses and pauses in each run.
    std::mt19937 random(3);
    int last = 0;
    CWireRecord record;
    for (int press = 0; press < 30; ++press) {
        // Steps on by one or two of three: from 2 it goes to 0 or 1.
        last = (last + 1 + int(random() % 2)) % 3;  // never the same twice: that would switch it off
        mapper.Display().Key(QStringLiteral("F%1").arg(5 + last));
        // From 0 to 899 ms, so that a press can come while the fade before it is still on its way.
        QThread::msleep(random() % 900);
    }
    record.End();
    EXPECT_TRUE(FirstPixelIs(kColors[last]));
    // 765 is the brightest a pixel can be, so the first frame already replaces it.
    int darkest = 255 * 3, steepest = 0;
    for (size_t i = 0; i < record.packets.size(); ++i) {
        const auto light = [&record](size_t frame) {
            const QByteArray pixel = record.packets[frame].mid(kArtNet.levelsAt, 3);
            // The sum of the three colours. Halfway from red to green it is about 127 + 128, so a
            // clean crossfade stays near 255 throughout.
            return quint8(pixel[0]) + quint8(pixel[1]) + quint8(pixel[2]);
        };
        darkest = std::min(darkest, light(i));
        // The first frame has none before it to compare with.
        steepest = std::max(steepest, i > 0 ? std::abs(light(i) - light(i - 1)) : 0);
    }
    // Without frames the two checks below would pass: 765 is above 240, and 0 is below 10.
    EXPECT_GT(record.packets.size(), 100u);
    EXPECT_GT(darkest, 240) << "one colour takes over from another";
    EXPECT_LT(steepest, 10);
    EXPECT_EQ(mapper.Close(), 0);
}

// Red lies in the corner, green covers it on the whole wall, and a button fades blue in over the
// corner. A fade that let the lowest scene through would show as red in some frame.
TEST_F(LiveProgram, WhatLiesCoveredStaysDarkWhileAnotherSceneFadesInAtItsPlace) {
    WriteProject("Wall.ol4", [](CTestProject &wall) {
        CMatrixSelection &corner = wall.AddSelection({{0, 0, 5, 5}});
        wall.PlayOn(corner, wall.AddScene("Red", qRgb(255, 0, 0)));
        wall.PlayOn(wall.project.choices.WholeSelection(), wall.AddScene("Green", qRgb(0, 255, 0)));
        auto &button = *wall.project.content.triggerButtons.Append(std::make_unique<CTriggerButtonData>("Blue"));
        button.triggers.SetShortCut("F5");
        CTriggerEntry &entry = button.AddEntry(corner);
        entry.scene = &wall.Scene(wall.AddScene("Blue", qRgb(0, 0, 255)));
        entry.fadeIn = &wall.AddTransition(1000);
    });
    StartOnWire("Wall");
    // Green here means that red is covered before the recording begins.
    ASSERT_TRUE(FirstPixelIs(qRgb(0, 255, 0)));
    CWireRecord record;
    mapper.Display().Key("F5");
    EXPECT_TRUE(FirstPixelIs(qRgb(0, 0, 255)));
    record.End();
    // Different colours only, so a jump from green to blue would leave two of them, however many
    // frames were sent.
    std::set<QByteArray> colors;
    for (const QByteArray &packet : record.packets) {
        EXPECT_EQ(packet[kArtNet.levelsAt], '\0') << "red";
        colors.insert(packet.mid(kArtNet.levelsAt, 3));
    }
    EXPECT_GT(colors.size(), 5u) << "it fades";
    EXPECT_EQ(mapper.Close(), 0);
}

// The reverse of the test above: green fills the wall and red lies on a part of it. When blue
// fades in on the whole, the part must go from red to blue directly, while green beside it fades
// at the same pace.
TEST_F(LiveProgram, ASceneForTheWholeWallFadesInStraightOverAPartWhereAnotherPlays) {
    WriteProject("Part.ol4", [](CTestProject &wall) {
        CMatrixSelection &whole = wall.project.choices.WholeSelection();
        wall.PlayOn(whole, wall.AddScene("Green", qRgb(0, 255, 0)));
        wall.PlayOn(wall.AddSelection({{0, 0, 5, 5}}), wall.AddScene("Red", qRgb(255, 0, 0)));
        // The key plays its scene on the chosen selection, and blue is meant for the whole wall.
        wall.Choose(whole);
        wall.Scene(wall.AddScene("Blue", qRgb(0, 0, 255))).triggers.SetShortCut("F5");
    });
    StartOnWire("Part");
    mapper.Press("CTransitionsWnd/Fade 1");
    ASSERT_TRUE(FirstPixelIs(qRgb(255, 0, 0)));
    CWireRecord record;
    mapper.Display().Key("F5");
    EXPECT_TRUE(FirstPixelIs(qRgb(0, 0, 255)));
    record.End();
    int blue = 0, steps = 0;
    for (const QByteArray &packet : record.packets) {
        const auto level = [&packet](int pixel, int color) {
            return quint8(packet[kArtNet.levelsAt + 3 * pixel + color]);
        };
        constexpr int kPart = 0, kBeside = 30;
        // Has to come before `blue` is updated. Counts the frames in which blue has risen; a jump
        // would give 1.
        steps += level(kPart, 2) > blue;
        // The fade never turns back.
        EXPECT_GE(level(kPart, 2), blue);
        blue = level(kPart, 2);
        EXPECT_EQ(level(kPart, 1), 0) << "what lies below the part stays covered";
        // What blue gains, red loses: at blue 100, red has to lie between 153 and 157. The same
        // holds for green beside the part.
        EXPECT_NEAR(level(kPart, 0), 255 - blue, 2);
        EXPECT_NEAR(level(kBeside, 1), 255 - blue, 2);
    }
    EXPECT_GT(steps, 5) << "it fades";
    EXPECT_EQ(mapper.Close(), 0);
}

// Looks at one corner lamp while scenes are laid over it, beside it and under it, then lets a time
// line play on top of them all.
TEST_F(LiveProgram, EachLampShowsWhatLiesOnTopOfIt) {
    constexpr int kCircle = 1;
    WriteProject("Lamps.ol4", [](CTestProject &club) {
        using namespace ChannelType;
        ProjectContent &content = club.project.content;
        // The project comes with a matrix of its own, which would send other levels than these
        // lamps of four channels.
        club.project.editing.ClearMatrices();
        club.AddMatrix({5, 5}, 0, MakeProfile({{Dimmer}, {Red}, {Green}, {Blue}}));
        // A copy, so that giving it another shape below leaves the project's own selection whole.
        CMatrixSelection whole = club.project.choices.WholeSelection();
        club.Scene(0).triggers.SetShortCut("F5");  // "Blackout"
        const int red = club.AddScene("Red", Qt::red), blue = club.AddScene("Blue", Qt::blue);
        club.Scene(red).triggers.SetShortCut("F6");
        club.Scene(blue).triggers.SetShortCut("F7");
        const auto addButton = [&](const QString &key, const CMatrixSelection &where) {
            auto &button = *content.triggerButtons.Append(std::make_unique<CTriggerButtonData>(key));
            button.triggers.SetShortCut(key);
            button.AddEntry(where).scene = &club.Scene(red);
        };
        // A circle leaves out the corners, and with them the first lamp; the key F8 must not
        // change it.
        whole.shape = kCircle;
        addButton("F8", whole);
        addButton("F9", club.AddSelection({{4, 4, 1, 1}}));
        auto &blocks = content.timeLines.timeLines[0].tracks.emplace_back().blocks;
        for (const int scene : {red, blue}) {
            CTimeBlockRecord &block = blocks.emplace_back();
            // Red plays from 0 to 3000 and blue from 3000 to 6000, without a gap.
            block.start = scene == red ? 0 : 3000;
            block.length = 3000;
            block.scene = &club.Scene(scene);
            block.selection.CopyAreas(club.project.choices.WholeSelection());
        }
    });
    StartOnWire("Lamps");
    const auto firstLampIs = [](const char *levels) {
        return Arrives(kArtNet, [levels](const QByteArray &packet) {
            // Dimmer, red, green and blue of the first lamp.
            return packet.mid(kArtNet.levelsAt, 4) == QByteArray::fromHex(levels);
        });
    };
    // Black has its dimmer at full with the colours dark, as the blackout scene is playing. It
    // differs from four zeros, which mean that nothing plays.
    const QByteArray red("ffff0000"), blue("ff0000ff"), black("ff000000");
    const std::pair<const char *, QByteArray> presses[] = {
        {"F6", red},  {"F5", black}, {"F6", red},   // back from under the black
        {"F7", blue}, {"F8", blue},  {"F9", blue},  // the first lamp lies beside the circle
    };
    for (const auto &[key, levels] : presses) {
        mapper.Display().Key(key);
        EXPECT_TRUE(firstLampIs(levels)) << key;
        // Looked at twice, so that a state which is right for a moment only doesn't pass.
        QThread::msleep(200);
        EXPECT_TRUE(firstLampIs(levels)) << key;
    }
    // Both scenes of the time line have been looked at.
    mapper.Press("CDockScenesWnd/Release All");
    EXPECT_TRUE(firstLampIs("00000000"));
    mapper.Display().Key("F6");
    mapper.Display().Key("F7");
    // The time line's first block is red, so with blue on top before it starts, the red that
    // follows can only be its own.
    EXPECT_TRUE(firstLampIs(blue));
    mapper.Press("CDockTimeLineWnd/Play");
    EXPECT_TRUE(firstLampIs(red));
    EXPECT_TRUE(firstLampIs(blue));
    EXPECT_EQ(mapper.Close(), 0);
}

// Two scenes are each tied to a pad of the controller. `PlayWithPadsAndMouse` then plays them from
// both sides and compares with the wire.
TEST_F(LiveProgram, AScenePlaysAsThePadAndTheMouseSayLast) {
    WriteProject("Pads.ol4", [](CTestProject &pads) {
        for (const quint8 i : {0, 1}) {
            const int scene = pads.AddScene(i == 0 ? "First" : "Second", i == 0 ? Qt::red : Qt::green);
            pads.Scene(scene).triggers.midiIn = {0,     quint8(kFirstPad + i),   quint8(i == 0 ? 64 : 0), 127,
                                                 false, CMidiTrigger::Controller};
        }
    });
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
    });
    const CMidiController controller;
    const CWire wire;
    controller.Start(mapper, "Pads.ol4");
    // Frames are arriving and nothing is lit: playing can begin.
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    PlayWithPadsAndMouse(mapper, controller, wire, "CScenesWnd", 0, 255);
    EXPECT_EQ(mapper.Close(), 0);
}

// First a selection drawn with the mouse is lit and faded out. Then a button for it is made in the
// dialogs, saved, and after a restart fired by a key, a second start, sACN and the remote control.
TEST_F(LiveProgram, ASelectionFadesOutAndItsButtonIsFiredFromEverywhere) {
    WriteProject("Live.ol4", [](CTestProject &live) { live.AddScene("Red", Qt::red); });
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
        options.dmx.artNetOut.allUniverses = true;
        options.dmx.sacnIn = {true, false, 0, 0};
        options.remoteServer.startsWithProgram = true;
    });
    mapper.Start({"Live.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Live"), 0u);
    ASSERT_TRUE(BandShows(0));

    // From outside the matrix into its upper left part.
    mapper.Display().Drag(mapper.PointIn("CMatrixView", 0.26, 0.2), mapper.PointIn("CMatrixView", 0.37, 0.36));
    Press({"CDockSelectionsWnd/Add", "CScenesWnd/Red"});
    // Also proves that the scene plays on the drawn part alone, as `RedInBand` wants the pixel
    // below it dark.
    ASSERT_TRUE(BandShows(255));
    {
        CWireRecord record;  // first, as the fade may be over before a busy machine has told that the click was taken
        Press({"CTransitionsWnd/Fade 1", "CScenesWnd/Blackout"});
        EXPECT_TRUE(BandShows(0));
        record.End();
        std::set<int> steps;
        std::transform(record.packets.begin(), record.packets.end(), std::inserter(steps, steps.end()), RedInBand);
        // A sudden blackout would give two values, 255 and 0.
        EXPECT_GT(steps.size(), 3u) << "it fades";
    }

    AddAndEdit("CDockTriggersWnd");
    ASSERT_NE(mapper.WaitForWindow("^Trigger #1"), 0u);
    Press({"CScenesWnd/Red", "CSelectionsWnd/Selection #1", "CEditTriggerDlg/Triggers", "CTriggerDlg/DMX Level",
           "CTriggerDlg/Shortcuts"});
    mapper.Display().Key("F5");
    // The inner dialog was opened last, so it is closed first.
    CloseDialog("^Triggers");
    CloseDialog("^Trigger #1");
    mapper.WaitForWindow("^Grelmo - Live");
    // The next start loads the button from this file, which shows that its triggers are saved too.
    mapper.Display().Key("ctrl+s");
    ASSERT_EQ(mapper.Close(), 0);

    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Live"), 0u);
    ASSERT_TRUE(BandShows(0));
    CRemote remote(mapper.Address());
    remote.Say(R"({"typ":20})");
    const std::pair<const char *, std::function<void()>> sources[] = {
        {"key", [this] { mapper.Display().Key("F5"); }},
        {"second start", [this] { EXPECT_EQ(mapper.StartAgain({"-F5"}), 0); }},
        {"sACN", [this] { SendSacn(200); }},
        {"remote", [&remote] { remote.Say(R"({"typ":9,"content":{"id":1,"a":0,"s":true}})"); }},
    };
    for (const auto &[name, fire] : sources) {
        fire();
        ASSERT_TRUE(BandShows(255)) << name;
        ASSERT_TRUE(remote.Hears(R"({"typ":9,"content":{"id":1,"a":0,"s":false}})")) << "its flash has ended";
        mapper.Press("CDockScenesWnd/Release All");
        // Dark again before the next source, else its 255 could be what the one before has left.
        ASSERT_TRUE(BandShows(0));
    }
    remote.Say(R"({"typ":23,"content":{"play":true}})");
    remote.Say(R"({"typ":6})");
    // The text breaks off within the message, so what follows in the answer isn't compared.
    EXPECT_TRUE(remote.Hears(R"({"typ":23,"content":{"play":true,"pause":false)")) << "the time line plays";
    EXPECT_EQ(mapper.Close(), 0);
}
