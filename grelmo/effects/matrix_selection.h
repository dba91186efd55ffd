#pragma once

#include <QtGui/QImage>
#include <map>
#include <vector>

#include "common/base/button_grid.h"
#include "common/triggers/trigger_set.h"
#include "grelmo/project/layout/matrix_area.h"

/// The parts of one area, at most one on each matrix. Together they show one picture.
using AreaParts = std::vector<CMatrixArea>;

/// Where a scene plays, without what belongs to a button.
struct SelectionAreas {
    static constexpr int kNoShape = 0;
    static constexpr int kOwnShape = -1;  // made of shapeParts; higher numbers are those of CShapes

    /// The same cells, whatever their shape.
    bool HasSameParts(const SelectionAreas &other) const;

    int shape = kNoShape;
    /// Each area gets a picture of its own. After a change, call UpdateGeometry.
    std::vector<AreaParts> areaLists;
    /// What is seen of the one area of a shape of its own.
    std::vector<CMatrixArea> shapeParts;

    // Derived; one entry for each area.
    std::vector<QSize> areaSizes;   // pixels
    std::vector<QRectF> areaRects;  // view units
};

/// What has become of the cells of a matrix that was patched anew. As it stands it is no change.
struct CellChange {
    int matrix = -1;
    QRect before, now;  // all of its cells
    QPoint shift;       // of each cell
};

/// For what was made for the matrices as they lay: they have moved or were patched anew.
struct LayoutChange {
    /// A picture of all matrices as they lie now. Each cell keeps its colour, and those that a matrix has won take that
    /// of their neighbours.
    QImage Carry(const QImage &picture) const;

    const SelectionAreas &before, &now;  // of all matrices, by their present numbers
    const CellChange &cells;
    const CMatrixLayout &layout;
    /// By their keys: copies of a scene share their pictures, and go on doing so.
    mutable std::map<qint64, QImage> carriedPictures{};
};

/// Rectangles of cells on the matrices, with the button that chooses them. It is the same one as long as its cells are,
/// wherever their matrices lie. It keeps no reference to the layout: when matrices move or the cells change,
/// UpdateGeometry is called again.
class CMatrixSelection : public SelectionAreas {
public:
    explicit CMatrixSelection(const QString &name = {}, int shape = kNoShape);

    /// Name, button and triggers stay.
    void CopyAreas(const SelectionAreas &other) { static_cast<SelectionAreas &>(*this) = other; }

    int AreaCount() const { return int(std::min(areaLists.size(), areaSizes.size())); }
    bool HasArea() const { return !areaLists.empty() && !areaLists.front().empty(); }
    bool UsesMatrix(int index) const;
    bool IsShapeSelection() const { return shape == kOwnShape; }

    /// The same shape on the same cells.
    bool IsSame(const CMatrixSelection &other) const;
    // By their cells, whatever a shape of the list leaves of them.
    bool Overlaps(const CMatrixSelection &other) const;
    /// Every rectangle of the other lies within one of these.
    bool Covers(const CMatrixSelection &other) const;

    /// Also drops the parts on matrices that don't exist, and areas without parts.
    void UpdateGeometry(const CMatrixLayout &layout);
    /// Makes one area of all, with their rectangles as its shape.
    void ConvertToShape(const CMatrixLayout &layout);
    /// The matrix has left the layout: its parts go, those on later matrices are renumbered.
    void ForgetMatrix(int index, const CMatrixLayout &layout);
    /// The same, but leaves the geometry as it was.
    void RemoveParts(int matrix);
    /// The parts keep their cells; one on all of them is on all that there are now. Call UpdateGeometry afterwards.
    void Follow(const CellChange &change);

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
    std::vector<CMatrixArea> Parts() const;
    template <class Act>
    void ForEachList(Act act);
    /// One area around all parts of the shape.
    void FrameShape();
    void FindShapeParts(const std::vector<QRectF> &rects, const CMatrixLayout &layout);
};
