#pragma once

#include <QByteArray>
#include <deque>
#include <optional>

#include "common/network/sp_protocol.h"

namespace sorvane {

/// Commands that wait for their turn, since a stroke over a fader brings more of them than a peer can take.
class CSendQueue {
public:
    /// A subject names what the message sets: a zone, some channels. A waiting message of the same kind and subject
    /// is out of date and dropped, so that a fader builds no backlog. One of the several messages of a large fader also
    /// takes its place, else the last of them would wait as long as the fader moves. Messages without a subject are
    /// never dropped.
    void Add(SpKind kind, const QByteArray &content, const QByteArray &subject);
    std::optional<QByteArray> Take();
    /// An empty subject stands for all.
    void Drop(SpKind kind, const QByteArray &subject = {});
    void Clear() { waiting.clear(); }
    bool IsEmpty() const { return waiting.empty(); }

private:
    struct Entry {
        SpKind kind;
        QByteArray content, subject;
    };

    std::deque<Entry> waiting;
};

}  // namespace sorvane
