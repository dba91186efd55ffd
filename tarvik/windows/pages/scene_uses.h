#pragma once

#include <QString>
#include <QVector>

#include "tarvik/model/forward.h"

/// What else goes with scenes: their blocks in time lines and their places in fading buttons. Empty for nothing.
QString UsesOfScenes(const QVector<CScene *> &scenes);
