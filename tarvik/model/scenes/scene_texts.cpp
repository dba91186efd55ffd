/*
 * Turns times and fade kinds into the texts and numbers that tables and editors use.
 */
#include "tarvik/model/scenes/scene_texts.h"

#include <QtCore/QTime>
#include <algorithm>

#include "common/base/texts.h"
#include "tarvik/model/scenes/scene.h"

// A negative time shows as zero. From 24 hours on, days come in front and the milliseconds drop
// out: 90061000 gives "01:01:01:01", a day, an hour, a minute and a second.
QString FormatDuration(int ms, bool longForm) {
    const int total = std::max(ms, 0);
    const int hours = total / 3600000, minutes = total / 60000 % 60, seconds = total / 1000 % 60;
    if (hours > 23) {
        return QString::asprintf(longForm ? "%.2dd %.2dh %.2dm %.2ds" : "%.2d:%.2d:%.2d:%.2d", hours / 24, hours % 24,
                                 minutes, seconds);
    }
    if (hours > 0) {
        return QString::asprintf(longForm ? "%.2dh %.2dm %.2ds %.3d" : "%.2d:%.2d:%.2d:%.3d", hours, minutes, seconds,
                                 total % 1000);
    }
    return QString::asprintf(longForm ? "%.2dm %.2ds %.3d" : "%.2d:%.2d:%.3d", minutes, seconds, total % 1000);
}

int EditorTime(const QTime &time) {
    return time.minute() * 60000 + time.second() * 1000 + time.msec();
}

QString FadeTypeText(bool dynamic) {
    return Translate(dynamic ? Text::Dynamic : Text::Static);
}
