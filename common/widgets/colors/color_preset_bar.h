#pragma once

#include <QVector>
#include <QWidget>

#include "common/base/color_math.h"

/// In pixels.
struct ColorCellLook {
    int size = 21;
    int gap = 5;
    int margin = 5;  ///< around the cells
};

/// Rows of colours to be clicked. The owner keeps the colours and stores the saved ones.
class CColorPresetBar : public QWidget {
    Q_OBJECT

public:
    /// With canSave a right click offers to save into a cell instead of picking its colour.
    CColorPresetBar(int count, int columns, const ColorCellLook &look, bool canSave, bool showWhite,
                    QWidget *parent = nullptr);

    /// As many as there are of both.
    void SetColors(const QVector<Rgbw> &newColors);
    void SetColor(int cell, const Rgbw &color);
    const QVector<Rgbw> &Colors() const { return colors; }
    QRect CellRect(int cell) const;
    void SetShowWhite(bool on);
    /// Lets the user drag colours out as presets; empty for none.
    void SetDragFormat(const QString &format) { dragFormat = format; }

signals:
    void colorPicked(int cell);
    /// Answered with SetColor.
    void saveRequested(int cell);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    int CellAt(const QPoint &point) const;

    const int columns;
    const ColorCellLook look;
    const bool canSave;
    bool showWhite;
    QVector<Rgbw> colors;
    QString dragFormat;
    int pressed = -1;
};
