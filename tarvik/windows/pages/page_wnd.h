#pragma once

#include <QPointer>
#include <QWidget>
#include <optional>

#include "tarvik/windows/pages/buttons/page_buttons.h"
#include "tarvik/windows/pages/buttons/page_drag.h"
#include "tarvik/windows/pages/page_menu.h"
#include "tarvik/windows/pages/scene_copies.h"

class CCommandButtons;
class CLiveOptWnd;

/// The grid of buttons that the show is played with: scenes and trigger buttons of the current page, or all effect
/// scenes. It lies in a scroll area, which tells it to lay the buttons out again when its size changes.
class CPageWnd : public QWidget {
    Q_OBJECT

public:
    CPageWnd(CCommandButtons &commands, QWidget *parent);

    void ShowPage();
    void ShowEffects();
    bool ShowsEffects() const { return showsEffects; }

    void LayoutButtons();
    int ColumnCount() const;
    /// The button grew or shrank.
    void MakeRoom(const PageButton &button);
    /// The same for all that an editor gave another size since they were laid out.
    void MakeRoomForResized();
    void Redraw(const PageButton &button) { update(button.rect); }

    /// Something started or stopped, or other fixtures are selected: the next tick shows it.
    void PlayingChanged() { playingChanged = true; }
    void Tick();
    void RedrawSliders();  // a trigger moved one
    void SelectionChanged();
    void SceneGone(const CScene &scene) { copies.SceneGone(scene); }
    void ShowClosing();

    /// What the last press hit, for windows that take a dragged scene.
    CScene *SelectedScene() const { return selected ? selected->GetScene() : nullptr; }

signals:
    void editWanted(const PageButton &button);
    void buttonAdded(const QRect &place);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void Press(const PageButton &button, const QPoint &point);
    void PressCommand(const PageButton &button, const QPoint &point);
    void ShowOptions(CScene &scene, const QPoint &point);
    void EditSceneOfOptions();
    void Start(const PageButton &button);
    void Stop(const PageButton &button);
    void LetGo(const PageButton &button);
    bool DragSlider(const PageButton &button, int x);
    void ShowPlaying();
    bool HasWidth() const;
    void DrawGround(QPainter &painter) const;

    CCommandButtons &commands;
    CPageButtons buttons;
    CPageDrag drag{*this, buttons};
    CSceneCopies copies{*this};
    CPageMenu menu{*this, copies};

    QPointer<CLiveOptWnd> options;  // of one scene; made when it is first wanted

    bool showsEffects = false;
    bool waitsForWidth = false;  // until the buttons are laid out
    std::optional<PageButton> selected;
    bool sliderDragged = false;
    bool playingChanged = false;
    int ticks = 0;  // for what blinks
};
