#include "sorvane/link/net/send_queue.h"

#include "common/base/erase_if.h"
#include "common/network/sp_messages.h"

namespace sorvane {
namespace {

constexpr size_t kMostWaiting = 1000;

}  // namespace

void CSendQueue::Add(SpKind kind, const QByteArray &content, const QByteArray &subject) {
    if (!subject.isEmpty()) {
        EraseIf(waiting, [&](const Entry &entry) { return entry.kind == kind && entry.subject == subject; });
    }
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
