/*
 * Keeps the beams as pixel rectangles on a grid, converted from a profile's cell units when loaded
 * and back when saved. A mouse press decides between two gestures: on a beam it settles the
 * selection and starts a drag, on empty ground it starts a rubber band. Moves shift the selected
 * beams or stretch the band, and the release applies the band, emits the signals and ends the
 * gesture. The number of a beam is its position in the vector, so the order of the beams has to be
 * kept.
 */
#include "common/windows/profiles/beams_view.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "common/profiles/profile.h"
#include "common/widgets/frame.h"
#include "common/widgets/program/program_palette.h"
#include "common/windows/profiles/canvas_grid.h"
#include "common/windows/profiles/cell_painter.h"
#include "common/windows/profiles/symbol_outline.h"

namespace {

constexpr int kMargin = 10;
constexpr int kBeamsInRow = 10;
constexpr QSize kFirstSize(600, 400), kSmallestSize(100, 60);

}  // namespace

CBeamsView::CBeamsView(const Look &skinLook, QWidget *parent) : QWidget(parent), look(skinLook) {
    setFixedSize(kFirstSize);
}

void CBeamsView::ShowBeams(const std::vector<QPointF> &places, int cellShape) {
    shape = cellShape;
    beams.clear();
    int extent = 0;
    for (const QPointF &place : places) {
        const QRect cell(int(place.x() * kSymbolCell) + kMargin, int(place.y() * kSymbolCell) + kMargin, kSymbolCell,
                         kSymbolCell);
        beams.push_back({cell, {}, false});
        // QRect's right and bottom are the last pixels inside, hence the 1. An extent of 110 makes
        // the canvas 2 * (110 + 10) = 240 pixels wide and high.
        extent = std::max({extent, cell.right() + 1, cell.bottom() + 1});
    }
    const int side = 2 * (extent + kMargin);  // room to move them
    setFixedSize(QSize(side, side).expandedTo(kSmallestSize));
    update();
}

void CBeamsView::ShowRows(int count, int columns, int cellShape) {
    std::vector<QPointF> places;
    for (int i = 0; i < count; ++i) {
        // With ten columns, index 11 lands at column 1, row 1. Zero columns do no harm from
        // CreateBeamGrid: the count is then 0 too, and the division isn't reached.
        places.emplace_back(i % columns, i / columns);
    }
    ShowBeams(places, cellShape);
}

void CBeamsView::LoadBeams(const CProfile *profile) {
    // SaveBeams leaves the list empty for a single beam, so an empty list has to come back as one
    // beam here.
    if (profile && profile->beams.size() > 1) {
        ShowBeams(profile->beams, profile->shapeType);
    } else {
        CreateBeams(1, profile ? profile->shapeType : kRectangleShape);
    }
}

void CBeamsView::CreateBeams(int count, int cellShape) {
    ShowRows(count, kBeamsInRow, cellShape);
}

void CBeamsView::CreateBeamGrid(int columns, int rows, int cellShape) {
    ShowRows(columns * rows, columns, cellShape);
}

void CBeamsView::SaveBeams(CProfile &profile) const {
    profile.beams.clear();
    if (beams.size() < 2) {
        return;
    }
    QRect bounds;
    for (const Beam &beam : beams) {
        // Uniting with a null rectangle gives the other one, so the empty start value doesn't pull
        // the bounds to 0, 0.
        bounds |= beam.rect;
    }
    for (const Beam &beam : beams) {
        // Measured from the corner of the whole layout, so it doesn't matter where on the canvas
        // the user left it. QPointF keeps fractions of a cell.
        profile.beams.push_back(QPointF(beam.rect.topLeft() - bounds.topLeft()) / kSymbolCell);
    }
    profile.UpdateBeamExtent();
}

void CBeamsView::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    const QColor ground = palette().color(QPalette::Base), text = palette().color(QPalette::Text);
    painter.fillRect(event->rect(), ground);
    PaintGrid(painter, event->rect(), 1, ColorBetween(ground, ColorBetween(ground, text)));
    CCellPainter cells(painter);
    int number = 0;
    for (const Beam &beam : beams) {
        // Counted before the test, so that beams outside the repainted area still use up their
        // number.
        ++number;
        if (beam.rect.adjusted(0, 0, 1, 1).intersects(event->rect())) {
            cells.PaintCell(shape, beam.rect, beam.isSelected ? look.selectedBeam : look.beam, {look.outline});
            cells.PaintNumber(shape, beam.rect, number, look.outline);
        }
    }
    PaintBand(painter, band, look.bandVeil, look.band);
    DrawFrame(painter, rect(), look.frame);
}

void CBeamsView::ClearSelection() {
    for (Beam &beam : beams) {
        beam.isSelected = false;
    }
}

void CBeamsView::mousePressEvent(QMouseEvent *event) {
    pressed = event->pos();
    const auto hit =
        std::find_if(beams.begin(), beams.end(), [this](const Beam &beam) { return beam.rect.contains(pressed); });
    gesture = hit == beams.end() ? Gesture::Band : Gesture::Drag;
    // The selection stays as it is until the release, which knows whether Ctrl adds to it.
    if (gesture == Gesture::Band) {
        return;
    }
    if (event->modifiers().testFlag(Qt::ControlModifier)) {
        // A plain press on a beam that is already selected changes nothing, so that a whole group
        // can be dragged by any of its members.
        hit->isSelected = !hit->isSelected;
    } else if (!hit->isSelected) {
        ClearSelection();
        hit->isSelected = true;
    }
    for (Beam &beam : beams) {
        // The origins are taken for all beams, as the release compares each beam with its own.
        beam.dragOrigin = beam.rect.topLeft();
    }
    update();
}

void CBeamsView::mouseMoveEvent(QMouseEvent *event) {
    if (gesture == Gesture::Band) {
        band = SpanBand(pressed, event->pos());
    }
    for (Beam &beam : beams) {
        if (gesture == Gesture::Drag && beam.isSelected) {
            // The way is counted from the press, not from the last move; otherwise the snapping
            // would swallow each small step. The line below then pushes the beam back onto the
            // canvas.
            beam.rect.moveTopLeft(SnapToGrid(beam.dragOrigin + event->pos() - pressed));
            beam.rect.translate(ShiftInto(rect(), beam.rect));
        }
    }
    update();
}

void CBeamsView::SelectInBand(const QRect &area, bool adds) {
    const auto isHit = [&area](const Beam &beam) { return beam.rect.intersects(area); };
    // With Ctrl the hits join the selection, but an area that hits no beam clears it even then.
    if (!adds || std::none_of(beams.begin(), beams.end(), isHit)) {
        ClearSelection();
    }
    for (Beam &beam : beams) {
        beam.isSelected |= isHit(beam);
    }
}

void CBeamsView::mouseReleaseEvent(QMouseEvent *event) {
    if (gesture == Gesture::Band) {
        // A click, or a band without width or height, is empty and couldn't hit anything, so a
        // single pixel at the pointer takes its place.
        SelectInBand(band.isEmpty() ? QRect(event->pos(), QSize(1, 1)) : band,
                     event->modifiers().testFlag(Qt::ControlModifier));
    }
    const auto hasMoved = [](const Beam &beam) { return beam.rect.topLeft() != beam.dragOrigin; };
    // The exchange stands first so that the gesture ends in every case. A drag that snapped back
    // to where it began emits no moved.
    if (std::exchange(gesture, Gesture::None) == Gesture::Drag && std::any_of(beams.begin(), beams.end(), hasMoved)) {
        emit moved();
    }
    band = {};
    update();
    emit selChanged();
}
