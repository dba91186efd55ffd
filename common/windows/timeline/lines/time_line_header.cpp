/*
 * Draws the header column row by row, turns clicks into changes of the lines, and reorders rows by
 * drag and drop. Painting and hit tests both take their places from ButtonsOf, so what is seen and
 * what is hit agree. Changes to the lines go through the editor and end with Commit, and the
 * editor's linesChanged brings back the new height and a repaint. Commands carry the index of a
 * row and look the line up again after anything that may have waited for the user. A row pressed
 * in mousePressEvent is what mouseMoveEvent drags and dropEvent moves.
 */
#include "common/windows/timeline/lines/time_line_header.h"

#include <QDrag>
#include <QMenu>
#include <QMimeData>
#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/lines/line_painter.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr int kWidth = 200;
// The step is one pixel less than the height, so neighbouring switches share a pixel row. A click
// there goes to the upper one, which ButtonsOf lists first.
constexpr int kButton = 16, kSwitchStep = 15, kSwitchWidth = 32;
constexpr int kNameMargin = 28;
// A negative hot spot lies outside the picture: the dragged row hangs 10 pixels to the right of
// the pointer and 10 below it, leaving the drop place visible.
constexpr QPoint kDragHotSpot(-10, -10);

/// By the number of the type, from 1. Videos have the first two.
constexpr const char *kPlayerNames[] = {"Type 1 (AV Player)", "Type 2 (QT Player)", "Type 3 (FMOD Player)"};
constexpr int kVideoPlayers = 2;

}  // namespace

CTimeLineHeader::CTimeLineHeader(TimeLineParts &parts, QWidget *parent) : QWidget(parent), parts(parts) {
    setFixedWidth(kWidth);
    setAcceptDrops(true);
    connect(&parts.editor, &CLineEditor::linesChanged, this, [this] {
        // The extra pixel is for the frame of the last row, which PaintRow draws one pixel below
        // the row itself.
        setMinimumHeight(LinesHeight(this->parts.editor.Lines()) + 1);
        update();
    });
    connect(&parts.media, &CTimeLineMedia::switchesChanged, this, [this] { update(); });
}

// The places depend on the row alone. Where places overlap, the order of the list decides which
// one a click hits.
std::vector<CTimeLineHeader::ButtonPlace> CTimeLineHeader::ButtonsOf(const LineRow &row) {
    if (!row.line || row.line->kind == kStandAloneTrack) {
        return {};
    }
    const auto at = [](Button button, int x, int y) { return ButtonPlace{button, QRect(x, y, kButton, kButton)}; };
    const auto switchAt = [](Button button, int y) { return ButtonPlace{button, QRect(0, y, kSwitchWidth, kButton)}; };
    // QRect::right() is the last pixel inside, hence the + 1. In a row that covers x from 0 to 199
    // the button starts at 199 + 1 - 16 = 184 and ends at 199.
    const int top = row.rect.top() + 1, right = row.rect.right() + 1 - kButton;
    std::vector<ButtonPlace> places{at(Button::Add, right, row.rect.bottom() + 1 - kButton),
                                    at(Button::Remove, right, top)};
    if (row.line->kind == kVideoTrack) {
        places.push_back(switchAt(Button::Screen, top));
    }
    if (row.line->IsMedia()) {
        // The second slot, also when there is no screen switch above it, so the sound switch has
        // the same height in each media line.
        places.push_back(switchAt(Button::Sound, top + kSwitchStep));
        places.push_back(switchAt(Button::Wave, top + 2 * kSwitchStep));
    }
    return places;
}

LineRow CTimeLineHeader::RowAt(const QPoint &point) const {
    // The "::" is needed: without it the name would be this method, not the function that knows
    // the layout.
    return ::RowAt(parts.editor.Lines(), width(), point);
}

