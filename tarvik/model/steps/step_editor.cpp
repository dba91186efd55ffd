#include "tarvik/model/steps/step_editor.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/model/steps/step_renderer.h"

namespace {

const QVector<CFixture *> &SelectedFixtures() {
    return GetShow()->selection.Fixtures();
}

}  // namespace

void CStepEditor::SetFixtureChannel(CFixture &fixture, const CProfileChannel &channel, quint8 level, bool checkUse) {
    if (checkUse && !fixture.UsesChannel(channel)) {
        return;
    }
    if (auto writer = step.FindWriter(&fixture)) {
        writer->SetLevel(channel.index, level);
        writer->MarkColorOf(channel.index);
    } else {
        step.AddFixture(fixture, true);
    }
}

void CStepEditor::SetFixtureChannelAt(CFixture &fixture, int channelIndex, quint8 level, bool checkUse) {
    if (checkUse) {
        const CProfileChannel *channel = fixture.profile ? fixture.profile->GetChannel(channelIndex) : nullptr;
        if (!channel || !fixture.UsesChannel(*channel)) {
            return;
        }
    }
    CFixtureLevelWriter writer = step.FindOrAddWriter(fixture);
    writer.SetLevel(channelIndex, level);
    writer.MarkColorOf(channelIndex);
}

void CStepEditor::SetFixtureColor(CFixture &fixture, int head, const HeadColor &color, Heads heads) {
    if (!fixture.profile || fixture.profile->ColorHeads(heads).empty()) {
        return;
    }
    if (auto writer = step.FindWriter(&fixture)) {
        writer->SetHeadColor(head, color, false, heads);
    } else {
        step.AddFixture(fixture, false);
    }
}

template <class Write>
void CStepEditor::WriteFixture(CFixture &fixture, Write write) {
    if (auto writer = step.FindWriter(&fixture)) {
        write(*writer);
    } else {
        step.AddFixture(fixture, true);
    }
}

void CStepEditor::SetFixturePanTilt(CFixture &fixture, const PanTilt &position, Heads heads) {
    if (fixture.profile && !fixture.profile->Pairs(heads).empty()) {
        WriteFixture(fixture, [&](CFixtureLevelWriter &writer) { fixture.WritePanTilt(writer, position, heads); });
    }
}

void CStepEditor::SetFixtureHeadPanTilt(CFixture &fixture, int head, const PanTilt &position, Heads heads) {
    if (fixture.profile && size_t(head) < fixture.profile->Pairs(heads).size()) {
        WriteFixture(fixture, [&](CFixtureLevelWriter &writer) {
            fixture.WriteHeadPanTilt(nullptr, writer, head, position, heads);
        });
    }
}

void CStepEditor::SetChannelOnSelected(const CProfileChannel &channel, quint8 level) {
    for (CFixture *fixture : SelectedFixtures()) {
        WriteFixture(*fixture,
                     [&](CFixtureLevelWriter &writer) { fixture->WriteChannelLevel(nullptr, writer, channel, level); });
    }
}

void CStepEditor::SetAllFixturesColor(const HeadColor &color, Heads heads) {
    const bool isRgb = ColorModel(GetShow()->Content().selectionInfo.colorMode) == ColorModel::Rgb;
    for (CFixture *fixture : SelectedFixtures()) {
        if (fixture->profile && !fixture->profile->ColorHeads(heads).empty()) {
            WriteFixture(*fixture,
                         [&](CFixtureLevelWriter &writer) { fixture->WriteColor(writer, color, isRgb, heads); });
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

void CStepEditor::SetCommonChannelOnSelected(const CProfileChannel &channel, const CProfilePreset *preset, quint8 level,
                                             bool strict, bool fine) {
    for (CFixture *fixture : SelectedFixtures()) {
        if (fixture->profile) {
            SetCommonChannel(*fixture, channel, preset, level, strict, fine);
        }
    }
}

void CStepEditor::SetCommonChannel(CFixture &fixture, const CProfileChannel &like, const CProfilePreset *preset,
                                   quint8 level, bool strict, bool fine) {
    for (const ChannelSlot &slot : fixture.profile->tables.others) {
        const CProfileChannel &channel = *slot.channel;
        // What the profile has beside channels of this kind comes from the edit layer, which holds the change already.
        if (!channel.IsSameChannel(like, strict, fixture.profile->GetBeamCount())) {
            step.ReloadFixture(fixture);
            return;
        }
        const std::optional<CFixtureLevelWriter> writer = step.FindWriter(&fixture);
        if (!writer) {
            continue;
        }
        if (fine) {
            if (channel.pair) {
                fixture.WriteChannelLevel(nullptr, *writer, *channel.pair, level);
            }
            continue;
        }
        if (const std::optional<quint8> own = LevelThroughPreset(channel, preset, level)) {
            fixture.WriteChannelLevel(nullptr, *writer, channel, *own);
        }
    }
}
