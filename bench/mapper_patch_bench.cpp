// floor: grelmo_windows grelmo_support common_support resources_grelmo
// Patching the largest rig, 43,350 pixels: each edit by itself, and against the same edit of a quarter of the pixels.
#include <QAction>
#include <QApplication>
#include <QMouseEvent>

#include "bench/limits.h"
#include "common/base/texts.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/custom/custom_patch_wnd.h"
#include "grelmo/windows/patch/custom/custom_view.h"
#include "grelmo/windows/patch/strips/strip_patch_wnd.h"
#include "tests/grelmo/support/test_project.h"

namespace {

constexpr double kEditMs = 200;
/// Four times the pixels; sorting and caches take a little more. A square law would make it 16.
constexpr double kMostGrowth = 8;
constexpr int kChannels = 3;

using Edit = std::function<void(CCustomPatch &)>;

/// With the same pixels, flat or in five stages.
CellCount RigOf(int stages, int divisor) {
    // 255 x 170 x 1 and 51 x 170 x 5 are both 43,350 pixels. A divisor of 4 gives 170 / 4 = 42
    // whole rows, so the quarter has 10,710 pixels, slightly less than a true quarter.
    return {255 / stages, 170 / divisor, stages};
}

/// The longest of them is the figure.
void EditAll(CCustomPatch &patch, double &longestMs) {
    // Kept from before the edits, because one of them halves the columns and a later one needs the
    // old size to restore it.
    const CellCount size = patch.Size();
    const QRect half(0, 0, size.columns / 2, size.rows);
    // The order counts, as each edit works on what the ones before it left: the removal needs the
    // selection of the half, and the move needs the selection of the whole grid.
    const Edit edits[] = {[&](auto &it) { it.ApplyWay(kByColumns | kSnake); },
                          [&](auto &it) { it.Select(half, false); },
                          [&](auto &it) { it.ApplyWay(kFromBottom); },
                          [&](auto &it) { it.RemoveSelected(true); },
                          [&](auto &it) { it.Select(it.Grid(), false); },
                          [&](auto &it) {
                              it.MoveSelected({-1, 0});
                          },
                          [&](auto &it) { it.Place(it.Grid(), true); },
                          [&](auto &it) {
                              it.Remove({3, 3}, false);
                          },
                          [&](auto &it) { it.SelectByAddress(kAllChannels - 5); },
                          [&](auto &it) {
                              // Halves the columns, 255 to 127 in the flat rig. The edit after it
                              // goes back to the full size, so the next round starts with a patch
                              // of the same dimensions.
                              it.Resize({size.columns / 2, size.rows, size.stages});
                          },
                          [&](auto &it) { it.Resize(size); },
                          [&](auto &it) { it.SetStart(0); },
                          [&](auto &it) { it.FillOrClear(); },
                          [&](auto &it) { it.FillOrClear(); },
                          [&](auto &it) { benchmark::DoNotOptimize(MakeCustomLayout(it, size.stages > 1)); }};
    // Each edit is timed alone, so that one slow edit can't hide among fifteen quick ones. The
    // maximum lives with the caller and grows over all rounds.
    for (const Edit &edit : edits) {
        const auto start = std::chrono::steady_clock::now();
        edit(patch);
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        longestMs = std::max(longestMs, took.count());
    }
}

void EditsOfACustomShape(benchmark::State &state) {
    const auto stages = int(state.range());
    // Both patches live through all iterations and are edited again and again; only their size is
    // restored by EditAll.
    CCustomPatch whole(RigOf(stages, 1), 0, CreateRgbProfile()), quarter(RigOf(stages, 4), 0, CreateRgbProfile());
    double longestMs = 0;
    // The whole has 43,350 / 10,710 = 4.05 times the pixels. Work that grows as n log n would take
    // about 4.7 times as long, well under the limit, while a square law would pass it.
    CompareTimes(
        state, [&] { EditAll(whole, longestMs); }, [&] { EditAll(quarter, longestMs); }, kMostGrowth);
    LimitFigure(state, "longest edit, ms", longestMs, kEditMs);
}
BENCHMARK(EditsOfACustomShape)->ArgName("stages")->Arg(1)->Arg(5);

// Unlike the edits, this builds its layout from nothing on each call, so no round depends on the
// one before.
void WiringAGrid(benchmark::State &state) {
    const auto stages = int(state.range());
    const PixelProfile rgb = CreateRgbProfile();
    const auto wire = [&](int divisor) {
        const CellCount size = RigOf(stages, divisor);
        // The layout is thrown away at once; this keeps the compiler from dropping the work along
        // with it.
        benchmark::DoNotOptimize(
            MakeGridLayout({size.columns, size.rows, stages, 0, 0, 509, kChannels, kSnake}, rgb, stages > 1));
    };
    CompareTimes(
        state, [&] { wire(1); }, [&] { wire(4); }, kMostGrowth);
    LimitTime(state, kEditMs);
}
BENCHMARK(WiringAGrid)->ArgName("stages")->Arg(1)->Arg(5);

/// Uses the tools of a page of the patch dialog, and notes how long the longest took with its painting.
class CPageUser {
public:
    // The page is shown and painted here, before anything is timed, so that its first painting
    // doesn't count as part of an edit. The page must outlive this object, which keeps a
    // reference.
    explicit CPageUser(CPatchPage &used) : page(used) {
        page.resize(1280, 760);
        page.show();
        QApplication::processEvents();
    }

