/*
 * Lays out the visible scenes as cells, paints them, and turns a tap into a switch on the board
 * and a long press into a request for the editor. SetCurrentArea builds the cells, and painting
 * and hit tests read them. A cell holds just a key and a rectangle, and the scene's state is
 * fetched from the board while painting. A change of states therefore needs only a repaint, but
 * other tiles, another zone or another tile size need SetCurrentArea again.
 */
#include "sorvane/pages/scenes/scene_list.h"

#include <QPaintEvent>
#include <QPainter>

#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {

CSceneList::CSceneList(CSceneBoard &board, const CDataStore &store, const CSession &session, QWidget *parent)
    : CScrollChild(parent), board(board), store(store), session(session) {
    connect(&board, &CSceneBoard::statesChanged, this, qOverload<>(&QWidget::update));
    connect(&session, &CSession::statusChanged, this, qOverload<>(&QWidget::update));
    connect(&longPress, &CLongPress::edit, this, [this] {
        // Without this, lifting the finger after a long press could also switch the scene.
        CancelTap();
        emit editButton(pressedKey);
    });
}

void CSceneList::SetCurrentArea(int zone) {
    CancelTap();  // another scene may lie under the finger now
    // Comes before TileSize() and Columns(), which depend on it.
    tiles.SetRows(store.buttonSize);
    const QString picture = store.ZonePicture(zone);
    background = picture.isEmpty() ? QPixmap() : LoadCovering(picture, {OfWidth(1), OfHeight(1) - 2 * BarHeight()});

    const QSize size = tiles.TileSize(), step = size + QSize(Margin(), Margin());
    cells.clear();
    for (const SceneTile &tile : board.Tiles()) {
        if (tile.look.visible && (store.mergeAreas || tile.Key().zone == zone)) {
            // Hidden scenes leave no gap, since the place is the number of cells so far. In three
            // columns of 100 wide tiles with a margin of 10, the fifth cell gets row 1 and column
            // 1, at (120, 120).
            const auto [row, column] = std::div(int(cells.size()), tiles.Columns());
            cells.push_back({tile.Key(), {{Margin() + column * step.width(), Margin() + row * step.height()}, size}});
        }
    }
    // The last cell is in the lowest row, so its bottom and a margin give the height.
    setMinimumHeight(Margin() + (cells.empty() ? 0 : cells.back().area.bottom()));
    update();
}

QRect CSceneList::TileRect(const ButtonKey &key) const {
    const auto cell = std::find_if(cells.begin(), cells.end(), [&key](const Cell &one) { return one.key == key; });
    return cell == cells.end() ? QRect() : cell->area;
}

// The pointer leads into `cells` and holds only until SetCurrentArea rebuilds them.
const CSceneList::Cell *CSceneList::CellAt(const QPoint &point) const {
    const auto cell =
        std::find_if(cells.begin(), cells.end(), [&](const Cell &one) { return one.area.contains(point); });
    return cell == cells.end() ? nullptr : &*cell;
}

void CSceneList::mousePressEvent(QMouseEvent *event) {
    CScrollChild::mousePressEvent(event);
    if (const Cell *cell = CellAt(event->pos()); cell && store.CanEditScenes()) {
        // The key is copied, so it outlives a rebuild of the cells while the finger is held down.
        pressedKey = cell->key;
        longPress.Press(*event);
    }
}

void CSceneList::OnTap(const QPoint &from, const QPoint &to) {
    // The finger has to come up on the tile where it went down; both lookups then give the same
    // pointer.
    if (const Cell *cell = CellAt(from); cell && cell == CellAt(to)) {
        board.Tap(cell->key);
    }
}

void CSceneList::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    if (!background.isNull()) {  // it stays in place while the tiles move
        // Scrolling moves this widget within its parent, so -pos() undoes it: at a pos() of (0,
        // -300) the picture is drawn 300 further down. Its height follows from the width, which
        // keeps its proportions.
        painter.drawPixmap(QRect(-pos(), QSize(width(), width() * background.height() / background.width())),
                           background);
    }
    if (cells.empty()) {
        PaintHint(painter);
    }
    for (const Cell &cell : cells) {
        // Cells outside the area to repaint are skipped, and so are keys that the board no longer
        // finds.
        if (const SceneTile *tile = cell.area.intersects(event->rect()) ? board.Find(cell.key) : nullptr) {
            tiles.Paint(painter, cell.area, *tile);
        }
    }
}

void CSceneList::PaintHint(QPainter &painter) const {
    // The icon sits one bar above the middle, which leaves room for the text right below it.
    const QRect icon = CentredSquare(rect(), OfWidth(0.25)).translated(0, -BarHeight());
    Draw(painter, icon, Tinted(Picture(session.IsOffline() ? Icon::Lan : Icon::Scenes), kTileColor.lighter(130)));
    painter.setPen(kHintColor);
    painter.setFont(BoldFont(16));
    painter.drawText(QRect(0, icon.bottom(), width(), 2 * BarHeight()), Qt::AlignCenter, Hint());
}

/// What the page is empty for.
QString CSceneList::Hint() const {
    // The order counts: a refusal is reported before a lack of peers, and the last line may use
    // CurrentPeer() only because null has returned by then.
    if (session.IsRefused()) {
        return tr("No place left for another remote.\nAsking again...");
    }
    if (!session.CurrentPeer()) {
        return session.IsAlone() ? tr("Nobody answers yet. In the desk's menu,\nchoose \"Start Smartphones server\".")
                                 : tr("Searching for desks and devices...");
    }
    return session.IsOffline() ? tr("Waiting for %1...").arg(session.CurrentPeer()->name) : tr("No scenes");
}

}  // namespace sorvane
