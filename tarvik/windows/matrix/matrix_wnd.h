#pragma once

#include <QWidget>

#include "tarvik/document/patching/matrix_layout.h"

/// The grid of a matrix while it is laid out. The mouse selects and moves its fixtures, or adds and removes them.
class CMatrixWnd : public QWidget {
    Q_OBJECT

public:
    enum class Mode { Select, AddRemove };
    static constexpr int kZoomLevels = 5, kFirstZoom = 3;

    /// The colour of a matrix's n-th universe.
    static QColor UniverseColor(int n);
    static constexpr int kUniverseColors = 20;

    explicit CMatrixWnd(CMatrixLayout &matrix, QWidget *parent = nullptr);

    /// After the layout was changed from outside.
    void Refresh();
    void SetMode(Mode newMode);
    void SetZoom(int level);
    void ShowNumbers(bool on);  // of the fixtures, in place of their addresses
    void ShowPath(bool on);
    QRect PlaceRect(const QPoint &place) const;

    const QVector<int> &Selection() const { return selection; }  // in the order of selection
    void ClearSelection();
    bool HasBand() const { return band.isValid(); }
    /// Removes the selected fixtures; without any, fills the places that the last rubber band has met.
    void AddRemoveCells();

    /// All are dark but that cell, and the mouse does nothing. -1 is none of them.
    void ShowPreview(int litCell);
    void EndPreview();

signals:
    void selChanged();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum class Gesture { None, Band, Drag, Adding, Removing };

    QPoint PlaceAt(const QPoint &point) const;  // may lie beside the grid
    QRect PlacesIn(const QRect &area) const;    // within the grid
    QRect AreaOf(const QRect &places) const;
    void AddCells(const QVector<QPoint> &places);
    void Brush(const QVector<QPoint> &places);
    void SelectInBand(const QPoint &released, bool toggles);

    void PaintGrid(QPainter &painter, const QRect &places) const;
    void PaintCell(QPainter &painter, int cell, const QPoint &place, const QColor &fill) const;
    void PaintCells(QPainter &painter, const QRect &places) const;
    void PaintPath(QPainter &painter) const;

    CMatrixLayout &matrix;
    Mode mode = Mode::Select;
    int zoom = kFirstZoom;
    bool showsNumbers = false, showsPath = false;
    std::optional<int> previewCell;

    QVector<int> selection;
    Gesture gesture = Gesture::None;
    QPoint pressed, brushed;
    QPoint dragged;  // columns and rows
    QRect rubber;    // pixels, while the mouse draws it
    QRect band;      // the places that it has met
};
