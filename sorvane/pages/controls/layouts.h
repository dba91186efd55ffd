#pragma once

#include <QBoxLayout>
#include <vector>

// Rows and columns without margins, for a widget or another layout to take.

namespace sorvane {

/// A widget, a layout, or without either room that stretches.
struct LayoutItem {
    LayoutItem(QWidget *widget, int stretch = 0) : widget(widget), stretch(stretch) {}
    LayoutItem(QLayout *layout, int stretch = 0) : layout(layout), stretch(stretch) {}
    LayoutItem() : stretch(1) {}

    QWidget *widget = nullptr;
    QLayout *layout = nullptr;
    int stretch;
};

inline const LayoutItem kStretch;

QBoxLayout *Row(const std::vector<LayoutItem> &items, int spacing = 0);
QBoxLayout *Column(const std::vector<LayoutItem> &items, int spacing = 0);
QLayout *Padded(QLayout *layout, const QMargins &margins);
/// With the margin of the pages all around.
QLayout *Padded(QLayout *layout);
/// A layout as one widget, to be shown and hidden.
QWidget *Panel(QLayout *layout, QWidget *parent);

}  // namespace sorvane
