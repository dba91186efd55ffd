#pragma once

#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/scenes/scene.h"

/// A scene whose steps are computed from its first effect. Those of the show's list never play themselves: starting one
/// makes an instance, a copy for the fixtures that are selected at that moment (CEffectPlayback). It also holds levels
/// that lie over every step, for channels that the effect doesn't drive.
class CEffectScene : public CScene {
public:
    /// Levels for every fixture of one profile and mode.
    struct ProfileLevels {
        struct Level {
            int channel = 0;  // offset from the fixture's address
            quint8 level = 0;
        };
        QString profile;
        int mode = 0;
        std::vector<Level> levels;
    };
    /// Beside the parts of CScene::Copy: the fixtures and channels that an instance drives.
    static constexpr int kBinding = 4;

    explicit CEffectScene(const QString &name);
    CEffectScene(const CEffectScene &other, int parts);  // the stored levels always come along

    CEffectScene *source = nullptr;  // of an instance: the effect scene that it was made from
    bool splitInstance = false;      // takes over the fixtures that fade out
    bool levelsModified = false;     // a stored level was set; the effects window clears it
    CTriggerSet levelTriggers;       // of a preset effect: they turn its slider

    QHash<CFixture *, QVector<bool>> boundFixtures;  // with the cells that were selected when the steps were computed
    QVector<CFixture *> assignedFixtures;            // the selection at the start or the stop
    ChannelMarks usedChannels;

    std::vector<Mask::Channel> dmxLevels;
    std::vector<ProfileLevels> profileLevels;

    CEffect *FirstEffect() const;  // null when there is none
    bool IsPresetEffect() const;
    bool IsEffectScene() const override { return true; }
    bool HasContent() const override { return FirstEffect() != nullptr; }

    /// Binds the effect to the selection and computes the steps first.
    bool Start(int stepIndex, int position, StartFlags flags) override;
    bool Regenerate(int step, int position);  // computes the steps for the present binding and starts
    bool StartSteps(int step, int position);  // starts the steps that are there
    void Repatch(const std::vector<ChannelMove> &moves) override;

    void AssignGroup(const CGroup &group);  // remembers its selection
    bool IsBoundTo(const CFixture *fixture) const;
    /// Lets go of the other scene's assigned fixtures where both drive the same channel. True when none is left by
    /// that.
    bool DropSharedFixtures(const CEffectScene &other);
    void DropFixtures(const QSet<const CFixture *> &leaving);

    void SetDmxLevel(int universe, int address, quint8 level);
    void RemoveDmxLevel(int universe, int address);
    ProfileLevels *FindProfileEntry(const CFixtureProfileData &profile);
    void SetProfileLevel(const CFixtureProfileData &profile, int channel, quint8 level);
    void RemoveProfileLevel(const CFixtureProfileData &profile, int channel);
    bool HasProfileChannel(const CFixtureProfileData &profile, int channel) const;

    // The same through a fixture, for the channels that it uses.
    bool SetFixtureLevel(const CFixture &fixture, const CProfileChannel &channel, quint8 level);
    void SetHeadColor(const CFixture &fixture, int head, const HeadColor &color, Heads heads);
    void SetAllColor(const CFixture &fixture, const HeadColor &color, Heads heads);
    void SetHeadPanTilt(const CFixture &fixture, int head, const PanTilt &position, Heads heads);
    void SetAllPanTilt(const CFixture &fixture, const PanTilt &position, Heads heads);

private:
    void ComputeSteps();
};
