/*
 * Draws one universe as a grid of 32 columns and turns mouse and drag events into changes of the
 * shared selection and working copy. A press starts a gesture, moves update it, and a release or
 * DropGesture ends it. Addresses count from zero in the code and become one-based only where they
 * are drawn or shown. The tab bar is the one place that holds the universe, so even moving
 * fixtures onto another tab goes through its signal. For a dragged profile, the drag data only
 * shows what kind of drag it is: the profile itself comes from the chooser.
 */
#include "tarvik/windows/patch/patch_wnd.h"

#include <QHelpEvent>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <QTabBar>
#include <QToolTip>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/readable_color.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/patching/patch_selection.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/patch/profile_chooser.h"
#include "tarvik/windows/patch/profiles_list.h"

namespace {

constexpr int kColumns = 32, kRows = kUniverseChannels / kColumns;
// In pixels. Cells reach it when the widget is 514 wide: (514 - 2) / 32 = 16. In narrower ones the
// background has no numbers.
constexpr int kNarrowestNumbered = 16;
constexpr int kInversionIcon = 12;

constexpr QRgb kBlockLine = qRgb(60, 80, 120), kFirstAddress = qRgb(80, 0, 0);
constexpr QRgb kSelectedLine = qRgb(0, 0, 0);
constexpr QRgb kConflictLine = qRgb(220, 0, 0), kConflictFill = qRgb(240, 150, 150);

QFont NewFont(int points, int weight = QFont::Normal) {
    return {QStringLiteral("Arial"), points, weight};
}

}  // namespace

CPatchWnd::CPatchWnd(CPatchCopy &workingCopy, CPatchSelection &selected, CProfileChooser &profiles, QTabBar &tabs,
                     QWidget *parent)
    : QWidget(parent), patch(workingCopy), selection(selected), chooser(profiles), universeTabs(tabs) {
    setAcceptDrops(true);
    setMinimumSize(kColumns * 12, kRows * 12);
    connect(&universeTabs, &QTabBar::currentChanged, this, &CPatchWnd::OnUniverseChanged);
}

int CPatchWnd::Universe() const {
    return universeTabs.currentIndex();
}

// While fixtures are being moved, a change of tab is part of the gesture and takes them along.
// Otherwise the selection is emptied, because it would refer to fixtures of a universe that is no
// longer shown.
void CPatchWnd::OnUniverseChanged() {
    if (gesture == Gesture::Move) {
        selection.MoveToUniverse(Universe());
    } else {
        selection.Clear();
    }
    update();
}

// --- The grid

QSize CPatchWnd::CellSize() const {
    // Whole pixels only: a width of 384 gives 382 / 32 = 11 per cell. The lower limit of one pixel
    // keeps AddressAt from dividing by zero in a tiny widget.
    return QSize((width() - 2) / kColumns, (height() - 2) / kRows).expandedTo({1, 1});
}

// The extra pixel holds the right and bottom lines of the last cells, as drawRect draws one pixel
// beyond the size of a rectangle. What the rounding in CellSize leaves over is split between both
// sides: (384 - 353) / 2 = 15 at the left.
QRect CPatchWnd::GridRect() const {
    const QSize grid(CellSize().width() * kColumns + 1, CellSize().height() * kRows + 1);
    return {QPoint((width() - grid.width()) / 2, (height() - grid.height()) / 2), grid};
}

QRect CPatchWnd::CellRect(int address) const {
    const QSize cell = CellSize();
    return {GridRect().topLeft() + QPoint(address % kColumns * cell.width(), address / kColumns * cell.height()), cell};
}

// Points outside the grid are clamped to its edge, so a result doesn't mean that the point was on
// a cell. Callers for which that matters also ask GridRect.
int CPatchWnd::AddressAt(const QPoint &point) const {
    const QPoint inGrid = point - GridRect().topLeft();
    return std::clamp(inGrid.y() / CellSize().height(), 0, kRows - 1) * kColumns +
           std::clamp(inGrid.x() / CellSize().width(), 0, kColumns - 1);
}

// One rectangle for each row that the block touches; both ends are included. For 30 to 70 these
// are 30 to 31, 32 to 63 and 64 to 70: after each step, start is the first address of the next
// row.
QRegion CPatchWnd::BlockRegion(int first, int last) const {
    QRegion region;
    for (int start = first; start <= last; start = (start / kColumns + 1) * kColumns) {
        region += CellRect(start) | CellRect(std::min(last, start / kColumns * kColumns + kColumns - 1));
    }
    return region;
}

