/*
 * Shows a list of steps as a table and turns mouse input into selections, drags and typed times.
 * Refresh builds the rows, which point into the step list, so it has to run again whenever steps
 * are added, removed or retimed. A press starts in SelectAt, moves extend the selection or drag a
 * row, and the release reports the outcome through drop and selChanged. Typed times go from
 * EditTime through CommitTime into the step, followed by a Refresh.
 */
#include "grelmo/windows/effects/steps/steps_table.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>

#include "common/base/shown_time.h"
#include "common/widgets/frame.h"
#include "common/widgets/readable_color.h"
#include "grelmo/effects/steps/step_list.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/effects/steps/time_step_dlg.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kRowHeight = 30;
// Left edges of the columns, then the smallest width of the table. The last column stretches
// beyond that to the width of the widget.
constexpr int kColumnEdges[] = {0, 40, 160, 280, 400};
constexpr QRect kGroupIcon(14, 4, 23, 23);  // within its cell
// A longer typed time is cut to this when it is committed.
constexpr int kLongestTypedMs = 43 * 60'000;

/// Empty from an hour on.
QString TimeText(qint64 ms) {
    // The limit is checked before the cast, so a long total cannot overflow the int.
    return ms < 3'600'000 ? MinutesText(QTime::fromMSecsSinceStartOfDay(int(ms))) : QString();
}

void PaintCell(QPainter &painter, const QRect &cell, const QString &text, SkinColor ground) {
    painter.fillRect(cell, CSkinManager::Color(ground));
    painter.setPen(ReadableOn(CSkinManager::Color(ground), CSkinManager::Color(SkinColor::Text)));
    painter.drawText(cell, Qt::AlignCenter, text);
    // One pixel larger to the right and below, so that neighbouring cells overlap there and share
    // a single line.
    DrawFrame(painter, cell.adjusted(0, 0, 1, 1), Qt::black);
}

}  // namespace

CStepsTable::CStepsTable(CStepList &steps, QWidget *parent) : QWidget(parent), steps(steps) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Refresh();
}

void CStepsTable::Refresh() {
    rows.clear();
    // The totals follow the first pass, which can differ from later ones. With a cycle of 4000 ms
    // and a first pass of 4500 they start at 500, so steps of 1000 and 3000 show 1500 and 4500.
    qint64 total = steps.FirstPassDuration() - steps.CycleDuration();
    for (const auto &step : steps.Steps()) {
        total += qint64(step->fade) + step->wait;
        // Neighbouring steps of the same group share one row, which points to the first of them
        // and takes the total after the last. A, G, G, B gives three rows. Steps of one group with
        // another step between them get separate rows.
        if (rows.empty() || !step->group || step->group != rows.back().first->group) {
            rows.push_back({step.get(), 0});
        }
        rows.back().total = total;
    }
    // One row more for the titles and one pixel more for the lowest border.
    setMinimumSize(kColumnEdges[kColumns], (int(rows.size()) + 1) * kRowHeight + 1);
    update();
}

void CStepsTable::SelectRow(int row) {
    // A negative row becomes a huge size_t and fails the comparison, so -1 clears the selection.
    selection = size_t(row) < rows.size() ? QVector<int>{row} : QVector<int>();
    update();
}

void CStepsTable::SetPlayingRow(int row) {
    playingRow = row;
    // A disabled widget gets no mouse events, so nothing can be chosen or edited while the steps
    // play. A negative row ends this.
    setEnabled(row < 0);
    update();
}

// Row -1 is the title row, at y 0; row 2 begins at (2 + 1) * 30 = 90.
QRect CStepsTable::CellRect(int row, int column) const {
    const int right = column == kTotal ? width() - 1 : kColumnEdges[column + 1];
    return {kColumnEdges[column], (row + 1) * kRowHeight, right - kColumnEdges[column], kRowHeight};
}

