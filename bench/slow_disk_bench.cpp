// floor: tarvik_shell tarvik_support common_support resources_tarvik

#include <QTemporaryDir>

#include "bench/full_show.h"
#include "bench/limits.h"
#include "bench/timed_desk.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tests/common/support/slow_disk.h"

namespace {

constexpr int kSlowMs = 2000;

// The file has to be complete before the desk opens it, so a failed write ends the program.
void WriteShow(const QString &path) {
    CFullShow show(16);
    for (int i = 0; i < 100; ++i) {
        show.AddScene(100);
    }
    show.desk.show.saver.Save(path, {}, {});
    if (!show.desk.show.saver.Wait().ok) {
        qFatal("The show can't be written.");
    }
}

/// The longest time between two ticks while the desk saves a show and its triggers, by hand and by itself.
void TicksWhileASlowDiskWrites(benchmark::State &state) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("Evening.ol3");
    WriteShow(path);
    CTimedDesk timed(path);
    Tarvik &desk = timed.desk;
    desk.options.autoSave = true;
    // Adds a trigger and marks both the triggers and the show as changed, so that both files have
    // something to save.
    const auto change = [&desk] {
        desk.document.triggers.AddChannelTrigger(0, 20).SetShortCut("F3");
        desk.state.triggerChanges.Add();
        desk.state.showChanges.Add();
    };
    desk.document.Content().triggerPath = folder.filePath("Evening.olt");
    desk.document.triggers.BuildFile()->Save(folder.filePath("Evening.olt"), true);
    // The slow disk comes after the show and the trigger file are written and the desk is open, so
    // the preparation isn't slowed down.
    const CSlowDisk slow(kSlowMs);
    for (auto _ : state) {
        timed.sinceTick.start();
        change();
        desk.file.Save();
        if (!desk.file.Wait()) {
            qFatal("The show isn't saved.");
        }
        // The first save has dealt with the earlier change, so the automatic one gets a new change
        // to write.
        change();
        desk.file.SaveByItself();
        desk.file.Wait();
    }
    // The bound is a twentieth of the disk's delay: if the ticks had to wait for even one slow
    // write, the figure would break it.
    LimitFigure(state, "ms between two ticks, on a disk that takes 2 s", double(timed.longest), 100);
}
BENCHMARK(TicksWhileASlowDiskWrites)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
