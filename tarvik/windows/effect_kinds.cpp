/*
 * Describes the kinds of effects that steps can be made from and decides which of them fit the
 * current selection. The table gives each kind its name and icon, and its order is the order of
 * the offer. FindEffectKind looks a type up there, while SuitsSelection works without the table
 * and reads the show's selection on each call.
 */
#include "tarvik/windows/effect_kinds.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

constexpr std::array<EffectKind, 9> kStepEffectKinds = {{
    {EffectType::Gradient, Text::Gradient, Icon24::Gradient},
    {EffectType::Rgb, Text::Sequencer, Icon24::Chaser},
    {EffectType::Curve, Text::Curve, Icon24::Curve},
    {EffectType::PanTilt, Text::PanTilt, Icon24::CircleShape},
    {EffectType::MatrixAnimation, Text::Matrix, Icon24::Matrix},
    {EffectType::MatrixGif, Text::Animated, Icon24::Gif},
    {EffectType::MatrixMedia, Text::Media, Icon24::Picture},
    {EffectType::MatrixText, Text::Text, Icon24::Text},
    {EffectType::MatrixVideo, Text::Video, Icon24::Video},
}};
static_assert(HasEachEffectType(kStepEffectKinds, EffectType::Preset));

const EffectKind *FindEffectKind(EffectType type) {
    const auto found = std::find_if(kStepEffectKinds.begin(), kStepEffectKinds.end(),
                                    [type](const EffectKind &kind) { return kind.type == type; });
    // The pointer leads into the constant table, so it stays valid and nobody has to free it.
    // Preset isn't in the table and gives null.
    return found == kStepEffectKinds.end() ? nullptr : &*found;
}

bool SuitsSelection(EffectType type) {
    const QVector<CFixture *> &selected = GetShow()->selection.Fixtures();
    switch (type) {
        case EffectType::Gradient:
        // These two can be made even when nothing is selected.
        case EffectType::Rgb:
            return true;
        case EffectType::Curve:
        case EffectType::Preset:
            return !selected.isEmpty();
        case EffectType::PanTilt:
            // One fixture with pairs in its profile is enough, even among others that have none.
            // An empty selection gives false.
            return std::any_of(selected.begin(), selected.end(), [](const CFixture *fixture) {
                return fixture->profile && !fixture->profile->tables.pairs.empty();
            });
        case EffectType::None:
            return false;
        case EffectType::MatrixAnimation:
        case EffectType::MatrixGif:
        case EffectType::MatrixMedia:
        case EffectType::MatrixText:
        case EffectType::MatrixVideo:
            // Needs exactly one selected matrix and no fixture from outside a matrix. With no
            // fixtures selected the second test holds, so the matrix alone decides.
            return GetShow()->Content().currentGroup->selectedMatrices.size() == 1 &&
                   std::all_of(selected.begin(), selected.end(),
                               [](const CFixture *fixture) { return fixture->matrixId >= 0; });
    }
    // Reached just by values that have no case. As there is no default, a compiler can warn when a
    // new type is left out above.
    return false;
}
