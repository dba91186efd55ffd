#pragma once

#include <QString>
#include <QVector>
#include <functional>

#include "tarvik/model/forward.h"

// What else goes with something that is removed, for the question. Empty for nothing.

/// The scenes' blocks in time lines, and their places in buttons and in lists of other scenes.
QString UsesOfScenes(const QVector<CScene *> &scenes);
QString UsesOfButton(const CTriggerButtonData &button);
/// The trigger buttons of all pages for which that is true.
QString TriggerButtonsThat(const std::function<bool(const CTriggerButtonData &)> &useIt);
