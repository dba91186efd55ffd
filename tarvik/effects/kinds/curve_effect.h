#pragma once

#include <QtCore/QByteArray>
#include <QtCore/QVector>

#include "common/effects/curve_entry.h"
#include "tarvik/effects/effect.h"

/// Single channels of the fixtures that follow periodic curves.
class CCurveEffect : public CEffect {
public:
    /// The levels of one fixture, one byte for each sample; filled by the runtime.
    struct Output {
        CFixture *fixture = nullptr;
        QByteArray coarse, fine;
    };
    struct Channel : CurveEntry {
        std::vector<Output> outputs;  // one for each cell of the effect
    };

    CCurveEffect();                     // for file readers
    explicit CCurveEffect(int length);  // what an editor starts with
    CCurveEffect(const CCurveEffect &other);

    int precision = 0;      // 1, 2, 3: 25, 50, 100 points; else 200
    int intensity = 100;    // percent
    bool onMatrix = false;  // the curves run over rows and columns instead of the order of the fixtures
    std::vector<Channel> channels;

    // Not stored.
    bool regenerateAll = true;         // else the runtime computes the selected channels alone
    QVector<int> selectedChannels{0};  // those that the editor changes
    bool collectsProfile = false;  // binding takes the first fixture and then those that share a channel type with it
    const CFixtureProfileData *collectedProfile = nullptr;
    std::array<bool, 6> groupSwitches{};  // of the editor's channel groups
    std::array<bool, 6> groupStates{true, true, true, true, true, true};

    int GetPointCount() const;  // how many steps one pass has, from the precision
    bool HasActiveChannel() const;

    /// Adds the channel unless there is an entry for it; counts on in `occurrence`, the number of the type's next
    /// channel.
    void AddChannel(const CProfileChannel &channel, int &occurrence);
    void RemoveChannel(int index);
    void ClearChannels();
    void BuildFromProfile(const CFixtureProfileData *profile);

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
