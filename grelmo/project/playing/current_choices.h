#pragma once

#include <QtGui/QPainter>

#include "grelmo/effects/matrix_selection.h"

/// What the user has chosen for the next start - where it plays, how it comes in, how it is blended - and the changes
/// of the scene panel that reach into what plays already.
class CCurrentChoices {
public:
    explicit CCurrentChoices(CProject &project) : project(project) {}
    Q_DISABLE_COPY(CCurrentChoices)

    // --- Selection

    /// One of the project's list or one of the two below.
    CMatrixSelection &Selection() const { return *selection; }
    CMatrixSelection &WholeSelection() { return whole; }
    /// For areas that are in no list: those of a play slot, or those that the user is drawing.
    CMatrixSelection &WorkSelection() { return work; }

    /// It must stay valid while it is current.
    void SetCurrentSelection(CMatrixSelection &chosen);
    void StopSelection() { SetCurrentSelection(whole); }
    /// After another selection was chosen, or its place has changed.
    void RefreshPlaySelection();

    /// Of the whole and the work selection.
    void SetSelectionShape(int shape);
    int GetSelectionShape() const { return std::max(0, work.shape); }
    /// Appends those of the current selection that the list doesn't hold yet.
    void GetSelectionMatrices(QVector<int> &matrices) const;
    /// -1 for none.
    int GetSelectionFirstMatrix() const;

    /// Makes the whole selection anew, and current.
    void RebuildWholeSelection();
    /// The same, and the geometry of all that are stored; after matrices were moved or resized or the cells changed.
    /// What was painted stays on its cells.
    void UpdateSelections(const CellChange &change = {});

    // --- Transition

    CTransition *Transition() const { return transition; }
    /// One of the project's list, or null. What plays on the current selection takes it over.
    void SetCurrentTransition(CTransition *chosen);
    /// Gives the items of the current selection this transition, and makes the top one's the playing transition.
    void ApplyTransitionToSlot(const CTransition *applied);
    /// Another selection is current: its transition becomes the current one, or it gets that if it has none.
    void FollowSlotTransition();
    /// The copy in a play item that the transition dock drives, or null. It is cleared when the item goes.
    CTransition *playingTransition = nullptr;

    // --- Blend mode

    QPainter::CompositionMode BlendMode() const { return blendMode; }
    /// For later starts, and for the top item of the current selection where something lies below it.
    void SetBlendMode(QPainter::CompositionMode mode);
    /// Whether a new item, or else that top item, lies over something.
    bool IsBlendAllowed(bool forNewItem) const;

    // --- Into what plays

    /// For the colour control where it plays on the current selection.
    void SetLiveColor(const CMatrixScene &control, const QColor &color);
    // After the scene's first layer was changed.
    void SyncSceneBeatMode(const CMatrixScene &scene);
    void SyncSceneSound(const CMatrixScene &scene);
    /// What the scene shows on the current selection becomes its preview.
    void UpdatePlayingPreview(const CMatrixScene &scene);

    // --- Before they are deleted; nothing is sent
    void Forget(const CMatrixSelection &gone);
    void Forget(const CTransition &gone);
    void Clear();

private:
    /// The lamps of selections and transitions follow what is chosen, however that came.
    void UpdateLamps();
    void LetGoOfLamp(const CTriggerSet &triggers);
    template <class Act>
    void ForEachFirstCopy(const CMatrixScene &scene, Act act);

    CProject &project;
    CMatrixSelection whole, work;
    CMatrixSelection *selection = &whole;
    CTransition *transition = nullptr;
    QVector<const CTriggerSet *> lit;  // of the project's lists
    QPainter::CompositionMode blendMode = QPainter::CompositionMode_SourceOver;
};
