#include "sorvane/pages/editors/scenes_list.h"

#include <QPaintEvent>
#include <QPainter>

#include "common/widgets/readable_color.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

int RowHeight() {
    return OfWidth(0.11);
}

}  // namespace

void CScenesList::SetArea(int zone, const QVector<SceneTile> &tiles) {
    rows.clear();
    std::copy_if(tiles.begin(), tiles.end(), std::back_inserter(rows),
                 [zone](const SceneTile &tile) { return tile.Key().zone == zone; });
    setMinimumHeight(rows.size() * RowHeight());
    update();
}

QRect CScenesList::RowRect(int index) const {
    return {0, index * RowHeight(), width(), RowHeight()};
}

void CScenesList::OnTap(const QPoint &from, const QPoint &) {
    if (const int index = from.y() / RowHeight(); index < rows.size()) {
        rows[index].look.visible = !rows[index].look.visible;
        update();
    }
}

void CScenesList::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setFont(BoldFont(12));
    const int side = RowHeight(), iconSide = side * 3 / 5;
    const int last = std::min(rows.size() - 1, event->rect().bottom() / side);
    for (int index = event->rect().top() / side; index <= last; ++index) {
        const ButtonCustom &look = rows.at(index).look;
        const QRect row = RowRect(index), text = row.adjusted(side, 0, -side, 0);
        painter.setPen(Qt::NoPen);
        painter.setBrush(kTileColor);
        painter.drawRoundedRect(row.adjusted(0, Fitted(2), 0, -Fitted(2)), Fitted(10), Fitted(10));
        Draw(painter, CentredSquare({0, row.top(), side, side}, iconSide), Tinted(Picture(look.icon), look.color));
        if (look.visible) {
            Draw(painter, CentredSquare({text.right(), row.top(), side, side}, iconSide), Picture(Icon::CheckGreen));
        }
        painter.setPen(ReadableOn(kTileColor, look.color));
        painter.drawText(text, Qt::AlignVCenter | Qt::TextSingleLine,
                         painter.fontMetrics().elidedText(look.name, Qt::ElideRight, text.width()));
    }
}

}  // namespace sorvane
