/*
 * Builds the pane of one time line: two bars on top, the ruler with the headers and lines below,
 * and a list of events that is docked beside them or floats in its own window. The widgets work on
 * one shared set of parts (ruler, editor, transport, media), and the pane mostly passes signals
 * between them. The last kind of thing that was picked decides what the Delete key removes and
 * helps to choose the bar on show. For a new file, playing stops first, then the editor takes over
 * lines and markers, and the locks come last.
 */
#include "common/windows/timeline/time_line_pane.h"

#include <QBoxLayout>
#include <QScrollArea>
#include <QSplitter>

#include "common/widgets/program/editing_keys.h"
#include "common/widgets/ruler/time_scale_header.h"
#include "common/windows/timeline/bars/block_bar.h"
#include "common/windows/timeline/bars/marker_bar.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/events/time_event_dlg.h"
#include "common/windows/timeline/events/time_event_wnd.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "common/windows/timeline/lines/time_line_header.h"

namespace {

constexpr int kSplitterHandle = 4;
// At most: a pane narrower than 1350 gives the docked list a third of its width.
constexpr int kEventsWidth = 450;
constexpr int kMarkerButtonsWidth = 150;  // up to "Next"
// Zoom header and ruler count in opposite directions, so 30 in one is 70 in the other.
constexpr int kWholeZoom = 100;

/// The last one takes the room that is left.
QWidget *Pack(QBoxLayout::Direction direction, std::initializer_list<QWidget *> widgets, QWidget *box = new QWidget) {
    // A layout made with the box as its parent becomes that box's layout, and adding a widget
    // gives it to the box.
    auto *layout = new QBoxLayout(direction, box);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    for (QWidget *widget : widgets) {
        layout->addWidget(widget);
    }
    // Needs at least one widget, as the index is that of the last.
    layout->setStretch(layout->count() - 1, 1);
    return box;
}

QSplitter *NewSplitter(QWidget *parent) {
    auto *splitter = new QSplitter(parent);
    splitter->setHandleWidth(kSplitterHandle);
    splitter->setChildrenCollapsible(false);
    return splitter;
}

}  // namespace

// The two bars without a parent get theirs when they are packed below. The list of events is made
// here but gets its place only in ShowEvents.
CTimeLinePane::CTimeLinePane(TimeLineHost &host, TimeLineBlocks &blocks, const TimeLineLook &look, QWidget *parent)
    : QWidget(parent),
      parts(host, blocks, look),
      transportBar(new CTransportBar(parts, commands)),
      blockBar(new CBlockBar(parts, commands)),
      markerBar(new CMarkerBar(parts)),
      header(new CTimeLineHeader(parts, this)),
      lines(new CTimeLineCtrl(parts, commands, this)),
      events(new CTimeEventWnd(parts, *transportBar, this)),
      bars(NewSplitter(this)),
      areas(NewSplitter(this)) {
    setFocusPolicy(Qt::StrongFocus);  // or a time field would have the keyboard, and take the keys of the show
    bars->addWidget(transportBar);
    bars->addWidget(Pack(QBoxLayout::LeftToRight, {blockBar, markerBar}));
    bars->setFixedHeight(look.traits.barHeight);
    // Qt sends this when the handle is dragged, not for setSizes, so the pane's own sizing in
    // resizeEvent never sets the flag.
    connect(bars, &QSplitter::splitterMoved, this, [this] { areBarsMoved = true; });
    areas->addWidget(NewLinesArea());
    areas->setStretchFactor(0, 1);
    Pack(QBoxLayout::TopToBottom, {bars, areas}, this);

    Connect();
    // Puts the list into the splitter, hidden, as its second widget; the lines must already be the
    // first.
    ShowEvents(false, false);
    Show({}, {}, {});
}

/// The windows go before the parts that they show.
CTimeLinePane::~CTimeLinePane() {
    // The ruler belongs to the parts, but packing gave it a parent widget that would delete it
    // along with the rest.
    parts.scale.setParent(nullptr);
    // Left to the QWidget destructor, they would go only after the pane's members, to which they
    // still refer. Direct children suffice, as each deletes its own, and nothing is deleted twice.
    qDeleteAll(findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly));
}

