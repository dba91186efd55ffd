/*
 * Runs a frame clock over the frames of an effect runtime and writes the resulting colours into
 * the show. A step first moves `frame`, `nextFrame` and `offset` on in Advance, then mixes the two
 * frames for each cell in GetColor. Until Start is called, and after Reset, steps do nothing. The
 * matrix version shares the clock and differs in which cells it writes.
 */
#include "tarvik/effects/effect_manager.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"

CTrichroEffectManager::CTrichroEffectManager(CEffectRuntime &runtime) : runtime(runtime) {}

bool CTrichroEffectManager::Advance(int ms) {
    const int count = runtime.FrameCount();
    if (!started || count <= 0) {
        return false;
    }
    offset += ms;
    // Time beyond the frame is dropped: with 40 ms frames, an offset of 30 and a step of 25 give
    // the next frame at offset 0, not 15.
    if (offset >= frameTime) {
        offset = 0;
        ++frame;
    }
    frame %= count;  // the effect may have fewer frames than before
    // The last frame leads back into the first; a single frame is its own successor.
    nextFrame = (frame + 1) % count;
    return true;
}

void CTrichroEffectManager::Step(bool write, int ms) {
    // Advance is asked first, so the clock also runs on when nothing is to be written.
    if (!Advance(ms) || !write) {
        return;
    }
    for (const ColorCell &cell : runtime.ColorCells()) {
        WriteCell(cell);
    }
}

void CTrichroEffectManager::WriteCell(const ColorCell &cell) const {
    if (!cell.fixture || cell.head < 0) {
        return;
    }
    const Rgbw color = GetColor(cell);
    // The cast is unchecked, so the runtime must hold a colour effect here.
    GetShow()->colors.WriteFixtureColor(static_cast<const CColorEffect &>(*runtime.Effect()), *cell.fixture, cell.head,
                                        color.red, color.green, color.blue, color.white);
}

Rgbw CTrichroEffectManager::GetColor(const ColorCell &cell) const {
    // With 10 of 40 ms gone the share is 0.25, and a level going from 100 to 200 shows 125. A
    // frame time of 0 would divide by zero, hence the fixed 0.
    const double share = frameTime > 0 ? double(offset) / frameTime : 0;
    const auto getLevel = [this, share](const QByteArray &levels, bool blend) {
        // A window may ask before the clock has noticed that there are fewer frames than before, or none.
        const int count = levels.size();
        if (count == 0) {
            return quint8(0);
        }
        // Through quint8, because char may be signed and a level of 200 would then read as -56.
        const int level = quint8(levels.at(frame % count)), next = quint8(levels.at(nextFrame % count));
        return quint8(blend && level != next ? (1 - share) * level + share * next : level);
    };
    // White blends in any case.
    return {getLevel(cell.red, blends), getLevel(cell.green, blends), getLevel(cell.blue, blends),
            getLevel(cell.white, true)};
}

void CTrichroEffectManager::Start(bool rewind) {
    if (started) {
        return;
    }
    // Otherwise it goes on where it stopped, unless the effect has since lost the frame that was
    // to come next.
    if (rewind || nextFrame >= runtime.FrameCount()) {
        frame = offset = 0;
        nextFrame = runtime.FrameCount() > 1 ? 1 : 0;
    }
    started = true;
}

void CTrichroEffectManager::Reset() {
    started = false;
}

void CTrichroEffectManager::SetFrame(int newFrame, int newOffset) {
    // Also keeps the modulo below from dividing by zero when there are no frames.
    if (newFrame < 0 || newFrame >= runtime.FrameCount()) {
        return;
    }
    frame = newFrame;
    offset = newOffset;
    nextFrame = (frame + 1) % runtime.FrameCount();
}

void CMatrixEffectManager::Step(bool write, int ms) {
    if (!Advance(ms) || !write) {
        return;
    }
    const auto &cells = runtime.ColorCells();
    // The cells and the grid may differ in size, so the smaller one is the limit. The factors are
    // widened first so that the product can't overflow an int.
    const size_t count = std::min(cells.size(), size_t(runtime.Rows()) * size_t(runtime.Columns()));
    for (size_t i = 0; i < count; ++i) {
        if (cells[i].fixture && cells[i].fixture->selectedCells.value(cells[i].head)) {
            WriteCell(cells[i]);
        }
    }
}
