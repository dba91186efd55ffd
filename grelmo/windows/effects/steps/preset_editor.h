#pragma once

#include <QWidget>

#include "grelmo/effects/steps/effect_runtime.h"

/// Edits a curve or a movement from which steps are made, and tries it out on the fixtures. It owns what it edits.
class CPresetEditor : public QWidget {
public:
    /// The effect moves these from now on. The matrices are those of the current selection.
    virtual void Load(const PresetFixtures &fixtures, const QVector<int> &matrices) = 0;
    virtual void Tick(int elapsedMs) = 0;

    /// Always has the samples of the effect as it stands.
    const CEffectRuntime &Runtime() const { return runtime; }

protected:
    CPresetEditor(std::unique_ptr<CPresetEffect> effect, QWidget *parent);

    void SetFixtures(const PresetFixtures &fixtures);
    /// Edits the length of the cycle.
    QWidget *NewLengthEdit();

    CEffectRuntime runtime;
};
