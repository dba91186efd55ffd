#pragma once

#include <QtCore/QByteArray>
#include <vector>

#include "grelmo/effects/effect_step.h"
#include "grelmo/project/forward.h"

/// What becomes of the levels that scenes hold when a matrix is patched anew or leaves the project: each fixture keeps
/// its own, by kind of channel, and one that is gone leaves none. First Replace or Remove, while the layout is as it
/// was, then Apply.
class CFixtureMoves {
public:
    explicit CFixtureMoves(const CMatrixLayout &layout);

    /// The fixtures are found again by their places.
    void Replace(int matrix, const CMatrix &now);
    void Remove(int matrix);
    void Apply(CProject &project) const;

private:
    struct ProfileMove {
        void Apply(QByteArray &levels) const;

        int matrix;
        /// For each channel of the new profile the same one of the old profile; -1 for none.
        std::vector<int> sources;
        std::vector<bool> areDimmers;
    };

    const CMatrixLayout &layout;
    LevelMoves moves;
    std::vector<ProfileMove> profiles;
};
