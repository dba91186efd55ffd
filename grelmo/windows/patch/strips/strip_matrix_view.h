#pragma once

#include <QWidget>

#include "common/widgets/editors/rect_parts.h"
#include "grelmo/patch/strips/strip_addressing.h"
#include "grelmo/patch/strips/strip_drawing.h"

class CTestOutput;

/// The strips of a patch on their grid. The mouse draws a strip, places the background picture, addresses strips, or
/// else picks and bends them. It paints only what is seen.
class CStripMatrixView : public QWidget {
    Q_OBJECT

public:
    /// A fixture in test play: one cell, or all of a strip that is one fixture.
    struct Lit {
        int strip = -1, firstCell = 0, endCell = 0;
    };

    CStripMatrixView(CStripPatch &patch, const CTestOutput &output, QWidget *parent);

    /// After the patch was changed from outside.
    void Refresh();

    /// One step in, or out for -1; also in the middle of a mode.
    void Zoom(int steps);

    // Each mode ends the one before.
    void BeginDrawing(int cellCount, bool growing);
    void BeginAddressing(bool perUniverse);
    /// Lets the user place it. An empty path, or a file that is no picture, removes it.
    void SetBackgroundPicture(const QString &file);
    /// What was drawn or addressed so far is completed.
    void EndMode();
    const CStripDrawing *Drawing() const { return drawing ? &*drawing : nullptr; }
    bool IsAddressing() const { return addressing.has_value(); }
    bool IsEditingBackground() const { return editsBackground; }

    /// While there is one, a test plays and the mouse does nothing.
    void ShowLit(std::optional<Lit> fixture);
    /// Sets off what an optimized matrix would keep.
    void ShowUsedArea(bool on);

    bool curved = false;
    bool picksWholeStrips = false;

signals:
    void modeChanged();
    void stripPicked(int channel);
    /// The mouse has selected or moved strips.
    void selectionMoved();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum class Drag { None, NewPoint, Handle, Band, Cell, Strips };

    bool IsShown(const CStrip &strip) const;
    QRect HandleRect(RectPart handle) const;
    QRect Band() const { return QRectF(pressPoint, lastPoint).normalized().toRect(); }
    void PressToDraw(const QMouseEvent &event);
    void PressToAddress();
    void PressToPick(Qt::KeyboardModifiers keys);
    void DragHandle(bool keepsProportions);
    void PaintGrid(QPainter &painter, const QRect &area) const;
    void PaintStrips(QPainter &painter, const QRect &area) const;

    CStripPatch &patch;
    const CTestOutput &output;
    QPixmap background;
    std::optional<CStripDrawing> drawing;
    std::optional<CStripAddressing> addressing;
    std::optional<Lit> lit;
    bool editsBackground = false, showsUsedArea = false;

    Drag drag = Drag::None;
    QPoint pressPoint, lastPoint;
    RectPart handle = RectPart::Outside;
    size_t heldStrip = 0;
    bool hasMoved = false;
};
