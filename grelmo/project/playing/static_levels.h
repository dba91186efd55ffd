#pragma once

#include <QtCore/QByteArray>
#include <memory>
#include <optional>
#include <vector>

#include "grelmo/project/forward.h"
#include "grelmo/project/output/universe_store.h"

/// Writes a scene's static levels to the fixtures that lie in a play item's selection. It finds them once.
class CStaticLevels {
public:
    /// canFade: else every factor acts like 1.
    explicit CStaticLevels(bool canFade);

    /// What a fade starts from.
    void TakeSnapshot(const LevelBank &levels);
    /// Fixtures of a matrix for which the scene has no levels go to 0. factor: 0 is the snapshot, 1 the scene.
    void Apply(const std::vector<QByteArray> &sceneLevels, float factor, const CMatrixSelection &selection,
               const CMatrixLayout &layout, LevelBank &levels);
    /// The patch has changed.
    void ForgetFixtures() { fixtures.reset(); }

private:
    struct MatrixFixtures {
        int matrix;
        int channelCount;
        std::vector<int> firstChannels;  // absolute
    };

    static std::vector<MatrixFixtures> FindFixtures(const CMatrixSelection &selection, const CMatrixLayout &layout);

    std::unique_ptr<LevelBank> snapshot;
    std::optional<std::vector<MatrixFixtures>> fixtures;
};
