#pragma once

#include <QHash>
#include <QPixmap>

#include "sorvane/link/control/scene_board.h"

namespace sorvane {

/// Draws the tiles of the scenes page, as squares or as rows, and keeps the user's pictures in their size.
class CTilePainter {
public:
    /// Also forgets the pictures.
    void SetRows(bool rows);
    int Columns() const { return isRow ? 1 : 3; }
    QSize TileSize() const;

    void Paint(QPainter &painter, const QRect &area, const SceneTile &tile);

private:
    enum Content { kBare, kName, kNameAndImage };

    void PaintFace(QPainter &painter, const QRect &area, const ButtonCustom &look, bool on, Content content);
    void PaintRunningOut(QPainter &painter, const QRect &area, const SceneTile &tile);
    void PaintName(QPainter &painter, const QRect &area, const QString &name, bool onPicture) const;
    QRect IconArea(const QRect &area) const;
    QPixmap UserPicture(const QString &path);

    bool isRow = false;
    QHash<QString, QPixmap> pictures;
};

}  // namespace sorvane
