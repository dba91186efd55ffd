/*
 * Checks which cells an effect receives when it is bound to the selection, and in what order. A
 * test patches fixtures, selects some, calls BindEffect and compares the effect's cells as one
 * line of text. Binding works from the selection at the moment of the call, so the selection has
 * to be made first and the effect bound again after each change. Colours, positions and curves
 * pick fixtures by their channels; the matrix cases also ask whether cells that aren't selected
 * stay in the grid.
 */
#include <gtest/gtest.h>

#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

struct EffectBindingTest : testing::Test {
    /// A bar of cells with colours of their own.
    CFixture &AddBar(int cells, int address) {
        // Beam i owns the three channels from offset 3 * i on. A bar of four cells thus takes 12
        // channels, and one at address 10 ends at 21, clear of the next at 30.
        CProfile profile;
        for (int i = 0; i < cells; ++i) {
            profile.beams.emplace_back(i, 0);
            for (const int type : {ChannelType::Red, ChannelType::Green, ChannelType::Blue}) {
                CProfileChannel &channel = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
                channel.type = type;
                channel.beams = {i};
            }
        }
        return desk.AddFixture(desk.AddProfile(profile), 0, address);
    }
    /// "fixture.head", with "-" before those that are off and "." for an empty cell.
    QString Cells(const CEffect &effect) {
        // The number is the fixture's index in the patch, not in the selection, so the order of
        // the texts shows the order of binding.
        QStringList texts;
        for (const EffectCell &cell : effect.cells) {
            texts << (cell.fixture ? QStringLiteral("%1%2.%3")
                                         .arg(cell.enabled ? "" : "-")
                                         .arg(content.fixtures.IndexOf(cell.fixture))
                                         .arg(cell.head)
                                   : QStringLiteral("."));
        }
        return texts.join(' ');
    }

    ShowBuilder desk;
    ShowContent &content = desk.show.Content();
    CEffectBinding &binding = desk.show.effectBinding;
};

}  // namespace

TEST_F(EffectBindingTest, ColorsAreBoundToTheSelectedCellsOfEachFixture) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CFixture &bar = AddBar(4, 10);
    CFixture &dark = AddBar(4, 30);
    CFixture &dimmer = desk.AddFixture(GenericProfile::Dimmer, 0, 50);
    desk.Select({&bar, &dimmer, &dark, &par});
    dark.SelectAllCells(false);
    bar.selectedCells[1] = false;
    CTrichroEffect effect;
    binding.BindEffect(effect);
    // In patch order par is 0, bar 1, dark 2 and dimmer 3. The bar comes first because it was
    // selected first, without its cell 1; the dimmer has no colours and dark has no selected cell,
    // so both drop out.
    EXPECT_EQ(Cells(effect), "1.0 1.2 1.3 0.0");
    EXPECT_EQ(effect.fixtures.size(), 2u);
    effect.channel = CColorEffect::Dimmers;
    binding.BindEffect(effect);
    // The same selection, asked for dimmers, leaves out the bars, which have colour channels only.
    EXPECT_EQ(Cells(effect), "3.0 0.0");

    // The effect that is being edited gets its cells at once.
    desk.show.effectRuntime.SetEffect(std::make_unique<CTrichroEffect>());
    binding.BindEffect(*desk.show.effectRuntime.Effect());
    // Three cells of the bar and one of the par.
    EXPECT_EQ(desk.show.effectRuntime.CellCount(), 4);
}

TEST_F(EffectBindingTest, PositionsNeedAHeadAndCurvesAChannelOfTheirType) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 50);
    CFixture &dimmer = desk.AddFixture(GenericProfile::Dimmer, 0, 60);
    desk.Select({&head, &par, &dimmer});
    CPanTiltEffect movement;
    binding.BindEffect(movement);
    EXPECT_EQ(Cells(movement), "0.0");

    CCurveEffect curves;
    curves.channels.resize(1);
    curves.channels[0].channelType = ChannelType::Red;
    binding.BindEffect(curves);
    EXPECT_TRUE(curves.fixtures.empty());  // the entry isn't active
    curves.channels[0].active = true;
    binding.BindEffect(curves);
    EXPECT_EQ(Cells(curves), "1.0");
    // The first fixture decides with which others it can share curves.
    curves.collectsProfile = true;
    // With the dimmer first its profile is the collected one, and the head, which the red entry
    // alone had left out, is bound too.
    desk.Select({&dimmer, &head, &par});
    binding.BindEffect(curves);
    EXPECT_EQ(curves.collectedProfile, dimmer.profile);
    EXPECT_EQ(Cells(curves), "2.0 0.0 1.0");
    CFixture &foreign = desk.AddFixture(desk.AddProfile({ChannelType::Smoke}), 0, 70);
    EXPECT_FALSE(binding.EffectAppliesToFixture(curves, foreign));
}

