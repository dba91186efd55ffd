#pragma once

#include "common/widgets/bars/tab_strip.h"

/// The mapper's tabs: tall ones stand on what they belong to, short ones hang from it. Arrows scroll them when they
/// don't fit. At first, the first tab can't be closed.
class CTabsWnd : public CTabStrip {
public:
    static constexpr int kNoneClosable = std::numeric_limits<int>::max();  ///< for SetFirstClosable

    CTabsWnd(const QStringList &names, bool tall, QWidget *parent = nullptr);

    QRect TabRect(int index) const { return tabs[size_t(index)].rect; }

protected:
    int LayoutTabs() override;
    void resizeEvent(QResizeEvent *) override { Renew(); }
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    enum Arrow { NoArrow, Left, Right };

    QRect ArrowRect(Arrow arrow) const;
    Arrow ArrowAt(const QPoint &point) const;
    QRect IconRect(int left) const;
    void PaintShape(QPainter &painter, const QRect &place, bool selected) const;

    const bool tall;
    int firstVisible = 0;
    bool arrowsShown = false;
    Arrow held = NoArrow;
};
