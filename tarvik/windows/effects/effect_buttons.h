#pragma once

#include <QWidget>

#include "tarvik/document/playing/effect_steps.h"

/// The ways out of the windows in which an effect is edited.
class CEffectButtons : public QWidget {
    Q_OBJECT

public:
    /// Only an effect scene can be started from here.
    CEffectButtons(bool isEffectScene, QWidget *parent);

    /// For the fixtures that are selected, and for those on which it plays.
    void EnableApplying(bool toSelected, bool toAll);

signals:
    void accepted(CEffectSteps::Refresh refresh);
    void cancelled();

private:
    QWidget *applySelected, *applyAll;
};
