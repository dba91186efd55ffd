/*
 * Keeps the answer of the file check, so `HasPicture` needs no disk access.
 */
#include "common/base/button_look.h"

#include <QtCore/QFileInfo>

void ButtonLook::UpdatePicture() {
    hasPicture = !defaultPicture && QFileInfo(picture).isFile();
}
