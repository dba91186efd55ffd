#pragma once

#include <QWidget>
#include <vector>

#include "tarvik/widgets/skin_pictures.h"

/// Vertical tabs with pictures. The current one can be torn off: dragged out of the strip, or through the menu of the
/// right button.
class CVTabsWnd : public QWidget {
    Q_OBJECT

public:
    explicit CVTabsWnd(QWidget *parent = nullptr);

    /// Numbers of the skin's 32-pixel icons. Only the touch skin shows the inactive one.
    void AddTab(SkinPicture icon, SkinPicture inactiveIcon, const QString &toolTip);
    void SetTabToolTip(int index, const QString &toolTip);
    /// A tab that appears becomes the current one, silently. One that vanishes leaves none in its place.
    void SetTabVisible(int index, bool visible);
    /// While no tool is shown: each of the tabs has to be chosen first.
    void LeaveAll();

    int Current() const { return current; }
    QRect TabRect(int index) const { return tabs[size_t(index)].rect; }
    /// Forgets a press or a drag. Call it after every switch of tool, since a box may have taken the mouse.
    void EndDetach();

signals:
    void tabChanged(int index);
    void tabDetached(int index);

protected:
    bool event(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    struct Tab {
        SkinPicture icon;
        SkinPicture inactiveIcon;
        QString toolTip;
        bool visible = true;
        QRect rect;  ///< empty while hidden
    };

    bool Has(int index) const { return index >= 0 && index < int(tabs.size()); }
    int TabAt(const QPoint &point) const;
    void UpdateLayout();
    void Select(int index);
    void ShowMenu(const QPoint &place);
    void PaintPictures(QPainter &painter) const;
    void PaintTabs(QPainter &painter) const;

    std::vector<Tab> tabs;
    int current = 0;
    bool pressed = false;
    bool detaching = false;
};
