/*
 * Edits the levels of one step; fixtures that the step lacks are added on the way, which also
 * reaches the scene it belongs to.
 */
#pragma once

#include "tarvik/model/forward.h"

/// Sets levels of a step while it is edited, as CStepRenderer says.
class CStepEditor {
public:
    // Keeps only a reference, so the step has to outlive the editor.
    explicit CStepEditor(CStepRenderer &step) : step(step) {}

    void SetFixtureChannel(CFixture &fixture, const CProfileChannel &channel, quint8 level, bool checkUse);
    void SetFixtureChannelAt(CFixture &fixture, int channelIndex, quint8 level);
    void SetFixtureColor(CFixture &fixture, int head, const HeadColor &color, Heads heads);
    void SetFixturePanTilt(CFixture &fixture, const PanTilt &position, Heads heads);
    void SetFixtureHeadPanTilt(CFixture &fixture, int head, const PanTilt &position, Heads heads);
    void SetChannelOnSelected(const CProfileChannel &channel, quint8 level);
    void SetAllFixturesColor(const HeadColor &color, Heads heads);
    void SetAllPanTilt(const PanTilt &position, Heads heads);
    void SetAllHeadPanTilt(int head, const PanTilt &position, Heads heads);

private:
    // Finds the fixture's writer or adds one. Call it only once it is certain that something will
    // be written.
    CFixtureLevelWriter WriterOf(CFixture &fixture);

    CStepRenderer &step;
};
