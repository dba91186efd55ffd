// floor: sorvane_link
#include "bench/limits.h"
#include "sorvane/link/remote.h"

namespace {

constexpr int kScenesPerZone = 200;

QByteArray ListOf(SpKind kind, int playing) {
    QByteArrayList entries;
    // The running number gives both zone and place: 450 becomes place 51 in zone 2, since places
    // count from 1 and zones from 0.
    for (int i = 0; i < sorvane::kZones * kScenesPerZone; ++i) {
        const SpScene scene{QString("Scene %1").arg(i), 1 + i % kScenesPerZone, i / kScenesPerZone, 0, i == playing};
        entries << SpSceneContent(scene, kind == SpKind::State);
    }
    return SpText(kind, "{\"scn\":" + SpText(SpKind::Scene, "[" + entries.join(',') + "]") + "}");
}

/// Under a time line a desk sends the states of all its scenes with every tick.
void StatesOfAThousandScenes(benchmark::State &state) {
    sorvane::CRemote remote;
    remote.scenes.SetLists(ReadSpState(ReadSpMessage(ListOf(SpKind::State, 0)).content));
    // Both lists are composed before the loop, so building them isn't timed. They differ in the
    // playing scene, 1 or 2, and alternate, so each pass reports a change.
    const QByteArray lists[] = {ListOf(SpKind::List, 1), ListOf(SpKind::List, 2)};
    size_t next = 0;
    for (auto _ : state) {
        remote.scenes.ReportAll(ReadSpState(ReadSpMessage(lists[next++ % 2]).content));
    }
    LimitTime(state, 3.0);
}
BENCHMARK(StatesOfAThousandScenes);

}  // namespace
