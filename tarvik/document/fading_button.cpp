#include "tarvik/document/fading_button.h"

#include <algorithm>

void CFadingButton::RemoveScene(const CScene *scene) {
    for (std::vector<Entry> *list : {&fadeOut, &fadeIn})
        list->erase(
            std::remove_if(list->begin(), list->end(), [scene](const Entry &entry) { return entry.scene == scene; }),
            list->end());
}
