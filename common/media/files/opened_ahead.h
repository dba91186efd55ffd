#pragma once

#include <QString>
#include <QThreadPool>
#include <future>
#include <memory>

/// The file that a player will be asked for next, opened on another thread so that taking it costs no time. `open`
/// makes an Opened from nothing but what it has captured by value. Used by one thread.
template <class Opened>
class COpenedAhead {
public:
    /// Begins to open the file in place of another one. True once that is over, whether it worked or not.
    template <class Open>
    bool Prepare(const QString &name, Open open) {
        if (!Holds(name)) {
            const auto task = std::make_shared<std::packaged_task<Opened()>>(std::move(open));
            file = name;
            result = task->get_future();
            QThreadPool::globalInstance()->start([task] { (*task)(); });
        }
        return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }

    /// What wasn't prepared is opened within the call.
    template <class Open>
    Opened Take(const QString &name, Open open) {
        return Holds(name) ? result.get() : open();
    }

    void Forget() { result = {}; }

private:
    bool Holds(const QString &name) const { return result.valid() && name == file; }

    QString file;
    std::future<Opened> result;
};
