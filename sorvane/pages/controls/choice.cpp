/*
 * Makes a group of buttons act as one choice, each known by its place in entries. A press goes
 * through Choose, which redraws all of them by Show and then emits the index.
 */
#include "sorvane/pages/controls/choice.h"

#include "sorvane/pages/controls/look.h"

namespace sorvane {

void CChoice::Add(CButton *button, Icon plain, Icon green) {
    // The index is taken before the entry is added, so the first button gets 0.
    connect(button, &CButton::pressed, this, [this, index = int(entries.size())] { Choose(index); });
    entries.push_back({button, plain, green});
    // Gives the new button its look, chosen if its index is the current one.
    Show(current);
}

CButton *CChoice::Add(Icon plain, Icon green, const QString &name) {
    auto *button = new CButton(plain, ControlSize(), name, page);
    // Undoes the fixed square of CButton: a little higher, and free to widen.
    button->setFixedHeight(ControlSize() * 6 / 5);
    button->setMaximumWidth(QWIDGETSIZE_MAX);
    button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    Add(button, plain, green);
    return button;
}

void CChoice::Show(int index) {
    current = index;
    for (size_t i = 0; i < entries.size(); ++i) {
        const bool isCurrent = int(i) == current;
        entries[i].button->SetIcon(isCurrent ? entries[i].green : entries[i].plain);
        entries[i].button->SetChosen(isCurrent);
    }
}

void CChoice::Choose(int index) {
    Show(index);
    emit chosen(index);
}

}  // namespace sorvane
