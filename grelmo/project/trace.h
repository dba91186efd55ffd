#pragma once

#include <QtCore/QLoggingCategory>

/// What the core does with selections and slots. Silent unless QT_LOGGING_RULES has "grelmo.debug=true": writing to a
/// terminal can hold up the tick.
inline const QLoggingCategory &MapperTrace() {
    static const QLoggingCategory category("grelmo", QtInfoMsg);
    return category;
}
