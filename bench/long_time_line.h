/*
 * Measures how evenly a 25 ms timer keeps ticking while a long time line is zoomed, edited or
 * played. A derived class supplies the window's parts and its tick, and fills its time line with
 * Fill; HasWave reads the first block of the first line, so the filling has to come first. Run
 * turns an event loop of its own and notes the longest gap and the most work between two ticks,
 * and Measure sets both against their limits.
 */
#pragma once

#include <QEventLoop>
#include <QTimer>
#include <ctime>

#include "bench/limits.h"
#include "common/base/tick_clock.h"
#include "common/windows/timeline/time_line_parts.h"
#include "tests/common/support/media_files.h"

constexpr int kHourMs = 3600000, kTickMs = 25, kMostGapMs = 50;
constexpr int kLines = 10, kBlocksOnALine = 200, kScenes = 50, kMarkers = 100;
constexpr int kTicks = 200;

// Processor time of the calling thread alone: neither waiting nor the work of other threads
// counts.
inline double ThreadMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

inline QString AnHourOfMusic() {
    const QString minute = MakeMedia("minute.mp3", Clicks(60));
    // The minute is played once and repeated 59 times, which makes 60 minutes. Copying the stream
    // saves encoding it again.
    return MakeMedia("hour.mp3", {"-stream_loop", "59", "-i", minute, "-c", "copy"});
}

/// A window that fills a screen, with 2,000 blocks over an hour of music, and a tick beside it. Each program makes its
/// own window, and fills it with Fill.
class CLongTimeLine {
public:
    virtual ~CLongTimeLine() = default;

    virtual TimeLineParts &Parts() = 0;
    bool HasWave() { return Parts().library.Wave(Parts().editor.Lines()[0]->blocks[0]->AsMedia()->media); }

    /// Does the work after each tick. What it makes the window paint counts too.
    template <class Work, class GoesOn>
    void Run(Work work, GoesOn goesOn) {
        QEventLoop loop;
        QTimer timer;
        CTickClock clock;
        int tick = 0;
        double worked = ThreadMs();
        // Each run starts both figures anew, so the gaps seen in WaitForWave don't reach Measure.
        longestGap = mostWork = 0;
        // Qt's default timer is a coarse one that may be off by 5 percent, which would blur the
        // gaps.
        timer.setTimerType(Qt::PreciseTimer);
        timer.start(kTickMs);
        QObject::connect(&timer, &QTimer::timeout, [&] {
            const int elapsedMs = clock.TakeMs();
            longestGap = std::max(longestGap, elapsedMs);
            // Taken before this tick's own work, so it covers the previous tick, the work after it
            // and whatever the event loop painted since.
            mostWork = std::max(mostWork, ThreadMs() - worked);
            worked = ThreadMs();
            Tick(elapsedMs);
            // The number grows only when work is done, so `goesOn` sees how many ticks have had
            // theirs.
            goesOn(tick) ? work(tick++) : loop.quit();
        });
        loop.exec();
    }

    template <class Work>
    void Measure(benchmark::State &state, Work work) {
        for (auto _ : state) {
            // Goes on past 200 ticks until the wave is there, so that the time in which it is
            // still being made is measured too.
            Run(work, [this](int tick) { return tick < kTicks || !HasWave(); });
        }
        LimitFigure(state, "ms between two ticks", longestGap, kMostGapMs);
        LimitFigure(state, "ms of work between them", mostWork, kTickMs);
    }

    void MeasureZooming(benchmark::State &state) {
        // Goes from 100 down to 0 at tick 100 and up again, to 99 at tick 199.
        Measure(state, [this](int tick) { Parts().scale.SetZoom(std::abs(tick - kTicks / 2)); });
    }

    void MeasureUndo(benchmark::State &state) {
        Measure(state, [this](int tick) {
            // Commits at tick 0, undoes at tick 1, redoes at tick 2, and begins again.
            constexpr void (CLineEditor::*kSteps[])() = {&CLineEditor::Commit, &CLineEditor::Undo, &CLineEditor::Redo};
            (Parts().editor.*kSteps[tick % 3])();
        });
    }

    void MeasurePlaying(benchmark::State &state) {
        Measure(state, [this](int tick) {
            if (tick % 20 == 0) {
                // Jumps 18,000 ms for each tick passed: tick 20 goes to 6 minutes, tick 40 to 12.
                // The ticks between leave the position alone.
                Parts().transport.SetPosition(kHourMs / kTicks * tick);
            }
        });
    }

protected:
    virtual void Tick(int elapsedMs) = 0;

    void WaitForWave() {
        Run([](int) {}, [this](int) { return !HasWave(); });
    }

    /// `complete(block, number)` says what a block with its times plays.
    template <class Record, class Complete>
    static void Fill(TimeLineData<Record> &timeLine, Complete complete) {
        timeLine.length = kHourMs;
        timeLine.tracks.resize(1 + kLines);
        timeLine.tracks[0] = {"Music", kSoundTrack, 1, true, true, {Record()}};
        timeLine.tracks[0].blocks[0].start = 0;
        timeLine.tracks[0].blocks[0].media.file = AnHourOfMusic();
        for (int i = 0; i < kLines * kBlocksOnALine; ++i) {
            Record &block = timeLine.tracks[size_t(1 + i % kLines)].blocks.emplace_back();
            // Blocks are dealt out to the lines in turn, each 1800 ms after the last. A line gets
            // every tenth, so its blocks start 18,000 ms apart and, at 13,500 ms each, leave gaps
            // of 4500.
            block.start = i * (kHourMs / kLines / kBlocksOnALine);
            block.length = kHourMs / kBlocksOnALine * 3 / 4;
            complete(block, i);
        }
        for (int i = 0; i < kMarkers; ++i) {
            timeLine.markers.emplace_back().time = i * (kHourMs / kMarkers);
        }
    }

private:
    int longestGap = 0;
    double mostWork = 0;
};
