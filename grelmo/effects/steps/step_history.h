#pragma once

#include "grelmo/effects/steps/step_list.h"

/// What can be undone in a list of steps. It compares the list with its last copy, so that whatever was changed between
/// two calls of Record is one entry, whoever did it.
class CStepHistory {
public:
    explicit CStepHistory(CStepList &edited);
    Q_DISABLE_COPY(CStepHistory)

    /// Before each movement of the hand.
    void Record();
    // False when there is nothing to bring back. Nothing is selected in the list afterwards.
    bool Undo();
    bool Redo();
    /// What is brought back lies on its cells, too.
    void FollowMatrices(const LayoutChange &change);

private:
    bool Restore(size_t snapshot);

    CStepList &edited;
    std::vector<CStepList> snapshots;  // they share pictures and levels with the list
    size_t position = 0;
};
