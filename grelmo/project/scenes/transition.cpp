/*
 * Moves a transition's time between 0 and its duration, by ticks or by hand, and derives the
 * progress from it. Advance does nothing while the transition is stopped, so Start or SetTiming
 * has to follow a pause or an end before it runs again. When it stops at an end it also turns
 * round, and SetPosition then measures from that end.
 */
#include "grelmo/project/scenes/transition.h"

#include <algorithm>

namespace {

constexpr int kIconsPerFamily = 8;

struct Family {
    int kinds;
    int firstKindWithNumber;
};
// In the order of TransitionFamily, whose value is the index. Fade has {4, 2}: of its kinds 0 to
// 3, those from 2 on use the number. Two equal values, as for Move, mean that no kind does.
constexpr Family kFamilies[] = {{4, 2}, {8, 8}, {8, 8}, {4, 4}, {4, 0}, {4, 2}};

}  // namespace

CTransition::CTransition(const QString &name, TransitionFamily newFamily, int newKind) : name(name) {
    family = newFamily;
    kind = newKind;
    triggers.Init(false, true, true, true);
}

CTransition CTransition::Duplicate() const {
    CTransition copy = *this;
    copy.button = {};
    copy.time = 0;
    copy.stopped = copy.ended = false;
    return copy;
}

void CTransition::Start(bool runForward, bool paused) {
    ended = false;
    forward = runForward;
    stopped = paused;
}

void CTransition::SetPosition(int ms) {
    // Going backwards with a duration of 2000, a position of 500 is the time 1500.
    time = forward ? ms : duration - ms;
    stopped = true;
}

void CTransition::SetProgress(int percent) {
    if (duration <= 0 || percent != GetProgress()) {  // a hand that only holds it has brought it nowhere
        // Rounded up because GetProgress rounds down: 33 percent of 150 ms is 49.5 and becomes 50,
        // which reads as 33 again, while 49 would read as 32.
        time = int((qint64(std::clamp(percent, 0, 100)) * duration + 99) / 100);  // GetProgress gives the same percent
        ended = time <= 0 || time >= duration;
    }
    // Sets the flag but doesn't clear it: one that was stopped stays so at an end too.
    stopped |= !ended;
}

int CTransition::GetProgress() const {
    return duration > 0 ? int(qint64(time) * 100 / duration) : 0;
}

void CTransition::SetTiming(int newTime, int newDuration, bool paused) {
    time = newTime;
    duration = newDuration;
    Start(true, paused);
}

void CTransition::Advance(int elapsedMs, bool stopAtEnd) {
    if (stopped) {
        return;
    }
    const int end = forward ? duration : 0;
    // The end is kept until the next tick. Forwards at 2000 of 2000, this call goes to 0 and then
    // adds the elapsed time.
    if (!stopAtEnd && time == end) {
        time = duration - end;
    }
    // In 64 bits, so that a long step can't overflow before it is cut off at the end: 1990 plus 20
    // becomes 2000.
    const qint64 next = qint64(time) + (forward ? elapsedMs : -elapsedMs);
    const bool atEnd = forward ? next >= end : next <= end;
    time = atEnd ? end : int(next);
    ended = atEnd && stopAtEnd;
    if (ended) {
        forward = !forward;
        stopped = true;
    }
}

float CTransition::Progress() const {
    return duration > 0 ? std::clamp(float(time) / float(duration), 0.f, 1.f) : 1.f;
}

bool CTransition::UsesNumber() const {
    return kind >= kFamilies[int(family)].firstKindWithNumber;
}

int CTransition::IconNumber() const {
    // Each family takes up 8 numbers, even one with 4 kinds: Rotate, kind 1, is 3 * 8 + 1 = 25.
    return int(family) * kIconsPerFamily + kind;
}

int KindCount(TransitionFamily family) {
    return kFamilies[int(family)].kinds;
}

std::vector<CTransition> DefaultTransitions() {
    using F = TransitionFamily;
    return {CTransition("Fade 1", F::Fade, 0),         CTransition("Fade 2", F::Fade, 1),
            CTransition("Move Left", F::Move, 0),      CTransition("Move Right", F::Move, 1),
            CTransition("Move Up", F::Move, 2),        CTransition("Move Down", F::Move, 3),
            CTransition("Scale Up", F::Scale, 0),      CTransition("Scale Down", F::Scale, 1),
            CTransition("Scale Left", F::Scale, 4),    CTransition("Scale Right", F::Scale, 5),
            CTransition("Rotate Right", F::Rotate, 0), CTransition("Rotate Left", F::Rotate, 1),
            CTransition("Horz Lines", F::Lines, 0),    CTransition("Vert Lines", F::Lines, 1),
            CTransition("Checkerboard", F::Lines, 2)};
}
