#pragma once

#include <QStringList>

/// Each kind of effect as a project file has it, with no attribute at its default.
QStringList EffectElements();
