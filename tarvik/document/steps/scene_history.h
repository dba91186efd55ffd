#pragma once

#include <QtCore/QHash>
#include <QtCore/QString>
#include <QtCore/QVector>
#include <deque>
#include <functional>
#include <memory>

#include "tarvik/model/fixtures/channel_marks.h"

/// The undo history of the scene that is being edited: states of its steps, effects, channels and masks. The states
/// share the steps that they have in common. The scene stays the same object, so nobody who names it has to know.
/// There is one history at a time, and the show knows it as ShowContent::editHistory for as long as it lives.
class CSceneHistory {
public:
    static constexpr int kMostEntries = 30;
    /// Changes of this kind are an entry each, also when nothing seems to differ. Those of any other kind in a row are
    /// one.
    static constexpr int kSingleChange = 3;

    /// Begins with one entry, the scene as it is.
    explicit CSceneHistory(CScene &scene);
    ~CSceneHistory();
    Q_DISABLE_COPY(CSceneHistory)

    /// Before the patch changes in a way that only the effects of scenes can follow: the opening, which is one until
    /// FoldOpening. Null when no state has effects.
    CScene *UnfoldOpening();
    /// Afterwards. All other states are forgotten.
    void FoldOpening();

    /// After every change, or undo would take it back with another one. False when it made no entry of its own.
    bool Push(int kind, const QString &label);
    void EndSeries() { lastKind = 0; }  ///< the next change is a new entry, whatever its kind
    /// Between these two a button of the mouse is down: what a hand does meanwhile is one entry, whatever its kinds.
    void BeginMovement();
    void EndMovement() { isMoving = false; }
    /// A hand that rests has ended its series.
    void Wait(int elapsedMs);

    int Count() const { return int(entries.size()); }
    QString Label(int index) const { return entries[size_t(index)].label; }
    int Position() const { return position; }  ///< the entry that the scene shows

    /// The scene has no step selection afterwards.
    void Restore(int index);
    /// Also when its entry has long been dropped.
    void RestoreOpening() { Put(opening, scene); }
    /// From here on, the opening is the scene as it is. All entries stay.
    void Keep();
    /// Something was recorded since the opening, or changed without that.
    bool IsChanged() const;

    /// What is done to all scenes of the show, because fixtures or masks go or move, is done to all states too.
    void ChangeStates(const std::function<void(CScene &)> &change);

    /// How many steps it holds; shared ones count once.
    int StoredSteps() const;

private:
    struct Step {
        std::shared_ptr<const CStepRenderer> levels;
        int effect;  // place among the effects, -1 for none
    };
    struct State {
        std::vector<Step> steps;
        std::vector<std::shared_ptr<const CEffect>> effects;
        ChannelMarks active;
        QVector<const Mask *> masks;
    };
    struct Entry {
        QString label;
        State state;
    };

    /// Shares steps with those that the scene had last, or with those at the same place of `like`.
    State Take(const CScene &source, const State &like) const;
    State TakeScene();
    void BeginAnew();
    bool HasEffects() const;  // in any state
    bool IsLikeEntry(const State &state) const;
    void Put(const State &state, CScene &target) const;
    void NoteCopies(const State &state);

    CScene &scene;
    State opening;
    std::unique_ptr<CScene> unfolded;  // between UnfoldOpening and FoldOpening
    bool isRecorded = false;           // something, since then
    std::deque<Entry> entries;
    int position = 0;
    int lastKind = 0;
    bool isMoving = false;
    int restMs = 0;                                                             // since the last change
    QHash<const CStepRenderer *, std::shared_ptr<const CStepRenderer>> copies;  // of the scene's steps; may be stale
};
