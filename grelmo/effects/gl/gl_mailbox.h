#pragma once

#include <QtGui/QImage>
#include <memory>
#include <mutex>
#include <optional>

#include "grelmo/effects/gl/gl_thread.h"

/// What a mailbox shares with its thread. The fields are guarded by the thread's lock.
class CGlJob {
public:
    virtual ~CGlJob() = default;

    /// Takes the posted order over for drawing; under the lock.
    virtual void Fetch() = 0;
    virtual void Draw(CGlCanvas &canvas) = 0;
    /// Destroys the painter while the context is current.
    virtual void Release() = 0;

    QSize size;
    quint64 posted = 0;  ///< counts the orders
    quint64 served = 0;  ///< the last of them that the thread is through with
    bool queued = false;
    bool dropped = false;
    bool hasPicture = false;
    QImage finished;
    QImage drawing;  ///< the thread's own
};

/// Orders pictures from a CGlThread and takes them when they are done. The newest order wins, and no call but Wait
/// waits for a drawing, the destructor neither. GUI thread only.
///
/// A painter is a class that is made, used and destroyed on the thread, where it keeps its OpenGL objects from one
/// picture to the next. All it knows of the program comes by value:
///
///     class CDiscPainter {
///     public:
///         struct Order { QColor color; };
///         void Draw(CGlCanvas &canvas, const Order &order);
///     };
///     mailbox.Post<CDiscPainter>(size, {Qt::red});
class CGlMailbox {
public:
    explicit CGlMailbox(CGlThread &thread = CGlThread::ForEffects()) : thread(thread) {}
    /// A copy is an empty mailbox of the same thread.
    CGlMailbox(const CGlMailbox &other) : thread(other.thread) {}
    CGlMailbox &operator=(const CGlMailbox &) = delete;
    ~CGlMailbox() { Drop(); }

    template <class Painter>
    void Post(const QSize &size, const typename Painter::Order &order) {
        if (!dynamic_cast<CJobOf<Painter> *>(job.get())) {
            Drop();
            job = std::make_shared<CJobOf<Painter>>();
        }
        const std::unique_lock<std::mutex> lock = Enqueue(size);
        static_cast<CJobOf<Painter> &>(*job).waiting = order;
    }

    /// Swaps the newest finished picture into `image`, whose memory serves a later one; false when there is none. It
    /// has the size of its own order, which need not be the last.
    bool Take(QImage &image);
    /// The last order is not done yet.
    bool IsBusy() const;
    /// Until the last order is done; false when the time ran out.
    bool Wait(int timeoutMs);
    /// Forgets what was ordered, and the painter.
    void Drop();

private:
    template <class Painter>
    class CJobOf : public CGlJob {
    public:
        void Fetch() override { std::swap(waiting, current); }
        void Draw(CGlCanvas &canvas) override { (painter ? *painter : painter.emplace()).Draw(canvas, current); }
        void Release() override { painter.reset(); }

        typename Painter::Order waiting;

    private:
        typename Painter::Order current;
        std::optional<Painter> painter;
    };

    std::unique_lock<std::mutex> Enqueue(const QSize &size);

    CGlThread &thread;
    std::shared_ptr<CGlJob> job;
};