    // An edit as a rule only asks for a repaint, and the painting comes with the events. They are
    // therefore handled before the clock is read.
    void Do(const std::function<void()> &edit) {
        const auto start = std::chrono::steady_clock::now();
        edit();
        QApplication::processEvents();
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        longestMs = std::max(longestMs, took.count());
    }
    // Finds the tool by the beginning of its shown text. The first match is taken, so the
    // beginning must be long enough to tell the tools apart.
    void Use(const QString &tool) {
        for (QAction *action : page.findChildren<QAction *>()) {
            if (action->text().startsWith(tool)) {
                return Do([action] { action->trigger(); });
            }
        }
        // Ends the program, so that a renamed tool can't pass for a very quick one.
        qFatal("There is no tool %s.", qPrintable(tool));
    }

    double longestMs = 0;

private:
    CPatchPage &page;
};

// Sends a press, a single move and a release straight to the widget, which has handled each of
// them when sendEvent returns. With equal points it amounts to a click.
void Drag(QWidget &widget, const QPoint &from, const QPoint &to, Qt::KeyboardModifiers keys = {}) {
    for (const auto &[type, point] :
         {std::pair{QEvent::MouseButtonPress, from}, {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}}) {
        QMouseEvent event(type, point, widget.mapToGlobal(point), Qt::LeftButton, Qt::LeftButton, keys);
        QApplication::sendEvent(&widget, &event);
    }
}

// The translations and the skin are loaded in the constructor, so they are there before a page is
// built. The project belongs to the base, so it exists before the output that refers to its
// universes.
struct PatchScreen : CTestProject {
    PatchScreen() {
        LoadTranslations(":/Grelmo/Resources/");
        CSkinManager::Load();
    }

    CTestOutput output{project.universes};
    const PixelProfile rgb = CreateRgbProfile();
};

/// With all pixels in view.
void EditsInTheCustomPage(benchmark::State &state) {
    PatchScreen screen;
    double longestMs = 0;
    for (auto _ : state) {
        CCustomPatchWnd page(CCustomPatch(RigOf(1, 1), 0, screen.rgb), {}, screen.output);
        CPageUser user(page);
        CCustomView &view = *page.findChild<CCustomView *>();
        // Asks the view at each call, so the points stay right after the zoom below has changed
        // the size of the cells.
        const auto at = [&view](int x, int y) { return view.CellRect({x, y}).center(); };
        user.Do([&] { view.Zoom(-3); });
        user.Use("Draw fixtures path");
        user.Use("New");
        user.Use("New");
        // From corner to corner: cells count from 0, so 254, 169 is the last of 255 x 170.
        user.Do([&] { Drag(view, at(0, 0), at(254, 169)); });
        user.Use("Add / Remove");
        // Ends one row short of the last, so the drag spans 255 x 169 = 43,095 cells.
        user.Do([&] { Drag(view, at(0, 0), at(254, 168)); });
        user.Use("Add / Remove");
        user.Do([&] { Drag(view, at(7, 7), at(9, 9)); });
        user.Do([&] { Drag(view, at(8, 8), at(8, 9)); });
        user.Use("Select");
        user.Do([&] { Drag(view, at(5, 5), at(5, 5)); });
        user.Use("Play");
        user.Use("Next");
        user.Use("Next");
        longestMs = std::max(longestMs, user.longestMs);
    }
    LimitFigure(state, "longest edit, ms", longestMs, kEditMs);
}
BENCHMARK(EditsInTheCustomPage);

/// One for each universe.
void EditsOfStrips(benchmark::State &state) {
    constexpr int kCells = 170, kStrips = 255;
    PatchScreen screen;
    double longestMs = 0;
    for (auto _ : state) {
        CStripPatch patch({180, 255}, 0, CreateRgbProfile());
        // 255 strips of 170 cells are the same 43,350 pixels. With three channels a cell a strip
        // takes 510 channels and fits into the universe it starts.
        for (int i = 0; i < kStrips; ++i) {
            CStrip &strip = patch.strips.emplace_back(i * kUniverseChannels, patch.CellSize());
            for (int cell = 0; cell < kCells; ++cell) {
                // The first column stays free: strip 2 has its first cell at column 1, row 2, and
                // its last at column 170 of 180. The product turns cells into positions.
                strip.cells.push_back(QPoint(cell + 1, i) * patch.CellSize());
            }
        }
        // Comes after the strips are in, so that the page doesn't start with the building of them
        // in its history.
        patch.ForgetHistory();
        CStripPatchWnd page(patch, screen.output);
        CPageUser user(page);
        CStripMatrixView &view = *page.findChild<CStripMatrixView *>();
        user.Do([&] { view.Zoom(-1); });
        user.Do([&] { view.Zoom(-1); });
        // These points are pixels of the view, not cells as in the custom page, so they belong to
        // the zoom that the two steps above have reached.
        user.Do([&] { Drag(view, {1, 1}, {539, 760}); });
        user.Do([&] { Drag(view, {300, 300}, {303, 303}, Qt::ShiftModifier); });
        user.Use("Undo");
        user.Use("Redo");
        user.Use("Play");
        user.Use("Next");
        user.Use("Next");
        longestMs = std::max(longestMs, user.longestMs);
    }
    LimitFigure(state, "longest edit, ms", longestMs, kEditMs);
}
BENCHMARK(EditsOfStrips);

}  // namespace
