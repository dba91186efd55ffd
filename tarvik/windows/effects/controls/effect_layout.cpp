/*
 * Provides the building blocks from which the effect editors are laid out. Rows and columns come
 * from one helper and differ just in direction; panes turn a layout into a widget, so that it can
 * be a part of another row, and boxes add a frame and a title.
 */
#include "tarvik/windows/effects/controls/effect_layout.h"

#include "tarvik/widgets/panels/custom_group_box.h"

namespace {

QBoxLayout *NewLine(QBoxLayout::Direction direction, std::initializer_list<QWidget *> parts, int room) {
    auto *line = new QBoxLayout(direction);
    line->setContentsMargins(room, room, room, room);
    line->setSpacing(room);
    for (QWidget *part : parts) {
        // A null part becomes a stretch, so {a, nullptr, b} pushes a and b to the two ends.
        if (part) {
            line->addWidget(part);
        } else {
            line->addStretch();
        }
    }
    return line;
}

}  // namespace

QBoxLayout *NewEffectRow(std::initializer_list<QWidget *> parts, int room) {
    return NewLine(QBoxLayout::LeftToRight, parts, room);
}

QBoxLayout *NewEffectColumn(std::initializer_list<QWidget *> parts, int room) {
    return NewLine(QBoxLayout::TopToBottom, parts, room);
}

QWidget *NewEffectBox(const Form::CCaption &title, QBoxLayout *content) {
    auto *box = new CCustomGroupBox({});
    // The title is a function and not a text, so that it can be asked again in the new language.
    Form::Follow(box, [box, title] { box->SetTitle(title()); });
    // In a pane of its own the content takes the free height even when none of its parts can.
    QBoxLayout *below = NewEffectRow({NewEffectPane(content)}, 0);
    box->AddLayout(below, false);
    // The cast relies on the group box having a box layout.
    static_cast<QBoxLayout *>(box->layout())->setStretchFactor(below, 1);
    return box;
}

QWidget *NewEffectPane(QLayout *content) {
    auto *pane = new QWidget;
    pane->setLayout(content);
    return pane;
}
