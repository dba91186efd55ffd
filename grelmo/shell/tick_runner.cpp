/*
 * Runs one step of the show: takes the trigger input, moves time on, hands the universes to the
 * DMX thread and then lets windows and icons catch up.
 */
#include "grelmo/shell/tick_runner.h"

#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/windows/scenes/editor/scene_editing.h"

void CTickRunner::Tick(int elapsedMs) {
    const COptionsStore &options = mapper.options;
    mapper.triggerInputs.Process(mapper.dmxThread->Input());
    if (mapper.IsBusy()) {
        // Output goes on while the mapper is busy, but time stands still.
        mapper.dmxThread->HandOver(mapper.project.universes, options.dmx);
        return;
    }
    mapper.state.staticFades = options.staticFades;
    mapper.state.showIntensity = options.view.showIntensity;

    mapper.Windows().ForEach(&CMapperWindow::AdvanceTime, elapsedMs);
    // A playing preview takes the place of the project's own tick.
    if (!sceneEditing || !sceneEditing->PlayPreview(elapsedMs)) {
        mapper.project.Tick(elapsedMs);
    }
    mapper.dmxThread->HandOver(mapper.project.universes, options.dmx);

    mapper.Windows().ForEach(&CMapperWindow::TimerTick, elapsedMs);
    mapper.statusIcons.Tick(elapsedMs);
}
