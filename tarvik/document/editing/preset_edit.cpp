#include "tarvik/document/editing/preset_edit.h"

#include <optional>

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"

namespace {

// Each channel is an undo step of its own kind; the kinds below are those of colours and positions.
constexpr int kFirstPresetKind = 6;
const QString kPresetUndo = QStringLiteral("Preset");
const QString kCommonPresetUndo = QStringLiteral("Common Preset");

bool DrivenByEffect(const CEffectMarks &marks, const CProfileChannel &channel) {
    return (marks.drivesDimmer && channel.IsDimmer() && !channel.multiBeam) ||
           (marks.drivesColorDimmer && channel.IsColorDimmer());
}

}  // namespace

void CPresetEdit::SetChannelPresetValue(const CProfileChannel &channel, quint8 value) {
    if (DrivenByEffect(show.effectMarks, channel)) {
        return;
    }
    SelectionEdit edit;
    edit.fixtures = show.selection.Fixtures();
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) { fixture.SetChannelValue(channel, value, layer); };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetFixtureLevel(fixture, channel, value);
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) { step.SetChannelOnSelected(channel, value); };
    edit.undoKind = kFirstPresetKind + channel.index;
    edit.undoName = kPresetUndo;
    show.edit.Apply(edit);
}

void CPresetEdit::SetCommonPresetValue(const CProfileChannel &like, const CProfilePreset *preset, quint8 level,
                                       bool sameOrdinal, bool fine) {
    if (DrivenByEffect(show.effectMarks, like)) {
        return;
    }
    // Calls set(channel, value) for each channel of the fixture that takes the value.
    const auto forEachChannel = [&](const CFixture &fixture, const auto &set) {
        for (const ChannelSlot &slot : fixture.profile->tables.others) {
            if (!slot.channel->IsSameChannel(like, sameOrdinal, fixture.profile->GetBeamCount())) {
                continue;
            }
            const CProfileChannel *channel = fine ? slot.fine : slot.channel;
            const std::optional<quint8> value = LevelThroughPreset(*slot.channel, fine ? nullptr : preset, level);
            if (channel && value) {
                set(*channel, *value);
            }
        }
    };

    SelectionEdit edit;
    edit.fixtures = show.selection.Fixtures();
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        forEachChannel(fixture, [&](const CProfileChannel &channel, quint8 value) {
            fixture.SetChannelValue(channel, value, layer);
        });
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        forEachChannel(fixture, [&](const CProfileChannel &channel, quint8 value) {
            scene.SetFixtureLevel(fixture, channel, value);
        });
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        for (CFixture *fixture : qAsConst(edit.fixtures)) {
            forEachChannel(*fixture, [&](const CProfileChannel &channel, quint8 value) {
                step.SetFixtureChannel(*fixture, channel, value, true);
            });
        }
    };
    edit.undoKind = kFirstPresetKind + like.index;
    edit.undoName = kCommonPresetUndo;
    show.edit.Apply(edit);
}
