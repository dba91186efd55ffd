// floor: tarvik_windows tarvik_support resources_tarvik

#include <QAbstractButton>
#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>
#include <QTimer>

#include "bench/full_show.h"
#include "bench/limits.h"
#include "common/base/texts.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/fixtures/fixtures_wnd.h"
#include "tarvik/windows/fixtures/view/fixtures_view.h"
#include "tarvik/windows/patch/add_fixtures_dlg.h"
#include "tests/tarvik/shell/box_answers.h"

namespace {

// Fills the fixtures window with lamps in the middle of a fade and times what a user does there:
// watching, selecting, dragging, zooming, deleting and patching. CFullWindow sets up the show, the
// skin and the window, and its Tick runs the desk, the window and the pending events in that
// order. MeasureGaps times an action together with the tick after it, so the painting that the
// action causes is included. Deleting and patching run once and time themselves, and also check
// how many fixtures are left.
constexpr int kFixtures = 2000, kUniverses = 13;
// 65 lamps at 24 pixels take 1560 of the window's 1800 in width, and its height of 1000 has room
// for 41 rows.
constexpr int kInRow = 65, kPitch = 24;
constexpr double kLongestGapMs = 50;

/// Round lamps that all fit on one screen, with a fade on the first ones.
class CFullWindow {
public:
    explicit CFullWindow(int fading, int drawType = kDrawLevels) : show(kUniverses) {
        // Texts, skin and theme have to be there before the window is made; Do also finds its
        // actions by the translated text.
        LoadTranslations(QStringLiteral(":/Tarvik/Resources/"));
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        show.desk.options.viewRender2D = 1;
        show.desk.Profile(GenericProfile::Rgb).shapeType = kEllipseShape;
        for (size_t i = 0; i < show.fixtures.size(); ++i) {
            // Fills row by row: lamp 130 is in column 0 of row 2, at the point (0, 48).
            show.fixtures[i]->groupLayouts[0] = {QPoint(int(i) % kInRow, int(i) / kInRow) * kPitch, 1, drawType};
        }
        // Fast enough for every lamp to look different in each picture.
        CScene &scene = show.AddScene(fading);
        scene.steps.At(1)->fade = 5000;
        show.Start(scene);
        window = std::make_unique<CFixturesWnd>();
        window->resize(1800, 1000);
        window->show();
        // Takes the first layout and painting out of what is measured later.
        Tick();
    }
    ~CFullWindow() {
        // The window goes first, while the theme and the show are still there for it.
        window.reset();
        SetTheme(nullptr);
    }

    CFixturesView &View() { return *window->findChild<CFixturesView *>(); }
    void Do(Text text) {
        // Looks only at the window's own actions and triggers the first with this text. If none
        // has it, nothing happens.
        for (QAction *action : window->findChildren<QAction *>(QString(), Qt::FindDirectChildrenOnly)) {
            if (action->text() == Translate(text)) {
                return action->trigger();
            }
        }
    }
    void Mouse(QEvent::Type type, const QPoint &point) {
        // Sent straight to the view and handled before sendEvent returns; the painting it asks for
        // waits for the events in Tick.
        QMouseEvent event(type, point, Qt::LeftButton, Qt::LeftButton, {});
        QApplication::sendEvent(&View(), &event);
    }
    void Tick() {
        show.desk.Tick(40);
        window->TimerTick(40);
        QApplication::processEvents();
    }

