#pragma once

#include <QPixmap>
#include <QWidget>

class CProfilePreset;

/// The pictures of presets in square cells, from the bottom up: in one column that scrolls, or in as many as its
/// height asks for. It keeps no pointer to the presets.
class CChannelPresetList : public QWidget {
    Q_OBJECT

public:
    static constexpr int kCell = 32;

    CChannelPresetList(const QVector<const CProfilePreset *> &presets, const QColor &ground, QWidget *parent);

    void SetOneColumn(bool on);
    void ScrollBy(int cellsUp);
    void SetSelection(int index);  ///< -1 for none; without a signal
    QRect CellRect(int index) const;

signals:
    /// For every press on a cell, also on the selected one.
    void presetChanged(int index, bool rightButton);

protected:
    void resizeEvent(QResizeEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    struct Cell {
        QPixmap picture;
        QString name;
    };

    int Rows() const;
    int CellAt(const QPoint &point) const;
    void LayoutCells();

    QVector<Cell> cells;
    const QColor ground;
    bool isOneColumn = true;
    int scrolled = 0;  // pixels
    int selected = -1;
};
