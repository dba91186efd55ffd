/*
 * Keeps the live command rows in three lists: the fixed rows, the custom rows in step with the
 * show's channels, and the strip, which holds in order the rows that aren't minimised. A change by
 * the user alters the strip and then goes through Rearranged, which lays the rows out, writes
 * their places to the show and marks it as changed. Loading runs the other way: ShowLoaded builds
 * the custom rows, reads the places into the strip and lays it out. The id of a custom row is its
 * index among the show's channels, so row list and channel list have to change together.
 */
#include "tarvik/windows/live/commands/live_commands_wnd.h"

#include <QDataStream>
#include <QDrag>
#include <QMimeData>
#include <QScrollArea>
#include <QTimer>
#include <map>

#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/windows/live/commands/add_channel_dlg.h"
#include "tarvik/windows/live/commands/command_rows.h"
#include "tarvik/windows/live/commands/common_commands.h"
#include "tarvik/windows/live/commands/custom_channel_wnd.h"
#include "tarvik/windows/live/mini_cmd_list.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// A drag carries one qint32, the row's id, under this format. Anything that lacks it is turned
// away on entry.
const QString kDragFormat = QStringLiteral("vn-cmdwnd");
constexpr int kMinimisedWidth = 102;

/// The room behind the rows, with a plus in its corner.
class CAddChannelWnd : public QWidget {
public:
    CAddChannelWnd(std::function<void()> add, QWidget *parent) : QWidget(parent), add(std::move(add)) {
        setMinimumWidth(kPlus.width());
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        DrawBox(painter, rect(), CSkinManager::Color(SkinColor::Panel), CSkinManager::Color(SkinColor::Frame));
        painter.drawPixmap(10, 10, CSkinManager::Picture(Icon32::Add));
    }
    void mousePressEvent(QMouseEvent *event) override {
        if (kPlus.contains(event->pos())) {
            add();
        }
    }

private:
    // The corner that takes the click. It is also the least width of the widget, so the plus stays
    // in reach when the rows fill the line.
    static constexpr QRect kPlus{0, 0, 60, 60};
    const std::function<void()> add;
};

// Looked up at each call and not kept, so that it follows the show that is open now.
OwnedList<CCustomChannel> &Channels() {
    return GetShow()->Content().customChannels;
}

}  // namespace

// The fixed rows have to stand in falling order of their ids, from ColorRow to ReleaseRow:
// CommandById reckons the index from the id, and the positions in the show follow the same order.
CLiveCommandsWnd::CLiveCommandsWnd(QWidget *parent)
    : QWidget(parent),
      fixedRows{new CColorWnd(this), new CLevelWnd(CLiveCmdWnd::SpeedRow, this),
                new CLevelWnd(CLiveCmdWnd::DimmerRow, this), new CButtonsWnd(CLiveCmdWnd::LiveButtonsRow, this),
                new CButtonsWnd(CLiveCmdWnd::ReleaseRow, this)},
      upperLine(new QHBoxLayout),
      lowerLine(new QHBoxLayout),
      addChannel(new CAddChannelWnd([this] { AddCustomChannel(); }, this)),
      minimised(new CMiniCmdList),
      minimisedArea(new QScrollArea(this)) {
    setAcceptDrops(true);
    for (CLiveCmdWnd *row : qAsConst(fixedRows)) {
        Adopt(*row);
    }
    minimisedArea->setWidgetResizable(true);
    minimisedArea->setFixedWidth(kMinimisedWidth);
    minimisedArea->setWidget(minimised);
    // A row that comes back goes to the end of the strip, as its former place isn't kept while it
    // is minimised.
    connect(minimised, &CMiniCmdList::maximize, this, [this](int id) {
        strip.append(CommandById(id));
        Rearranged();
    });

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    auto *lines = new QVBoxLayout;
    lines->addLayout(upperLine);
    lines->addLayout(lowerLine);
    layout->addLayout(lines, 1);
    layout->addWidget(minimisedArea);
    // Last, because it lays out the rows and needs both lines, the list of minimised rows and the
    // add area.
    CLiveCommandsWnd::ShowLoaded();
}

// --- The rows

