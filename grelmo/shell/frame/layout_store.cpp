/*
 * Arranges the main window's docks and keeps that arrangement in ini files. LoadLayout first
 * applies the built-in layout and then lays the file's visibility, sizes and Qt state over it;
 * Present gathers the same values for SaveLayout and Keep. The lists of docks and menu entries run
 * in parallel, and the file knows the docks' visibility and size by their index. So docks must be
 * added before a layout is loaded, and in the same order in every run.
 */
#include "grelmo/shell/frame/layout_store.h"

#include <QDataStream>
#include <QMainWindow>
#include <QMenu>
#include <QSettings>
#include <QToolBar>
#include <tuple>

#include "common/files/settings_keeper.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/frame/main_actions.h"
#include "grelmo/widgets/dock_widget.h"

namespace {

constexpr int kLargestDock = 16384, kDockGap = 10;

struct Column {
    int share;                        // percent of the window's width
    std::vector<const char *> docks;  // from the top; the first has most of the height
};

// The names are object names of docks. ApplyLiveLayout leaves out a name that has no dock, and a
// column that has none at all. The shares add up to 100.
const Column kDefaultColumns[] = {{31, {"Effects", "Triggers", "Selections"}},
                                  {44, {"View", "Timeline"}},
                                  {25, {"Transitions", "Slider", "Blending", "BPM"}}};

QString PathOf(const QString &file) {
    return QCoreApplication::applicationDirPath() + '/' + file;
}

// Writes values just as they stand in the bytes of a saved state, so that these can be searched
// and replaced. A string is its length in four bytes and then two bytes for each character, an int
// is four bytes.
template <class... Values>
QByteArray Streamed(const Values &...values) {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    (stream << ... << values);
    return bytes;
}

/// Where the place of a floating dock lies in what a main window saves: behind its name and a byte of flags. 0 for
/// none.
int FindPlace(const QByteArray &state, const QDockWidget &dock) {
    const QByteArray name = Streamed(dock.objectName());
    const int found = state.indexOf(name);
    // "View" takes 4 + 8 = 12 bytes; found at 100, its place starts at 100 + 12 + 1 = 113. A real
    // place is always above 0, which leaves 0 free for none.
    return found < 0 || !dock.isFloating() ? 0 : found + name.size() + 1;
}

QRect PlaceIn(const QByteArray &state, const QDockWidget &dock) {
    int x = 0, y = 0, width = 0, height = 0;
    if (const int start = FindPlace(state, dock)) {
        QDataStream stream(state.mid(start));
        stream >> x >> y >> width >> height;
    }
    return {x, y, width, height};
}

void SetPlaceIn(QByteArray &state, const QDockWidget &dock, const QRect &place) {
    if (const int start = FindPlace(state, dock)) {
        // Four ints replace four ints, 16 bytes each time, so the state keeps its length and all
        // that follows stays readable.
        const QByteArray bytes = Streamed(place.x(), place.y(), place.width(), place.height());
        state.replace(start, bytes.size(), bytes);
    }
}

bool IsDockSize(const QSize &size) {
    // A size missing from the file reads as -1 x -1, which isn't valid. 16384 still passes, 16385
    // doesn't.
    return size.isValid() && size.width() <= kLargestDock && size.height() <= kLargestDock;
}

/// Qt remembers the border between docks that the mouse is on, or drags, and would look for it in the new layout.
void LetGoOfBorder(QMainWindow &window) {
    QMouseEvent release(QEvent::MouseButtonRelease, {}, Qt::LeftButton, {}, {});
    QCoreApplication::sendEvent(&window, &release);
    QHoverEvent leave(QEvent::HoverLeave, {}, {});
    QCoreApplication::sendEvent(&window, &leave);
}

}  // namespace

CLayoutStore::CLayoutStore(QMainWindow &mainWindow, CMainActions &mainActions)
    : window(mainWindow), commands(mainActions) {
    // All docks go to the left area; only nesting lets them stand there in columns and rows at
    // once.
    window.setDockNestingEnabled(true);
    window.setAnimated(false);  // Qt loses all docks if a border is dragged while one still slides to its place
}

