/*
 * Picks the distance of labels on a time scale from a table and writes the times beside them.
 */
#include "common/widgets/editors/time_ticks.h"

#include <QStringList>
#include <climits>

namespace {

constexpr int kSecond = 1000;
constexpr int kMinute = 60 * kSecond;
constexpr int kHour = 60 * kMinute;

struct ScaleRow {
    int belowMs;
    TickStep step;
};
// The first row that fits wins, so the limits must rise. 3000 ms takes steps of 200 ms, or of one
// second when parts of seconds aren't wanted.
constexpr ScaleRow kScales[] = {
    {5 * kSecond, {200, 5}},         {10 * kSecond, {400, 5}},         {20 * kSecond, {kSecond, 5}},
    {2 * kMinute, {5 * kSecond, 5}}, {6 * kMinute, {15 * kSecond, 5}}, {20 * kMinute, {kMinute, 6}},
    {2 * kHour, {5 * kMinute, 5}},   {6 * kHour, {15 * kMinute, 5}},   {INT_MAX, {kHour, 6}},
};

}  // namespace

TickStep ChooseTickStep(int shownMs, bool belowOneSecond) {
    for (const ScaleRow &row : kScales) {
        if (shownMs < row.belowMs && (belowOneSecond || row.step.ms >= kSecond)) {
            return row.step;
        }
    }
    // Reached only with INT_MAX itself, which isn't below the last limit.
    return {kHour, 6};
}

QString TickText(int ms) {
    const int hours = ms / kHour;
    const int minutes = ms % kHour / kMinute;
    const double seconds = ms % kMinute / double(kSecond);
    QStringList parts;
    if (hours > 0) {
        parts << QStringLiteral("%1h").arg(hours);
    }
    if (minutes > 0) {
        parts << QStringLiteral("%1m").arg(minutes);
    }
    // Zero has no other part and still needs a text: "0s".
    if (seconds > 0 || parts.isEmpty()) {
        parts << QStringLiteral("%1s").arg(seconds);
    }
    return parts.join(QLatin1Char(' '));
}
