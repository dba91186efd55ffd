#pragma once

#include "tests/tarvik/support/show_builder.h"

inline constexpr int kFixturesPerUniverse = kUniverseChannels / 3;

/// Universes full of colour fixtures, and scenes in which every channel fades for longer than anybody measures.
class CFullShow {
public:
    explicit CFullShow(int universes) : desk(universes) {
        for (int universe = 0; universe < universes; ++universe) {
            for (CFixture *fixture : desk.AddFixtures(GenericProfile::Rgb, kFixturesPerUniverse, universe)) {
                fixtures.push_back(fixture);
            }
        }
    }

    CScene &AddScene(int fixtureCount) {
        CScene &scene = desk.AddScene();
        for (int i = 0; i < 2; ++i) {
            std::vector<FixtureLevels> levels;
            for (int f = 0; f < fixtureCount; ++f) {
                levels.push_back({*fixtures[size_t(f)], {quint8(1 + f % 254), quint8(200 - i * 150), quint8(9 + i)}});
            }
            desk.AddStep(scene, i * 100000000, 10, levels);
        }
        return scene;
    }
    /// Starts a scene and waits for its fade.
    void Start(CScene &scene) {
        desk.Start(scene);
        desk.Tick(25, 4);
        if (scene.timeInStep >= scene.currentStep->fade) {
            qFatal("The scene doesn't fade.");
        }
    }
    void Tick() { desk.show.playback.Tick(25); }

    ShowBuilder desk;
    std::vector<CFixture *> fixtures;
};
