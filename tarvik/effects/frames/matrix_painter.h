#pragma once

#include <QtCore/QSize>

#include "tarvik/effects/frames/frame_painter.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"

/// Draws the patterns of one animation. Many of them are a line of colours that is laid over the matrix: each cell has
/// a place on the line.
class CMatrixPainter : public CFramePainter {
public:
    CMatrixPainter(const CMatrixAnimEffect &effect, const QSize &matrix, bool comesBack, CColorFrames &frames);

    const CMatrixAnimEffect &effect;
    const int columns, rows;
    int space;  // at least 1

    /// Allocates the frames, no less than `least`, and returns how many are to be drawn. The others stay black.
    int Start(qint64 count, int least = 2);

    /// Colours in a circle, each `size` long; they blend when the effect fades.
    Rgbw ColorAt(double place) const;

    // Where the cells lie on the line. Each returns its length.

    int UseBands(bool rowByRow);  // else column by column
    /// Lanes of so many rows side by side, or of columns when the effect is vertical; the line runs through one after
    /// the other, always in the same direction.
    int UseLanes(int thickness, bool backwards);
    int UseDiamonds();  // from each corner to the middle

    void DrawLine(Rgbw *frame, const std::vector<Rgbw> &line, bool turned = false) const;

private:
    std::vector<int> places;
};

// Each allocates the frames and draws the first half of those that come back, or all.

void DrawCircles(CMatrixPainter &painter);
void DrawRhombus(CMatrixPainter &painter);
void DrawHeadlight(CMatrixPainter &painter);
void DrawBorderLines(CMatrixPainter &painter);
void DrawEllipse(CMatrixPainter &painter);

void DrawMatrixRainbow(CMatrixPainter &painter);
void DrawMatrixWave(CMatrixPainter &painter);
void DrawLines(CMatrixPainter &painter);
void DrawGrid(CMatrixPainter &painter);
void DrawCheckerboard(CMatrixPainter &painter);
void DrawDivisions(CMatrixPainter &painter);

void DrawFountain(CMatrixPainter &painter);
void DrawBubbles(CMatrixPainter &painter);
void DrawTubes(CMatrixPainter &painter);
void DrawBarStack(CMatrixPainter &painter);
void DrawBrickStack(CMatrixPainter &painter);
void DrawCurtain(CMatrixPainter &painter);
