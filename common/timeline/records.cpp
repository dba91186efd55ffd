#include "common/timeline/records.h"

QString CTimeMarkerData::GetLabel() const {
    if (!name.isEmpty()) {
        return name;
    }
    return QStringLiteral("%1h %2m %3s %4")
        .arg(time / 3600000)
        .arg(time / 60000 % 60)
        .arg(time % 60000 / 1000)
        .arg(time % 1000);
}
