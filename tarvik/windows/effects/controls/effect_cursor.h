#pragma once

#include <optional>

#include "tarvik/widgets/panels/custom_group_box.h"

class CDmxSlider;
class CEffectSlider;

/// The one large fader of an effect editor. It moves the number of the tile that was pressed last.
class CEffectCursor : public CCustomGroupBox {
public:
    explicit CEffectCursor(QWidget *parent = nullptr);

    /// From now on a press on the tile brings the fader to it.
    void Serve(CEffectSlider &tile);
    /// It moves nothing and hides its fader.
    void Reset();

private:
    void Link(CEffectSlider &tile, bool startsSliding);
    void ShowTitle();

    CDmxSlider *fader;
    CEffectSlider *current = nullptr;
    std::optional<QPoint> pressPlace;  // on the screen, during a drag that a tile began
};
