#pragma once

#include <algorithm>
#include <vector>

#include "common/triggers/trigger_event.h"
#include "grelmo/project/mapper.h"

struct SpTimeLine;

/// One of the mapper's docks or tool windows, as the main window speaks to it. A window overrides what concerns it. It
/// hears of everything as long as it is listed in CMapperWindows, also while it is hidden.
class CMapperWindow {
public:
    CMapperWindow() = default;
    virtual ~CMapperWindow() = default;
    Q_DISABLE_COPY(CMapperWindow)

    // The project
    virtual void ProjectClosing() {}  // its objects end after this call: stop playing, let go of them
    /// Another project is open, or an import has added to this one. isNew: it comes from no file.
    virtual void ProjectLoaded(bool /*isNew*/) {}
    virtual void ProjectEdited() {}  // somehow; it may come often
    virtual void KeepEdits() {}      // the user saves: an editor takes over what it shows, and stays open
    virtual void StoreView() {}      // the project is about to be written: put what the window shows into it
    virtual void StorePlaces() {}    // put places and sizes into the settings, which are about to be saved
    virtual void ProgramClosing() {}
    virtual void LanguageChanged() {}
    virtual void OptionsChanged() {}  // a page of the options was applied, or a lock was freed
    // Around modal boxes: windows that stay on top make way.
    virtual void BoxOpening() {}
    virtual void BoxClosed() {}

    // Time and events
    /// In each tick before the project plays: what starts and stops scenes by itself.
    virtual void AdvanceTime(int /*elapsedMs*/) {}
    /// In each tick after the levels have been handed over: what shows the frames.
    virtual void TimerTick(int /*elapsedMs*/) {}
    virtual void ProcessTrigger(const TriggerEvent & /*event*/) {}
    virtual void ExternalBeat(int /*source*/) {}  // a BpmMode

    // What windows tell each other
    virtual void SelectionChanged() {}  // another one is current, or has other areas
    virtual void TriggerButtonState(int /*index*/, bool /*on*/) {}
    virtual void TimeLineState(const SpTimeLine & /*state*/) {}

    /// The user asks which matrix has this index; -1 when he has seen it.
    virtual void HighlightMatrix(int /*index*/) {}

    // What the project tells, maybe from inside the tick: see CMapper.
    virtual void SceneState(CMatrixScene & /*scene*/, bool /*on*/) {}
    virtual void ViewsOutdated(Views /*views*/) {}
    virtual void ItemsRemoved() {}
    virtual void SceneGone(CMatrixScene & /*scene*/) {}
    virtual void TransitionGone(CTransition & /*transition*/) {}
    virtual void MatrixGone(int /*index*/) {}
    virtual void ForEachSelection(const std::function<void(CMatrixSelection &)> & /*act*/) {}
    virtual void LayoutChanged(const LayoutChange & /*change*/) {}
};

/// The windows that the main window speaks to, in the order in which they were added. None is owned.
class CMapperWindows {
public:
    void Add(CMapperWindow &window) { windows.push_back(&window); }
    /// Before it ends. Also while the windows are being told something.
    void Remove(CMapperWindow &window) { std::replace(windows.begin(), windows.end(), &window, kRemoved); }

    template <class... Parameters, class... Arguments>
    void ForEach(void (CMapperWindow::*notice)(Parameters...), Arguments &&...arguments) {
        for (size_t i = 0; i < windows.size(); ++i) {
            if (windows[i]) {
                (windows[i]->*notice)(arguments...);
            }
        }
    }

private:
    static constexpr CMapperWindow *kRemoved = nullptr;

    std::vector<CMapperWindow *> windows;
};