void CLayoutStore::AddDock(OLDockWidget &dock) {
    docks.push_back(&dock);
    dock.hide();  // until a layout places it: stacked, the docks would make the window higher than the screen
    window.addDockWidget(Qt::LeftDockWidgetArea, &dock);
    // The dock's own action only works while the dock has a button to close it.
    QAction *entry = commands.MenuAt(CMainActions::ViewMenu).addAction(dock.windowTitle());
    entry->setCheckable(true);
    entries.push_back(entry);
    // An entry triggers only when the user picks it, not when setChecked changes it. So the entry
    // can follow the dock without setting the dock in turn.
    QObject::connect(entry, &QAction::triggered, &dock, &QWidget::setVisible);
    QObject::connect(dock.toggleViewAction(), &QAction::toggled, entry, &QAction::setChecked);
    QObject::connect(&dock, &QWidget::windowTitleChanged, entry, &QAction::setText);
}

// It stays out of the list of docks: it gets no menu entry, isn't locked, and has no size or
// visibility of its own in the file.
void CLayoutStore::SetStandAloneDock(OLDockWidget &dock) {
    standAloneDock = &dock;
    window.addDockWidget(Qt::LeftDockWidgetArea, &dock);
    dock.hide();
}

OLDockWidget *CLayoutStore::Find(const char *name) const {
    const auto found = std::find_if(docks.begin(), docks.end(),
                                    [name](const OLDockWidget *dock) { return dock->objectName() == name; });
    return found == docks.end() ? nullptr : *found;
}

bool CLayoutStore::Layout::operator==(const Layout &other) const {
    return std::tie(file, state, docks) == std::tie(other.file, other.state, other.docks);
}

void CLayoutStore::Layout::Write() const {
    QSettings layout(PathOf(file), QSettings::IniFormat);
    // Otherwise entries of a longer list written earlier would remain.
    layout.clear();
    layout.setValue("state", state);
    layout.beginWriteArray("docks");
    for (size_t i = 0; i < docks.size(); ++i) {
        layout.setArrayIndex(int(i));
        layout.setValue("dockstate", docks[i].first);
        layout.setValue("docksize", docks[i].second);
    }
    layout.endArray();
}

CLayoutStore::Layout CLayoutStore::Present() const {
    Layout layout{loaded, window.saveState(), {}};
    for (const OLDockWidget *dock : docks) {
        // isHidden() tells whether the dock itself was hidden. isVisible() would also be false
        // while the main window isn't shown.
        layout.docks.emplace_back(!dock->isHidden(), dock->size());
        if (CWindowPlaces::StandsIn(*dock)) {
            // For such a dock the place known to CWindowPlaces goes into the state, instead of the
            // one that saveState has just written.
            SetPlaceIn(layout.state, *dock, CWindowPlaces::PlaceOf(*dock));
        }
    }
    return layout;
}

void CLayoutStore::SaveLayout() const {
    Present().Write();
}

void CLayoutStore::Keep(CSettingsKeeper &keeper) {
    // At first `kept` has no file name and so differs from any present layout: the first call
    // always hands one over. The function gets its own copy, as the docks may move on before it
    // runs.
    if (Layout layout = Present(); !(layout == kept)) {
        kept = layout;
        keeper.Write([layout = std::move(layout)] { layout.Write(); });
    }
}

void CLayoutStore::LoadLayout(const QString &file) {
    LetGoOfBorder(window);
    loaded = file;
    ApplyDefaultLayout();  // also the place of docks that the file doesn't know
    QSettings layout(PathOf(file), QSettings::IniFormat);
    const QByteArray state = layout.value("state").toByteArray();
    // Without a state the sizes are ignored as well. Entries beyond the known docks are skipped,
    // and docks beyond the entries keep the default.
    const size_t count = state.isEmpty() ? 0 : size_t(std::max(layout.beginReadArray("docks"), 0));
    for (size_t i = 0; i < std::min(count, docks.size()); ++i) {
        layout.setArrayIndex(int(i));
        const QSize size = layout.value("docksize").toSize();
        docks[i]->setVisible(layout.value("dockstate").toBool());
        if (IsDockSize(size)) {
            docks[i]->resize(size);
        }
    }
    // The loop has already changed docks by then, so a state that Qt refuses needs the default
    // layout once more.
    if (!state.isEmpty() && !window.restoreState(state)) {
        ApplyDefaultLayout();
    }
    // After restoreState, because PlaceIn looks only for docks that float now. The others get an
    // empty place.
    for (OLDockWidget *dock : docks) {
        CWindowPlaces::Keep(*dock, PlaceIn(state, *dock));
    }
    if (standAloneDock) {
        // Again, as the restored state may have shown or hidden it.
        standAloneDock->setVisible(IsStandAlone());
    }
    LockLayout(GetOptions()->LockFlag(kLockLayout));
}

