/*
 * Shows the recorded events in a table under a small tool bar, and turns clicks into cursor moves,
 * removals and transport commands. The rows come from the editor's own event list, which this
 * window only equips with pictures and colours. The buttons hold no state of their own:
 * Retranslate derives their texts, icons and check marks from the transport, and runs again
 * whenever transport or theme change. Docking and closing are merely signalled, for the owner to
 * carry out.
 */
#include "common/windows/timeline/events/time_event_wnd.h"

#include <QHeaderView>
#include <QTableView>
#include <QToolBar>
#include <QVBoxLayout>

#include "common/widgets/theme.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr int kRowHeight = 20, kKindWidth = 22, kTimeWidth = 130;

}  // namespace

CTimeEventWnd::CTimeEventWnd(TimeLineParts &parts, CTransportBar &transportBar, QWidget *parent)
    : QWidget(parent), parts(parts), toolBar(NewSmallToolBar(parts.look, this)), table(new QTableView(this)) {
    play = toolBar->addAction({}, &transportBar, &CTransportBar::PlayStop);
    // The click has already flipped the check mark by itself. Retranslate sets it back to what the
    // transport really does, in case recording did not start or stop.
    record = toolBar->addAction({}, &transportBar, [this, &transportBar] {
        transportBar.Record();
        Retranslate();
    });
    record->setCheckable(true);
    pause = toolBar->addAction({}, this, [this](bool on) {
        this->parts.transport.SetPaused(on);
        Retranslate();
    });
    pause->setCheckable(true);
    remove = toolBar->addAction({}, this, &CTimeEventWnd::RemoveEvent);
    auto *spacer = new QWidget(toolBar);
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    toolBar->addWidget(spacer);
    dock = toolBar->addAction({}, this, &CTimeEventWnd::dockToggled);
    close = toolBar->addAction({}, this, &CTimeEventWnd::closeWanted);
    MakeTable();

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(toolBar);
    column->addWidget(table, 1);

    connect(&parts.transport, &CTransport::stateChanged, this, &CTimeEventWnd::Retranslate);
    connect(&Theme(), &CTheme::changed, this, &CTimeEventWnd::Retranslate);
    // Hides the close button, since the window starts out docked.
    SetFloating(false);
    Retranslate();
}

void CTimeEventWnd::MakeTable() {
    CTimeEventList &events = parts.editor.events;
    // These functions stay in the editor's list, so they capture the look and the block source
    // rather than this window.
    events.pictureOf = [&look = parts.look](const TimeEvent &event) {
        return look.Picture(event.stop ? LinePic::SmallStop : LinePic::SmallPlay);
    };
    events.colorOf = [&blocks = parts.blocks](const CTimeBlock &block) { return blocks.ColorOf(block); };
    table->setModel(&events);
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->setSelectionMode(QAbstractItemView::SingleSelection);
    table->setFocusPolicy(Qt::NoFocus);  // keys start scenes while they are recorded
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    QHeaderView &columns = *table->horizontalHeader();
    columns.hide();
    columns.setMinimumSectionSize(kRowHeight);
    columns.resizeSection(CTimeEventList::KindColumn, kKindWidth);
    columns.resizeSection(CTimeEventList::TimeColumn, kTimeWidth);
    columns.setSectionResizeMode(CTimeEventList::LabelColumn, QHeaderView::Stretch);

    // The time is taken from the block at the moment of the press, so it is right even after the
    // block was moved.
    connect(table, &QAbstractItemView::pressed, this, [this, &events](const QModelIndex &index) {
        const int ms = CTimeEventList::TimeOf(events.All()[size_t(index.row())]);
        parts.scale.SetPos(ms, true);
        parts.scale.ShowTime(ms);
        emit eventPicked();
    });
}

void CTimeEventWnd::RemoveEvent() {
    if (!table->selectionModel()->hasSelection() || !parts.host.Allow(TimeLineRight::Edit)) {
        return;
    }
    const QModelIndexList selected = table->selectionModel()->selectedRows();
    if (selected.isEmpty()) {
        return;
    }
    CLineEditor &editor = parts.editor;
    const int row = selected.first().row();
    // A copy, because the removal below destroys the list's own entry while the block pointer is
    // still needed.
    const TimeEvent event = editor.events.All()[size_t(row)];
    table->clearSelection();
    if (event.stop) {
        editor.events.RemoveAt(row);
        // Only the recorded end goes. The block stays on its line with a negative length, which
        // stands for no set end.
        event.block->length = -1;
        editor.Refresh();
    } else {
        // Blocks are compared by address, so another block with the same label or times is not
        // touched.
        editor.RemoveBlocks([&event](const CTimeBlock &block) { return &block == event.block; });
    }
    // Both ways of removing end in this one commit.
    editor.Commit();
}

void CTimeEventWnd::SetFloating(bool floating) {
    close->setVisible(floating);
}

void CTimeEventWnd::Retranslate() {
    const bool isPlaying = parts.transport.IsPlaying(), isRecording = parts.transport.IsRecording();
    const std::tuple<QAction *, Text, LinePic> faces[] = {
        {play, isPlaying ? Text::Stop : Text::Play, isPlaying ? LinePic::SmallStop : LinePic::SmallPlay},
        {record, isRecording ? Text::Recording : Text::Record, LinePic::SmallRecord},
        {pause, Text::Pause, LinePic::SmallPause},
        {remove, Text::Remove, LinePic::SmallRemove},
        {dock, Text::Lock, LinePic::SmallDock},
        {close, Text::Close, LinePic::SmallClose},
    };
    for (const auto &[action, text, picture] : faces) {
        action->setText(Translate(text));
        action->setIcon(parts.look.Picture(picture));
    }
    // Playback without recording blocks the button, but a running recording keeps it enabled so
    // that it can be ended there.
    record->setEnabled(!isPlaying || isRecording);
    record->setChecked(isRecording);
    pause->setEnabled(isPlaying);
    // Setting the mark from code does not emit the triggered signal, so this does not call
    // SetPaused again.
    pause->setChecked(parts.transport.IsPaused());
}
