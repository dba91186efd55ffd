// floor: tarvik_shell tarvik_support resources_tarvik

#include <QTemporaryDir>
#include <algorithm>
#include <random>

#include "bench/limits.h"
#include "bench/timed_desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Checks that the desk keeps ticking while large photos are loaded and shown. A show with a photo
// for the plan, each page and each button is written to a temporary folder and then opened in a
// complete desk, which pages through it and starts and stops every scene. The figure is the
// longest gap between two ticks, limited to one tick of 25 ms plus a pause of 50 ms.
constexpr int kPages = 2, kButtons = 40;
constexpr int kPauseMs = 50, kTickMs = 25;

/// What a phone takes: 12 megapixels, and no two alike.
void TakePhoto(const QString &path) {
    QImage photo(4032, 3024, QImage::Format_RGB32);
    // The default seed makes the same photo in every run.
    std::minstd_rand random;
    for (int y = 0; y < photo.height(); ++y) {
        auto *row = reinterpret_cast<QRgb *>(photo.scanLine(y));
        // The counter x starts at 0 again for each row. Red reaches at most 4031 / 17 + 15 = 252
        // and green 3023 / 13 + 15 = 247, so no colour overflows its byte.
        std::generate_n(row, photo.width(), [&, x = 0]() mutable {
            return qRgb(x++ / 17 + int(random() % 16), y / 13 + int(random() % 16), int(random() % 16));
        });
    }
    if (!photo.save(path, "jpg", 90)) {
        qFatal("The photo can't be written.");
    }
}

/// Photos on all buttons, behind them, and behind the plan.
void WriteShow(const QTemporaryDir &folder, const QString &path) {
    const QString photo = folder.filePath("photo.jpg");
    TakePhoto(photo);
    int photos = 0;
    const auto next = [&] {
        const QString name = folder.filePath(QStringLiteral("IMG_%1.jpg").arg(++photos));
        // One file is encoded, and links give it a new path for each use: 1 for the plan and 41
        // for each of the two pages, 83 in all. A cache that goes by path can't share them.
        QFile::link(photo, name);
        return name;
    };
    ShowBuilder desk;
    CGroup &plan = *desk.show.Content().allFixturesGroup;
    plan.drawImageBack = true;
    plan.imageBack = next();
    for (int i = 0; i < kPages; ++i) {
        desk.Page(i).drawPicture = true;
        desk.Page(i).picture = next();
        for (int button = 0; button < kButtons; ++button) {
            CScene &scene = desk.AddScene("Scene", i);
            desk.AddStep(scene, 0, 1000);
            scene.button.defaultPicture = false;
            scene.button.picture = next();
        }
    }
    desk.show.saver.Save(path, {}, {});
    // Saving goes on after Save returns; the file may be opened, and the desk destroyed, only
    // after this wait.
    if (!desk.show.saver.Wait().ok) {
        qFatal("The show can't be written.");
    }
}

/// The longest time between two ticks while photos are shown for the first time, and while their buttons are pressed.
void TicksAmongPhotos(benchmark::State &state) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("Evening.ol3");
    WriteShow(folder, path);
    CTimedDesk timed(path);
    Tarvik &desk = timed.desk;
    auto &pages = *desk.findChild<CPagesWnd *>();
    for (auto _ : state) {
        timed.sinceTick.start();
        for (int i = kPages; i > 0; --i) {
            pages.SetCurrentPage(i);
            // Lets the event loop run for five seconds, in which ticks and the loading of the
            // photos compete.
            QTest::qWait(5000);
            // Fetched after the change of page, as currentPage is another one by then.
            CPage &page = *desk.document.Content().currentPage;
            for (const auto &scene : page.scenes) {
                page.StartScene(scene.get());
                // Two ticks for the start and two for the stop make 100 ms a scene, so 4 s for the
                // 40 buttons of a page.
                QTest::qWait(2 * kTickMs);
                page.StopScene(*scene, {});
                QTest::qWait(2 * kTickMs);
            }
        }
    }
    LimitFigure(state, "ms between two ticks", double(timed.longest), kTickMs + kPauseMs);
}
BENCHMARK(TicksAmongPhotos)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
