#pragma once

#include <QWidget>

/// A line of colour cells, of which the first are in use, between buttons that change how many. Two cells are larger
/// and have no buttons. A click selects a cell for the owner's picker or, in edit mode, opens the colour dialog.
class CColorChooser : public QWidget {
    Q_OBJECT

public:
    CColorChooser(int cells, int count, bool vertical, bool editMode, QWidget *parent = nullptr);

    /// White for a cell that isn't there.
    QColor Color(int cell) const { return colors.value(cell, Qt::white); }
    /// Without a signal.
    void SetColor(int cell, const QColor &color);
    int Selected() const { return selected; }

    int NbColors() const { return count; }
    /// Only selColorChanged may follow: when the selected cell goes out of use.
    void SetNbColors(int newCount);
    /// Of the count, for the buttons; at first 2 and the number of cells.
    void SetRange(int newMinimum, int newMaximum);
    /// The remove button is at -1, the add button behind the last cell.
    QRect CellRect(int cell) const;

signals:
    void nbColorChanged(int count);
    void selColorChanged(const QColor &color);
    /// In edit mode.
    void colorChanged(int cell, const QColor &color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool HasButtons() const { return colors.size() != 2; }
    void ChangeCount(int newCount);
    void PressCell(int cell);

    QVector<QColor> colors;
    const bool vertical, editMode;
    const int cellSize, spacing;
    int count, minimum = 2, maximum;
    int selected = 0;
};