/// Null when it has gone while a box or a menu was open.
CTimeLine *CTimeLineHeader::LineAt(int index) const {
    const TimeLines &lines = parts.editor.Lines();
    // Takes any index, also the -1 that pressedRow has at rest, so callers need no check of their
    // own.
    return index >= 0 && index < int(lines.size()) ? lines[size_t(index)].get() : nullptr;
}

// --- Painting

void CTimeLineHeader::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.fillRect(rect(), parts.look.Color(LineCol::Ground));
    for (const LineRow &row : LineRows(parts.editor.Lines(), width())) {
        if (row.rect.intersects(event->rect())) {
            PaintRow(painter, row);
        }
    }
}

void CTimeLineHeader::PaintRow(QPainter &painter, const LineRow &row) const {
    // The drop place goes before the colour of the row, and the text colour below is chosen to
    // suit whichever ground it is.
    const QColor ground = row.index == dropTarget ? parts.look.Color(LineCol::DropPlace) : RowColor(parts.look, row);
    DrawBox(painter, row.rect.adjusted(0, 0, 0, 1), ground, Theme().Color(Col::Frame));
    const QRect name = row.rect.adjusted(kNameMargin, 0, -kNameMargin, 0);
    painter.setPen(ReadableOn(ground, Theme().Color(Col::Text)));
    painter.drawText(name, Qt::AlignCenter, fontMetrics().elidedText(row.line->name, Qt::ElideRight, name.width()));
    // After the name, since a switch is 32 wide and the margin only 28: where a long name reaches
    // under it, the switch stays whole.
    for (const ButtonPlace &place : ButtonsOf(row)) {
        PaintButton(painter, *row.line, place);
    }
}

void CTimeLineHeader::PaintButton(QPainter &painter, const CTimeLine &line, const ButtonPlace &place) const {
    const auto paintSwitch = [&](LinePic role, bool isOn) {
        painter.save();
        painter.setClipRect(place.rect, Qt::IntersectClip);
        // The picture holds both states, one above the other, with "on" 16 pixels further down.
        // For "on" it is drawn 16 higher, and the clip leaves just the part inside the place.
        painter.drawPixmap(place.rect.topLeft() - QPoint(0, isOn ? kButton : 0), parts.look.Picture(role));
        painter.restore();
    };
    if (line.IsMedia()) {  // whose ground is too bright for the pictures
        painter.fillRect(place.rect, parts.look.Color(LineCol::Ground));
    }
    switch (place.button) {
        case Button::Screen:
            // This state belongs to the host's data, while sound and wave are fields of the line.
            return paintSwitch(LinePic::ScreenSwitch, parts.host.VideoWindow().visible);
        case Button::Sound:
            return paintSwitch(LinePic::SoundSwitch, line.sound);
        case Button::Wave:
            return paintSwitch(LinePic::WaveSwitch, line.wave);
        case Button::Remove:
            return painter.drawPixmap(place.rect, Theme().Picture(Pic::Minus, kButton));
        case Button::Add:
            return painter.drawPixmap(place.rect, Theme().Picture(Pic::Plus, kButton));
    }
}

// --- The mouse

void CTimeLineHeader::mousePressEvent(QMouseEvent *event) {
    const LineRow row = RowAt(event->pos());
    // Cleared first, so that a press that ends at a button or in the menu can't start a drag with
    // the row of an earlier one.
    pressedRow = -1;
    // Buttons come before the menu and don't ask which mouse button it was: a right click on one
    // runs it too.
    if (!row.line || PressButton(row, *event)) {
        return;
    }
    if (event->button() == Qt::RightButton) {
        return ShowMenu(row, event->globalPos());
    }
    pressedRow = row.index;
    // Kept for the picture of the drag, since the mouse may be over another row when the first
    // move arrives.
    pressPoint = event->pos();
}

void CTimeLineHeader::mouseReleaseEvent(QMouseEvent *) {
    pressedRow = -1;
}

