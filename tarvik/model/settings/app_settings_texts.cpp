/*
 * Converts channel lists and colours to text and back. Texts count channels from 1 and the vectors
 * from 0, so each parser subtracts 1 and ChannelListToText adds it again.
 */
#include "common/files/settings_text.h"
#include "tarvik/model/settings/app_settings.h"

// The texts of channel lists and colours, which windows and show files share.

namespace {

bool IsChannel(int number) {
    return number >= 1 && number <= kUniverseChannels;
}

void ParseChannelRange(const QString &text, QVector<int> &channels) {
    const int separator = text.indexOf('-');
    const int first = ToInt(text.left(separator));
    const int last = ToInt(text.mid(separator + 1));
    // Both ends are checked before anything is added, so a range that leaves the universe is
    // dropped whole, not cut. It also has to rise: "8-1" adds nothing.
    if (!IsChannel(first) || !IsChannel(last) || first >= last) {
        return;
    }
    for (int number = first; number <= last; ++number) {
        channels += number - 1;
    }
}

}  // namespace

void CAppSettings::ParseChannelList(const QString &text, QVector<int> &channels) {
    // The copy is needed because replace changes the string itself. Commas count as '+'. Channels
    // are appended to what the caller's vector holds, and repeated ones stay.
    for (const QString &element : QString(text).replace(',', '+').split('+')) {
        if (element.contains('-')) {
            ParseChannelRange(element, channels);
        } else if (IsChannel(ToInt(element))) {
            channels += ToInt(element) - 1;
        }
    }
}

QString CAppSettings::ChannelListToText(const QVector<int> &channels) {
    QStringList elements;
    for (int first = 0; first < channels.size();) {
        int last = first;
        // Extends the run while the next channel is exactly one higher: 0 to 7 and 11 become
        // "1-8+12". Unsorted input keeps its order in shorter runs.
        while (last + 1 < channels.size() && channels[last + 1] == channels[last] + 1) {
            ++last;
        }
        const QString start = QString::number(channels[first] + 1);
        elements += last == first ? start : start + '-' + QString::number(channels[last] + 1);
        first = last + 1;
    }
    return elements.join('+');
}

QString CAppSettings::ColorToText(const Rgbw &color) {
    return QStringLiteral("%1|%2|%3|%4").arg(color.red).arg(color.green).arg(color.blue).arg(color.white);
}

Rgbw CAppSettings::TextToColor(const QString &text) {
    const auto fields = Fields(text, '|', 4);
    if (!fields) {
        return {};
    }
    const auto component = [&fields](int i) { return quint8(ToInt((*fields)[i])); };
    return {component(0), component(1), component(2), component(3)};
}
