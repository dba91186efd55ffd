#pragma once

#include "tarvik/model/forward.h"

/// The fixtures selected in the current group, and what they have in common.
class CSelection {
public:
    explicit CSelection(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CSelection)

    const QVector<CFixture *> &Fixtures() const;  // in selection order

    void UpdateSelectionInfo();
    void OnSelectionChanged();  // the fixtures window calls it after every change

    /// Selects the fixtures and heads that an effect is bound to, in the group "General".
    void SelectEffectFixtures(const CEffect &effect);
    /// Selects what was selected when the show was saved: reading and starting its effects selects other fixtures.
    void RestoreSaved();

private:
    CShow &show;
};
