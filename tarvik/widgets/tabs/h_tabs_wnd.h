#pragma once

#include "common/widgets/bars/tab_strip.h"

/// The desk's horizontal tabs, with a band that the current one merges into. A click on the band asks to hide the tabs;
/// what is left of them then is a thin grip that asks to show them again.
class CHTabsWnd : public CTabStrip {
    Q_OBJECT

public:
    /// The given tabs can't be closed, those added later can. The user lock guards adding and closing.
    CHTabsWnd(const QStringList &names, bool bandAtBottom, int lockFeature, QWidget *parent = nullptr);

    void SetExpanded(bool on);
    bool IsExpanded() const { return expanded; }
    int TabsWidth() const { return minimumWidth(); }
    QRect BandRect() const;

signals:
    /// The user wants to see the tabs, or not; the owner decides.
    void visibleChanged(bool visible);

protected:
    int LayoutTabs() override;
    bool MayEdit() override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void PaintTab(QPainter &painter, const QRect &rect, bool selected) const;
    void PaintTabs(QPainter &painter) const;
    void PaintBand(QPainter &painter) const;

    bool bandAtBottom;
    int lockFeature;
    bool expanded = true;
};
