/*
 * A table of one side's scenes in which times and types are edited in place, rows are moved by
 * dragging and scenes are dropped in from a page. The delegates report through signals to Edit(),
 * which changes the scene; checks take their way through the model. All these paths meet in
 * edited(). The rows are fetched again only by Refresh(), so whoever receives edited() has to call
 * it when the set or order of scenes may have changed.
 */
#include "tarvik/windows/fading/fading_scene_list.h"

#include <QDrag>
#include <QDropEvent>
#include <QHeaderView>
#include <QMimeData>

#include "common/widgets/tables/delegates.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/windows/fading/fading_list_model.h"
#include "tarvik/windows/pages/page_wnd.h"

namespace {

constexpr char kRowDragFormat[] = "vn-fadingrow";
constexpr int kCheckWidth = 21, kTimeWidth = 88, kTypeWidth = 70;

}  // namespace

CFadingSceneList::CFadingSceneList(const FadeSide &side, QWidget *parent)
    : CDeskTable(parent), side(side), scenes(new CFadingListModel(side, this)) {
    setModel(scenes);
    setDragDropMode(DragDrop);
    verticalHeader()->hide();
    // Set before the widths, because the header does not make a section narrower than its minimum
    // and the check column is only 21 wide.
    horizontalHeader()->setMinimumSectionSize(kCheckWidth);
    horizontalHeader()->setDefaultSectionSize(kTimeWidth);
    horizontalHeader()->setSectionResizeMode(CFadingListModel::kNameColumn, QHeaderView::Stretch);
    setColumnWidth(CFadingListModel::kCheckColumn, kCheckWidth);
    setColumnWidth(CFadingListModel::kTypeColumn, kTypeWidth);

    for (const auto &[column, member] :
         {std::pair(CFadingListModel::kDelayColumn, side.delay), std::pair(CFadingListModel::kTimeColumn, side.time)}) {
        auto *delegate = new CTimeBoxDelegate(this);
        setItemDelegateForColumn(column, delegate);
        // `member` is copied into the lambda under its own name: it is a structured binding, which
        // C++17 cannot capture directly, and the lambda outlives the loop.
        connect(delegate, &CTimeBoxDelegate::timeChanged, this, [this, member = member](const QTime &time, int row) {
            Edit(row, [&](CScene &scene) { scene.*member = EditorTime(time); });
        });
    }
    auto *types = new CComboDelegate(FadeItems, this);
    setItemDelegateForColumn(CFadingListModel::kTypeColumn, types);
    connect(types, &CComboDelegate::comboChanged, this, [this](int type) {
        // This signal carries no row, unlike timeChanged, so the current one is taken. Item 1 sets
        // the flag and any other clears it.
        Edit(currentIndex().row(), [&](CScene &scene) { scene.*this->side.dynamic = type == 1; });
    });
    connect(scenes, &CFadingListModel::sceneChecked, this, &CFadingSceneList::edited);
}

void CFadingSceneList::Refresh() {
    scenes->SetRows(side.List());
    // SetRows does nothing when the rows are the same, yet their times or checks may have changed;
    // the repaint brings those in.
    viewport()->update();
}

// Lets go of all scene and page pointers, so that no repaint follows them once the scenes are
// gone.
void CFadingSceneList::Clear() {
    scenes->SetRows({});
}

QVector<CScene *> CFadingSceneList::SelectedScenes() const {
    QVector<CScene *> selected;
    // selectedRows() gives one index for each fully selected row, so a scene is not repeated for
    // each of its columns.
    for (const QModelIndex &row : selectionModel()->selectedRows()) {
        selected += scenes->SceneAt(row.row());
    }
    return selected;
}

void CFadingSceneList::Edit(int row, const std::function<void(CScene &)> &change) {
    // Null for a row that does not exist. That includes -1, which becomes a huge number as size_t
    // and fails the range test in SceneAt.
    if (CScene *scene = scenes->SceneAt(row)) {
        change(*scene);
        emit edited();
    }
}

void CFadingSceneList::selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) {
    QTableView::selectionChanged(selected, deselected);
    emit scenesSelected();
}

// --- Dragging

void CFadingSceneList::startDrag(Qt::DropActions) {
    // As the mime data is empty, the row is kept here while exec() runs and is reset afterwards.
    dragRow = currentIndex().row();
    if (dragRow < 0) {
        return;
    }
    auto *data = new QMimeData;
    data->setData(kRowDragFormat, {});
    auto *drag = new QDrag(this);  // Qt deletes it
    drag->setMimeData(data);
    drag->setPixmap(viewport()->grab(visualRect(scenes->index(dragRow, CFadingListModel::kNameColumn))));
    drag->exec(Qt::MoveAction);
    dragRow = -1;
}

bool CFadingSceneList::Takes(const QDropEvent &event) const {
    // The test is on this list's own dragRow and not on the row format: a row dragged from another
    // list leaves it at -1 here and is refused.
    return dragRow >= 0 || event.mimeData()->hasFormat(kSceneDragFormat);
}

void CFadingSceneList::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(Takes(*event));
}

void CFadingSceneList::dragMoveEvent(QDragMoveEvent *event) {
    event->setAccepted(Takes(*event));
}

void CFadingSceneList::dropEvent(QDropEvent *event) {
    // Null if the drag comes from another kind of widget or from another application.
    const auto *grid = qobject_cast<CPageWnd *>(event->source());
    // -1 below the last row; side.Move then receives that -1 as its target.
    const int row = indexAt(event->pos()).row();
    bool isTaken = false;
    if (grid && event->mimeData()->hasFormat(kSceneDragFormat)) {
        // If Add returns false, the drop is not accepted and edited() is not emitted.
        isTaken = grid->SelectedScene() && side.Add(*grid->SelectedScene());
    } else if (dragRow >= 0 && row != dragRow) {
        side.Move(dragRow, row);
        isTaken = true;
    }
    event->setAccepted(isTaken);
    if (isTaken) {
        emit edited();
    }
}