// --- Painting

void CPatchWnd::PaintBackground() {
    const QRect grid = GridRect();
    const QSize pixels = grid.size() * devicePixelRatioF();
    // The grid is painted again only when its size in device pixels changes, so that a repaint
    // during a drag just copies the pixmap. A new scale of the screen changes that size too.
    if (background.size() == pixels) {
        return;
    }
    background = QPixmap(pixels);
    background.setDevicePixelRatio(devicePixelRatioF());
    background.fill(CSkinManager::Color(SkinColor::PatchGround));
    QPainter painter(&background);
    // CellRect answers in coordinates of the widget, while the pixmap begins at the corner of the
    // grid.
    painter.translate(-grid.topLeft());
    painter.setFont(NewFont(6));
    for (int address = 0; address < kUniverseChannels; ++address) {
        painter.setPen(CSkinManager::Color(SkinColor::PatchLines));
        painter.drawRect(CellRect(address));
        if (CellSize().width() >= kNarrowestNumbered) {
            painter.setPen(CSkinManager::Color(SkinColor::PatchNumbers));
            painter.drawText(CellRect(address), Qt::AlignCenter, QString::number(address + 1));
        }
    }
}

CPatchWnd::BlockLook CPatchWnd::SelectedLook(bool hasConflict) {
    if (hasConflict) {
        return {QBrush(QColor(kConflictFill), Qt::DiagCrossPattern), QColor(kConflictLine), QColor(kConflictLine)};
    }
    return {CSkinManager::Color(SkinColor::Selected), QColor(kSelectedLine), QColor(kSelectedLine)};
}

void CPatchWnd::PaintBlock(QPainter &painter, int first, int last, const BlockLook &look) const {
    QPainterPath shape;
    shape.addRegion(BlockRegion(first, last));
    painter.setPen(look.line);
    painter.setBrush(look.fill);
    // A block on several rows consists of touching rectangles. Simplifying merges them into one
    // outline; otherwise lines would be drawn between its rows.
    painter.drawPath(first / kColumns == last / kColumns ? shape : shape.simplified());
    painter.setPen(Qt::black);
    if (last > first) {
        painter.setFont(NewFont(6));
        painter.drawText(CellRect(last).translated(-2, 0), Qt::AlignRight | Qt::AlignTop, QString::number(last + 1));
    }
    // Only a solid fill has one colour against which the number can be made readable. The crossed
    // pattern of a conflict keeps the colour given in the look.
    const bool isPlain = look.fill.style() == Qt::SolidPattern;
    painter.setPen(isPlain ? ReadableOn(look.fill.color(), look.firstAddress) : look.firstAddress);
    painter.setFont(NewFont(8, QFont::ExtraBold));
    painter.drawText(CellRect(first).translated(2, 0), Qt::AlignLeft | Qt::AlignTop | Qt::TextDontClip,
                     QString::number(first + 1));
}

void CPatchWnd::PaintEntry(QPainter &painter, const CPatchEntry &entry, const BlockLook &look) const {
    PaintBlock(painter, entry.First(), entry.Last(), look);
    // A single channel has room for its number only, so it gets neither a name nor inversion
    // icons.
    if (entry.ChannelCount() < 2) {
        return;
    }
    const QRegion region = BlockRegion(entry.First(), entry.Last());
    painter.setPen(Qt::black);
    painter.setFont(NewFont(8));
    for (const QRect &row : region) {
        // Its number tells a fixture from its neighbours: that end of the name stays.
        const QRect room = row.adjusted(2, 0, -2, 0);
        painter.drawText(room, Qt::AlignHCenter | Qt::AlignBottom,
                         painter.fontMetrics().elidedText(entry.name, Qt::ElideMiddle, room.width()));
    }
    // Tilt starts at the middle of the first rectangle and pan ends there, so both fit side by
    // side: with the middle at 40, pan begins at 28 and tilt at 40.
    const QRect icon(region.begin()->center().x(), region.begin()->top() + 2, kInversionIcon, kInversionIcon);
    if (entry.invertPan) {
        painter.drawPixmap(icon.translated(-kInversionIcon, 0), CSkinManager::Picture(Icon32::InvertPan));
    }
    if (entry.invertTilt) {
        painter.drawPixmap(icon, CSkinManager::Picture(Icon32::InvertTilt));
    }
}

