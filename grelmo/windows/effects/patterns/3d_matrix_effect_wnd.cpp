/*
 * Fits the shared pattern editor to spatial patterns, where a second grid of buttons, the faces,
 * can take the place of the arrows. A table decides which of the two a pattern gets, and its rows
 * with faces have no ways, so hiding the arrows takes no setting away. Both kinds of input write
 * to the working effect and then call InitPattern without a restart.
 */
#include "grelmo/windows/effects/patterns/3d_matrix_effect_wnd.h"

#include "common/base/nth.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ButtonGridLook kFaceLook{{63, 63}, 8, 8, 2};
constexpr int kFaceRows = 2, kFaceColumns = 3;
// Top of the space slider for the fountain, in place of the longest side.
constexpr int kHighestFountain = 100;

using P = PatternControls;

struct SpaceControls {
    PatternControls shared;
    bool faces;
};

/// In the order of SpacePattern.
constexpr SpaceControls kControls[kSpacePatternCount] = {
    {{true, false, P::kNoFade, P::kNoWay}, false},                        // random
    {{true, false, P::kFadeSwitch, P::kTwoWays}, false},                  // circles
    {{true, false, P::kFadeSwitch, P::kTwoWays}, false},                  // rhombus
    {{true, true, P::kNoFade, P::kNoWay, 2, 2, kHighestFountain}, true},  // fountain
    {{true, false, P::kFadeSwitch, P::kNoWay}, true},                     // headlight
    {{true, false, P::kNoFade, P::kNoWay}, true},                         // wave
    {{true, true, P::kFadeSwitch, P::kTwoWays}, false},                   // hyperbol
    {{true, true, P::kNoFade, P::kTwoWays}, false},                       // lines
};

// A number that is no pattern gets the first row, so the table is never read out of bounds.
const SpaceControls &RowOf(int type) {
    return kControls[IsSpacePattern(type) ? type : 0];
}

}  // namespace

C3DMatrixEffectWnd::C3DMatrixEffectWnd(const CEffect *source, QWidget *parent)
    : CPatternEffectWnd(EffectType::Matrix3D, source, parent), faces(new OLButtonsWnd(kFaceLook, this)) {
    for (int face = 0; face < kFaceRows * kFaceColumns; ++face) {
        // A button's position is later cast to SpaceDirection, so the pictures must come in the
        // order of that enum.
        faces->AddButton(CSkinManager::Picture(Nth(FaceTile::Left, face)));
    }
    faces->setObjectName("faces");
    faces->SetGrid(kFaceRows, kFaceColumns);
    connect(faces, &OLButtonsWnd::selChanged, this, &C3DMatrixEffectWnd::On3DDirectionChanged);
    std::vector<PatternButton> buttons;
    for (int type = 0; type < kSpacePatternCount; ++type) {
        buttons.push_back({C3DMatrixEffect::PatternName(type), C3DMatrixEffect::PatternIcon(type)});
    }
    Build(effect.pattern, buttons, 1, Editor::Row({faces}));
}

PatternControls C3DMatrixEffectWnd::ControlsOf(int type) const {
    return RowOf(type).shared;
}

void C3DMatrixEffectWnd::ShowOwnControls() {
    const bool hasFaces = RowOf(effect.pattern.type).faces;
    if (!hasFaces) {
        // A pattern without faces offers no way to change the direction, so one left over from the
        // pattern before must not stay in force.
        effect.direction = SpaceDirection::ToLastStage;
    }
    faces->SetSelected(int(effect.direction));
    faces->setVisible(hasFaces);
    arrows->setVisible(!hasFaces);
}

void C3DMatrixEffectWnd::OnDirectionChanged(Direction direction) {
    // No row of the table has four ways, so Left and Right are enough here.
    effect.pattern.sens = direction == Direction::Left;
    InitPattern(false);
}

void C3DMatrixEffectWnd::On3DDirectionChanged(int face) {
    effect.direction = SpaceDirection(face);
    if (effect.pattern.type == int(SpacePattern::Headlight)) {
        // Faces 0, 2 and 4 set `sens`, while 1, 3 and 5 clear it.
        effect.pattern.sens = face % 2 == 0;  // opposite faces follow each other
    }
    InitPattern(false);
}