/// Where there is no room for both bars, the time of the show comes before the fields of a marker.
/// The splitter alone would keep the shares of any width that the pane had for a moment.
void CTimeLinePane::resizeEvent(QResizeEvent *) {
    if (areBarsMoved) {
        return;
    }
    const int room = width() - kSplitterHandle, wanted = transportBar->TotalLength();
    // With 600 wanted and a room of 1000, half is too little but 400 remain, so the split is 600
    // to 400. With a room of 700 only 100 would remain, fewer than the marker buttons need, and
    // both get 350.
    const bool isTight = room / 2 < wanted && room - wanted >= kMarkerButtonsWidth;
    const int first = isTight ? wanted : room / 2;
    bars->setSizes({first, room - first});
}

QWidget *CTimeLinePane::NewLinesArea() {
    auto *zoom = new CTimeScaleHeader(parts.look.traits.zoomArrowStep, this);
    connect(zoom, &CTimeScaleHeader::zoomChanged, &parts.scale,
            [this](int percent) { parts.scale.SetZoom(kWholeZoom - percent); });
    // The way back, for a zoom that the ruler changed by other means than this header.
    connect(&parts.scale, &CTimeScaleCtrl::timeChanged, zoom,
            [this, zoom] { zoom->SetZoom(kWholeZoom - parts.scale.View().Zoom()); });

    auto *scroller = new QScrollArea(this);
    scroller->setFrameShape(QFrame::NoFrame);  // the lines begin where the ruler does
    scroller->setFocusPolicy(Qt::NoFocus);
    scroller->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Fits the content to the width of the view, so the hidden horizontal bar isn't missed; lines
    // that need more height scroll.
    scroller->setWidgetResizable(true);
    // Headers and lines share one scroller and so stay level, while the ruler above it stays in
    // place.
    scroller->setWidget(Pack(QBoxLayout::LeftToRight, {header, lines}));
    return Pack(QBoxLayout::TopToBottom, {Pack(QBoxLayout::LeftToRight, {zoom, &parts.scale}), scroller});
}

void CTimeLinePane::Connect() {
    connect(&parts.scale, &CTimeScaleCtrl::edited, this, [this] { parts.host.MarkModified(); });
    // Of the signal's two values only the first arrives: whether a marker is selected now.
    connect(&parts.scale, &CTimeScaleCtrl::selChanged, this, &CTimeLinePane::ChooseBar);
    connect(&parts.editor, &CLineEditor::selectionChanged, this, [this] { ChooseBar(false); });
    // A pause makes blocks editable again, so their bar may return, unless a marker was picked
    // last.
    connect(&parts.transport, &CTransport::stateChanged, this, [this] { ChooseBar(picked == Picked::Markers); });
    connect(&parts.editor, &CLineEditor::colorsRestored, this,
            [this](const BlockColors &colors) { parts.blocks.SetColors(colors); });
    connect(&parts.media, &CTimeLineMedia::unplayable, &parts.mediaBlocks, &CMediaBlocks::ReportUnplayable);
    // Queued, so the warning comes from the event loop, after the code that found no room has
    // returned.
    connect(
        &parts.mediaBlocks, &CMediaBlocks::noRoom, this, [this] { commands.WarnOfNoRoom(); }, Qt::QueuedConnection);

    connect(lines, &CTimeLineCtrl::blockPicked, this, [this] { picked = Picked::Blocks; });
    connect(&parts.scale, &CTimeScaleCtrl::markerPicked, this, [this] { picked = Picked::Markers; });
    connect(events, &CTimeEventWnd::eventPicked, this, [this] { picked = Picked::Events; });
    EditingCommands keys = {{EditingKey::Remove, [this] { DeleteSelection(); }},
                            {EditingKey::Copy, [this] { commands.Copy(); }},
                            {EditingKey::Paste, [this] { lines->Paste(); }},
                            {EditingKey::Undo, [this] { transportBar->Undo(); }}};
    if (parts.look.traits.redoKey) {
        keys.emplace_back(EditingKey::Redo, [this] { transportBar->Redo(); });
    }
    OfferEditingKeys(*this, std::move(keys));

    connect(transportBar, &CTransportBar::eventsToggled, this, [this] { ShowEvents(!eventsShown, false); });
    // Only changes the place: a list that was hidden is shown by it too.
    connect(events, &CTimeEventWnd::dockToggled, this, [this] { ShowEvents(true, !AreEventsFloating()); });
    connect(events, &CTimeEventWnd::closeWanted, this, [this] { ShowEvents(false, false); });
}

