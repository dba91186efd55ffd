#pragma once

#include <deque>

#include "common/media/files/sound_decoder.h"

/// Decoded sound that waits to be played. It hands out what is due at a time: where the device runs a little faster or
/// slower than the clock, single samples are left out or doubled, and what came much too late is skipped.
class CSoundQueue {
public:
    void Reset(const QAudioFormat &format);
    void Push(SoundBlock block);

    bool IsEmpty() const { return blocks.empty(); }
    double WaitingMs() const;
    /// Where the last pushed block ends
    double EndMs() const { return endMs; }

    /// At most that many bytes, the first of which is heard at the given time.
    QByteArray Take(double dueMs, int bytes);

private:
    double FrontMs() const;
    void Skip(int frames);

    QAudioFormat format;
    std::deque<SoundBlock> blocks;
    int taken = 0;  ///< bytes of the first block
    double endMs = 0;
};