void CPatchWnd::paintEvent(QPaintEvent *) {
    // Comes before the painter of the widget is opened, as it may have to paint into the pixmap
    // with a painter of its own.
    PaintBackground();
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::Panel));
    painter.drawPixmap(GridRect().topLeft(), background);
    for (CPatchEntry *entry : patch.InUniverse(Universe())) {
        if (!selection.Contains(entry)) {
            PaintEntry(painter, *entry,
                       {CSkinManager::Color(entry->item ? SkinColor::MatrixBlock : SkinColor::Cell), QColor(kBlockLine),
                        QColor(kFirstAddress)});
        }
    }
    // Selected fixtures come after the others, as they may lie over them during a move, and the
    // conflict has to be seen.
    for (const CPatchEntry *entry : selection.Entries()) {
        PaintEntry(painter, *entry, SelectedLook(entry->conflict));
    }
    if (dropAddress) {
        PaintBlock(painter, *dropAddress, *dropAddress + chooser.ChannelCount() - 1,
                   SelectedLook(!IsDropFree(*dropAddress)));
    }
    if (gesture == Gesture::Band) {
        painter.setPen(CSkinManager::Color(SkinColor::Current));
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(QRect(pressed, pointer).normalized() & GridRect());
    }
}

// --- The mouse

/// The numbers in the grid are small, and narrow cells have none.
bool CPatchWnd::event(QEvent *event) {
    if (event->type() != QEvent::ToolTip) {
        return QWidget::event(event);
    }
    const auto *help = static_cast<QHelpEvent *>(event);
    const int address = AddressAt(help->pos());
    QString tip = QString::number(address + 1);
    if (const CPatchEntry *entry = patch.BlockAt(Universe(), address)) {
        tip = QStringLiteral("%1: %2 (%3 - %4)").arg(tip, entry->name).arg(entry->First() + 1).arg(entry->Last() + 1);
    }
    // An empty text hides the tip outside the grid, where AddressAt would still name a cell. The
    // rectangle makes Qt hide it as soon as the mouse leaves that cell.
    QToolTip::showText(help->globalPos(), GridRect().contains(help->pos()) ? tip : QString(), this, CellRect(address));
    return true;
}

void CPatchWnd::mousePressEvent(QMouseEvent *event) {
    // A second button pressed during a gesture must not replace its starting point.
    if (gesture != Gesture::None) {
        return;
    }
    pressed = pointer = event->pos();
    CPatchEntry *entry = patch.BlockAt(Universe(), AddressAt(pressed));
    // Shift starts a band even on a fixture, so that a click with it reaches SelectInRect, which
    // can take the whole matrix.
    if (!entry || !GridRect().contains(pressed) || event->modifiers().testFlag(Qt::ShiftModifier)) {
        gesture = Gesture::Band;
        return;
    }
    if (event->modifiers().testFlag(Qt::ControlModifier)) {
        selection.Toggle(*entry);
    } else if (!selection.Contains(entry)) {
        selection.Clear();
        selection.Add(*entry);
    }
    emit changed();
    if (event->button() == Qt::RightButton) {
        emit menuWanted(event->globalPos());
        return;
    }
    gesture = Gesture::Move;
    setCursor(Qt::SizeAllCursor);
}

void CPatchWnd::mouseMoveEvent(QMouseEvent *event) {
    pointer = event->pos();
    if (gesture == Gesture::Move) {
        const QPoint onTabs = universeTabs.mapFromGlobal(event->globalPos());
        const int tab = universeTabs.rect().contains(onTabs) ? universeTabs.tabAt(onTabs) : -1;
        if (tab >= 0) {
            // Emits currentChanged when the tab is a different one, and OnUniverseChanged then
            // moves the selection. Staying on the same tab does nothing more.
            universeTabs.setCurrentIndex(tab);
        } else {
            // The offset counts from the press, not from the last event: pressed at 10 and now at
            // 45, it is 35.
            selection.Move(Universe(), AddressAt(pointer) - AddressAt(pressed));
        }
    }
    update();
}

