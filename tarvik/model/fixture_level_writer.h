#pragma once

#include "tarvik/model/forward.h"

/// The levels of one fixture in one step. The step owns it and keeps the levels of all its fixtures in one block, so a
/// pointer to a writer holds until a fixture joins or leaves the step.
class CFixtureLevelWriter {
public:
    CFixture &Fixture() const { return *fixture; }
    int Count() const { return count; }  // levels; one for each channel of the fixture
    const quint8 *Levels() const;
    quint8 Level(int index) const;               // 0 beyond the last
    const CFixtureProfileData *Profile() const;  // null for a single channel

    /// Sets a level; the channel and its 16-bit partner then belong to the scene.
    void SetLevel(int index, quint8 level);
    /// Sets a level without telling the scene.
    void StoreLevel(int index, quint8 level);
    void MarkChannel(int index);

    /// Takes over the levels of the edited scene's layer. Levels above 0 make their channel belong to the scene;
    /// with `checkUse` only those that the cell selection drives, and the others stay 0. True when a channel joined.
    bool LoadEditLevels(bool checkUse);
    /// The same from the DMX input, up to the last channel that the settings record.
    void LoadInputLevels();

    /// `convert`: the colour is red, green and blue, and the profile may mix another way.
    void SetHeadColor(int head, const HeadColor &color, bool convert, Heads heads = Heads::Cell);
    /// One pixel of a video. `target` is CColorEffect::channel. The scene isn't told.
    void SetCellColor(int target, int cell, quint8 red, quint8 green, quint8 blue);

    /// Merges the levels into a layer as the scene's priority says; `withScene` also applies its dimmer and its
    /// black-out, beam-on and colour switches.
    void Write(Layer &out, bool withScene) const;

private:
    friend class CStepRenderer;
    friend class CFixtureMerge;

    CFixtureLevelWriter(CStepRenderer &step, CFixture &fixture);
    void UpdatePlace();

    CStepRenderer *step;
    CFixture *fixture;
    quint32 first = 0;  // where the levels begin in the step's block
    quint16 count = 0;
    // What merging needs of the fixture, so that it doesn't touch thousands of them.
    quint16 address = 0;
    quint8 universe = 0;
    bool hasPairs = false;  // some channels are halves of 16-bit pairs
};
