/*
 * Writes levels, colours and positions into one step, either for a given fixture or for all
 * selected ones. The functions for the selection loop over the fixtures and mostly pass each to
 * its single counterpart. Nearly all writing goes through WriterOf, which adds a fixture to the
 * step when it isn't there yet, so the checks come before that call.
 */
#include "tarvik/model/steps/step_editor.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/scenes/scene.h"

namespace {

const QVector<CFixture *> &SelectedFixtures() {
    return GetShow()->selection.Fixtures();
}

}  // namespace

// A fixture that is new to this step is also announced to the scene, so that its other steps can
// take it in. Calling this for a fixture that ends up unchanged would therefore still alter the
// scene.
CFixtureLevelWriter CStepEditor::WriterOf(CFixture &fixture) {
    if (const auto writer = step.FindWriter(&fixture)) {
        return *writer;
    }
    const CFixtureLevelWriter writer = step.AddWriter(fixture);
    step.scene->AddFixtureToSteps(fixture);
    return writer;
}

void CStepEditor::SetFixtureChannel(CFixture &fixture, const CProfileChannel &channel, quint8 level, bool checkUse) {
    if (!checkUse || fixture.UsesChannel(channel)) {
        SetFixtureChannelAt(fixture, channel.index, level);
    }
}

void CStepEditor::SetFixtureChannelAt(CFixture &fixture, int channelIndex, quint8 level) {
    CFixtureLevelWriter writer = WriterOf(fixture);
    writer.SetLevel(channelIndex, level);
    writer.MarkColorOf(channelIndex);
}

void CStepEditor::SetFixtureColor(CFixture &fixture, int head, const HeadColor &color, Heads heads) {
    // Checked before WriterOf, or a fixture without colour heads would join the step for nothing.
    if (fixture.profile && !fixture.profile->ColorHeads(heads).empty()) {
        WriterOf(fixture).SetHeadColor(head, color, false, heads);
    }
}

void CStepEditor::SetFixturePanTilt(CFixture &fixture, const PanTilt &position, Heads heads) {
    if (fixture.profile && !fixture.profile->Pairs(heads).empty()) {
        fixture.WritePanTilt(WriterOf(fixture), position, heads);
    }
}

void CStepEditor::SetFixtureHeadPanTilt(CFixture &fixture, int head, const PanTilt &position, Heads heads) {
    // The cast turns a negative head into a huge number, so one comparison refuses both ends.
    if (fixture.profile && size_t(head) < fixture.profile->Pairs(heads).size()) {
        fixture.WriteHeadPanTilt(nullptr, WriterOf(fixture), head, position, heads);
    }
}

void CStepEditor::SetChannelOnSelected(const CProfileChannel &channel, quint8 level) {
    for (CFixture *fixture : SelectedFixtures()) {
        // The use is checked because a selection can mix fixtures, and some may lack this channel.
        SetFixtureChannel(*fixture, channel, level, true);
    }
}

void CStepEditor::SetAllFixturesColor(const HeadColor &color, Heads heads) {
    // Read once, so the whole selection is written in the same colour model.
    const bool isRgb = ColorModel(GetShow()->Content().selectionInfo.colorMode) == ColorModel::Rgb;
    for (CFixture *fixture : SelectedFixtures()) {
        if (fixture->profile && !fixture->profile->ColorHeads(heads).empty()) {
            fixture->WriteColor(WriterOf(*fixture), color, isRgb, heads);
        }
    }
}

void CStepEditor::SetAllPanTilt(const PanTilt &position, Heads heads) {
    for (CFixture *fixture : SelectedFixtures()) {
        SetFixturePanTilt(*fixture, position, heads);
    }
}

void CStepEditor::SetAllHeadPanTilt(int head, const PanTilt &position, Heads heads) {
    for (CFixture *fixture : SelectedFixtures()) {
        SetFixtureHeadPanTilt(*fixture, head, position, heads);
    }
}
