#pragma once

#include <QtCore/QVector>
#include <vector>

#include "tarvik/model/forward.h"

class ShowContent;

/// Effects are bound to what is selected. While it lives, nothing is selected in "General", which is the current group;
/// the user's selection comes back at its end.
class CBorrowedSelection {
public:
    explicit CBorrowedSelection(ShowContent &content);
    ~CBorrowedSelection();
    Q_DISABLE_COPY(CBorrowedSelection)

    /// What the running instance was bound to.
    void SelectBound(const CEffectScene &instance);

private:
    ShowContent &content;
    CGroup &all;
    CGroup *const group;
    const QVector<CFixture *> fixtures;
    const QVector<CMatrix *> matrices;
    std::vector<QVector<bool>> cells;
};
