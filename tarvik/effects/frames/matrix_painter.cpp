/*
 * Maps the cells of a matrix to places on a line, so that a pattern only has to colour the line. A
 * Use function fills the table of places and returns the length that the line needs; DrawLine then
 * reads the table, so one of them has to run first.
 */
#include "tarvik/effects/frames/matrix_painter.h"

#include <algorithm>

CMatrixPainter::CMatrixPainter(const CMatrixAnimEffect &effect, const QSize &matrix, bool comesBack,
                               CColorFrames &frames)
    : CFramePainter(effect, matrix.width() * matrix.height(), comesBack, frames),
      effect(effect),
      columns(matrix.width()),
      rows(matrix.height()),
      space(Limit(effect.space)) {}

// Returns the frames to draw, not those allocated: a count of 0 with `least` 2 leaves two black
// frames and gives 0.
int CMatrixPainter::Start(qint64 count, int least) {
    return Allocate(std::max<qint64>(count, least)) ? int(count) : 0;
}

// With size 4, place 6 is 1.5 colours along: colour 1, or a blend of 1 and 2 when the effect
// fades.
Rgbw CMatrixPainter::ColorAt(double place) const {
    const double colorPlace = place / size;
    const int whole = int(colorPlace);
    const Rgbw color = Color(whole % number);
    return effect.hasFade ? BlendColors(float(colorPlace - whole), Color((whole + 1) % number), color) : color;
}

int CMatrixPainter::UseBands(bool rowByRow) {
    places.resize(size_t(cells));
    for (int cell = 0; cell < cells; ++cell) {
        places[size_t(cell)] = rowByRow ? cell / columns : cell % columns;
    }
    return rowByRow ? rows : columns;
}

int CMatrixPainter::UseLanes(int thickness, bool backwards) {
    const int length = effect.vertical ? rows : columns;
    const int width = effect.vertical ? columns : rows;
    places.resize(size_t(cells));
    for (int cell = 0; cell < cells; ++cell) {
        const int x = cell % columns, y = cell / columns;
        const int along = effect.vertical ? y : x;
        const int lane = (effect.vertical ? x : y) / thickness;
        places[size_t(cell)] = lane * length + (backwards ? length - 1 - along : along);
    }
    // A last lane that is thinner counts in full: 5 rows at thickness 2 make 3 lanes.
    return length * ((width + thickness - 1) / thickness);
}

int CMatrixPainter::UseDiamonds() {
    const int lastColumn = std::max(columns / 2 - 1, 0), lastRow = std::max(rows / 2 - 1, 0);
    places.resize(size_t(cells));
    for (int cell = 0; cell < cells; ++cell) {
        const int x = cell % columns, y = cell / columns;
        // The limits give the middle of an odd side the same place as its neighbours. On 6 by 4
        // cells the corners are 0 and the centre is 3.
        places[size_t(cell)] = std::min({x, columns - 1 - x, lastColumn}) + std::min({y, rows - 1 - y, lastRow});
    }
    return lastColumn + lastRow + 1;
}

void CMatrixPainter::DrawLine(Rgbw *frame, const std::vector<Rgbw> &line, bool turned) const {
    for (int cell = 0; cell < cells; ++cell) {
        // Counting from the last cell turns the picture by 180 degrees.
        frame[turned ? cells - 1 - cell : cell] = line[size_t(places[size_t(cell)])];
    }
}