int CStepsTable::RowAt(const QPoint &point) const {
    const int row = (point.y() - kRowHeight) / kRowHeight;
    return size_t(row) < rows.size() ? row : -1;
}

// Painting

void CStepsTable::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.setFont(QFont(QStringLiteral("Arial"), 10));
    painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::Frame));
    const QString titles[] = {QStringLiteral("#"), Translate(Text::FadeTime), Translate(Text::HoldTime),
                              Translate(Text::Total)};
    for (int column = 0; column < kColumns; ++column) {
        PaintCell(painter, CellRect(-1, column), titles[column], SkinColor::Panel);
    }
    const int end = std::min(event->rect().bottom() / kRowHeight, int(rows.size()));
    for (int row = std::max(event->rect().top() / kRowHeight - 2, 0); row < end; ++row) {
        PaintRow(painter, row);
    }
}

void CStepsTable::PaintRow(QPainter &painter, int row) const {
    const CEffectStep &step = *rows[size_t(row)].first;
    // During play only the playing row is marked; the selection is kept and shows again
    // afterwards.
    const bool isMarked = playingRow < 0 ? selection.contains(row) : row == playingRow;
    const SkinColor ground = isMarked            ? SkinColor::Selected
                             : row == dragTarget ? SkinColor::Dragged
                             : step.group        ? SkinColor::GeneratedRow
                                                 : SkinColor::Dialog;
    PaintCell(painter, CellRect(row, kNumber), QString::number(row + 1), SkinColor::Panel);
    if (step.group) {
        // The union of both cells: a group has no single fade or hold time, so its name and icon
        // take that space.
        const QRect cell = CellRect(row, kFade) | CellRect(row, kHold);
        PaintCell(painter, cell, step.group->Name(), ground);
        painter.drawPixmap(kGroupIcon.translated(cell.topLeft()), CSkinManager::Picture(step.group->Icon()));
    } else {
        PaintCell(painter, CellRect(row, kFade), TimeText(step.fade), ground);
        PaintCell(painter, CellRect(row, kHold), TimeText(step.wait), ground);
    }
    PaintCell(painter, CellRect(row, kTotal), TimeText(rows[size_t(row)].total), ground);
}

// Choosing rows

void CStepsTable::SelectAt(const QMouseEvent &event) {
    const int row = RowAt(event.pos());
    if (row < 0) {
        return;
    }
    update();
    // Notes that the release still has to report the selection, and lets moves extend it.
    isPressed = true;
    pressedRow = row;
    if (event.modifiers().testFlag(Qt::ShiftModifier) && !selection.isEmpty()) {
        // The range starts from the row added last, not from the topmost. With 5 last and a shift
        // click on 2, rows 2, 3 and 4 are appended.
        const int last = selection.last();
        for (int between = std::min(last, row); between <= std::max(last, row); ++between) {
            if (!selection.contains(between)) {
                selection.append(between);
            }
        }
        emit selChanged();
    } else if (!event.modifiers().testFlag(Qt::ControlModifier)) {
        selection = {row};
    } else if (selection.removeOne(row)) {
        // Otherwise the next mouse move would add the row again.
        isPressed = false;
        emit selChanged();
    } else {
        selection.append(row);
    }
}

bool CStepsTable::EditEffectAt(const QPoint &point) {
    const int row = RowAt(point);
    if (row < 0 || !rows[size_t(row)].first->group) {
        return false;
    }
    // Another editor takes the table's place, so no release may come.
    if (std::exchange(isPressed, false)) {
        emit selChanged();
    }
    emit editEffect(row);
    return true;
}

void CStepsTable::mousePressEvent(QMouseEvent *event) {
    // While a time is being typed, a click only commits it and does not change the selection.
    if (timeEdit) {
        CommitTime();
        return;
    }
    SelectAt(*event);
    if (event->modifiers().testFlag(Qt::ControlModifier)) {
        EditEffectAt(event->pos());
    }
}

