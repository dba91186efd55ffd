/*
 * Turns one or two colours into a flat list of levels, each tagged with its channel type and
 * colour set. The full list takes its white part from the function for single components.
 */
#include "tarvik/widgets/colors/color_feedback.h"

#include <iterator>

#include "common/profiles/channel_types.h"

namespace {

// Indexed by component, so the order must stay red, green, blue, white.
constexpr int kChannelTypes[] = {ChannelType::Red, ChannelType::Green, ChannelType::Blue, ChannelType::White};

void AppendRgb(QVector<ColorFeedback> &levels, int set, const Rgbw &color) {
    levels.append({{ChannelType::Red, set, color.red},
                   {ChannelType::Green, set, color.green},
                   {ChannelType::Blue, set, color.blue}});
}

}  // namespace

QVector<ColorFeedback> GetColorFeedback(const Rgbw &first, const Rgbw &second, bool hasSecond, bool hasWhite) {
    QVector<ColorFeedback> levels;
    AppendRgb(levels, 0, first);
    if (hasSecond) {
        AppendRgb(levels, 1, second);
    }
    if (hasWhite) {
        // White follows the RGB levels of both sets: two colours with white give 3 + 3 + 2 = 8
        // entries, a single one without white gives 3.
        levels += GetComponentFeedback(3, first.white, second.white, hasSecond);
    }
    return levels;
}

QVector<ColorFeedback> GetComponentFeedback(int component, quint8 first, quint8 second, bool hasSecond) {
    if (component < 0 || component >= int(std::size(kChannelTypes))) {
        return {};
    }
    QVector<ColorFeedback> levels{{kChannelTypes[component], 0, first}};
    if (hasSecond) {
        levels.append({kChannelTypes[component], 1, second});
    }
    return levels;
}
