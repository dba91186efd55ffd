#pragma once

#include <QDialog>

#include "grelmo/patch/strips/strip_shapes.h"

/// The tool window in which the user chooses a figure for the selected strips. It only holds the choice.
class CStripShapeDlg : public QDialog {
    Q_OBJECT

public:
    explicit CStripShapeDlg(QWidget *parent);

    /// Columns and rows are those of the last shapeChanged.
    const StripShape &Shape() const { return shape; }

signals:
    /// A figure was clicked, or a way of the grid.
    void shapeChanged();
    void sizeChanged();

private:
    StripShape shape;
};
