#pragma once

#include <QWidget>

#include "common/base/color_math.h"
#include "common/windows/standalone/sa_scenes.h"

class QMenu;

/// A drawn panel with the buttons of an interface, on which scenes are dropped from a table. It shows the area of the
/// current scene. Those that derive from it say where the buttons lie, and paint them.
class CSaDeviceCtrl : public QWidget {
public:
    explicit CSaDeviceCtrl(CSaSession &session);

    /// The number of the button at this point, from 0 on and over all pages; -1 for none.
    virtual int ButtonAt(const QPoint &point) const = 0;

protected:
    static constexpr int kPages = 10, kButtonsOfPage = 8;

    /// Gives the current scene this button.
    virtual void DropOn(int button);
    /// Offers to take the scene off the button, which is -1 for none. A menu that stays empty doesn't open.
    virtual void FillMenu(QMenu &menu, int button);

    const SaEntry *SceneOn(int button) const;
    void TurnPage(int by) { page = (page + by + kPages) % kPages; }
    Rgbw ButtonColor(int position) const;
    void SetButtonColor(int position, const Rgbw &color);

    void contextMenuEvent(QContextMenuEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

    CSaSession &session;
    int page = 0;
    int dropTarget = -1;      ///< the button under a dragged scene
    bool offersLists = true;  ///< in its menu
    bool showsLists = false;  ///< the scenes of all areas, in place of the buttons of one

private:
    void SetDropTarget(int button);
};
