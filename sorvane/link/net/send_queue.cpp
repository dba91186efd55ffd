#include "sorvane/link/net/send_queue.h"

#include "common/base/erase_if.h"
#include "common/network/sp_messages.h"

namespace sorvane {
namespace {

constexpr size_t kMostWaiting = 1000;

/// From the first to the last channel of a subject, which names them in their order.
std::pair<int, int> RangeOf(const QByteArray &subject) {
    const QByteArray numbers = subject.trimmed();
    return {numbers.mid(0, numbers.indexOf(' ')).toInt(), numbers.mid(numbers.lastIndexOf(' ') + 1).toInt()};
}

}  // namespace

void CSendQueue::Add(SpKind kind, const QByteArray &content, const QByteArray &subject) {
    const auto isSame = [&](const Entry &entry) {
        return !subject.isEmpty() && entry.kind == kind && entry.subject == subject;
    };
    const auto former = std::find_if(waiting.begin(), waiting.end(), isSame);
    if (former != waiting.end() && kind == SpKind::Channels) {
        // Unless another fader has had some of these channels since.
        const auto mayTouch = [range = RangeOf(subject)](const Entry &entry) {
            const auto [first, last] = RangeOf(entry.subject);
            const bool setsChannels = entry.kind == SpKind::Channel || entry.kind == SpKind::Channels;
            return setsChannels && first <= range.second && last >= range.first;
        };
        if (std::none_of(former + 1, waiting.end(), mayTouch)) {
            former->content = content;
            return;
        }
    }
    EraseIf(waiting, isSame);
    if (waiting.size() < kMostWaiting) {
        waiting.push_back({kind, content, subject});
    }
}

std::optional<QByteArray> CSendQueue::Take() {
    if (waiting.empty()) {
        return {};
    }
    const QByteArray message = SpText(waiting.front().kind, waiting.front().content);
    waiting.pop_front();
    return message;
}

void CSendQueue::Drop(SpKind kind, const QByteArray &subject) {
    EraseIf(waiting,
            [&](const Entry &entry) { return entry.kind == kind && (subject.isEmpty() || entry.subject == subject); });
}

}  // namespace sorvane
