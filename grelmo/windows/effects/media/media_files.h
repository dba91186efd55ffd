#pragma once

#include "common/base/texts.h"
#include "common/effects/picture_area.h"
#include "common/files/media_folder.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/select_area.h"

// What the editors of pictures, animations and videos share.

/// Where their file dialogs begin.
constexpr char kMediaFolder[] = "Media";

inline QString AskPictureFile(QWidget *parent, QString &folder) {
    return AskOpenFile(parent, Translate(Text::OpenPicture), folder,
                       Translate(Text::Pictures) + QStringLiteral(" (*.jpg *.jpeg *.bmp *.png *.gif *.tif *.tiff)"));
}

/// Where the file is now. One that is missing keeps its name: its disk may come back.
inline QString LocateMedia(const QString &file) {
    const QString found = FindMediaFile(file);
    return found.isEmpty() ? file : found;
}

inline void ShowPart(CSelectAreaCtrl &viewer, const PictureArea &part) {
    viewer.SetArea(part.area, part.on ? part.display : QRect());
}
