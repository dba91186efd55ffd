#include "common/widgets/readable_color.h"

#include <algorithm>
#include <cmath>

namespace {

/// White on a new scene's grey has just that, and reads better there than black.
constexpr double kLeastContrast = 4.4;

/// As the eye sees it, a little raised: ratios of it are contrasts.
double Light(const QColor &color) {
    const auto linear = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(color.redF()) + 0.7152 * linear(color.greenF()) + 0.0722 * linear(color.blueF()) + 0.05;
}

}  // namespace

double Contrast(const QColor &a, const QColor &b) {
    return std::max(Light(a), Light(b)) / std::min(Light(a), Light(b));
}

QColor ReadableOn(const QColor &ground, const QColor &wanted) {
    if (Contrast(ground, wanted) >= kLeastContrast) {
        return wanted;
    }
    return Contrast(ground, Qt::black) > Contrast(ground, Qt::white) ? Qt::black : Qt::white;
}
