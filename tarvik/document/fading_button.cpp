/*
 * Takes a scene out of both sides of a stored set-up by its pointer.
 */
#include "tarvik/document/fading_button.h"

#include "common/base/erase_if.h"

void CFadingButton::RemoveScene(const CScene *scene) {
    for (std::vector<Entry> *list : {&fadeOut, &fadeIn}) {
        EraseIf(*list, [scene](const Entry &entry) { return entry.scene == scene; });
    }
}
