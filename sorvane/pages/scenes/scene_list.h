#pragma once

#include "sorvane/pages/controls/long_press.h"
#include "sorvane/pages/controls/scrolling.h"
#include "sorvane/pages/scenes/tile_painter.h"

namespace sorvane {

/// The tiles of one zone, or of all when they are merged. A tap switches a scene, holding it asks for its editor.
class CSceneList : public CScrollChild {
    Q_OBJECT

public:
    CSceneList(CSceneBoard &board, const CDataStore &store, const CSession &session, QWidget *parent);

    /// Also after the board has got other tiles.
    void SetCurrentArea(int zone);
    /// Null for one that isn't shown.
    QRect TileRect(const ButtonKey &key) const;

signals:
    void editButton(const sorvane::ButtonKey &key);

protected:
    void OnTap(const QPoint &from, const QPoint &to) override;
    void OnPressEnded() override { longPress.Cancel(); }
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    struct Cell {
        ButtonKey key;
        QRect area;
    };

    const Cell *CellAt(const QPoint &point) const;
    void PaintHint(QPainter &painter) const;
    QString Hint() const;

    CSceneBoard &board;
    const CDataStore &store;
    const CSession &session;
    std::vector<Cell> cells;
    ButtonKey pressedKey;
    QPixmap background;
    CTilePainter tiles;
    CLongPress longPress{*this};
};

}  // namespace sorvane