QVector<CLiveCmdWnd *> CLiveCommandsWnd::AllRows() const {
    QVector<CLiveCmdWnd *> all = fixedRows;
    std::copy(customRows.begin(), customRows.end(), std::back_inserter(all));
    return all;
}

CLiveCmdWnd *CLiveCommandsWnd::CommandById(int id) const {
    // The fixed ids run downwards from ColorRow, -1: DimmerRow is -3 and gives -1 - (-3) = 2, the
    // third fixed row. An index out of range makes value() return null.
    return id >= 0 ? customRows.value(id) : fixedRows.value(CLiveCmdWnd::ColorRow - id);
}

CLiveCmdWnd *CLiveCommandsWnd::CommandAt(const QPoint &point) const {
    // Searches the strip alone, so a minimised row is never hit, even if its old geometry holds
    // the point.
    const auto found =
        std::find_if(strip.begin(), strip.end(), [&point](QWidget *row) { return row->geometry().contains(point); });
    return found == strip.end() ? nullptr : *found;
}

void CLiveCommandsWnd::Adopt(CLiveCmdWnd &row) {
    connect(&row, &CLiveCmdWnd::startDrag, this, &CLiveCommandsWnd::StartDragging);
    // Takes the row itself and ignores the id in the signal, because the id of a custom row
    // changes when an earlier channel is removed.
    connect(&row, &CLiveCmdWnd::minimize, this, [this, &row] {
        strip.removeOne(&row);
        Rearranged();
    });
}

/// For the first channel of the show that has none.
CCustomChannelWnd *CLiveCommandsWnd::AddCustomRow() {
    // The number of rows so far is both the index of the channel and the id of the row. The
    // channel must therefore be in the show before this is called.
    auto *row = new CCustomChannelWnd(*Channels().At(customRows.size()), customRows.size(), this);
    customRows.append(row);
    Adopt(*row);
    connect(row, &CCustomChannelWnd::edit, this, [this, row] { EditCustomChannel(*row); });
    connect(row, &CCustomChannelWnd::remove, this, [this, row] { RemoveCustomChannel(*row); });
    return row;
}

// The order matters: visibility and the list of minimised rows come first, since RowsAbove
// measures a hidden row as empty and asks whether that list takes up width.
void CLiveCommandsWnd::Arrange() {
    minimised->Clear();
    for (CLiveCmdWnd *row : AllRows()) {
        row->setVisible(strip.contains(row));
        if (!strip.contains(row)) {
            minimised->AddCommand(*row);
        }
    }
    minimisedArea->setVisible(!minimised->IsEmpty());
    BreakStrip();
}

// Adds up least widths from the left until the room is used up. With 500 pixels of width, nothing
// minimised and three rows of 200, the sums are 200, 400 and 600, so two stay above. If the
// tallest row above and the tallest below are 300 each and the pane is 500 high, two lines don't
// fit and all three stay in the upper one. The first row stays above however wide it is.
int CLiveCommandsWnd::RowsAbove() const {
    const QSize room = parentWidget() ? parentWidget()->size() : size();
    int width = minimised->IsEmpty() ? 0 : kMinimisedWidth, fitting = 0;
    int heights[2] = {};  // of the rows that fit, and of the others
    for (CLiveCmdWnd *row : strip) {
        const QSize least = QWidgetItem(row).minimumSize();
        width += least.width();
        const bool fits = width <= room.width() || fitting == 0;
        fitting += fits;
        int &height = heights[fits ? 0 : 1];
        height = std::max(height, least.height());
    }
    return heights[0] + heights[1] > room.height() ? strip.size() : fitting;
}

void CLiveCommandsWnd::BreakStrip() {
    for (QHBoxLayout *line : {upperLine, lowerLine}) {
        while (line->count() > 0) {
            // takeAt hands over the layout item, which has to be deleted here. The row in it is no
            // part of the item and lives on as a child of this window.
            delete line->takeAt(0);
        }
    }
    const int above = RowsAbove();
    for (int i = 0; i < strip.size(); ++i) {
        (i < above ? upperLine : lowerLine)->addWidget(strip[i]);
    }
    // With two lines the stretch keeps the upper rows to the left, and the add area fills the rest
    // of the lower line. With one line the add area fills that one.
    if (above < strip.size()) {
        upperLine->addStretch(1);
    }
    (above < strip.size() ? lowerLine : upperLine)->addWidget(addChannel, 1);
}

