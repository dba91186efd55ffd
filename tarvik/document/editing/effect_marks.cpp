#include "tarvik/document/editing/effect_marks.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/scenes/scene.h"

namespace {

void SetMark(Layer &marks, const CFixture &fixture, int offset, quint8 mark) {
    const int address = fixture.Address() + offset;
    if (size_t(fixture.Universe()) < marks.size() && address < kUniverseChannels) {
        marks[size_t(fixture.Universe())][size_t(address)] = mark;
    }
}

}  // namespace

void CEffectMarks::ClearFilters() {
    effectEditing = drivesColor = drivesDimmer = drivesColorDimmer = drivesPanTilt = false;
}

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
                SetMark(show.layers.effectMarks, *fixture, channel->index, 1);
            }
        };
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
                    SetMark(show.layers.effectMarks, *fixture, slot.channel->index, 1);
                    if (tables.pairs16Bit && slot.fine) {
                        SetMark(show.layers.effectMarks, *fixture, slot.fine->index, 1);
                    }
                }
            }
        }
    }
}

void CEffectMarks::MarkSceneEffectChannels() {
    const ShowContent &content = show.Content();
    if (!content.editScene) {
        return;
    }
    CLevelLayers &layers = show.layers;
    for (const CFixture *fixture : qAsConst(content.currentGroup->fixtures)) {
        const bool selected = fixture->selectedCells.contains(true);
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            const int universe = fixture->Universe(), address = fixture->Address() + i;
            if (!content.IsChannel(universe, address)) {
                break;
            }
            quint8 &mark = layers.effectMarks[size_t(universe)][size_t(address)];
            if (!selected) {
                layers.sceneEditLevels[size_t(universe)][size_t(address)] = mark = 0;
            } else if (!mark) {
                mark = content.editScene->active.Test(universe, address);
            }
        }
    }
}

void CEffectMarks::SelectEffectChannelType(int channelType) {
    for (const CFixture *fixture : show.selection.Fixtures()) {
        const CProfileChannelList *mode = fixture->profile->Mode();
        if (!mode) {
            continue;
        }
        for (const auto &channel : *mode) {
            if (channel->type != channelType) {
                continue;
            }
            SetMark(show.layers.sceneEditMarks, *fixture, channel->index, 1);
            SetMark(show.layers.effectMarks, *fixture, channel->index, 1);
        }
    }
}

void CEffectMarks::ResetEffectEdit() {
    show.effectRuntime.Clear(true);
    show.layers.ClearSceneEditLevels();
}
