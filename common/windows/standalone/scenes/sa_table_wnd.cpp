/*
 * Shows scenes in a table and turns selecting, dropping and menu choices into calls on the
 * session's scenes. The current scene is shared with the other windows: selecting a row chooses
 * it, and `ShowScenes` turns it back into a selected row, with `isShowing` breaking the circle. A
 * drop acts on the current scene. What it does depends on the kind of table and on whether the
 * scene is already listed there.
 */
#include "common/windows/standalone/scenes/sa_table_wnd.h"

#include <QDrag>
#include <QDropEvent>
#include <QHeaderView>
#include <QMimeData>
#include <QScopedValueRollback>

#include "common/base/texts.h"
#include "common/widgets/popup_menu.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_scene_delegate.h"

namespace {

constexpr int kRowHeight = 20;
constexpr int kColumnWidths[] = {24, 100, 100, 125, 125, 40};  // the name takes what is left

}  // namespace

CSaTableWnd::CSaTableWnd(CSaSession &shown, CSaSceneModel::Kind kind)
    : session(shown), scenes(new CSaSceneModel(shown, kind, this)) {
    setObjectName(kind == CSaSceneModel::Memory ? "memory" : "scenes");
    setModel(scenes);
    setItemDelegate(new CSaSceneDelegate(session.host, *scenes, this));
    setSelectionMode(SingleSelection);
    setSelectionBehavior(SelectRows);
    setDragDropMode(DragDrop);
    setTabKeyNavigation(false);
    setWordWrap(false);
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    horizontalHeader()->setMinimumSectionSize(kRowHeight);
    horizontalHeader()->setHighlightSections(false);
    for (int column = 0; column < scenes->columnCount(); ++column) {
        setColumnWidth(column, kColumnWidths[column]);
    }
    horizontalHeader()->setSectionResizeMode(CSaSceneModel::kName, QHeaderView::Stretch);
    // The column is hidden, not left out, so that the `Column` numbers hold for every kind of
    // table.
    setColumnHidden(CSaSceneModel::kTick, kind != CSaSceneModel::All);
    // Comes last because `Follow` calls `ShowScenes` at once, which needs the model and the
    // selection settings.
    session.Follow(this, [this] { ShowScenes(); });
}

void CSaTableWnd::ShowScenes() {
    // Selecting a row below calls `selectionChanged`, which would choose a scene again while the
    // table is only showing the session's state.
    const QScopedValueRollback<bool> showing(isShowing, true);
    scenes->Refresh();
    const int row = scenes->RowOf(session.scenes.Current());
    if (row < 0) {
        clearSelection();
    } else if (!selectionModel()->isRowSelected(row)) {
        selectionModel()->setCurrentIndex(scenes->index(row, CSaSceneModel::kName),
                                          QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    }
}

void CSaTableWnd::selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) {
    QTableView::selectionChanged(selected, deselected);
    // With single selection the first range is the one selected row. Clearing the selection leaves
    // `selected` empty, and the session keeps its current scene.
    const SaEntry *scene = selected.isEmpty() ? nullptr : scenes->At(selected.first().top());
    if (scene && !isShowing) {
        session.scenes.Choose(scene->id);
    }
}

void CSaTableWnd::contextMenuEvent(QContextMenuEvent *event) {
    CSaScenes &all = session.scenes;
    const SaEntry *scene = all.Current();
    // `RowOf` gives -1 for a null scene as well, so `scene` may be used after this test.
    if (scenes->kind == CSaSceneModel::Outside || scenes->RowOf(scene) < 0 ||
        !(scene->trigger->hasStart || all.CanPasteTimeTrigger())) {
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    if (scene->trigger->hasStart) {
        menu->addAction(session.host.Picture(SaPic::Copy), Translate(Text::CopyTimeTriggers), this,
                        [&all] { all.CopyTimeTrigger(); });
    }
    if (all.CanPasteTimeTrigger()) {
        menu->addAction(session.host.Picture(SaPic::Paste), Translate(Text::PasteTimeTriggers), this,
                        [&all] { all.PasteTimeTrigger(); });
    }
    PopUpBeside(*menu, event->globalPos());
}

// Drag and drop

void CSaTableWnd::startDrag(Qt::DropActions) {
    auto *data = new QMimeData;
    data->setData(kSaSceneFormat, {});
    auto *drag = new QDrag(this);
    drag->setMimeData(data);
    // The picture shows the name, whichever cell the drag began in.
    drag->setPixmap(viewport()->grab(visualRect(currentIndex().siblingAtColumn(CSaSceneModel::kName))));
    // The result isn't used: the side that takes the drop edits the session, and the rows follow
    // from that.
    drag->exec(Qt::MoveAction);
}

bool CSaTableWnd::Takes(const QDropEvent &event) const {
    const SaEntry *scene = session.scenes.Current();
    // A table of scenes outside the memory takes only those that are in it, while the other kinds
    // take any current scene.
    return event.mimeData()->hasFormat(kSaSceneFormat) && scene &&
           (scenes->kind != CSaSceneModel::Outside || *scene->isInMemory);
}

void CSaTableWnd::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(Takes(*event));
}

void CSaTableWnd::dragMoveEvent(QDragMoveEvent *event) {
    QTableView::dragMoveEvent(event);  // scrolls at the edges
    // Has to follow the call above, since the base class judges by drop flags that the model's
    // rows don't have.
    event->setAccepted(Takes(*event));
}

void CSaTableWnd::dropEvent(QDropEvent *event) {
    // The base class would do this in its own `dropEvent`, which isn't called here.
    stopAutoScroll();
    event->setAccepted(Takes(*event));
    if (!event->isAccepted()) {
        return;
    }
    CSaScenes &all = session.scenes;
    if (scenes->kind == CSaSceneModel::Outside) {
        all.TakeOutOfMemory();
    } else if (scenes->RowOf(all.Current()) < 0) {
        all.PutIntoMemory();
    } else {
        // Below the last row `rowAt` gives -1, and that is what is passed on.
        all.MoveTo(scenes->Rows(), rowAt(event->pos().y()));
    }
}
