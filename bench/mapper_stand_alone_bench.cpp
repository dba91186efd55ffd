// floor: grelmo_windows grelmo_support common_support resources_grelmo

#include <malloc.h>

#include <QApplication>
#include <QTemporaryDir>

#include "bench/limits.h"
#include "common/base/universe.h"
#include "common/windows/standalone/writing/sa_writer.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/standalone/scroll_sa_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/grelmo/support/stand_alone_track.h"
#include "tests/grelmo/support/test_project.h"

namespace {

// A quarter of an hour is 900,000 ms, which makes 90 blocks of ten seconds.
constexpr int kCardUniverses = 8, kBlockMs = 10000, kShowMs = 15 * 60000;

// Large allocations are mapped apart from the heap and counted in hblkhd, so both figures are
// needed to see a big buffer.
double HeapMb() {
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / 1e6;
}

/// A quarter of an hour of fades on eight full universes: 22,500 frames, 92 MB.
void WritingACardOfTheMapper(benchmark::State &state) {
    CSkinManager::Load();
    const QTemporaryDir card;
    COptionsStore options(card.path());
    const CPublishedOptions publishedOptions(options);
    CTestProject show;
    for (int i = 0; i < kCardUniverses; ++i) {
        // 13 x 13 pixels take 507 channels, so each matrix stays within its own universe.
        show.AddMatrix({13, 13}, i * kUniverseChannels);
        show.AddScene(QString::number(i), QColor::fromHsv(40 * i, 255, 255));
    }
    CTransition &fade = show.AddTransition(kBlockMs);
    CTimeLineTrack &track = show.project.content.timeLines.timeLines[0].tracks.emplace_back();
    for (int i = 0; i < kShowMs / kBlockMs; ++i) {
        CTimeBlockRecord &block =
            AddBlock(track, i % 2 ? CTimeBlock::Transition : CTimeBlock::Scene, i * kBlockMs, kBlockMs);
        block.transition = &fade;
        // Two blocks in a row share a scene: blocks 0 and 1 have scene 0, blocks 2 and 3 scene 1,
        // and block 16 starts again with 0.
        block.scene = &show.Scene(i / 2 % kCardUniverses);
        block.selection.CopyAreas(show.project.choices.Selection());
    }

    struct : DmxInputSink {
        void UniverseChanged(int) override {}
        void Buttons(const quint8 *, bool) override {}
        void Text(const QString &) override {}
    } silence;
    NoBus bus;
    CDeviceManager devices(DeviceManagerOptions::ForMapper(), TestDeviceKeys(), bus, nullptr);
    CDmxThread thread(devices, silence);
    CDockTimeLineWnd timeLines(nullptr);
    timeLines.ProjectLoaded(false);
    CScrollSaWnd dock(devices, thread, timeLines, nullptr);
    dock.Start();
    // The last universe counts from 0, so 7 stands for eight of them.
    dock.session.devices.Config().artNetLast = kCardUniverses - 1;
    CSaWriter writer(dock.session, &dock);

    const double heapBefore = HeapMb();
    double growthMb = 0;
    for (auto _ : state) {
        writer.WriteFiles({{nullptr, card.path()}}, SaTarget::ArtNet, {});
        // WriteFiles returns while the writing goes on. The heap is looked at after each batch of
        // events, and the highest growth is kept.
        while (writer.IsBusy()) {
            QApplication::processEvents(QEventLoop::WaitForMoreEvents);
            growthMb = std::max(growthMb, HeapMb() - heapBefore);
        }
    }
    dock.host.EndRender();
    // 22,500 frames x 8 universes x 512 channels are 92,160,000 bytes. A shorter file would make
    // the time look good for work not done.
    if (QFileInfo(card.filePath("artnetshowv2.sdq")).size() <
        kShowMs / kSaTickMs * kCardUniverses * kUniverseChannels) {
        state.SkipWithError("The card wasn't written.");
    }
    // 30 seconds, thirty times as fast as the show plays.
    LimitTime(state, kShowMs / 30);
    // Far less than the 92 MB of the card, so the frames can't all be held in memory.
    LimitFigure(state, "memory growth MB", growthMb, 16);
}
// By the wall clock, as this thread sleeps while it waits for events and its processor time would
// say little.
BENCHMARK(WritingACardOfTheMapper)->Iterations(1)->UseRealTime();

}  // namespace
