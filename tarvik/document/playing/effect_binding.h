#pragma once

#include "tarvik/model/forward.h"

/// Decides which fixtures and cells an effect drives: those of the selection, or those of a matrix.
class CEffectBinding {
public:
    explicit CEffectBinding(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEffectBinding)

    void BindEffect(CEffect &effect);  // the effect has no cell when it suits nothing that is selected
    bool EffectAppliesToFixture(CEffect &effect, const CFixture &fixture) const;
    bool MatrixAcceptsEffect(CEffect &effect, const CMatrix &matrix) const;

    /// Selects the cells on which the effect was bound.
    void SelectCells(const CEffect &effect) const;

private:
    void BindSelection(CEffect &effect);
    void BindMatrix(CEffect &effect);
    void ChooseMatrix(CEffect &effect);  // the whole one, or one of the selected cells

    CShow &show;
};
