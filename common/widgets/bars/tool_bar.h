#pragma once

#include <QWidget>
#include <vector>

class CCustomBar;
class CCustomExpandBar;
class QPushButton;

/// A bar that never hides a control for good: where its window is too short for all of them, a small button at its end
/// shows the rest beside it.
class CCustomToolBar : public QWidget {
    Q_OBJECT

public:
    CCustomToolBar(bool vertical, int thickness, QWidget *parent = nullptr);

    /// Give the item its fixed size before. Rows run along a vertical bar, columns along a horizontal one; the first
    /// line along the bar decides what fits, and what lies beside an item goes with it. A span of 0 or less means one
    /// cell.
    void AddItem(QWidget *widget, int row, int column, int rowSpan = 1, int columnSpan = 1);
    void AddSeparator(int row, int column, int rowSpan = 1, int columnSpan = 1);
    /// What it takes to show all items.
    int TotalLength() const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    struct Item {
        QWidget *widget;
        int row;
        int column;
        int rowSpan;
        int columnSpan;
    };

    /// What has no room beside the expand button.
    struct Rest {
        int place;  // of its first item along the bar; behind all others if there is none
        int begin;  // pixels
    };

    int Place(const Item &item) const;
    int ItemLength(const Item &item) const;
    Rest FindRest() const;
    void HideRest();
    void PutBack();
    void Expand();

    bool vertical;
    std::vector<Item> items;
    CCustomBar *bar;
    CCustomExpandBar *expandBar;
    QPushButton *expandButton;
};
