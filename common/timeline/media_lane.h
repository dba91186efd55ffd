#pragma once

#include <functional>

#include "common/media/players/media_clock.h"
#include "common/timeline/blocks.h"

/// A sound or video player, as a lane drives it. No call waits.
class LanePlayer {
public:
    virtual ~LanePlayer() = default;

    /// Opens the file in the background. True once Load needn't wait for it.
    virtual bool Prepare(const QString &file) = 0;
    virtual bool Load(const QString &file) = 0;
    virtual bool IsReady() const = 0;
    virtual void SetPosition(int ms) = 0;
    virtual void Play() = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;
};

/// Keeps one player in step with the music line or the video line: it is told where the time line is, and loads,
/// places, starts and stops whatever that takes. A file that is slow to open starts late, at the right place. The line
/// may be null, and then nothing plays; `limit` is the length of the time line. Times are milliseconds.
class CMediaLane {
public:
    explicit CMediaLane(LanePlayer &player) : player(player) {}

    /// With each step of a running time line.
    void Play(const CTimeLine *line, int ms, int limit, CMediaClock::Time now = CMediaClock::Now());
    /// Stands still at that time. False while the file isn't ready for it: call again.
    bool Hold(const CTimeLine *line, int ms, int limit);
    void Pause();
    /// Stops and lets go of its block. Call it before that is deleted.
    void Release();
    /// Opens what will play first from that time on.
    void Prepare(const CTimeLine *line, int ms);

    const CMediaTimeBlock *Block() const { return block; }

    std::function<void(const QString &file)> failed;  // the player refused it

private:
    enum class State { Opening, Refused, Stopped, Held, Running };

    void Choose(const CTimeLine *line, int ms, int limit);
    bool Open();
    bool HasDrifted(int place, CMediaClock::Time now);
    void Silence();

    LanePlayer &player;
    const CMediaTimeBlock *block = nullptr;
    QString file;  // that the block named when it was chosen
    State state = State::Opening;
    CMediaClock clock;  // where the player is in its file
    int pass = 0;       // through a file that loops
    int stepsApart = 0;
};
