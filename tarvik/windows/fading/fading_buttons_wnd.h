#pragma once

#include <QWidget>

#include "tarvik/model/forward.h"

/// The fading buttons of the show on a grid. One whose scenes are all checked is drawn as selected.
class CFadingButtonsWnd : public QWidget {
    Q_OBJECT

public:
    static constexpr QSize kCell{200, 60};

    explicit CFadingButtonsWnd(QWidget *parent = nullptr);

    /// Asks for its name; it stores what is checked now.
    void AddButton();
    void LayoutButtons();
    /// After checks changed: also the lamps of the buttons' triggers follow.
    void RefreshSelection();

signals:
    void buttonSelected(int index, bool play);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    int ColumnCount() const;
    QRect RectOf(int slot) const;
    int SlotAt(const QPoint &point) const;  ///< -1 where no whole cell lies
    void PaintButton(QPainter &painter, const CFadingButton &button) const;
    void ShowButtonMenu(int index, const QPoint &globalPosition);
    void Drag(int index, const QPoint &pressed);
    void ShowDrag(bool isOver, int slot);
    void Changed();

    int dragged = -1;  // index of the button
    bool isDragOver = false;
    int dropSlot = -1;
};
