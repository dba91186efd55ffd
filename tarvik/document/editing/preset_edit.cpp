/*
 * Sets one channel, or the matching channels of several profiles, on the selected fixtures. Both
 * methods first refuse a channel that the edited effect drives, then build a SelectionEdit whose
 * callbacks write the layer, the effect scene and the steps, and pass it to show.edit. The undo
 * kind is tied to the address of the channel where a selected fixture owns it.
 */
#include "tarvik/document/editing/preset_edit.h"

#include <algorithm>
#include <optional>

#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"

namespace {

const QString kPresetUndo = QStringLiteral("Preset");
const QString kCommonPresetUndo = QStringLiteral("Common Preset");

// A color dimmer is known from the channel itself, a cell dimmer only from the profile tables. One
// selected fixture that lists the channel as a cell dimmer is enough to refuse the edit for the
// whole selection.
bool DrivenByEffect(const CShow &show, const CProfileChannel &channel) {
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    return (show.effectMarks.drivesColorDimmer && channel.IsColorDimmer()) ||
           (show.effectMarks.drivesDimmer &&
            std::any_of(selected.begin(), selected.end(), [&channel](const CFixture *fixture) {
                return IsCellDimmer(fixture->profile->tables, channel);
            }));
}

/// The selection may have several profiles: the first fixture that has the channel stands for the control.
int UndoKindOf(const CShow &show, const CProfileChannel &channel) {
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    const auto owner = std::find_if(selected.begin(), selected.end(), [&channel](const CFixture *fixture) {
        // Compares pointers, because different profiles can have different channels at the same
        // index. For an owner at address 100 and channel index 4 the kind is built from address
        // 104; without an owner it is the plain Preset kind.
        return fixture->profile->GetChannel(channel.index) == &channel;
    });
    return owner == selected.end()
               ? UndoKind::Preset
               : UndoKind::OfChannel(UndoKind::Preset, (*owner)->Universe(), (*owner)->Address() + channel.index);
}

}  // namespace

void CPresetEdit::SetChannelPresetValue(const CProfileChannel &channel, quint8 value) {
    if (DrivenByEffect(show, channel)) {
        return;
    }
    SelectionEdit edit;
    edit.fixtures = show.selection.Fixtures();
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) { fixture.SetChannelValue(channel, value, layer); };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetFixtureLevel(fixture, channel, value);
    };
    // No loop over fixtures is needed, as the step itself applies the value to the selected ones.
    edit.toStep = [&](CStepRenderer &step, CScene &) { step.SetChannelOnSelected(channel, value); };
    edit.undoKind = UndoKindOf(show, channel);
    edit.undoName = kPresetUndo;
    show.edit.Apply(edit);
}

void CPresetEdit::SetCommonPresetValue(const CProfileChannel &like, const CProfilePreset *preset, quint8 level,
                                       bool sameOrdinal, bool fine) {
    if (DrivenByEffect(show, like)) {
        return;
    }
    // Calls set(channel, value) for each channel of the fixture that takes the value.
    const auto forEachChannel = [&](const CFixture &fixture, const auto &set) {
        for (const ChannelSlot &slot : fixture.profile->tables.others) {
            // The match is made on the coarse channel even when the fine one is to be set, and
            // with the beam count of each fixture's own profile.
            if (!slot.channel->IsSameChannel(like, sameOrdinal, fixture.profile->GetBeamCount())) {
                continue;
            }
            const CProfileChannel *channel = fine ? slot.fine : slot.channel;
            // The preset shapes only the coarse value; for the fine channel it is left out.
            // Without a value, or without a fine channel when one is asked for, the slot is
            // skipped.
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
        // The callback refers to the local edit, which therefore must not be moved from before
        // Apply. qAsConst keeps the loop from detaching the shared vector.
        for (CFixture *fixture : qAsConst(edit.fixtures)) {
            forEachChannel(*fixture, [&](const CProfileChannel &channel, quint8 value) {
                step.SetFixtureChannel(*fixture, channel, value, true);
            });
        }
    };
    edit.undoKind = UndoKindOf(show, like);
    edit.undoName = kCommonPresetUndo;
    show.edit.Apply(edit);
}