void CStepsTable::mouseMoveEvent(QMouseEvent *event) {
    const int row = RowAt(event->pos());
    if (!isPressed || row < 0) {
        return;
    }
    // Once a drag has begun, moves only change its target, even if Shift is released. Without a
    // drag, each row the mouse crosses joins the selection.
    if (dragSource >= 0) {
        dragTarget = row;
    } else if (event->modifiers().testFlag(Qt::ShiftModifier)) {
        dragSource = pressedRow;  // the mouse may have left it before it's a drag
        dragTarget = row;
        setCursor(QCursor(CSkinManager::Picture(CommonPicture::DraggedStep), 0, 0));
    } else if (!selection.contains(row)) {
        selection.append(row);
    }
    update();
}

void CStepsTable::mouseReleaseEvent(QMouseEvent *) {
    if (dragSource >= 0) {
        unsetCursor();
        update();
        // Both rows are reset before the slots run, so they find the table without a drag.
        emit drop(std::exchange(dragSource, -1), std::exchange(dragTarget, -1));
    }
    if (std::exchange(isPressed, false)) {
        emit selChanged();
    }
}

// Editing a time

void CStepsTable::mouseDoubleClickEvent(QMouseEvent *event) {
    CommitTime();
    // Qt sends a double click in place of the second press, so the row has to be chosen here too.
    SelectAt(*event);
    const int row = RowAt(event->pos());
    if (row < 0 || EditEffectAt(event->pos())) {
        return;
    }
    for (const int column : {kFade, kHold}) {
        // The right edge belongs to the column: x 41 to 160 edits the fade time, 161 to 280 the
        // hold time.
        if (event->x() > kColumnEdges[column] && event->x() <= kColumnEdges[column + 1]) {
            EditTime(row, column);
        }
    }
}

void CStepsTable::EditTime(int row, int column) {
    const CEffectStep &step = *rows[size_t(row)].first;
    editedRow = row;
    editedColumn = column;
    timeEdit = new CCustomTimeEdit(false, this);
    timeEdit->SetMSecs(column == kFade ? step.fade : step.wait);
    timeEdit->EditCell();
    // Leaving the cell either takes the time or discards it, depending on keep.
    connect(timeEdit, &CClockEdit::cellLeft, this, [this](bool keep) { keep ? CommitTime() : CloseTimeEdit(); });
    Editor::FillBackground(*timeEdit, CSkinManager::Color(SkinColor::Dialog));
    timeEdit->setGeometry((CellRect(row, kFade) | CellRect(row, kTotal)).adjusted(1, 1, 0, 0));
    timeEdit->show();
    timeEdit->setFocus(Qt::TabFocusReason);  // which selects the number
}

void CStepsTable::CommitTime() {
    if (!timeEdit) {
        return;
    }
    // Has to be read before CloseTimeEdit, which clears timeEdit.
    const int ms = std::min(timeEdit->GetMSecs(), kLongestTypedMs);
    CloseTimeEdit();
    CEffectStep &step = *rows[size_t(editedRow)].first;
    // Both times are passed, the one not edited with its present value.
    SetStepTimes(step, editedColumn == kFade ? ms : step.fade, editedColumn == kHold ? ms : step.wait);
    GetMainWnd().SetModified();
    // A new time shifts the totals of this row and all below it.
    Refresh();
}

void CStepsTable::CloseTimeEdit() {
    CClockEdit *edit = std::exchange(timeEdit, nullptr);  // first: it tells when it loses the keyboard
    // The keyboard returns to the table only if it was inside the edit. If the user has already
    // gone to another widget, that one keeps it.
    if (edit && edit->isAncestorOf(QApplication::focusWidget())) {
        setFocus();
    }
    if (edit) {
        edit->hide();
        // Deferred, because this can run from within a signal of the edit itself.
        edit->deleteLater();
    }
}
