#pragma once

#include <QtCore/QByteArray>
#include <array>
#include <vector>

#include "grelmo/project/forward.h"
#include "grelmo/project/output/universe_store.h"

/// What one fixture gets, a level for each channel of its profile.
using FixtureLevels = std::array<quint8, kUniverseChannels>;
/// What the scene stores for each fixture of the matrix. Where it says nothing, the dimmers are open and all else is 0.
FixtureLevels StaticLevelsOf(const CMatrixScene &scene, int matrix, const CMatrixLayout &layout);

/// Channels that carry no pixel, with their levels.
struct StaticLevel {
    int channel;  // absolute
    quint8 level;
};
using StaticLevels = std::vector<StaticLevel>;

/// Those of all fixtures that lie in the selection. mask: of its shape; null cuts nothing.
StaticLevels FindStaticLevels(const CMatrixScene &scene, const CMatrixSelection &selection, const QImage &mask,
                              const CProject &project);
/// Lays them over what is there. share: 0 leaves that, 1 replaces it.
void LayStaticLevels(const StaticLevels &levels, float share, LevelBank &target);