TEST_F(EffectBindingTest, AMatrixKeepsAllItsCells) {
    const auto fixtures = desk.AddFixtures(GenericProfile::Rgb, 6);
    CMatrix &matrix = AddMatrix(desk, fixtures, 3);
    CFixture &single = desk.AddFixture(GenericProfile::Rgb, 0, 100);
    CGroup &group = *content.currentGroup;
    CTrichroEffect effect;
    effect.SetMatrix(&matrix);
    desk.Select({fixtures[1], fixtures[2]});
    group.selectedMatrices = {&matrix};
    binding.BindEffect(effect);
    // Both selected fixtures belong to the matrix, so the grid stays whole, row by row, and the
    // other four cells are only disabled.
    EXPECT_EQ(Cells(effect), "-0.0 1.0 2.0 -3.0 -4.0 -5.0");
    ASSERT_EQ(effect.fixtures.size(), 6u);
    EXPECT_FALSE(effect.fixtures[0].enabled);
    EXPECT_TRUE(effect.fixtures[2].enabled);

    // One fixture outside, and the selection counts in its order.
    desk.Select({&single, fixtures[2]});
    binding.BindEffect(effect);
    // The single fixture has no place in the matrix, so the effect gives the matrix up.
    EXPECT_EQ(effect.Matrix(), nullptr);
    EXPECT_EQ(Cells(effect), "6.0 2.0");

    // Without a matrix an effect for one drives only fixtures that belong to one.
    CMatrixVideoEffect video;
    binding.BindEffect(video);
    EXPECT_EQ(Cells(video), "2.0");
}

TEST_F(EffectBindingTest, AnEffectForTheSelectedCellsFollowsEachNewSelection) {
    const auto fixtures = desk.AddFixtures(GenericProfile::Rgb, 6);
    CMatrix &matrix = AddMatrix(desk, fixtures, 3);
    CMatrixVideoEffect effect;
    effect.appliesToSelection = true;
    effect.SetMatrix(&matrix);
    // Selects whole fixtures by index, binds the same effect again and returns its cells; what one
    // call leaves in the effect is there for the next.
    const auto bind = [&](std::vector<int> selected) {
        for (CFixture *fixture : fixtures) {
            fixture->SelectAllCells(false);
        }
        for (const int index : selected) {
            fixtures[size_t(index)]->SelectAllCells(true);
        }
        binding.BindEffect(effect);
        return Cells(effect);
    };
    EXPECT_EQ(bind({1, 2}), "1.0 2.0");
    EXPECT_TRUE(effect.OwnsMatrix());
    // Fixtures 1 and 2 are neighbours in the upper row, which gives a grid of its own with two
    // columns. Fixtures 0 and 3 stand one above the other, which gives two rows.
    EXPECT_EQ(effect.columns, 2);
    EXPECT_EQ(bind({0, 3}), "0.0 3.0");
    EXPECT_EQ(effect.rows, 2);
    EXPECT_EQ(bind({}), "");
    EXPECT_EQ(bind({0, 1, 2, 3, 4, 5}), "0.0 1.0 2.0 3.0 4.0 5.0");
    // Once everything is selected the effect returns to the real matrix, even after a binding that
    // left it without cells.
    EXPECT_EQ(effect.Matrix(), &matrix);
    EXPECT_EQ(effect.columns, 3);

    bind({1, 2});
    desk.show.effectRuntime.SetEffect(std::make_unique<CMatrixVideoEffect>());
    desk.show.effectRuntime.Effect()->SetMatrix(&matrix);
    // The edited effect points to the matrix, so removing the matrix has to clear that pointer or
    // it would dangle.
    desk.show.patch.RemoveMatrix(matrix);
    EXPECT_EQ(desk.show.effectRuntime.Effect()->Matrix(), nullptr);
}
