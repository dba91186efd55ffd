/*
 * Keeps which channels are held and at which levels, in two copies: what is shown to the user and
 * what the peer has told. The user's deeds change the shown copy, queue messages to the session
 * and emit changed(); reports from the peer go through the view. Repeat compares the copies and
 * sends the differences again. Held flags outlive the master switch being off, as a memory of what
 * it can take again, so a channel counts as on only if both say so. A trial level lives apart from
 * both copies.
 */
#include "sorvane/link/control/channel_levels.h"

#include "common/base/erase_if.h"

namespace sorvane {
namespace {

constexpr int kChannelsPerMessage = 32;
constexpr int kRepeats = 3;

/// Says which channels a message sets.
QByteArray SubjectOf(const QVector<SpChannel> &channels) {
    QByteArray subject;
    for (const SpChannel &channel : channels) {
        // Universes are laid end to end, so channel 3 of universe 1 becomes kChannels + 3 and
        // can't be confused with channel 3 of universe 0. The space keeps neighbouring numbers
        // apart.
        subject += QByteArray::number(channel.universe * kChannels + channel.channel) + ' ';
    }
    return subject;
}

bool HasChannels(const ChannelSelection &channels) {
    return std::any_of(channels.begin(), channels.end(), [](const auto &universe) { return universe.any(); });
}

}  // namespace

bool CChannelLevels::AreOn(const ChannelSelection &channels, bool wereOn) const {
    const ChannelSelection &held = view.shown.held;
    bool isOneHeld = false, areHeld = true;
    for (size_t universe = 0; universe < kUniverses; ++universe) {
        // One pass gathers both answers: whether any asked channel is held, and whether none is
        // missing. If 1 and 2 are asked for and only 1 is held, the result is wereOn. An empty
        // selection is never on.
        isOneHeld = isOneHeld || (channels[universe] & held[universe]).any();
        areHeld = areHeld && (channels[universe] & ~held[universe]).none();
    }
    return IsMasterOn() && isOneHeld && (areHeld || wereOn);
}

void CChannelLevels::SetMaster(bool on) {
    if (CanSend()) {
        // Only the switch changes; the held flags stay, so that switching on again sends the same
        // channels at their kept levels.
        view.shown.isMasterOn = on;
        SendChannels(view.shown.held, on);
        emit changed();
    }
}

void CChannelLevels::Try(int universe, int channel, int level) {
    // Kept outside the view, so that EndTrial and the reports can still find the settled level
    // there.
    tried = {universe, channel, level, true};
    SendChannel(*tried);
}

void CChannelLevels::EndTrial() {
    // Empties the trial and reads it in one step. Without a trial the default channel isn't held,
    // so nothing is sent.
    if (const auto [universe, channel, level, held] = std::exchange(tried, {}).value_or(SpChannel()); held) {
        const bool isOn = IsMasterOn() && IsHeld(universe, channel);
        // If 200 was tried on a channel that is on at 120, this sends 120; if the channel isn't
        // on, it sends 0 and lets it go.
        SendChannel({universe, channel, isOn ? Level(universe, channel) : 0, isOn});
    }
}

void CChannelLevels::Hold(int universe, int channel, int level) {
    tried.reset();
    if (CanSend()) {
        // Must come before Store: with the master switch off it drops the old set, which would
        // otherwise come back on along with this channel when EndSet turns the switch on.
        view.shown.BeginSet();
        view.shown.Store({universe, channel, level, true});
        view.shown.EndSet();
        SendChannel({universe, channel, level, true});
        emit changed();
    }
}

void CChannelLevels::Release(int universe, int channel, int level) {
    tried.reset();
    if (CanSend()) {
        // Stored twice on purpose: the first call records the level, and the second clears the
        // held flag, which leaves the level alone.
        view.shown.Store({universe, channel, level, true});
        view.shown.Store({universe, channel, 0, false});
        SendChannel({universe, channel, 0, false});
        emit changed();
    }
}

void CChannelLevels::SetLevels(const ChannelSelection &channels, int level) {
    if (!HasChannels(channels) || !CanSend()) {
        return;
    }
    // The levels are written before Switch runs, because it reads them when it builds the
    // messages. It also emits changed(), so that isn't done here.
    for (size_t universe = 0; universe < kUniverses; ++universe) {
        for (size_t channel = 0; channel < kChannels; ++channel) {
            if (channels[universe][channel]) {
                view.shown.levels[universe][channel] = quint8(level);
            }
        }
    }
    Switch(channels, true);
}

void CChannelLevels::Switch(const ChannelSelection &channels, bool on) {
    if (!HasChannels(channels) || !CanSend()) {
        return;
    }
    view.shown.BeginSet();
    ChannelSelection &held = view.shown.held;
    for (size_t universe = 0; universe < kUniverses; ++universe) {
        held[universe] = on ? held[universe] | channels[universe] : held[universe] & ~channels[universe];
    }
    view.shown.EndSet();
    // Sends just the channels asked for. Any others that BeginSet dropped were already let go by
    // the master switch.
    SendChannels(channels, on);
    emit changed();
}

/// Else whoever shows the channels has to take back what he shows.
bool CChannelLevels::CanSend() {
    if (session.IsOffline()) {
        emit changed();
    }
    repeats = kRepeats;
    return !session.IsOffline();
}

void CChannelLevels::Clear() {
    const Universes former = view.shown;
    view = {};
    // Nothing is on in the fresh view, so every level is carried over from the former one.
    view.shown.KeepLevels(former);
    tried.reset();
    emit changed();
}

void CChannelLevels::Report(const SpChannel &channel) {
    if (channel.universe < kUniverses) {
        view.Report([&channel](Universes &universes) {
            // A report of a release doesn't begin a new set, so that with the master switch off it
            // can't wipe the remembered channels.
            if (channel.held) {
                universes.BeginSet();
            }
            universes.Store(channel);
            universes.EndSet();
        });
        emit changed();
    }
}

void CChannelLevels::Report(int universe, const QVector<SpChannel> &told) {
    if (universe < 0 || universe >= kUniverses) {
        return;
    }
    QVector<SpChannel> channels = told;
    // The peer may report the trial level as if it were settled. That entry is removed and
    // replaced by the shown level if the channel is on: a told 200 becomes the shown 120.
    // Otherwise it is left out.
    if (tried && tried->universe == universe) {
        const int channel = tried->channel;
        EraseIf(channels, [channel](const SpChannel &one) { return one.channel == channel; });
        if (view.shown.IsOn(size_t(universe), size_t(channel))) {
            channels.append({universe, channel, Level(universe, channel), true});
        }
    }
    view.Report([&](Universes &universes) {
        if (channels.isEmpty() && !universes.isMasterOn) {
            return;  // the master switch can still take again what it has let go
        }
        universes.BeginSet();
        // Replaces this universe alone; the held channels of the others stay, and EndSet counts
        // them too when it sets the master switch.
        universes.held[size_t(universe)].reset();
        for (const SpChannel &channel : channels) {
            universes.Store(channel);
        }
        universes.EndSet();
    });
    emit changed();
}

void CChannelLevels::TakeBack() {
    const Universes former = view.shown;
    view.TakeBack();
    // Channels that aren't on after the step back keep the levels the user last saw, ready for the
    // next time.
    view.shown.KeepLevels(former);
    if (!IsMasterOn() && !former.isMasterOn) {
        view.shown.held = former.held;  // what the master switch can take again
    }
    emit changed();
}

void CChannelLevels::AwaitHeld(bool shown) {
    // If not `shown`, the told copy stands in the list twice. The second pass changes nothing,
    // because the first has already switched its master off. A copy whose master was off before
    // keeps its held flags.
    for (Universes *universes : {&view.told, shown ? &view.shown : &view.told}) {
        if (std::exchange(universes->isMasterOn, false)) {
            universes->held = {};
        }
    }
    emit changed();
}

void CChannelLevels::Repeat() {
    if (repeats == 0) {
        return;
    }
    repeats--;
    ChannelSelection taken, released;
    for (size_t universe = 0; universe < kUniverses; ++universe) {
        for (size_t channel = 0; channel < kChannels; ++channel) {
            const bool isOn = view.shown.IsOn(universe, channel), wasOn = view.told.IsOn(universe, channel);
            const bool isOther = view.shown.levels[universe][channel] != view.told.levels[universe][channel];
            // On at 120 here but told at 100, or not told as on, is sent again. What is off here
            // but told as on is released. Where both agree, nothing is sent.
            taken[universe][channel] = isOn && (!wasOn || isOther);
            released[universe][channel] = !isOn && wasOn;
        }
    }
    if (tried) {
        // The settled level must not be sent over the one being tried.
        taken[size_t(tried->universe)].reset(size_t(tried->channel));
    }
    SendChannels(taken, true);
    SendChannels(released, false);
}

void CChannelLevels::Universes::BeginSet() {
    if (!isMasterOn) {
        held = {};
    }
}

void CChannelLevels::Universes::Store(const SpChannel &channel) {
    held[size_t(channel.universe)][size_t(channel.channel)] = channel.held;
    if (channel.held) {
        levels[size_t(channel.universe)][size_t(channel.channel)] = quint8(channel.level);
    }
}

void CChannelLevels::Universes::KeepLevels(const Universes &former) {
    for (size_t universe = 0; universe < kUniverses; ++universe) {
        for (size_t channel = 0; channel < kChannels; ++channel) {
            // Channels that are on keep their current level; the former level returns only where
            // nothing is being output.
            if (!IsOn(universe, channel)) {
                levels[universe][channel] = former.levels[universe][channel];
            }
        }
    }
}

void CChannelLevels::Universes::EndSet() {
    // The master switch follows from the set: on as soon as one channel in any universe is held,
    // off when none is.
    isMasterOn = HasChannels(held);
}

void CChannelLevels::SendChannel(const SpChannel &channel) {
    session.Queue(SpKind::Channel, SpChannelContent(channel), SubjectOf({channel}));
}

void CChannelLevels::SendChannels(const ChannelSelection &channels, bool on) {
    for (int universe = 0; universe < kUniverses; ++universe) {
        QVector<SpChannel> entries;
        for (int channel = 0; channel < kChannels; ++channel) {
            if (channels[size_t(universe)][size_t(channel)]) {
                entries.append({universe, channel, on ? Level(universe, channel) : 0, on});
            }
        }
        // A message covers one universe and at most 32 channels, so 70 entries go out as 32, 32
        // and 6. A universe without entries sends nothing.
        for (int first = 0; first < entries.size(); first += kChannelsPerMessage) {
            const QVector<SpChannel> part = entries.mid(first, kChannelsPerMessage);
            session.Queue(SpKind::Channels, SpChannelsContent(universe, part), SubjectOf(part));
        }
    }
}

}  // namespace sorvane
