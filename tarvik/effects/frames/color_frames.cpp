/*
 * Keeps the frames of a sequence one after the other in a single array, and limits how many there
 * can be.
 */
#include "tarvik/effects/frames/color_frames.h"

#include <algorithm>

bool CColorFrames::Allocate(qint64 frames, int cells, bool comeBack) {
    // The count stays in 64 bits, so doubling it can't wrap before it is compared with the limit.
    const qint64 wanted = std::max<qint64>(comeBack ? 2 * frames : frames, 0);
    overflow = wanted > kMaxFrames;
    Resize(overflow ? 1 : int(wanted), cells);
    return !overflow;
}

void CColorFrames::Resize(int frames, int newCells) {
    count = frames;
    cells = std::max(newCells, 0);
    colors.assign(size_t(count) * size_t(cells), {});
}

// With 80 frames of which 40 are drawn, frame 40 repeats 39 and frame 79 repeats 0.
void CColorFrames::Mirror(int first) {
    for (int frame = first; frame < count; ++frame) {
        std::copy_n((*this)[count - 1 - frame], cells, (*this)[frame]);
    }
}

void CColorFrames::Fill(int frame, Rgbw color) {
    std::fill_n((*this)[frame], cells, color);
}

void CColorFrames::Release() {
    std::vector<Rgbw>().swap(colors);  // clearing would keep the memory
    count = 0;
}
