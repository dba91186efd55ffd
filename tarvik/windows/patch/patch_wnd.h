#pragma once

#include <QWidget>
#include <optional>

#include "tarvik/document/patching/patch_entry.h"

class CPatchCopy;
class CPatchSelection;
class CProfileChooser;
class QTabBar;

/// One universe of the working copy as a grid of its channels. Fixtures are selected and moved here, also onto the tab
/// of another universe, and profiles are dropped.
class CPatchWnd : public QWidget {
    Q_OBJECT

public:
    /// It shows the universe of the current tab.
    CPatchWnd(CPatchCopy &patch, CPatchSelection &selection, CProfileChooser &chooser, QTabBar &universeTabs,
              QWidget *parent = nullptr);

    QRect CellRect(int address) const;
    /// What is being moved goes back.
    void DropGesture();

signals:
    void changed();  // the selection, or the fixtures
    void menuWanted(const QPoint &onScreen);
    /// A profile was dropped on a fixture with as many channels.
    void droppedOn(CPatchEntry *entry);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    enum class Gesture { None, Band, Move };
    struct BlockLook {
        QBrush fill;
        QColor line, firstAddress;
    };

    int Universe() const;
    QSize CellSize() const;
    QRect GridRect() const;
    int AddressAt(const QPoint &point) const;  // the nearest one
    QRegion BlockRegion(int first, int last) const;
    void OnUniverseChanged();
    void SelectInRect(const QRect &band, Qt::KeyboardModifiers keys);
    int DropAddress(const QPoint &point) const;
    bool IsDropFree(int address) const;

    static BlockLook SelectedLook(bool hasConflict);
    void PaintBackground();
    void PaintBlock(QPainter &painter, int first, int last, const BlockLook &look) const;
    void PaintEntry(QPainter &painter, const CPatchEntry &entry, const BlockLook &look) const;

    CPatchCopy &patch;
    CPatchSelection &selection;
    CProfileChooser &chooser;
    QTabBar &universeTabs;

    Gesture gesture = Gesture::None;
    QPoint pressed, pointer;
    std::optional<int> dropAddress;  // while a profile is dragged over the grid
    QPixmap background;              // the empty grid
};
