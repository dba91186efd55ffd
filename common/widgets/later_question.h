#pragma once

#include <QObject>
#include <QTimer>
#include <functional>
#include <utility>

/// A box that a socket's handler or the tick needs, such as for a password. Opened there it would hold up all that
/// comes after it, so it opens from the event loop; whatever wants another one meanwhile is dropped.
class CLaterQuestion : public QObject {
public:
    /// `then` runs when `ask` has returned true. The show has gone on by then: it must look up what it needs.
    void Ask(std::function<bool()> ask, std::function<void()> then) {
        if (std::exchange(isAsking, true)) {
            return;
        }
        QTimer::singleShot(0, this, [this, ask = std::move(ask), then = std::move(then)] {
            const bool isAllowed = ask();
            isAsking = false;
            if (isAllowed) {
                then();
            }
        });
    }

private:
    bool isAsking = false;
};