void CTimeLinePane::PrepareLoad() {
    // The old lines must still be there, since stopping resets their blocks. It asks for no
    // password.
    parts.transport.StopPlaying();
    lines->PaintWithNextTick();
}

void CTimeLinePane::Show(const TimeLineOptions &options, TimeLines newLines,
                         const std::vector<CTimeMarkerData> &markers) {
    TimeMarkers newMarkers;
    for (const CTimeMarkerData &marker : markers) {
        newMarkers.push_back(std::make_unique<CTimeMarker>(marker));
    }
    // The editor becomes the owner of both; the markers are fresh copies of the given data.
    parts.editor.Load(options, std::move(newLines), std::move(newMarkers));
    SetLock(false);
}

void CTimeLinePane::SetLock(bool release) {
    // Without a release, locks are only ever added: where the user lock is off, those that came
    // with the options stay.
    if (release || parts.host.IsLocked(TimeLineRight::Edit)) {
        parts.editor.SetLocks(!release);
    }
    parts.editor.TakeOptions();
}

void CTimeLinePane::Retranslate() {
    // The type is spelled out because the three bars are of different classes, from which no list
    // type could be deduced.
    for (CTimeLineBar *bar : std::initializer_list<CTimeLineBar *>{transportBar, blockBar, markerBar}) {
        bar->Retranslate();
    }
    events->Retranslate();
}

// --- What is selected

/// The two share a place. While the time line runs it is the markers', for their "Go".
void CTimeLinePane::ChooseBar(bool markerIsNew) {
    const bool showsBlock = !markerIsNew && !parts.editor.Selection().IsEmpty() && parts.transport.IsEditable();
    (showsBlock ? static_cast<QWidget *>(markerBar) : blockBar)->hide();
    (showsBlock ? static_cast<QWidget *>(blockBar) : markerBar)->show();
}

void CTimeLinePane::DeleteSelection() {
    // What was picked last is remembered even when it is out of sight. Then the key does nothing,
    // rather than delete something else.
    if (picked == Picked::Events && events->isVisible()) {
        events->RemoveEvent();
    } else if (picked == Picked::Markers && isVisible()) {
        markerBar->RemoveMarkers();
    } else if (picked == Picked::Blocks && isVisible()) {
        commands.Remove();
    }
}

void CTimeLinePane::AddMarkerByKey() {
    // While it runs, the marker goes where playing is, so it can be set by ear; otherwise where
    // the mouse points, if that gives a time.
    const std::optional<int> ms =
        parts.transport.IsEditable() ? lines->TimeAtMouse() : WholeTimeSteps(parts.transport.Position());
    // Tests whether there is a time, not its value, so 0 is fine. Without one, nobody is asked for
    // a password.
    if (ms && parts.host.Allow(TimeLineRight::Edit)) {
        parts.scale.AddMarker(*ms);
    }
}

// --- The list of events

bool CTimeLinePane::AreEventsFloating() const {
    // The window is kept after docking, so its existence alone says nothing; the list's parent
    // decides.
    return eventsWindow && events->parentWidget() == eventsWindow;
}

// Floating implies shown: that branch opens the window without looking at the first argument.
void CTimeLinePane::ShowEvents(bool shown, bool floating) {
    eventsShown = shown;
    transportBar->SetEventsShown(shown);
    events->SetFloating(floating);
    if (!floating) {
        if (eventsWindow) {
            eventsWindow->hide();
        }
        // Takes the list out of the window, if it was there, and puts it last, behind the lines.
        areas->addWidget(events);
        events->setVisible(shown);
        const int eventsWidth = std::min(kEventsWidth, width() / 3);
        areas->setSizes({width() - eventsWidth, eventsWidth});
        return;
    }
    if (!eventsWindow) {
        // Must be read before the list moves into the window. Only the first floating sets the
        // place; later ones reuse the window.
        const QPoint place = events->mapToGlobal({});  // in the middle, the video window would hide it
        eventsWindow = new CTimeEventDlg(this);
        eventsWindow->move(place);
        // Closing the window takes the same path as the button, so the transport bar learns of it.
        connect(eventsWindow, &QDialog::rejected, this, [this] { ShowEvents(false, false); });
    }
    eventsWindow->setWindowTitle(Translate(Text::LiveRecord));
    eventsWindow->layout()->addWidget(events);
    // A list that was hidden while docked stays hidden in its new parent until it is told
    // otherwise.
    events->show();
    eventsWindow->show();
    eventsWindow->raise();
}
