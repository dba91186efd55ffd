// floor: tarvik_support
#include <algorithm>
#include <thread>

#include "bench/limits.h"
#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

// The real desk, started five times, as an Art-Net node and a remote control see it.

namespace {

using Clock = std::chrono::steady_clock;

// Starts the desk program afresh in each iteration, lets a remote control play a slow ramp and
// press a flash scene, and records the Art-Net frames that come out. PlayOnce does one such start
// and adds to the Figures that all the starts share. The ramp shows repeated or skipped frames and
// drift of the clock; the flash shows the time from a press to the light. The limits are checked
// once, after the last start.
constexpr int kStarts = 5, kPresses = 60;
constexpr int kRampChannel = 0, kPressChannel = 3;
constexpr int kRampMs = 2550;  // two and a half levels a tick

const bool hasNetwork = (TestNetwork::Enter(), true);  // before the first thread

double Ms(Clock::duration time) {
    return std::chrono::duration<double, std::milli>(time).count();
}

void FillShow(ShowBuilder &desk) {
    // An RGB fixture takes three channels, so this one has 0 to 2 and the next begins at 3. The
    // two scenes thus never touch each other's levels.
    CFixture &ramped = desk.AddFixture(GenericProfile::Rgb, 0, kRampChannel);
    CFixture &pressed = desk.AddFixture(GenericProfile::Rgb, 0, kPressChannel);
    CScene &ramp = desk.AddScene("Ramp");
    desk.AddStep(ramp, kRampMs, 0, {{ramped, {255, 0, 0}}});
    desk.AddStep(ramp, kRampMs, 0, {{ramped, {0, 0, 0}}});
    CScene &flash = desk.AddScene("Flash");
    desk.AddStep(flash, 0, 1000, {{pressed, {255, 0, 0}}});
}

struct Figures {
    int frames = 0, faulty = 0;
    double worstDriftMs = 0;
    std::vector<double> pressMs;

    void TakeRamp(const std::vector<CWire::Frame> &seen) {
        // Near its ends the ramp turns, and an equal level is no fault there. Between them a tick
        // moves the level by 2 or 3, and two ticks by 5: from 100 to 103 is right, 100 again is a
        // repeated frame and 105 a skipped one.
        constexpr int kTurn = 8, kMiddle = 128, kTwoTicks = 5;
        std::vector<Clock::time_point> falls;
        for (size_t i = 1; i < seen.size(); ++i) {
            const int before = seen[i - 1].Level(kRampChannel), now = seen[i].Level(kRampChannel);
            if (now > kTurn && now < 255 - kTurn) {
                frames++;
                faulty += now == before || std::abs(now - before) >= kTwoTicks;
            }
            // Only the way down counts, which gives one time for each round of the ramp.
            if (before > kMiddle && now <= kMiddle) {
                falls.push_back(seen[i].time);
            }
        }
        if (falls.size() < 3) {
            qFatal("The ramp doesn't play.");
        }
        // A round is up and down, 5100 ms. Three falls span two rounds and are due 10200 ms apart.
        const double dueMs = 2.0 * kRampMs * double(falls.size() - 1);
        worstDriftMs = std::max(worstDriftMs, std::abs(Ms(falls.back() - falls.front()) - dueMs));
    }
};

void PlayOnce(CDeskProgram &desk, Figures &figures) {
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    if (!wire.WaitForLevel(kRampChannel, 0)) {
        qFatal("The desk sends nothing.");
    }
    CRemote remote(desk.Address());
    std::this_thread::sleep_for(std::chrono::seconds(1));
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    wire.Record();

    std::vector<Clock::time_point> presses;
    for (int i = 0; i < kPresses; ++i) {
        // Eight ticks and the golden part of one: that spreads the presses evenly over the tick, and chance doesn't
        // move their median.
        std::this_thread::sleep_for(std::chrono::microseconds(215'451));
        // Taken before the message leaves, so the way from the remote control to the desk is part
        // of the figure.
        presses.push_back(Clock::now());
        remote.Say(i % 2 == 0 ? R"({"typ":8,"content":{"id":2,"a":0,"s":true}})"
                              : R"({"typ":8,"content":{"id":2,"a":0,"s":false}})");
    }
    const std::vector<CWire::Frame> seen = wire.Recorded();
    figures.TakeRamp(seen);
    // Only the even presses light the fixture; the odd ones put it out again, so that the next has
    // a dark channel to start from.
    for (size_t i = 0; i < presses.size(); i += 2) {
        const auto lit = std::find_if(seen.begin(), seen.end(), [&](const CWire::Frame &frame) {
            return frame.time > presses[i] && frame.Level(kPressChannel) > 0;
        });
        // A press that never shows counts as a full second instead of dropping out, which would
        // flatter the median.
        figures.pressMs.push_back(lit == seen.end() ? 1000 : Ms(lit->time - presses[i]));
    }
    // The next start needs the address and a desk that plays nothing yet.
    desk.Kill();
}

void TheDeskOnTheWire(benchmark::State &state) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = desk.Address();
    });
    desk.WriteShow("Evening.ol3", FillShow);
    Figures figures;
    for (auto _ : state) {
        PlayOnce(desk, figures);
    }
    std::sort(figures.pressMs.begin(), figures.pressMs.end());
    LimitFigure(state, "frames repeated or skipped of 100", 100.0 * figures.faulty / figures.frames, 1);
    // Five starts with 30 lighting presses each give 150 times, and the median is number 75 of the
    // sorted ones, counted from 0.
    LimitFigure(state, "median ms from a press to its packet", figures.pressMs[figures.pressMs.size() / 2], 18);
    LimitFigure(state, "ms gained or lost in 10 s", figures.worstDriftMs, 30);
}
BENCHMARK(TheDeskOnTheWire)->Iterations(kStarts);

}  // namespace
