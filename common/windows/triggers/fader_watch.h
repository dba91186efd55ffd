#pragma once

#include <vector>

/// Finds the fader that the user moves, and leaves alone the one that trembles beside it. The caller numbers the
/// faders.
class CFaderWatch {
public:
    explicit CFaderWatch(int count) : faders(size_t(count)) {}

    /// Whether the sender of this level is meant. The first one of all is believed at once, since nobody knows where it
    /// stood; so is one that repeats its level, since that is a button.
    bool IsMeant(int fader, int level);
    /// The one that is meant of a row of faders, counted within it; -1 for none.
    int FindMeant(int first, const unsigned char *row, int count);
    /// Where a row of faders stands, without any of them being meant.
    void Follow(int first, const unsigned char *row, int count);
    /// The user meant something else than a fader.
    void LetGo() { current = kNobody; }

private:
    struct Fader {
        int rest = -1;  // where it was when it was last meant, or first seen
        int last = -1;
    };
    static constexpr int kNobody = -1, kNobodyYet = -2;

    std::vector<Fader> faders;
    int current = kNobodyYet;
};
