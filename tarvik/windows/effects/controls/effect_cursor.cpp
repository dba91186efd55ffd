/*
 * Lets one large fader stand in for whichever small tile was pressed last. Serve connects a tile,
 * a press links it, and from then on values run both ways: the fader sets the tile, and a change
 * of the tile moves the fader. If the press starts a slide, the fader takes the drag over and the
 * pointer returns to the tile when it ends.
 */
#include "tarvik/windows/effects/controls/effect_cursor.h"

#include <QBoxLayout>

#include "common/widgets/move_pointer.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kWidth = 60, kMargin = 10, kLeastFaderHeight = 100;

}  // namespace

CEffectCursor::CEffectCursor(QWidget *parent) : CCustomGroupBox({}, parent), fader(new CDmxSlider(-1, this)) {
    setFixedWidth(kWidth);
    // It has its place while it is hidden: a press must know where the handle will be.
    QSizePolicy policy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    policy.setRetainSizeWhenHidden(true);
    fader->setSizePolicy(policy);
    fader->setMinimumHeight(kLeastFaderHeight);
    fader->hide();
    auto *row = new QHBoxLayout;
    row->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    row->addWidget(fader);
    AddLayout(row, false);
    Form::Follow(this, [this] { ShowTitle(); });

    connect(fader, &CDmxSlider::valueChanged, this, [this](int value) {
        if (current) {
            current->SetValue(value, true);
        }
    });
    connect(fader, &CDmxSlider::sliderReleased, this, [this] {
        // Set just when a tile began the drag. After a drag on the fader itself the pointer stays
        // where it is.
        if (pressPlace) {
            MovePointer(*pressPlace);
            pressPlace.reset();
        }
    });
}

// Call it once for each tile, as a second call would connect it twice. The linked tile is kept as
// a plain pointer, so Reset has to come before that tile is deleted.
void CEffectCursor::Serve(CEffectSlider &tile) {
    connect(&tile, &CEffectSlider::sliderPressed, this,
            [this, &tile](bool startsSliding) { Link(tile, startsSliding); });
    connect(&tile, &CEffectSlider::valueChanged, this, [this, &tile](int value) {
        // Other tiles may change without moving the fader. During a drag the fader leads, and the
        // tile's echo must not push it back.
        if (current == &tile && !fader->IsDragging()) {
            fader->SetValue(value, false);
        }
    });
}

void CEffectCursor::Link(CEffectSlider &tile, bool startsSliding) {
    current = &tile;
    fader->show();
    // The range goes first, because the value belongs to it: 180 wouldn't fit a range of 0 to 100
    // left by the last tile.
    fader->SetRange(tile.Minimum(), tile.Maximum());
    fader->SetValue(tile.Value(), false);
    ShowTitle();
    if (startsSliding) {
        // Noted before the drag starts, while the pointer is still on the tile.
        pressPlace = QCursor::pos();
        fader->StartDrag();
    }
}

void CEffectCursor::Reset() {
    current = nullptr;
    fader->hide();
    ShowTitle();
}

void CEffectCursor::ShowTitle() {
    SetTitle(fontMetrics().elidedText(current ? current->Label() : Translate(Text::Cursor), Qt::ElideRight, kWidth));
}
