/*
 * Lines decoded blocks up with the clock. Take compares the time at which the next sample would be
 * heard with the time it belongs to, then copies, skips, doubles or fills with silence. The format
 * given to Reset turns bytes into time, so it has to fit the blocks pushed after it.
 */
#include "common/media/players/sound_queue.h"

#include <algorithm>
#include <cmath>

/// From here on the difference would be noticed beside a picture or a light, so it is closed in one step.
constexpr double kJumpMs = 30;
/// From here on single samples are left out or doubled.
constexpr double kDriftMs = 10;

void CSoundQueue::Reset(const QAudioFormat &newFormat) {
    format = newFormat;
    blocks.clear();
    taken = 0;
    endMs = 0;
}

void CSoundQueue::Push(SoundBlock block) {
    endMs = block.startMs + format.durationForBytes(block.samples.size()) / 1000.0;
    blocks.push_back(std::move(block));
}

double CSoundQueue::WaitingMs() const {
    return blocks.empty() ? 0 : endMs - FrontMs();
}

// Needs a waiting block; the callers check for one first.
double CSoundQueue::FrontMs() const {
    return blocks.front().startMs + format.durationForBytes(taken) / 1000.0;
}

void CSoundQueue::Skip(int frames) {
    int bytes = frames * format.bytesPerFrame();
    while (bytes > 0 && !blocks.empty()) {
        const int step = std::min(bytes, blocks.front().samples.size() - taken);
        bytes -= step;
        taken += step;
        if (taken == blocks.front().samples.size()) {
            blocks.pop_front();
            taken = 0;
        }
    }
}

QByteArray CSoundQueue::Take(double dueMs, int bytes) {
    const int frameBytes = format.bytesPerFrame();
    const double framesPerMs = format.sampleRate() / 1000.0;
    // Whole frames only, or the channels would get out of step.
    bytes -= bytes % std::max(frameBytes, 1);
    QByteArray samples;
    while (!blocks.empty() && samples.size() < bytes) {
        const int room = bytes - samples.size();
        const double late = dueMs + format.durationForBytes(samples.size()) / 1000.0 - FrontMs();
        if (late > kJumpMs) {
            // At 48000 Hz, 50 ms late drops 2400 frames, across blocks if need be.
            Skip(int(std::ceil(late * framesPerMs)));
            continue;
        }
        if (late < -kJumpMs) {
            const int gap = std::min(room, int(std::ceil(-late * framesPerMs)) * frameBytes);
            // Unsigned samples rest at mid-range, so 0 would not be silence.
            samples.append(gap, format.sampleType() == QAudioFormat::UnSignedInt ? char(0x80) : char(0));
            continue;
        }
        // Drift is corrected only before anything is gathered, so by one frame a call at most.
        if (samples.isEmpty() && late > kDriftMs) {
            Skip(1);
            if (blocks.empty()) {
                break;
            }
        }
        const SoundBlock &front = blocks.front();
        if (samples.isEmpty() && late < -kDriftMs) {
            // The frame stays in the queue, so the next round hands it out again.
            samples.append(front.samples.constData() + taken, frameBytes);
            continue;
        }
        const int part = std::min(room, front.samples.size() - taken);
        samples.append(front.samples.constData() + taken, part);
        Skip(part / frameBytes);
    }
    return samples;
}
