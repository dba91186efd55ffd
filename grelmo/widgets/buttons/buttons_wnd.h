#pragma once

#include <QWidget>

/// In pixels.
struct ButtonGridLook {
    QSize button;
    int spacing = 0;
    int margin = 0;  ///< around the grid
    int inset = 0;   ///< of a picture in its button
};

/// A grid of picture buttons, of which one can be selected. Add the buttons, then call SetGrid.
class OLButtonsWnd : public QWidget {
    Q_OBJECT

public:
    explicit OLButtonsWnd(const ButtonGridLook &look, QWidget *parent = nullptr);

    void AddButton(const QPixmap &picture, const QString &toolTip = {});
    void Clear();
    int Count() const { return int(buttons.size()); }
    /// Fixes the size. The buttons fill the columns row by row, whatever the number of rows.
    void SetGrid(int rows, int newColumns);
    QRect ButtonRect(int index) const;

    /// -1 for none.
    int Selected() const { return selected; }
    /// Without a signal.
    void SetSelected(int index);
    /// From this button on, a right click offers to remove it.
    void SetFirstRemovable(int index) { firstRemovable = index; }
    /// But not the last one.
    void KeepLast() { keepsLast = true; }

signals:
    /// At each click, also on the selected button.
    void selChanged(int index);
    /// The first button is the selected one now.
    void removed(int index);

protected:
    virtual QColor Ground() const;
    virtual void PaintButton(QPainter &painter, int index, const QPixmap &picture) const;
    /// -1 for none.
    int ButtonAt(const QPoint &point) const;
    /// As the user does; -1 does nothing.
    void Choose(int index);

    void paintEvent(QPaintEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    struct Button {
        QPixmap picture;
        QString toolTip;
    };

    void Remove(int index);

    const ButtonGridLook look;
    std::vector<Button> buttons;
    int columns = 1;
    int selected = -1;
    int firstRemovable = std::numeric_limits<int>::max();
    bool keepsLast = false;
};

/// Holds such a grid at its top, on the grid's ground.
class CWidgetButtonsWnd : public QWidget {
public:
    explicit CWidgetButtonsWnd(const ButtonGridLook &look, QWidget *parent = nullptr)
        : CWidgetButtonsWnd(look, false, parent) {}

    /// What isn't fixed to the grid's size takes the room that there is.
    void SetGrid(int rows, int columns, bool fixedWidth, bool fixedHeight);

    OLButtonsWnd *const buttons;

protected:
    CWidgetButtonsWnd(const ButtonGridLook &look, bool scrolls, QWidget *parent);
    void paintEvent(QPaintEvent *event) override;
};

/// Holds it in the middle, and scrolls it up and down.
class CScrollButtonsWnd : public CWidgetButtonsWnd {
public:
    explicit CScrollButtonsWnd(const ButtonGridLook &look, QWidget *parent = nullptr)
        : CWidgetButtonsWnd(look, true, parent) {}
};