void CTimeLineHeader::mouseDoubleClickEvent(QMouseEvent *event) {
    const LineRow row = RowAt(event->pos());
    const std::vector<ButtonPlace> places = ButtonsOf(row);
    const auto isHit = [event](const ButtonPlace &place) { return place.rect.contains(event->pos()); };
    // The second click of a fast pair arrives here and not as a press. On a button it does
    // nothing, so quick clicking there opens no box for the name.
    if (std::none_of(places.begin(), places.end(), isHit)) {
        RenameLine(row.index);
    }
}

bool CTimeLineHeader::PressButton(const LineRow &row, const QMouseEvent &event) {
    for (const ButtonPlace &place : ButtonsOf(row)) {
        if (place.rect.contains(event.pos())) {
            Run(place.button, row, event.modifiers().testFlag(Qt::ControlModifier));
            // The press counts as used even if the command was refused, for instance for want of
            // the right to edit.
            return true;
        }
    }
    return false;
}

void CTimeLineHeader::Run(Button button, const LineRow &row, bool withControl) {
    switch (button) {
        case Button::Add:
            // The new line goes below the row: the button of row 2 inserts at 3.
            return AddLine(row.index + 1);
        case Button::Remove:
            return RemoveLine(row.index);
        case Button::Screen:
            // With Ctrl, a window that is being shown forgets its stored place.
            return parts.media.SetVideoVisible(!parts.host.VideoWindow().visible, withControl);
        case Button::Sound:
            return Switch(row.index, &CTimeLine::sound);
        case Button::Wave:
            return Switch(row.index, &CTimeLine::wave);
    }
}

// --- Commands

void CTimeLineHeader::ShowMenu(const LineRow &row, const QPoint &globalPoint) {
    const TimeLineLook &look = parts.look;
    // For row 2 the new line gets index 3 or 2, as the look of the program wants it. The entries
    // capture numbers, not the line, which may be gone when one is chosen.
    const int index = row.index, addAt = look.traits.menuAddsBelow ? index + 1 : index;
    QMenu &menu = *NewPopupMenu(this);
    menu.addAction(look.Picture(LinePic::SmallRename), Translate(Text::Rename), [this, index] { RenameLine(index); });
    menu.addAction(look.Picture(LinePic::SmallAdd), Translate(Text::Add), [this, addAt] { AddLine(addAt); });
    // Sent between Add and Remove, so that entries which a program appends stand there.
    emit menuOpening(menu);
    menu.addAction(look.Picture(LinePic::SmallRemove), Translate(Text::Remove), [this, index] { RemoveLine(index); });
    if (row.line->IsMedia() && !parts.transport.IsPlaying() && !parts.host.IsAnyPlaying()) {
        AddPlayerMenu(*menu.addMenu(look.Picture(LinePic::SmallPlay), Translate(Text::Player)), row.line->kind);
    }
    PopUpBeside(menu, globalPoint);
}

void CTimeLineHeader::AddPlayerMenu(QMenu &menu, int lineKind) {
    // A video line offers types 1 and 2, another media line all three.
    const int count = lineKind == kVideoTrack ? kVideoPlayers : int(std::size(kPlayerNames));
    for (int type = 1; type <= count; ++type) {
        AddCheck(menu, kPlayerNames[type - 1], type == parts.host.PlayerType(lineKind), [this, lineKind, type] {
            // PlayerType gives a reference, so this writes the host's setting. TakePlayerTypes
            // then compares it with the players and reloads only if it differs.
            parts.host.PlayerType(lineKind) = type;
            parts.media.TakePlayerTypes();
        });
    }
}

void CTimeLineHeader::AddLine(int index) {
    if (parts.host.Allow(TimeLineRight::Edit)) {
        parts.editor.InsertSceneLine(index);
        parts.editor.Commit();
    }
}

