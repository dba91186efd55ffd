#pragma once

#include "common/base/color_math.h"
#include "tarvik/model/forward.h"

struct ColorCell;

/// Plays the frames of the runtime into the fixtures while an effect is edited: a frame clock that an editor's timer
/// advances. Owns nothing.
class CTrichroEffectManager {
public:
    explicit CTrichroEffectManager(CEffectRuntime &runtime);
    virtual ~CTrichroEffectManager() = default;
    Q_DISABLE_COPY(CTrichroEffectManager)

    int frameTime = 40;  // ms
    bool blends = true;  // each frame into the next

    /// At most one frame on. With `write` the colours go into the edit levels of the show.
    virtual void Step(bool write, int ms);
    void Start(bool rewind);
    void Reset();  // stops; the next start decides whether to rewind
    void SetFrame(int frame, int offset);
    int GetFrame() const { return frame; }
    int GetOffset() const { return offset; }
    Rgbw GetColor(const ColorCell &cell) const;  // what it shows now

protected:
    bool Advance(int ms);  // false while there is nothing to play
    void WriteCell(const ColorCell &cell) const;

    CEffectRuntime &runtime;

private:
    int frame = 0, nextFrame = 1;
    int offset = 0;  // ms in the frame
    bool started = false;
};

/// The same for the rows and columns of a matrix; cells that aren't selected are left out.
class CMatrixEffectManager : public CTrichroEffectManager {
public:
    using CTrichroEffectManager::CTrichroEffectManager;
    void Step(bool write, int ms) override;
};