/// Docked and floating, another area scrolls this window: its own size says nothing of the room.
bool CLiveCommandsWnd::event(QEvent *event) {
    if (event->type() == QEvent::ParentChange && parentWidget()) {
        // Every new parent is watched. A former parent may still report here, which is why
        // eventFilter compares with the present one.
        parentWidget()->installEventFilter(this);
        BreakStrip();
    }
    return QWidget::event(event);
}

bool CLiveCommandsWnd::eventFilter(QObject *watched, QEvent *event) {
    if (watched == parentWidget() && event->type() == QEvent::Resize) {
        BreakStrip();
    }
    return QWidget::eventFilter(watched, event);
}

void CLiveCommandsWnd::Rearranged() {
    Arrange();
    QStringList positions;
    for (CLiveCmdWnd *row : AllRows()) {
        // A minimised row gets -1. With one custom channel moved to the front and the dimmer
        // minimised, the text is 1|2|-1|3|4|0: colour, speed, dimmer, live buttons, releases,
        // custom channel.
        positions << QString::number(strip.indexOf(row));
    }
    GetShow()->Content().commandPositions = positions.join('|');
    GetDesk().state.showChanges.Add();
}

// --- What the desk tells

void CLiveCommandsWnd::ShowClosing() {
    // The rows refer to channels of the show, so they go while it closes. The list is emptied
    // before they are deleted, and the strip is reset before Arrange walks it.
    qDeleteAll(std::exchange(customRows, {}));
    strip = fixedRows;
    Arrange();
}

void CLiveCommandsWnd::ShowLoaded() {
    CLiveCommandsWnd::ShowClosing();
    while (customRows.size() < Channels().Count()) {
        AddCustomRow();
    }
    strip = AllRows();
    const QStringList positions = GetShow()->Content().commandPositions.split('|');
    // Positions that don't match the number of rows are ignored, and then the rows all show in
    // their default order.
    if (positions.size() == strip.size()) {
        // Sorts the rows by position. Rows with the same position both stay, in the order of
        // AllRows, which a plain map would not allow.
        std::multimap<int, CLiveCmdWnd *> placed;
        for (int i = 0; i < positions.size(); ++i) {
            placed.emplace(positions[i].toInt(), strip[i]);
        }
        strip.clear();
        // Starting at 0 leaves out the negative positions, so those rows stay minimised. From
        // 1|2|-1|3|4|0 the strip becomes custom channel, colour, speed, live buttons, releases.
        for (auto row = placed.lower_bound(0); row != placed.end(); ++row) {
            strip.append(row->second);
        }
    }
    Arrange();
    CLiveCommandsWnd::LiveValuesChanged();
}

void CLiveCommandsWnd::LiveValuesChanged() {
    for (CLiveCmdWnd *row : qAsConst(fixedRows)) {
        row->Refresh();
    }
}

/// Faders, presets and remote controls take and release the same channels.
void CLiveCommandsWnd::TimerTick(int) {
    for (CCustomChannelWnd *row : qAsConst(customRows)) {
        // A minimised row is passed over and catches up at the first tick after it is shown again.
        if (row->isVisible()) {
            row->Refresh();
        }
    }
}

void CLiveCommandsWnd::FireTrigger(const TriggerEvent &event) {
    FireCommonCommands(event);
    // Minimised rows are included: hiding a row doesn't switch off its triggers.
    for (CCustomChannelWnd *row : qAsConst(customRows)) {
        row->FireTrigger(event);
    }
}

void CLiveCommandsWnd::CommandsReleased() {
    for (CCustomChannelWnd *row : qAsConst(customRows)) {
        row->Release();
    }
}

// --- Moving a row

void CLiveCommandsWnd::StartDragging(int id) {
    QByteArray data;
    QDataStream(&data, QIODevice::WriteOnly) << qint32(id);
    auto *drag = new QDrag(this);
    drag->setMimeData(new QMimeData);
    drag->mimeData()->setData(kDragFormat, data);
    drag->setPixmap(CSkinManager::Picture(Icon48::Dragged));
    drag->exec(Qt::MoveAction);
}

