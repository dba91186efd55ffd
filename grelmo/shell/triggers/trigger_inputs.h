#pragma once

#include "common/dmx/dmx_engine.h"
#include "common/triggers/trigger_event.h"

class QKeyEvent;

/// Turns keys into trigger events and offers them to all windows. What the DMX thread reports fires nothing.
class CTriggerInputs : public DmxInputSink {
public:
    /// A press or a release.
    void ProcessKey(const QKeyEvent &event);
    /// From a second start of the program; no release follows.
    void PressNamedKey(const QString &name);

    void UniverseChanged(int /*universe*/) override {}
    void Buttons(const quint8 /*state*/[3], bool /*onRequest*/) override {}
    void Text(const QString & /*text*/) override {}

private:
    void DispatchKey(TriggerEvent::Kind kind, int key, const QString &text);
};