void CTimeLineHeader::RemoveLine(int index) {
    // The last line stays, so there is no moment without a line.
    const CTimeLine *const line = parts.MayEdit() && parts.editor.Lines().size() > 1 ? LineAt(index) : nullptr;
    if (!line) {
        return;
    }
    // While the question is open, a trigger may play it or open another time line.
    if (line->blocks.empty() ||
        (AskToRemove(this, NameThings({}, {line->name})) && parts.transport.IsEditable() && LineAt(index) == line)) {
        // After the question the line is compared by address only and not read, as it may have
        // been deleted meanwhile.
        parts.editor.RemoveLine(index);
        parts.editor.Commit();
    }
}

void CTimeLineHeader::Switch(int index, bool CTimeLine::*option) {
    // Allow stands first because it may ask for the password. The line is looked up only after
    // that, here and in RenameLine.
    if (!parts.host.Allow(TimeLineRight::Edit) || !LineAt(index)) {
        return;
    }
    CTimeLine &line = *LineAt(index);
    line.*option = !(line.*option);
    // Music that was switched off is let go at once, without waiting for the commit.
    parts.media.TakeSound();
    parts.editor.UpdateLine(line);
    parts.editor.Commit();
    update();
}

void CTimeLineHeader::RenameLine(int index) {
    if (!parts.host.Allow(TimeLineRight::Edit) || !LineAt(index)) {
        return;
    }
    const QString name = AskText(this, Translate(Text::Rename), Translate(Text::Name) + " :", LineAt(index)->name);
    // An empty answer keeps the old name. The line is looked up once more, since the box was open
    // in between.
    if (!name.isEmpty() && LineAt(index)) {
        LineAt(index)->name = name;
        parts.editor.Commit();
        update();
    }
}

// --- Dragging rows

void CTimeLineHeader::mouseMoveEvent(QMouseEvent *) {
    if (!LineAt(pressedRow)) {
        return;
    }
    if (parts.host.IsLocked(TimeLineRight::Edit)) {
        pressedRow = -1;  // the mouse is up again when the password is there
        parts.host.Allow(TimeLineRight::Edit);
        return;
    }
    auto *drag = new QDrag(this);
    drag->setMimeData(new QMimeData);
    // The data is empty: the format alone marks the drag, and pressedRow says which row it is.
    drag->mimeData()->setData(parts.look.traits.lineDragFormat, {});
    drag->setPixmap(grab(RowAt(pressPoint).rect));
    drag->setHotSpot(kDragHotSpot);
    drag->exec(Qt::MoveAction);
    // exec() returns only when the drag is over, and dropEvent runs inside it. Clearing the row
    // any earlier would leave the drop nothing to move.
    pressedRow = -1;
    SetDropTarget(-1);
}

void CTimeLineHeader::SetDropTarget(int index) {
    // Drag moves come in quick succession, so it repaints only when the target row changes.
    if (std::exchange(dropTarget, index) != index) {
        update();
    }
}

void CTimeLineHeader::dragEnterEvent(QDragEnterEvent *event) {
    // The format alone isn't enough: a pressed row shows that the drag began in this header and
    // not in that of another time line.
    event->setAccepted(pressedRow >= 0 && event->mimeData()->hasFormat(parts.look.traits.lineDragFormat));
}

void CTimeLineHeader::dragMoveEvent(QDragMoveEvent *event) {
    SetDropTarget(RowAt(event->pos()).index);
    event->setDropAction(Qt::MoveAction);
    event->accept();
}

void CTimeLineHeader::dragLeaveEvent(QDragLeaveEvent *) {
    SetDropTarget(-1);
}

void CTimeLineHeader::dropEvent(QDropEvent *event) {
    SetDropTarget(-1);
    const int target = RowAt(event->pos()).index;
    // The row is checked again, as lines may have changed during the drag. Dropping a row on
    // itself commits nothing.
    if (LineAt(pressedRow) && target != pressedRow) {
        parts.editor.MoveLine(pressedRow, target);
        parts.editor.Commit();
    }
    event->setDropAction(Qt::MoveAction);
    event->accept();
}
