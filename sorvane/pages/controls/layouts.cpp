/*
 * Builds nested Qt layouts from lists of items, so that a page can be written as rows and columns.
 * A finished layout has no owner until it is added to another one or set on a widget.
 */
#include "sorvane/pages/controls/layouts.h"

#include <QWidget>

#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

QBoxLayout *Box(QBoxLayout::Direction direction, const std::vector<LayoutItem> &items, int spacing) {
    // Held by a smart pointer while it is filled, so an exception can't leak it.
    auto box = std::make_unique<QBoxLayout>(direction);
    // Removes the margins that the style would add at every level of nesting; Padded puts them
    // back where wanted.
    box->setContentsMargins({});
    box->setSpacing(spacing);
    for (const LayoutItem &item : items) {
        if (item.widget) {
            box->addWidget(item.widget, item.stretch);
        } else if (item.layout) {
            box->addLayout(item.layout, item.stretch);
        } else {
            box->addStretch(item.stretch);
        }
    }
    return box.release();
}

}  // namespace

QBoxLayout *Row(const std::vector<LayoutItem> &items, int spacing) {
    return Box(QBoxLayout::LeftToRight, items, spacing);
}

QBoxLayout *Column(const std::vector<LayoutItem> &items, int spacing) {
    return Box(QBoxLayout::TopToBottom, items, spacing);
}

QLayout *Padded(QLayout *layout, const QMargins &margins) {
    layout->setContentsMargins(margins);
    return layout;
}

QLayout *Padded(QLayout *layout) {
    return Padded(layout, QMargins() + Margin());
}

QWidget *Panel(QLayout *layout, QWidget *parent) {
    auto *panel = new QWidget(parent);
    // The panel takes over the layout and becomes the parent of the widgets in it.
    panel->setLayout(layout);
    return panel;
}

}  // namespace sorvane
