#pragma once

#include <QtGui/QImage>
#include <vector>

#include "common/base/button_grid.h"
#include "common/triggers/trigger_set.h"
#include "grelmo/project/layout/matrix_area.h"

/// The parts of one area, at most one on each matrix. Together they show one picture.
using AreaParts = std::vector<CMatrixArea>;

/// Where a scene plays, without what belongs to a button.
struct SelectionAreas {
    static constexpr int kNoShape = 0;
    static constexpr int kOwnShape = -1;  // made of shapeRects; higher numbers are those of CShapes

    /// The same cells, whatever their shape.
    bool HasSameParts(const SelectionAreas &other) const;

    int shape = kNoShape;
    /// Each area gets a picture of its own. After a change, call UpdateGeometry.
    std::vector<AreaParts> areaLists;
    std::vector<QRectF> shapeRects;  // view units

    // Derived; one entry for each area.
    std::vector<QSize> areaSizes;   // pixels
    std::vector<QRectF> areaRects;  // view units
    // Derived; the shapeRects as pixels of the first area.
    std::vector<QRect> shapeCells;
};

/// Rectangles of cells on the matrices, with the button that chooses them. It keeps no reference to the layout: when
/// matrices move or the cells change, UpdateGeometry is called again.
class CMatrixSelection : public SelectionAreas {
public:
    explicit CMatrixSelection(const QString &name = {}, int shape = kNoShape);

    /// Name, button and triggers stay.
    void CopyAreas(const SelectionAreas &other) { static_cast<SelectionAreas &>(*this) = other; }

    int AreaCount() const { return int(std::min(areaLists.size(), areaSizes.size())); }
    bool HasArea() const { return !areaLists.empty() && !areaLists.front().empty(); }
    bool UsesMatrix(int index) const;
    bool IsShapeSelection() const { return shape == kOwnShape; }

    /// The same shape on the same rectangles.
    bool IsSame(const CMatrixSelection &other) const;
    bool Overlaps(const CMatrixSelection &other) const;
    /// Every rectangle of the other lies within one of these.
    bool Covers(const CMatrixSelection &other) const;

    /// Also drops the parts on matrices that don't exist, and areas without parts.
    void UpdateGeometry(const CMatrixLayout &layout);
    /// Makes one area of all, with their rectangles as its shape.
    void ConvertToShape(const CMatrixLayout &layout);
    /// The matrix has left the layout: its parts go, those on later matrices are renumbered.
    void ForgetMatrix(int index, const CMatrixLayout &layout);

    /// What cuts the pictures of its areas, white on transparent, to be stretched over each. Null for none.
    QImage ShapeMask(const CShapes &shapes) const;

    // The areas below the file's current element, which is the same afterwards. Its "VNShape" is the caller's.
    void Load(CProjectXml &file);
    void Save(CProjectXml &file) const;

    QString name;
    GridButton button;
    bool showName = true;
    QColor color;
    CTriggerSet triggers;

private:
    void UpdateShapeCells(const CMatrixLayout &layout);
    /// The rectangles keep to their pixels: a file holds them in view units, which change with the cells.
    void MoveShapeRects(const CMatrixLayout &layout);
};