void CPatchWnd::mouseReleaseEvent(QMouseEvent *event) {
    // Cleared first, so that a DropGesture arriving while the message is shown finds no move to
    // cancel a second time.
    const Gesture ended = std::exchange(gesture, Gesture::None);
    unsetCursor();
    if (ended == Gesture::Band) {
        // Uniting two rectangles of one pixel works in every direction of the drag, and a mere
        // click still gives a band that can hit a block.
        SelectInRect(QRect(pressed, pressed) | QRect(pointer, pointer), event->modifiers());
    } else if (selection.HasConflict()) {
        selection.CancelMove(Universe());
        update();
        ShowInformation(this, Translate(Text::Warning), Translate(Text::AddressTooHigh));
    } else {
        selection.CommitMove();
    }
    emit changed();
}

void CPatchWnd::DropGesture() {
    if (std::exchange(gesture, Gesture::None) == Gesture::Move) {
        selection.CancelMove(Universe());
    }
}

void CPatchWnd::SelectInRect(const QRect &band, Qt::KeyboardModifiers keys) {
    const bool toggles = keys.testFlag(Qt::ControlModifier);
    PatchEntries hits = patch.InUniverse(Universe());
    EraseIf(hits,
            [&](const CPatchEntry *entry) { return !BlockRegion(entry->First(), entry->Last()).intersects(band); });
    // Control keeps the selection only if the band hits something; an empty band clears it in
    // either case.
    if (!toggles || hits.isEmpty()) {
        selection.Clear();
    }
    const CPatchItem *added = nullptr;
    for (CPatchEntry *entry : qAsConst(hits)) {
        if (keys.testFlag(Qt::ShiftModifier) && entry->item) {
            // Skips AddMatrixOf for neighbouring hits of the same item. Only the last item is
            // remembered, so hits of A, A, B call it twice.
            if (std::exchange(added, entry->item) != entry->item) {
                selection.AddMatrixOf(*entry);
            }
        } else if (toggles) {
            selection.Toggle(*entry);
        } else {
            selection.Add(*entry);
        }
    }
}

// --- A profile from the list

int CPatchWnd::DropAddress(const QPoint &point) const {
    // Shifts the start back so that the whole profile fits: with 10 channels, a drop on the last
    // cell starts 9 cells before it.
    return std::max(std::min(AddressAt(point), kUniverseChannels - chooser.ChannelCount()), 0);
}

bool CPatchWnd::IsDropFree(int address) const {
    return CPatchCopy::IsRangeFree(patch.TakenChannels(Universe()), address, chooser.ChannelCount());
}

// Refusing here keeps Qt from sending the moves and the drop, so those handlers can count on a
// profile that can be patched and fits into a universe.
void CPatchWnd::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(CProfilesList::kDragFormat) && chooser.CanPatch() &&
                       chooser.ChannelCount() <= kUniverseChannels);
    if (event->isAccepted()) {
        selection.Clear();
        emit changed();
    }
}

void CPatchWnd::dragMoveEvent(QDragMoveEvent *event) {
    // On the first move dropAddress is still empty, which differs from any address, so the preview
    // appears at once. Later only a new address repaints.
    if (std::exchange(dropAddress, DropAddress(event->pos())) != DropAddress(event->pos())) {
        update();
    }
    event->accept();
}

void CPatchWnd::dragLeaveEvent(QDragLeaveEvent *) {
    dropAddress.reset();
    update();
}

void CPatchWnd::dropEvent(QDropEvent *event) {
    dropAddress.reset();
    event->accept();
    const int first = DropAddress(event->pos()), count = chooser.ChannelCount();
    // The lowest fixture touched decides, even if it doesn't start at the drop address: 4 channels
    // dropped at 10 reach one at 12 to 15, and droppedOn is emitted for it. If its channel count
    // differs, nothing is patched.
    CPatchEntry *covered = nullptr;
    for (int address = first; !covered && address < first + count; ++address) {
        covered = patch.BlockAt(Universe(), address);
    }
    if (!covered) {
        patch.PatchRow(*chooser.PrepareProfile(), chooser.Name(), ChannelPosition(Universe(), first), 1, count);
    } else if (covered->ChannelCount() == count) {
        emit droppedOn(covered);
    }
    emit changed();
}
