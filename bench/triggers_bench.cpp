// floor: tarvik_windows
#include "bench/limits.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/pages/page_triggers.h"
#include "tarvik/windows/pages_window.h"

namespace {

// The least that the triggers need of a window: nothing happens on any call, and the current page
// is 1.
struct Pages : CPagesWindow {
    void SetCurrentPage(int) override {}
    int CurrentPage() const override { return 1; }
    void RefreshButtons() override {}
    void RefreshEditor() override {}
    void UpdateTabs() override {}
    void RunButton(CPage &, CTriggerButtonData &, bool, bool) override {}
    void PressButton(CPage &, CTriggerButtonData &, bool) override {}
    void EditScene(int) override {}
    void EditEffectScene(int) override {}
    bool KeyPressed(int, bool) override { return false; }
    void StartTimer() override {}
};

/// A thousand scenes that all hear keys, and none DMX input.
struct Desk {
    Desk() {
        show.SetUniverseCount(kMaxUniverses);
        CPage &page = *show.Content().currentPage;
        for (int i = 0; i < 1000; ++i) {
            CScene &scene = *page.scenes.Append(std::make_unique<CScene>("Scene"));
            // The keys run from "Key 0" to "Key 999", so each scene has its own.
            scene.triggers[CScene::StartTrigger].SetShortCut(QStringLiteral("Key %1").arg(i));
        }
    }

    CShow show;
    COptionsStore options;
    CDesk desk;
    // This refers to the three members above and has to follow them, just as the triggers have to
    // follow the pages that they are built on.
    CPublished published{show, options, desk};
    Pages pages;
    CPageTriggers triggers{pages};
};

void InputOf128UniversesThatNoTriggerHears(benchmark::State &state) {
    Desk desk;
    TriggerEvent event;
    event.kind = TriggerEvent::DmxInput;
    for (auto _ : state) {
        // All events of a pass share one batch number, and the next pass gets a new one, so its
        // input isn't a repetition of the last.
        event.batch++;
        // The event's own field is the loop variable, so one event serves for all universes and
        // the rest of it stays as it is.
        for (event.universe = 0; event.universe < kMaxUniverses; ++event.universe) {
            desk.triggers.Fire(event);
        }
    }
    // The limit covers a pass with the events of all universes, not a single event.
    LimitTime(state, 0.1);
}

}  // namespace

BENCHMARK(InputOf128UniversesThatNoTriggerHears);

namespace {

void AKeyAmongAThousandScenes(benchmark::State &state) {
    Desk desk;
    TriggerEvent event;
    // No scene has this key, so no match can cut the search short. The event keeps its default
    // kind.
    event.keyText = "Nobody's";
    for (auto _ : state) {
        desk.triggers.Fire(event);
    }
    LimitTime(state, 0.5);
}

}  // namespace

BENCHMARK(AKeyAmongAThousandScenes);
