// floor: tarvik_shell tarvik_support resources_tarvik

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include "bench/full_show.h"
#include "bench/limits.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/tarvik.h"

namespace {

/// As large as shows get: all channels of 16 universes, and 300 scenes.
void WriteShow(const QString &path) {
    CFullShow show(16);
    for (int i = 0; i < 300; ++i) {
        show.AddScene(200);
    }
    show.desk.show.saver.Save(path, {}, {});
    if (!show.desk.show.saver.Wait().ok) {
        qFatal("The show can't be written.");
    }
}

/// What the user waits for between the wizard and the painted desk, which opens his last show.
void DeskAfterItsWizard(benchmark::State &state) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("Evening.ol3");
    WriteShow(path);
    for (auto _ : state) {
        Tarvik desk(path);
        desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
        desk.options.nbUniverses = 16;
        desk.startRoad.ShowWizard();
        if (!QTest::qWaitFor([&desk] { return desk.isVisible(); }, 20000) || desk.document.Content().pages.IsEmpty()) {
            qFatal("The desk doesn't come.");
        }
        QApplication::processEvents();
        desk.state.showChanges.SetSaved();
        desk.close();
    }
    for (const QString &name : QDir(QCoreApplication::applicationDirPath()).entryList({ProductName() + ".*"})) {
        QFile::remove(QCoreApplication::applicationDirPath() + '/' + name);
    }
    LimitTime(state, 2000);
}
BENCHMARK(DeskAfterItsWizard)->Unit(benchmark::kMillisecond);

}  // namespace
