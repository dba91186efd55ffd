#pragma once

#include <QtCore/QSet>
#include <memory>
#include <vector>

#include "tarvik/model/forward.h"

class CPatchCopy;

/// Makes the steps anew that effects have put into scenes: they hold a level for each channel of each fixture, and show
/// something else once a matrix has other dimensions, or a profile another order of channels. What was set by hand in
/// such steps stays.
class CEffectRefresh {
public:
    /// Before the patch changes, as long as the effects still know where they play.
    CEffectRefresh(CShow &show, const CPatchCopy &patch);
    ~CEffectRefresh();
    Q_DISABLE_COPY(CEffectRefresh)

    /// After it has changed.
    void Run();

private:
    /// A channel that the effect leaves alone.
    struct HandLevel {
        CFixture *fixture;
        int index;             // where the fixture has no profile
        int type, occurrence;  // among those of its type
        quint8 level;
    };
    /// The steps that one effect has made in a scene.
    struct EffectRun {
        CScene *scene;
        const CStepRenderer *first;
        int count;
        std::unique_ptr<CEffect> effect;  // a copy, without the fixtures that leave
        bool isWhole;                     // it plays on all cells of its matrix
        std::vector<HandLevel> levels;
    };

    bool IsAffected(const CEffect &effect) const;
    void Note(CScene &scene, int firstStep);
    void ClearMarks(CScene &scene) const;
    void RestoreMarks(CScene &scene) const;
    void Bind(EffectRun &run) const;
    void Replace(EffectRun &run) const;

    CShow &show;
    QSet<const CFixture *> changing, leaving;
    QSet<const CMatrix *> changingMatrices;
    std::vector<EffectRun> runs;
};
