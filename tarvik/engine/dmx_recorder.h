#pragma once

#include <atomic>
#include <mutex>
#include <vector>

#include "common/dmx/universe_bank.h"
#include "tarvik/model/forward.h"

/// One recorded change of DMX input.
struct RecordedStep {
    int universe = 0;
    int timeMs = 0;  // since the change before; at least 40
    int holdMs = 0;  // how long the input then stayed as it was
    Levels levels{};
    bool fadesIn = false;  // the input as it was at first: the scene always fades to it
};

/// What is to be recorded, and when to stop.
struct RecordPlan {
    struct Range {
        int universe = 0, first = 0, last = kUniverseChannels - 1;
    };
    std::vector<Range> ranges;
    int resolutionMs = 40;
    bool waitForChange = false;
    int stopAfterMs = 0;     // 0 for never
    int stopAfterSteps = 0;  // 0 for never
};

/// Turns changing DMX input into steps. The DMX thread examines the input in each of its passes; the GUI thread starts
/// and stops, and takes the steps whenever it has time.
class CDmxRecorder {
public:
    explicit CDmxRecorder(UniverseBank &input);

    void Start(const RecordPlan &plan);
    void Stop() { recording = false; }
    bool IsRecording() const { return recording; }
    int RecordedMs() const { return totalMs; }
    /// The steps since the last call. The first ones have all universes as they are when the recording starts.
    std::vector<RecordedStep> TakeSteps();

    /// On the DMX thread.
    void Pass(int elapsedMs);

private:
    void AddFirstSteps();
    bool AddChange(const RecordPlan::Range &range, Levels &last, int stepMs);
    void AddStep(int universe, int stepMs, const Levels &levels);

    UniverseBank &input;
    std::atomic<bool> recording{false};
    std::atomic<int> totalMs{0};

    std::mutex lock;  // for all that follows
    RecordPlan plan;
    std::vector<Levels> lastLevels;  // by range
    std::vector<RecordedStep> steps;
    int gatheredMs = 0, stepCount = 0;
    bool stepOpen = false;
};
