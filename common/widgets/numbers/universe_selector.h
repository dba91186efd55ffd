#pragma once

#include <QRect>
#include <QVector>
#include <QWidget>

/// The ground of a selector's title and of its arrows.
void DrawSelectorButton(QPainter &painter, const QRect &rect, bool isHeld);

/// Picks one DMX universe from pages of numbered cells. Universes count from 0; users see them from 1.
class CSelUniverseCtrl : public QWidget {
    Q_OBJECT

public:
    /// Shows 16 cells at a time, or 32 when large. The pages run over total universes, of which the first usable ones
    /// can be chosen.
    CSelUniverseCtrl(bool large, int usable, int total, QWidget *parent = nullptr);

    int Current() const { return current; }
    void SetCurrent(int universe);  ///< without a signal
    int First() const { return first; }
    /// The universe in the first cell.
    void SetFirst(int universe);
    QRect CellRect(int cell) const { return cells[cell]; }
    /// Reads the title again, after another language was chosen.
    void Retranslate();

signals:
    void universeChanged(int universe);
    /// The title is a button.
    void buttonPressed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum Button { NoButton, Title, Previous, Next };

    Button ButtonAt(const QPoint &point) const;
    void TurnPage(bool forwards);
    void PaintCell(QPainter &painter, int cell) const;

    const int usable;
    const int total;
    QVector<QRect> cells;
    QRect previousRect, nextRect;
    int first = 0;
    int current = 0;
    Button held = NoButton;
    QString title;
};
