#pragma once

#include <QWidget>

/// Small square buttons that each keep a value: a press calls it up, the right button offers to save into it. They
/// are spread evenly over the widget, column after column.
class CSlotButtons : public QWidget {
    Q_OBJECT

public:
    QRect ButtonRect(int slot) const;

signals:
    void picked(int slot);
    /// The owner stores the value; the button shows it then.
    void saveRequested(int slot);

protected:
    CSlotButtons(int size, int rows, int columns, QWidget *parent);

    void SetColumns(int count);
    /// What would go when a value is saved into the slot; empty when it holds nothing.
    virtual QString Kept(int slot) const = 0;
    /// On the ground, within the frame.
    virtual void PaintButton(QPainter &painter, const QRect &area, int slot) const = 0;

    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    void OfferSave(int slot, const QPoint &place);

    const int buttonSize, rows;
    int columns;
};
