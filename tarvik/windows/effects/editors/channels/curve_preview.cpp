/*
 * Writes the levels of a computed curve effect into the layer of scene edit levels, at the place
 * the player has reached. Take() brings a new computed copy, and Write() looks up the addresses
 * that each active channel drives and sets them. The addresses are worked out once per channel and
 * kept until Rebind(), which is needed when the fixtures change.
 */
#include "tarvik/windows/effects/editors/channels/curve_preview.h"

#include <QThreadPool>

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

CCurvePreview::CCurvePreview(const CCurveEffect &effect) : effect(effect), opening(GetShow()->layers.sceneEditLevels) {}

void CCurvePreview::Rebind() {
    driven.clear();
    Take(nullptr);
}

void CCurvePreview::Take(std::unique_ptr<CEffect> copy) {
    // To give back the levels of a large matrix takes half a tick.
    QThreadPool::globalInstance()->start([former = std::move(computed)]() mutable { former.reset(); });
    computed = std::move(copy);
}

const std::vector<CCurvePreview::Driven> &CCurvePreview::DrivenBy(int channel) {
    // isNew is true just the first time, so the loop is skipped later, even for a channel that
    // drives nothing.
    const auto [place, isNew] = driven.try_emplace(channel);
    const ShowContent &content = GetShow()->Content();
    const CCurveEffect::Channel &curve = effect.channels[size_t(channel)];
    for (size_t i = 0; isNew && i < curve.outputs.size(); ++i) {
        const CFixture *fixture = curve.outputs[i].fixture;
        const CProfileChannel *own =
            fixture ? fixture->profile->GetChannelOfType(curve.channelType, curve.channelNumber) : nullptr;
        // Passed over are outputs without a fixture, and fixtures that lack the channel, don't use
        // it or have no selected cell.
        if (!own || !fixture->selectedCells.contains(true) || !fixture->UsesChannel(*own)) {
            continue;
        }
        const auto addressOf = [&](const CProfileChannel *part) {
            // A fixture at address 10 has its part with index 3 at 13. A missing part, or an
            // address outside the universe, gives -1.
            const int address = part ? fixture->Address() + part->index : -1;
            return content.IsChannel(fixture->Universe(), address) ? address : -1;
        };
        if (addressOf(own) >= 0) {
            // The output's index is kept, since Write() looks it up in whichever computed copy is
            // there then.
            place->second.push_back({i, size_t(fixture->Universe()), addressOf(own),
                                     addressOf(curve.fine && own->msb ? own->pair : nullptr)});
        }
    }
    return place->second;
}

void CCurvePreview::Release(int channel) {
    CLevelLayers &layers = GetShow()->layers;
    for (const Driven &one : DrivenBy(channel)) {
        for (const int address : {one.address, one.fineAddress}) {
            if (address >= 0) {
                const quint8 level = opening[one.universe][size_t(address)];
                layers.sceneEditLevels[one.universe][size_t(address)] = level;
                // A level of 0 clears the mark as well.
                layers.sceneEditMarks[one.universe][size_t(address)] = level != 0;
            }
        }
    }
}

void CCurvePreview::Write() {
    Layer &levels = GetShow()->layers.sceneEditLevels;
    // Read once, so that all channels are written for the same moment.
    const CCurvePlayer::Place place = player.Here();
    for (size_t i = 0; computed && i < effect.channels.size(); ++i) {
        const CCurveEffect::Channel &curve = static_cast<const CCurveEffect &>(*computed).channels[i];
        // The copy can be older than the edits: a channel switched off stops at once, and one
        // switched on waits for the next copy.
        if (!curve.active || !effect.channels[i].active) {
            continue;
        }
        for (const Driven &one : DrivenBy(int(i))) {
            const int level = place.Level(curve.outputs[one.output].coarse, curve.outputs[one.output].fine);
            // The level has 16 bits: 0x12A4 gives 0x12 here and 0xA4 to the fine channel, if there
            // is one.
            levels[one.universe][size_t(one.address)] = quint8(level >> 8);
            if (one.fineAddress >= 0) {
                levels[one.universe][size_t(one.fineAddress)] = quint8(level);
            }
        }
    }
}
