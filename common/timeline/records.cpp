/*
 * Makes the readable text for a time, which also stands in for a marker's missing name.
 */
#include "common/timeline/records.h"

QString TimeLabel(int ms) {
    return QStringLiteral("%1h %2m %3s %4")
        .arg(ms / 3600000)
        .arg(ms / 60000 % 60)
        .arg(ms % 60000 / 1000)
        .arg(ms % 1000);
}

QString CTimeMarkerData::GetLabel() const {
    return name.isEmpty() ? TimeLabel(time) : name;
}