void CLiveCommandsWnd::Highlight(const CLiveCmdWnd *target) {
    for (CLiveCmdWnd *row : qAsConst(strip)) {
        // Null matches no row and so clears the highlight everywhere.
        row->SetHighlighted(row == target);
    }
}

void CLiveCommandsWnd::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(kDragFormat));
}

void CLiveCommandsWnd::dragMoveEvent(QDragMoveEvent *event) {
    Highlight(CommandAt(event->pos()));
    event->acceptProposedAction();
}

void CLiveCommandsWnd::dragLeaveEvent(QDragLeaveEvent *) {
    Highlight(nullptr);
}

void CLiveCommandsWnd::dropEvent(QDropEvent *event) {
    Highlight(nullptr);
    qint32 id = 0;
    QDataStream(event->mimeData()->data(kDragFormat)) >> id;
    event->acceptProposedAction();
    // Once the drag has let go of mouse and keyboard, which the password needs.
    QTimer::singleShot(0, this, [this, id, point = event->pos()] {
        // The drop event is gone by now, so the id and the point were copied into the lambda.
        if (GetMainWnd().Lock().CheckLock(kLockCommandPlaces)) {
            MoveCommand(id, point);
        }
    });
}

void CLiveCommandsWnd::MoveCommand(int id, const QPoint &point) {
    CLiveCmdWnd *row = CommandById(id), *target = CommandAt(point);
    // A minimised or unknown row isn't in the strip, so removeOne fails and nothing happens. The
    // target's index is taken after the removal: with A B C D and A dropped on C, B C D remains, C
    // is at 1, and inserting at 2 gives B C A D.
    if (row != target && strip.removeOne(row)) {
        strip.insert(target ? strip.indexOf(target) + 1 : strip.size(), row);
        Rearranged();
    }
}

// --- Custom channels

void CLiveCommandsWnd::AddCustomChannel() {
    const CModalGuard guard;
    CAddChannelDlg dialog(nullptr, this);
    connect(&dialog, &QDialog::accepted, this, [&] {  // a program that ends may never come back from it
        // The channel comes first, because AddCustomRow looks it up in the show by the number of
        // rows.
        Channels().Append(std::make_unique<CCustomChannel>(dialog.GetChannel()));
        strip.append(AddCustomRow());
        Rearranged();
    });
    dialog.exec();
}

void CLiveCommandsWnd::EditCustomChannel(CCustomChannelWnd &row) {
    const CModalGuard guard;
    CCustomChannel &channel = *Channels().At(row.CommandId());
    CAddChannelDlg dialog(&channel, this);
    connect(&dialog, &QDialog::accepted, this, [&] {
        const CCustomChannel edited = dialog.GetChannel();
        // Has to come before the assignment: the row refers to this same channel object, and
        // afterwards the old settings, by which it finds what to let go, are overwritten.
        // Assigning in place keeps that reference valid.
        row.MakeWayFor(edited);
        channel = edited;
        row.ShowChannel();
        GetDesk().state.showChanges.Add();
    });
    dialog.exec();
}

void CLiveCommandsWnd::RemoveCustomChannel(CCustomChannelWnd &row) {
    if (!AskToRemove(this, NameThings({}, {Channels().At(row.CommandId())->name}))) {
        return;
    }
    row.MakeWayFor(CCustomChannel(CCustomChannel::Dmx));  // which drives nothing
    const int index = row.CommandId();
    // The row leaves strip and list before its channel is taken from the show, so that no tick,
    // trigger or release reaches it while it waits to be deleted.
    strip.removeOne(&row);
    customRows.remove(index);
    row.hide();
    row.deleteLater();  // its button is still at work
    Channels().Take(index);
    // Closes the gap in the ids: when 1 of 0 to 3 goes, the former 2 and 3 become 1 and 2. This
    // has to precede Rearranged, which fills the list of minimised rows anew.
    for (int i = index; i < customRows.size(); ++i) {
        customRows[i]->SetCommandId(i);
    }
    Rearranged();
}
