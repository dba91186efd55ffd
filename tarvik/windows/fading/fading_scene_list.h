#pragma once

#include <functional>

#include "tarvik/model/forward.h"
#include "tarvik/widgets/panels/desk_table.h"

class CFadingListModel;
struct FadeSide;

/// The table of the scenes that fade out, or of those that fade in. It takes scene buttons that are dropped on it, and
/// its rows can be dragged into another order.
class CFadingSceneList : public CDeskTable {
    Q_OBJECT

public:
    explicit CFadingSceneList(const FadeSide &side, QWidget *parent = nullptr);

    void Refresh();
    void Clear();
    QVector<CScene *> SelectedScenes() const;

signals:
    void edited();  ///< it changed the show: scenes, checks, times or their order
    void scenesSelected();

protected:
    void selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) override;
    void startDrag(Qt::DropActions actions) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    bool Takes(const QDropEvent &event) const;
    void Edit(int row, const std::function<void(CScene &)> &change);

    const FadeSide &side;
    CFadingListModel *scenes;
    int dragRow = -1;
};