    CFullShow show;
    std::unique_ptr<CFixturesWnd> window;
};

/// Whatever happens between two ticks, with the painting that it brings, and the tick.
void MeasureGaps(benchmark::State &state, CFullWindow &desk, const std::function<void(int pass)> &act) {
    double longest = 0;
    int pass = 0;
    for (auto _ : state) {
        QElapsedTimer clock;
        clock.start();
        act(pass++);
        desk.Tick();
        // Keeps the slowest pass, as one long gap would vanish in the mean of 40.
        longest = std::max(longest, double(clock.nsecsElapsed()) / 1e6);
    }
    LimitTime(state, 25);
    LimitFigure(state, "longest ms", longest, kLongestGapMs);
}

void WatchingFixtures(benchmark::State &state) {
    CFullWindow desk(kFixtures);
    // No action at all, so what remains is the tick and the painting of the fade.
    MeasureGaps(state, desk, [](int) {});
}
BENCHMARK(WatchingFixtures)->Iterations(40);

void SelectingAllFixtures(benchmark::State &state) {
    CFullWindow desk(kFixtures);
    // Selecting all and then inverting leaves none selected, so each pass changes the state of
    // every lamp.
    MeasureGaps(state, desk, [&](int pass) { desk.Do(pass % 2 ? Text::InvertSelection : Text::SelectAll); });
}
BENCHMARK(SelectingAllFixtures)->Iterations(40);

void DraggingAllFixtures(benchmark::State &state) {
    CFullWindow desk(kFixtures, int(state.range(0)));
    desk.Do(Text::SelectAll);
    // The button goes down after all are selected, so the moves drag the whole selection. They go
    // one pixel further each pass, from (11, 11) to (50, 50) in 40 passes.
    desk.Mouse(QEvent::MouseButtonPress, {10, 10});
    MeasureGaps(state, desk, [&](int pass) { desk.Mouse(QEvent::MouseMove, {11 + pass, 11 + pass}); });
}
BENCHMARK(DraggingAllFixtures)
    ->ArgName("way of drawing")
    ->Arg(kDrawFrame)
    ->Arg(kDrawPicture)
    ->Arg(kDrawLevels)
    ->Iterations(40);

void ZoomingFixtures(benchmark::State &state) {
    CFullWindow desk(kFixtures);
    // Four steps out and four back in, so the 40 passes go through the same sizes five times.
    MeasureGaps(state, desk, [&](int pass) { desk.Do(pass % 8 < 4 ? Text::ZoomOut : Text::ZoomIn); });
}
BENCHMARK(ZoomingFixtures)->Iterations(40);

/// What plays can't be deleted: the fade is on the others, and a scene that rests holds them all.
void DeletingFixtures(benchmark::State &state) {
    // All but 2000 fixtures fade. Those 2000 come last in the list and are the ones selected and
    // deleted below.
    const int fading = kUniverses * kFixturesPerUniverse - kFixtures;
    CFullWindow desk(fading);
    desk.show.AddScene(int(desk.show.fixtures.size()));
    desk.View().items.SelectFixtures({desk.show.fixtures.begin() + fading, desk.show.fixtures.end()});
    // The selection was made through the items, so the signal for it is sent by hand.
    emit desk.View().selChanged();
    QElapsedTimer clock;
    CBoxAnswers boxes;
    boxes.Then([&clock](QDialog &box) {
        // The clock starts as the question is answered, so showing the box isn't counted, but the
        // deletion and the tick after it are.
        clock.start();
        static_cast<QMessageBox &>(box).button(QMessageBox::Yes)->click();
    });
    for (auto _ : state) {
        desk.window->DeleteSelection();
        desk.Tick();
    }
    LimitFigure(state, "longest ms", double(clock.nsecsElapsed()) / 1e6, kLongestGapMs);
    // Only the fading fixtures may be left, so anything above 0 is a fixture that wasn't deleted.
    LimitFigure(state, "fixtures too many", desk.show.desk.show.Content().fixtures.Count() - fading, 0);
}
BENCHMARK(DeletingFixtures)->Iterations(1);

void PatchingFixtures(benchmark::State &state) {
    CFullWindow desk(1);
    CShow &show = desk.show.desk.show;
    // The window is told before the fixtures go and again afterwards, as if one show were closed
    // and another loaded.
    desk.window->ShowClosing();
    // Keeps the first fixture, the one that fades, so the patching below starts from a show with a
    // single lamp.
    show.patch.DeleteFixtures({desk.show.fixtures.begin() + 1, desk.show.fixtures.end()}, false, true);
    desk.window->ShowLoaded();
    desk.Do(Text::Add);
    auto &dialog = *desk.window->findChild<CAddFixturesDlg *>();
    for (auto _ : state) {
        dialog.patch.PatchRow(dialog.patch.AddProfile(desk.show.desk.Profile(GenericProfile::Rgb)), "Par", 3, kFixtures,
                              3);
        // Patches the row as the dialog's own button would; the tick then brings the new lamps
        // onto the screen within the measured time.
        dialog.accept();
        desk.Tick();
    }
    LimitTime(state, 1000);
    // The 2000 new fixtures and the one that was kept make 2001.
    LimitFigure(state, "fixtures missing", kFixtures + 1 - show.Content().fixtures.Count(), 0);
}
BENCHMARK(PatchingFixtures)->Iterations(1);

}  // namespace
