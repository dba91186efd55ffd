#pragma once

#include <QVector>
#include <QWidget>

#include "common/base/color_math.h"

/// A colour at a place between 0 and 1 of a gradient.
struct GradientPeg {
    Rgbw color;
    double pos = 0;
    bool fade = true;  ///< into the next colour; otherwise the colour holds until the next peg
};

/// Edits a gradient over time: a click selects a peg, a drag moves it, a double click adds one. The first and the last
/// peg stay at the ends.
class CGradientCtrl : public QWidget {
    Q_OBJECT

public:
    /// With showWhite, white light is mixed into the shown colours.
    explicit CGradientCtrl(bool showWhite, QWidget *parent = nullptr);

    /// Fewer than two pegs are refused.
    void SetPegs(const QVector<GradientPeg> &newPegs, int durationMs);
    const QVector<GradientPeg> &Pegs() const { return pegs; }
    void SetDuration(int ms);
    int Duration() const { return duration; }

    /// -1 for none.
    int Selected() const { return selected; }
    void Select(int peg);  ///< without a signal

    // These tell whether there was such a peg, and give no signal.
    bool SetPegColor(int peg, const Rgbw &color);
    /// Only for pegs between the ends; a time that lies beyond a neighbour ends there.
    bool SetPegTime(int peg, int ms);
    bool RemovePeg(int peg);

    /// A white one before the last; it gets selected.
    void AddPeg();
    /// Back to black and white.
    void ResetPegs();
    void SetUniformDistances();
    /// Switches the selected peg between fading and holding, or all of them if none that counts is selected. Returns
    /// what holds now.
    bool FadePeg();
    /// Keeps the colours of both ends equal; when switched on, the end that isn't selected follows.
    void SetColorLoop(bool on);
    bool IsColorLoop() const { return colorLoop; }

signals:
    /// Another one was selected, or the same one again; -1 for none.
    void pegChanged(int peg);
    void pegMoved(int peg);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    bool IsInner(int peg) const { return peg > 0 && peg < pegs.size() - 1; }
    int PegX(int peg) const;
    QRect PegRect(int peg) const;
    double PositionAt(int x) const;
    QRect ScaleRect() const;
    QRect BarRect() const;
    void InsertPeg(double position);
    void PaintScale(QPainter &painter) const;
    void PaintPeg(QPainter &painter, int peg) const;
    void PaintBar(QPainter &painter) const;

    const bool showWhite;
    QVector<GradientPeg> pegs;
    int duration = 60000;  // ms
    int selected = -1;
    bool dragging = false;
    bool colorLoop = false;
};
