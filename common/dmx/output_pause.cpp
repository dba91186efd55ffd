/*
 * Pauses on construction; End resumes just once, as it clears the engine pointer.
 */
#include "common/dmx/output_pause.h"

COutputPause::COutputPause(DmxEngine &output, DeviceRef orAll) : engine(&output), record(std::move(orAll)) {
    output.PauseOutput(record);
}

void COutputPause::End() {
    if (engine) {
        engine->ResumeOutput(record);
        engine.clear();
    }
}
