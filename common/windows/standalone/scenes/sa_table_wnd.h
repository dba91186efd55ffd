#pragma once

#include <QTableView>

#include "common/windows/standalone/scenes/sa_scene_model.h"

/// What a table puts into a drag. It has no content: the scene that is dragged is always the session's current one.
inline constexpr char kSaSceneFormat[] = "application/x-stand-alone-scene";

/// A table of stand-alone scenes. Its selection is the session's current scene; a scene that is dropped on it goes
/// into the memory, out of it, or to another place.
class CSaTableWnd : public QTableView {
public:
    CSaTableWnd(CSaSession &session, CSaSceneModel::Kind kind);

protected:
    void selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void startDrag(Qt::DropActions) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    bool Takes(const QDropEvent &event) const;
    void ShowScenes();

    CSaSession &session;
    CSaSceneModel *const scenes;
    bool isShowing = false;
};
