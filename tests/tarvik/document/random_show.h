#pragma once

#include <random>

#include "tests/tarvik/support/show_builder.h"

/// A desk with some random lamps (movers, bars with cells, master dimmers) and scenes in which a random user has
/// worked. The same seed gives the same show. For statements such as "the light is the same after saving and opening".
class RandomShow {
public:
    /// For each statement: 50 of them, and those that once found a fault. SHOWS=400 in front of the test takes more.
    static std::vector<unsigned> Seeds(const std::vector<unsigned> &faulty = {});

    explicit RandomShow(unsigned seed);

    /// Adds steps and effects to the scenes, and sets and releases levels in their steps.
    void Work(int deeds = 12);

    /// Does more in the editor of one scene: also with its clipboard, masks and undo.
    void WorkInEditor(int deeds = 12);

    // What the user does, one by one.
    void SelectLamps();   // some, and some of their cells
    CScene &EditScene();  // any, with one of its steps selected; the edit goes there until EndEdit
    void SelectSteps(CScene &scene, int count);
    void EndEdit();
    void SetLevels();  // of the selected lamps, in the selected steps
    void AddStep(CScene &scene);
    void AddEffect(CScene &scene);  // or changes the one at the current step
    void OpenEffect(std::unique_ptr<CEffect> effect, const CScene &scene, bool replaces);
    void TryEffects(const CScene &scene, bool replaces);  // looks at some previews, with other lamps and channels
    std::unique_ptr<CEffect> NewEffect();                 // that suits the selection; null for none

    /// What each step of each scene makes of a light of 77 in all channels: so a channel that is held at 0 differs from
    /// one that isn't the scene's business.
    using Light = std::vector<std::vector<Layer>>;
    Light GetLight() const;
    /// Where they differ first; empty when they are the same.
    static std::string Difference(const Light &before, const Light &after);

    void Reseed(unsigned seed) { random.seed(seed); }
    int Random(int count) { return int(random() % unsigned(count)); }
    bool Chance(int percent) { return Random(100) < percent; }

    ShowBuilder desk{2};
    CShow &show = desk.show;

private:
    void AddLamps();
    void EditSteps(CScene &scene);  // anything that isn't a level
    CFixtureProfileData &AddBar(bool masterDimmer, bool cellDimmers, bool masterColor);

    std::mt19937 random;
};
