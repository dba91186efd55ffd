#pragma once

#include <QtCore/QHash>
#include <QtCore/QSet>
#include <memory>
#include <vector>

#include "tarvik/model/forward.h"

class CPatchCopy;

/// Makes anew what effects show on lamps that get another profile, and on matrices with other dimensions: the steps
/// that they have put into scenes, and the effect scenes that play. The levels beside an effect follow what their
/// channels do; those of other steps stay on their DMX channels.
class CEffectRefresh {
public:
    /// Before the patch changes, as long as the effects still know where they play.
    CEffectRefresh(CShow &show, const CPatchCopy &patch);
    ~CEffectRefresh();
    Q_DISABLE_COPY(CEffectRefresh)

    /// After it has changed.
    void Run(const std::vector<ChannelMove> &moves);

private:
    /// The steps that one effect has made in a scene.
    struct EffectRun {
        CScene *scene;
        const CStepRenderer *first;
        int count;
        std::unique_ptr<CEffect> effect;  // a copy, without the fixtures that leave
        bool isWhole;                     // it plays on all cells of its matrix
        int target = -1;                  // the one channel that it is set to, in lamps with another profile
    };
    /// An effect scene that plays.
    struct Instance {
        CEffectScene *scene;
        bool isWhole;
    };

    bool IsAffected(const CEffect &effect) const;
    bool IsWhole(const CEffect &effect) const;
    void Note(CScene &scene);
    void Note(CScene &scene, int firstStep);
    void MoveStoredLevels(const CFixtureProfileData &former, const CFixtureProfileData &next) const;
    void MoveMarks(CScene &scene) const;
    void MoveLevels(CStepRenderer &step) const;
    void Bind(EffectRun &run) const;
    void Replace(EffectRun &run) const;
    void Restart(const Instance &instance) const;

    CShow &show;
    /// Of each lamp that gets another profile: where its channels go, -1 for nowhere.
    QHash<const CFixture *, std::vector<int>> changing;
    QSet<const CFixture *> leaving;
    QSet<const CMatrix *> changingMatrices;
    std::vector<EffectRun> runs;
    std::vector<Instance> instances;
};
