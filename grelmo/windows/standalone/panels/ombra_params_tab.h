#pragma once

#include <QStackedWidget>
#include <optional>
#include <vector>

#include "common/dmx/output_pause.h"

class CMarkCheckBox;
class CSaSession;
class CWChanAutoWnd;

/// The white outputs and the built-in animations of the controller with the colour wheel. The settings take every
/// change at once; an animation can be tried on the current interface.
class COMBRAParamsTab : public QStackedWidget {
public:
    explicit COMBRAParamsTab(CSaSession &session);

private:
    QLayout *BuildOutputs();
    QLayout *BuildDelay();
    QWidget *BuildAnimations();
    void EditAutomation(size_t output);
    void PlayAnim(int animation);  ///< -1 for none

    CSaSession &session;
    CWChanAutoWnd *const automation;
    size_t editedOutput = 0;
    std::vector<CMarkCheckBox *> startBoxes;

    // While an animation is tried, its interface gets no levels.
    int playing = -1;
    DeviceRef player;
    std::optional<COutputPause> pause;
};
