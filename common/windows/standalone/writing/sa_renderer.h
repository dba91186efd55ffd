#pragma once

#include <QTimer>

#include "common/windows/standalone/writing/sa_plan.h"

/// Renders the steps or frames of a plan on the GUI thread, a few milliseconds at a time, so that the ticks come
/// between.
class CSaRenderer : public QObject {
public:
    /// How long a step lasts, in ticks; frames have none.
    struct Ticks {
        int fade = 0, wait = 0;
    };
    struct Receiver {
        std::function<bool()> isReady;  ///< else it is asked again a moment later
        /// Both counted from 0.
        std::function<void(size_t scene, int step, const Ticks &, const SaLevelSource &)> take;
        std::function<void()> done;
    };

    explicit CSaRenderer(SaHost &host);

    void Start(std::shared_ptr<const SaPlan> plan, Receiver receiver);
    void Stop();  ///< the receiver hears nothing more

private:
    void RenderSlice();
    bool RenderStep();
    int WholeTicks(int ms);

    SaHost &host;
    QTimer timer;
    std::shared_ptr<const SaPlan> plan;
    Receiver receiver;
    std::unique_ptr<SaLevelSource> source;
    size_t scene = 0;
    int step = 0;
    int spareMs = 0;  ///< that filled no tick yet
};
