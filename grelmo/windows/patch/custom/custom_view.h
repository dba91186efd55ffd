#pragma once

#include <QWidget>

#include "grelmo/patch/custom_patch.h"

class CTestOutput;

/// One stage of a custom patch on its grid, where the mouse selects, moves, adds and removes fixtures. It paints only
/// the cells that are seen.
class CCustomView : public QWidget {
    Q_OBJECT

public:
    CCustomView(CCustomPatch &patch, const CTestOutput &output, QWidget *parent);

    /// After the patch was changed from outside.
    void Refresh();
    /// One step in, or out for -1.
    void Zoom(int steps);
    QRect CellRect(const QPoint &cell) const;
    /// Else the mouse selects.
    void SetAddRemoveMode(bool on);
    bool IsAddRemoveMode() const { return addsAndRemoves; }
    void ShowPath(bool on);
    bool ShowsPath() const { return showsPath; }
    /// An empty path for none.
    void SetBackground(const QString &file);
    const QString &Background() const { return backgroundFile; }
    /// While a test plays, the mouse does nothing.
    void SetTesting(bool on);
    void ShowLit(int column);

    /// Empty cells are marked, for AddRemovePixels.
    bool HasBand() const { return band.isValid(); }
    /// Removes the selected fixtures, or without any fills the band.
    void AddRemovePixels(bool allStages);

signals:
    /// The selection or the fixtures, by this view.
    void changed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum class Drag { None, Band, Move, Add, Remove };

    int CellSize() const;
    QPoint CellAt(const QPoint &point) const;
    QRect AreaOf(const QRect &cells) const;
    QPoint MovedCells() const { return drag == Drag::Move ? Truncated(lastPoint - pressPoint) : QPoint(); }
    QPoint Truncated(const QPoint &way) const { return {way.x() / CellSize(), way.y() / CellSize()}; }
    void Brush(QVector<QPoint> cells, bool allStages);
    void ShowContextMenu(const QPoint &globalPos);

    void PaintGrid(QPainter &painter, const QRect &cells) const;
    void PaintPixels(QPainter &painter, const QRect &cells) const;
    QColor ColorOf(int column) const;
    void PaintPath(QPainter &painter, const QRect &area) const;

    CCustomPatch &patch;
    const CTestOutput &output;
    int zoom = 3;
    bool addsAndRemoves = false, showsPath = false, isTesting = false;
    int lit = CCustomPatch::kNone;
    QString backgroundFile;
    QPixmap background;

    Drag drag = Drag::None;
    QPoint pressPoint, lastPoint;
    QRect band;  // in cells
};
