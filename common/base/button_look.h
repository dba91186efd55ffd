#pragma once

#include <QtGui/QColor>

#include "common/base/button_grid.h"

/// How the button of a scene or command looks on its page, and where it lies.
struct ButtonLook : GridButton {
    bool displayInfos = true;
    bool defaultPicture = true;  // the user wants none
    QString picture;             // file
    QColor color;

    /// Finds out whether there is a picture to draw; after the file or the choice changed.
    void UpdatePicture();
    bool HasPicture() const { return hasPicture; }

private:
    bool hasPicture = false;
};
