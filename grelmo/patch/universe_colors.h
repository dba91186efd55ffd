#pragma once

#include <QtGui/QColor>

/// The colour by which all patch windows show a universe (from 0). They repeat after twenty.
QColor UniverseColor(int universe);
