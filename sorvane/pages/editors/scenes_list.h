#pragma once

#include "sorvane/link/control/scene_board.h"
#include "sorvane/pages/controls/scrolling.h"

namespace sorvane {

/// The scenes and triggers of a zone in rows. A tap decides whether the scenes page shows one.
class CScenesList : public CScrollChild {
    Q_OBJECT

public:
    using CScrollChild::CScrollChild;

    void SetArea(int zone, const QVector<SceneTile> &tiles);
    const QVector<SceneTile> &Rows() const { return rows; }
    QRect RowRect(int index) const;

protected:
    void OnTap(const QPoint &from, const QPoint &to) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QVector<SceneTile> rows;
};

}  // namespace sorvane
