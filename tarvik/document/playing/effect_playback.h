#pragma once

#include <QtCore/QSet>
#include <functional>
#include <memory>

#include "tarvik/model/forward.h"

/// Effect scenes and what of them plays. An effect scene never plays itself: starting it makes an instance for the
/// fixtures that are selected at that moment. Starts and stops take effect on the next tick.
class CEffectPlayback {
public:
    explicit CEffectPlayback(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEffectPlayback)

    CEffectScene &NewEffectScene();
    /// On that cell of the grid; both numbers then move on to the next one. Column -1 leaves it unplaced.
    CEffectScene &AddEffectScene(int &column, int &row, int columns);
    void PlaceEffectScene(int index, int columns, bool reset);  // on the first free cell
    int NextEffectSceneRow() const;
    bool HasEffectWithSId(int id) const { return FindEffectSceneBySId(id) != nullptr; }
    CEffectScene *FindEffectSceneBySId(int id) const;
    bool RemoveEffectScene(int index);

    /// Step -1: from the beginning.
    bool StartEffectScene(CEffectScene *source, int step = -1, int ms = -1);
    bool StartEffectSceneAt(int index);
    bool StopEffectScene(CEffectScene &source, bool all);  // else only for the selected fixtures
    bool StopEffectSceneAt(int index);
    bool SwitchEffectScene(CEffectScene &source, bool start, bool stop);
    void ReleaseEffects();

    CEffectScene *FindPlayingEffectScene(const CEffectScene &source) const;  // the instance that the selection means
    int GetRunningEffectStep(const CEffectScene &source) const;              // -1 when none plays
    void RefreshEffectScene(CEffectScene &source, bool start, int step, int ms);
    bool RestartRunningEffect(int instance, int step, int ms);

    // For the page, when it carries out what is pending.
    void AddRunningEffect(std::unique_ptr<CEffectScene> instance);
    void StopRunningEffect(CEffectScene &instance);    // deletes it
    void StopConflictingEffects(CEffectScene &scene);  // instances that lose all their fixtures to it
    void StopSameEffectInstances(CEffectScene &scene);

    // The patch changed: instances that play or are about to start follow.
    void Repatch(const std::vector<ChannelMove> &moves);
    void ForgetFixtures(const QSet<const CFixture *> &leaving);

private:
    QVector<CEffectScene *> Instances(const CEffectScene &source) const;  // that play
    /// For a press, as CPage::IsOn: what starts with the next tick is on, what ends with it is off.
    QVector<CEffectScene *> InstancesOn(const CEffectScene &source) const;
    bool IsMeant(const CEffectScene &instance) const;  // by the selection
    void StopAtOnce(const std::function<bool(const CEffectScene &)> &matches);
    bool SplitRunningEffect(CEffectScene &instance);
    void StopForAssignedFixtures(CEffectScene &instance);

    CShow &show;
};