void CLayoutStore::ApplyDefaultLayout() {
    // Everything is docked and hidden first; the layouts below show only what belongs to them.
    for (OLDockWidget *dock : docks) {
        dock->LeaveWholeScreen();
        dock->setFloating(false);
        dock->hide();
    }
    if (standAloneDock) {
        standAloneDock->setVisible(IsStandAlone());
    }
    IsStandAlone() ? ApplyStandAloneLayout() : ApplyLiveLayout();
}

/// The view gets the height that is left, if any.
void CLayoutStore::ApplyStandAloneLayout() {
    // IsStandAlone() has made sure that standAloneDock exists. Without a view nothing is arranged.
    if (OLDockWidget *view = Find("View")) {
        window.addDockWidget(Qt::LeftDockWidgetArea, view, Qt::Horizontal);
        window.splitDockWidget(view, standAloneDock, Qt::Vertical);
        const int wanted = standAloneDock->sizeHint().height();
        const int room = window.height() - window.menuWidget()->height() - commands.ToolBar().height();
        view->setVisible(room > wanted);
        // A window 1000 high with 65 for menu and tool bar has room for 935. If 700 are wanted,
        // the view gets 935 - 700 - 10 = 225. With 935 or more wanted it is hidden, and the 1
        // merely keeps its height positive.
        window.resizeDocks({view, standAloneDock}, {std::max(room - wanted - kDockGap, 1), wanted}, Qt::Vertical);
    }
}

void CLayoutStore::ApplyLiveLayout() {
    std::vector<QList<QDockWidget *>> columns;
    QList<QDockWidget *> tops;
    QList<int> widths;
    for (const Column &column : kDefaultColumns) {
        QList<QDockWidget *> present;
        for (const char *name : column.docks) {
            if (OLDockWidget *dock = Find(name)) {
                present += dock;
            }
        }
        if (!present.isEmpty()) {
            columns.push_back(present);
            tops += present.first();
            // A window 1600 wide gives columns of 496, 704 and 400.
            widths += window.width() * column.share / 100;
            window.addDockWidget(Qt::LeftDockWidgetArea, tops.last(), Qt::Horizontal);
            tops.last()->show();
        }
    }
    for (const QList<QDockWidget *> &column : columns) {
        // The first dock gets twice the height of each other one. Four docks in a window 900 high
        // get 360 and three times 180; a single one gets all 900.
        QList<int> heights{2 * window.height() / (column.size() + 1)};
        for (int i = 1; i < column.size(); ++i) {
            window.splitDockWidget(column[i - 1], column[i], Qt::Vertical);
            column[i]->show();
            heights += heights.first() / 2;
        }
        window.resizeDocks(column, heights, Qt::Vertical);
    }
    window.resizeDocks(tops, widths, Qt::Horizontal);
}

void CLayoutStore::OptionsChanged() {
    if (const bool lock = GetOptions()->LockFlag(kLockLayout); lock != isLocked) {
        LockLayout(lock);
    }
}

void CLayoutStore::LockLayout(bool lock) {
    isLocked = lock;
    for (size_t i = 0; i < docks.size(); ++i) {
        entries[i]->setVisible(!lock);
        // Brings the ticks in line with the docks. This can't show or hide a dock, as only a pick
        // by the user does.
        entries[i]->setChecked(!docks[i]->isHidden());
        docks[i]->SetLocked(lock);
    }
}
