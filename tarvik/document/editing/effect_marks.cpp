/*
 * Marks the channels that an edited effect drives, by universe and address, in the level layers of
 * the show. The Mark and Select methods walk the selected fixtures, pick channels from their
 * profiles and pass them through MarkDriven to SetMark. The drives flags are shared state that
 * other editors read to refuse an edit of a driven channel. ShowBackdrop replaces marks of the
 * edited scene, so it has to come before the marking.
 */
#include "tarvik/document/editing/effect_marks.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/scenes/scene.h"

namespace {

// A channel outside the universes or past the end of its universe is dropped. A fixture at
// kUniverseChannels - 2 with offset 3 would land at kUniverseChannels + 1, so nothing is written.
void SetMark(Layer &marks, const CFixture &fixture, int offset, quint8 mark) {
    const int address = fixture.Address() + offset;
    if (size_t(fixture.Universe()) < marks.size() && address < kUniverseChannels) {
        marks[size_t(fixture.Universe())][size_t(address)] = mark;
    }
}

/// The output takes edited levels, and a step takes its channels, only where the edit has a mark.
void MarkDriven(CLevelLayers &layers, const CFixture &fixture, const CProfileChannel &channel) {
    // The effect mark is set even for a channel that the fixture doesn't use; the mark in the
    // edited scene needs UsesChannel as well.
    SetMark(layers.effectMarks, fixture, channel.index, 1);
    if (fixture.UsesChannel(channel)) {
        SetMark(layers.sceneEditMarks, fixture, channel.index, 1);
    }
}

}  // namespace

void CEffectMarks::ClearFilters() {
    effectEditing = drivesColor = drivesDimmer = drivesColorDimmer = drivesPanTilt = false;
}

// The flags are joined with |=, so they add up over several effects until ClearFilters. An empty
// selection returns before they change.
void CEffectMarks::MarkColorEffectChannels(const CColorEffect &effect) {
    const QVector<CFixture *> &fixtures = show.selection.Fixtures();
    if (fixtures.isEmpty()) {
        return;
    }
    drivesDimmer |= effect.channel == CColorEffect::Dimmers;
    drivesColorDimmer |= effect.channel == CColorEffect::ColorDimmers;
    for (const CFixture *fixture : fixtures) {
        const ProfileTables &tables = fixture->profile->tables;
        const auto mark = [&](const CProfileChannel *channel) {
            if (channel) {
                MarkDriven(show.layers, *fixture, *channel);
            }
        };
        // The named values of effect.channel are tested first; what remains is an index into
        // tables.others. With 3, each fixture marks its others[3], and one with three entries or
        // fewer marks nothing.
        if (effect.channel == CColorEffect::ColorHeads) {
            for (const ColorHead &head : tables.heads) {
                for (const ChannelSlot &component : head.color) {
                    mark(component.channel);
                }
                mark(head.white.channel);
            }
        } else if (effect.channel == CColorEffect::Dimmers) {
            for (const DimmerChannel &dimmer : tables.dimmers) {
                mark(dimmer.channel);
            }
        } else if (effect.channel == CColorEffect::ColorDimmers) {
            for (const CProfileChannel *channel : tables.colorDimmers) {
                mark(channel);
            }
        } else if (size_t(effect.channel) < tables.others.size()) {
            mark(tables.others[size_t(effect.channel)].channel);
        }
    }
}

void CEffectMarks::MarkPanTiltEffectChannels() {
    for (const CFixture *fixture : show.selection.Fixtures()) {
        const ProfileTables &tables = fixture->profile->tables;
        for (const PanTiltPair &pair : tables.pairs) {
            for (const auto *channels : {&pair.pans, &pair.tilts}) {
                for (const PanTiltChannel &slot : *channels) {
                    MarkDriven(show.layers, *fixture, *slot.channel);
                    // The fine channel counts as driven only where the profile treats its pairs as
                    // 16 bit.
                    if (tables.pairs16Bit && slot.fine) {
                        MarkDriven(show.layers, *fixture, *slot.fine);
                    }
                }
            }
        }
    }
}

void CEffectMarks::ShowBackdrop() {
    const CScene *backdrop = show.effectSteps.Backdrop();
    if (!backdrop) {
        return;
    }
    CLevelLayers &layers = show.layers;
    layers.ClearSceneEditLevels();
    // Whole mark rows are copied, which overwrites what MarkDriven set before in these universes.
    for (const int universe : backdrop->active.Universes()) {
        layers.sceneEditMarks[size_t(universe)] = backdrop->active.Marks(universe);
    }
    backdrop->steps.At(0)->Render(layers.sceneEditLevels, false);
}

void CEffectMarks::SelectEffectChannelType(int channelType) {
    for (const CFixture *fixture : show.selection.Fixtures()) {
        const CProfileChannelList *mode = fixture->profile->Mode();
        // A fixture without a mode has no channel list to search; the others are still marked.
        if (!mode) {
            continue;
        }
        for (const auto &channel : *mode) {
            if (channel->type != channelType) {
                continue;
            }
            MarkDriven(show.layers, *fixture, *channel);
        }
    }
}

void CEffectMarks::ResetEffectEdit() {
    show.effectRuntime.Clear(true);
    show.layers.ClearSceneEditLevels();
}
