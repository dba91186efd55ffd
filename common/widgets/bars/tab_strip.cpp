/*
 * Keeps a list of tabs with a current index and turns mouse input into changes and signals. A
 * derived class sets the rectangles in LayoutTabs(), and all hit tests rely on them, so a change
 * to names, number or close buttons has to go through Renew(). A press selects a tab and arms a
 * drag; the first move after it starts the drag, which runs until the drop. The drag events
 * meanwhile come back to this same object, with `dragging` and `dropTarget` as their shared state.
 */
#include "common/widgets/bars/tab_strip.h"

#include <QDrag>
#include <QFontMetrics>
#include <QMimeData>
#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme.h"

// LayoutTabs() is pure virtual, so Renew() can't be called from here; the rectangles stay empty
// until the first change.
CTabStrip::CTabStrip(const QString &dragMime, QWidget *parent) : QWidget(parent), dragMime(dragMime) {
    setAcceptDrops(true);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

void CTabStrip::SetTabs(const QStringList &names, const QVector<QPixmap> &icons) {
    tabs.clear();
    for (int i = 0; i < names.size(); ++i) {
        // value() gives a null pixmap where the list of icons is shorter than the names.
        tabs.push_back({names[i], icons.value(i), {}, {}});
    }
    current = tabs.empty() ? -1 : 0;
    Renew();
}

void CTabStrip::SetCurrent(int index) {
    if (index >= 0 && index < Count()) {
        current = index;
        update();
    }
}

void CTabStrip::SetName(int index, const QString &name) {
    if (index >= 0 && index < Count()) {
        tabs[size_t(index)].name = name;
        Renew();
    }
}

QString CTabStrip::Name(int index) const {
    return index >= 0 && index < Count() ? tabs[size_t(index)].name : QString();
}

void CTabStrip::SetFirstClosable(int index) {
    firstClosable = index;
    Renew();
}

void CTabStrip::SetAddShown(bool on) {
    addShown = on;
    update();
}

bool CTabStrip::AddTab(const QString &name, const QPixmap &icon) {
    if (!MayEdit()) {
        return false;
    }
    tabs.push_back({name, icon, {}, {}});
    current = Count() - 1;
    Renew();
    return true;
}

void CTabStrip::CloseTab(int index, bool ask) {
    if (index < 0 || index >= Count()) {
        return;
    }
    // Put together only when the question is asked, and before the tab is erased, as both the name
    // and alsoGoes need its index.
    const auto things = [this, index] {
        const QString more = alsoGoes ? alsoGoes(index) : QString();
        return (NameThings({}, {Name(index)}) + '\n' + more).trimmed();
    };
    // The order matters: no question appears when editing isn't allowed, and the index is checked
    // again after the answer, in case there are fewer tabs by then.
    if (ask && (!MayEdit() || !AskToRemove(this, things()) || index >= Count())) {
        return;
    }
    tabs.erase(tabs.begin() + index);
    // Of four tabs with 2 current, closing 1 makes it 1, which is still the same tab. Closing 2
    // selects the one before it, and closing 3 changes nothing. When 0 is closed while current,
    // the next tab moves into its place.
    if (current >= index) {
        current = tabs.empty() ? -1 : qMax(current - 1, 0);
    }
    Renew();
    // The index is the one the tab had; Count() no longer includes it.
    emit tabClosed(index);
}

void CTabStrip::Renew() {
    emit sizeChanged(LayoutTabs());
    update();
}

int CTabStrip::TextWidth(const QString &text) const {
    return QFontMetrics(tabFont).horizontalAdvance(text);
}

int CTabStrip::TabAt(const QPoint &point, int first) const {
    for (int i = first; i < Count(); ++i) {
        if (tabs[size_t(i)].rect.contains(point)) {
            return i;
        }
    }
    return -1;
}

// The add area comes first, then the close button, then the rest of the tab. Only the last arms a
// drag, so a press that closes or adds a tab can't begin one.
bool CTabStrip::PressAt(const QPoint &point) {
    if (addShown && addRect.contains(point)) {
        if (AddTab(Translate(Text::New))) {
            emit tabAdded();
        }
        return true;
    }
    const int index = TabAt(point);
    if (index < 0) {
        return false;
    }
    if (IsClosable(index) && tabs[size_t(index)].closeRect.contains(point)) {
        CloseTab(index, true);
        return true;
    }
    tabPressed = true;
    if (index != current) {
        SetCurrent(index);
        emit tabChanged(index);
    }
    return true;
}

void CTabStrip::mousePressEvent(QMouseEvent *event) {
    PressAt(event->pos());
}

void CTabStrip::mouseDoubleClickEvent(QMouseEvent *event) {
    const int index = TabAt(event->pos());
    if (index >= 0 && !tabs[size_t(index)].closeRect.contains(event->pos())) {
        emit doubleClicked(index);
    }
}

void CTabStrip::mouseMoveEvent(QMouseEvent *) {
    // The press has already made its tab the current one, so `current` is the tab to drag.
    if (!dragEnabled || !tabPressed || current < firstMovable) {
        return;
    }
    tabPressed = false;
    auto *data = new QMimeData;
    // The data is empty: the format alone marks the drag, and the tab is known from `current`.
    data->setData(dragMime, {});
    auto *drag = new QDrag(this);
    drag->setMimeData(data);
    drag->setPixmap(Theme().Picture(Pic::DraggedTab));
    drag->setHotSpot({0, 0});
    // exec() returns only when the drag is over, so the flag is set during all drag events of this
    // drag. It tells a tab of this strip from one of another strip with the same format.
    dragging = true;
    drag->exec(Qt::MoveAction);
    dragging = false;
    SetDropTarget(-1);
}

void CTabStrip::mouseReleaseEvent(QMouseEvent *) {
    tabPressed = false;
}

void CTabStrip::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(dragMime));
}

void CTabStrip::dragMoveEvent(QDragMoveEvent *event) {
    // A tab of another strip has no place here.
    SetDropTarget(dragging ? TabAt(event->pos(), firstMovable) : -1);
    if (dropTarget < 0) {
        event->ignore();
        return;
    }
    event->setDropAction(Qt::MoveAction);
    event->accept();
}

void CTabStrip::dragLeaveEvent(QDragLeaveEvent *) {
    SetDropTarget(-1);
}

void CTabStrip::dropEvent(QDropEvent *event) {
    // Read before SetDropTarget(-1) clears it.
    const int to = dropTarget;
    const int from = current;
    SetDropTarget(-1);
    if (!dragging || to < 0) {
        event->ignore();
        return;
    }
    std::swap(tabs[size_t(from)].name, tabs[size_t(to)].name);
    // The current index follows the dragged tab: with A, B, C and A dropped on C, the names read
    // C, B, A and 2 is current. A tab dropped on itself still emits tabDropped, with two equal
    // numbers.
    current = to;
    Renew();
    event->setDropAction(Qt::MoveAction);
    event->accept();
    emit tabDropped(from, to);
}

void CTabStrip::SetDropTarget(int index) {
    // Drag moves come in quick succession; only a new target needs a repaint.
    if (index != dropTarget) {
        dropTarget = index;
        update();
    }
}
