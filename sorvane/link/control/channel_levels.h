#pragma once

#include <QObject>

#include "sorvane/link/net/session.h"
#include "sorvane/link/store/customs.h"

namespace sorvane {

/// The DMX channels that remote clients hold at a level, and the master switch that lets them all go and takes them
/// again. What can't be sent isn't taken, either. Universes and channels count from 0.
class CChannelLevels : public QObject {
    Q_OBJECT

public:
    explicit CChannelLevels(CSession &session) : session(session) {}

    bool IsMasterOn() const { return view.shown.isMasterOn; }
    bool IsHeld(int universe, int channel) const { return view.shown.held[size_t(universe)][size_t(channel)]; }
    /// Whether all of them are held now. Those that `wereOn` stay so while one is: others may have let go the rest.
    bool AreOn(const ChannelSelection &channels, bool wereOn) const;
    int Level(int universe, int channel) const { return view.shown.levels[size_t(universe)][size_t(channel)]; }

    void SetMaster(bool on);
    /// Sends the level of a fader that is still moving. All else stays as it is, whatever the peer tells meanwhile.
    void Try(int universe, int channel, int level);
    /// Takes that back.
    void EndTrial();
    /// With the master switch off, this begins a new set of channels.
    void Hold(int universe, int channel, int level);
    /// The level is kept for the next time.
    void Release(int universe, int channel, int level);

    void SetLevels(const ChannelSelection &channels, int level);
    /// Lets the channels go, or takes them again at their levels.
    void Switch(const ChannelSelection &channels, bool on);

    void Clear();
    void Report(const SpChannel &channel);
    /// All that is held in a universe.
    void Report(int universe, const QVector<SpChannel> &channels);
    /// What the user has set, when the peer doesn't answer.
    void TakeBack();
    /// A device is about to tell all that it holds, and says nothing of the rest. After a gap only that is `shown`.
    void AwaitHeld(bool shown);
    /// For devices, which say nothing of a universe without held channels: sends once more what they haven't confirmed,
    /// a few times after each deed.
    void Repeat();

signals:
    void changed();

private:
    struct Universes {
        /// One that is let go keeps its level for the next time.
        void Store(const SpChannel &channel);
        void KeepLevels(const Universes &former);
        /// What the master switch has let go isn't held any more.
        void BeginSet();
        void EndSet();
        bool IsOn(size_t universe, size_t channel) const { return isMasterOn && held[universe][channel]; }

        bool isMasterOn = false;
        ChannelSelection held;
        std::array<std::array<quint8, kChannels>, kUniverses> levels{};
    };

    bool CanSend();
    void SendChannel(const SpChannel &channel);
    void SendChannels(const ChannelSelection &channels, bool on);

    CSession &session;
    SpView<Universes> view;
    std::optional<SpChannel> tried;
    int repeats = 0;  ///< that are left
};

}  // namespace sorvane
