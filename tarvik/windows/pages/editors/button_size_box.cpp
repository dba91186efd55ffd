/*
 * Offers the button sizes by name and keeps each size value as item data.
 */
#include "tarvik/windows/pages/editors/button_size_box.h"

#include "tarvik/windows/pages/buttons/page_buttons.h"

CButtonSizeBox::CButtonSizeBox(int size) {
    for (const ButtonSize &offered : ButtonSizes()) {
        addItem(offered.name, offered.size);
    }
    // findData gives -1 for an unknown size, which becomes entry 0.
    setCurrentIndex(std::max(findData(size), 0));
}
