/*
 * Makes, copies, binds and stores the part that all kinds of effects have in common. CreateEffect
 * and CloneEffect both look up a row of kFactories by type number, so callers needn't know the
 * concrete class. `matrix` is the reference in use, and `ownMatrix` is set besides it when the
 * effect owns that matrix; the two have to change together, which CopyMatrix, SetMatrix and
 * ReleaseMatrix see to. RemoveFixtures keeps the bound entries in line with fixtures that leave.
 */
#include "tarvik/effects/effect.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"

namespace {

/// How effects of one type are made and copied.
struct Factory {
    EffectType type;
    std::unique_ptr<CEffect> (*create)();
    std::unique_ptr<CEffect> (*copy)(const CEffect &);
};

// The lambdas capture nothing and so become plain function pointers, which lets the table be
// constexpr. The copy casts down without a check: this holds because CloneEffect picks the row by
// the effect's own type, so each class must be entered under the type that it reports.
template <class Effect>
constexpr Factory MakeFactory(EffectType type) {
    return {type, [] { return std::unique_ptr<CEffect>(std::make_unique<Effect>()); },
            [](const CEffect &effect) {
                return std::unique_ptr<CEffect>(std::make_unique<Effect>(static_cast<const Effect &>(effect)));
            }};
}

constexpr Factory kFactories[] = {
    MakeFactory<CGradientEffect>(EffectType::Gradient),     MakeFactory<CTrichroEffect>(EffectType::Rgb),
    MakeFactory<CCurveEffect>(EffectType::Curve),           MakeFactory<CPanTiltEffect>(EffectType::PanTilt),
    MakeFactory<CPresetEffect>(EffectType::Preset),         MakeFactory<CMatrixAnimEffect>(EffectType::MatrixAnimation),
    MakeFactory<CMatrixGifEffect>(EffectType::MatrixGif),   MakeFactory<CMatrixMediaEffect>(EffectType::MatrixMedia),
    MakeFactory<CMatrixTextEffect>(EffectType::MatrixText), MakeFactory<CMatrixVideoEffect>(EffectType::MatrixVideo),
};
// A kind without a row stops the build; a kind entered twice does not, and then the first row
// wins.
static_assert(HasEachEffectType(kFactories));

// Takes a plain number, so one that no kind has, such as 0 or 7, gives null. The result points
// into the static table and is not to be deleted.
const Factory *FindFactory(int type) {
    const auto found = std::find_if(std::begin(kFactories), std::end(kFactories),
                                    [type](const Factory &factory) { return int(factory.type) == type; });
    return found == std::end(kFactories) ? nullptr : found;
}

}  // namespace

std::unique_ptr<CEffect> CreateEffect(int type) {
    const Factory *factory = FindFactory(type);
    return factory ? factory->create() : nullptr;
}

std::unique_ptr<CEffect> CloneEffect(const CEffect *effect) {
    const Factory *factory = effect ? FindFactory(int(effect->Type())) : nullptr;
    return factory ? factory->copy(*effect) : nullptr;
}

CEffect::CEffect(EffectType type) : type(type) {}

// Lists the members by hand, as a unique pointer can't be copied. A new member has to be added
// here too, or copies silently get its default.
CEffect::CEffect(const CEffect &other)
    : length(other.length),
      phase(other.phase),
      sceneId(other.sceneId),
      loopLength(other.loopLength),
      fixtures(other.fixtures),
      cells(other.cells),
      driven(other.driven),
      madeLevels(other.madeLevels),
      type(other.type) {
    CopyMatrix(other);
}

CEffect::~CEffect() = default;

void CEffect::CopyMatrix(const CEffect &other) {
    ownMatrix = other.ownMatrix ? std::make_unique<CMatrix>(*other.ownMatrix) : nullptr;
    // Must point to the copy: the other effect's own matrix dies with that effect.
    matrix = ownMatrix ? ownMatrix.get() : other.matrix;
}

QString CEffect::Name() const {
    return QStringLiteral("Effect");
}

// Not for the effect's own matrix, which the reset deletes before the pointer is stored.
void CEffect::SetMatrix(CMatrix *shared) {
    ownMatrix.reset();
    matrix = shared;
}

void CEffect::SetMatrix(std::unique_ptr<CMatrix> owned) {
    ownMatrix = std::move(owned);
    // Asked of `ownMatrix`, since `owned` is null after the move. Passing null leaves the effect
    // without a matrix.
    matrix = ownMatrix.get();
}

void CEffect::ReleaseMatrix() {
    ownMatrix.reset();
    matrix = nullptr;
}

void CEffect::ReadXml(CEffectsFile &file) {
    file.ReadInt("VNESId", sceneId);
    file.ReadInt("VNELen", length);
    file.ReadInt("VNEPhi", phase);
    file.ReadInt("VNELoopLen", loopLength);
    // A length of -5 becomes 0, while a loop length of -5 stays, because just positive ones count.
    length = std::clamp(length, 0, kLongestTime);
    loopLength = std::min(loopLength, kLongestTime);
}

void CEffect::WriteXml(CEffectsFile &file) const {
    // Left out when there is no scene; a reader then keeps its default of -1.
    if (sceneId >= 0) {
        file.WriteInt("VNESId", sceneId);
    }
    file.WriteInt("VNELen", length);
    file.WriteInt("VNEPhi", phase);
    file.WriteInt("VNELoopLen", loopLength);
}

void CEffect::Assign(const CEffect &other) {
    fixtures = other.fixtures;
    cells = other.cells;
    // Through the virtual functions: the effects of a matrix know its size.
    if (other.ownMatrix) {
        // A copy, so that each effect deletes its own.
        SetMatrix(std::make_unique<CMatrix>(*other.ownMatrix));
    } else {
        SetMatrix(other.matrix);
    }
}

void CEffect::ClearFixtures() {
    fixtures.clear();
    cells.clear();
}

bool CEffect::RemoveFixtures(const QSet<const CFixture *> &leaving) {
    // Comes before the early return, because the matrix may hold fixtures that the effect itself
    // isn't bound to.
    if (ownMatrix) {
        ownMatrix->RemoveFixtures(leaving);
    }
    const auto leaves = [&leaving](const auto &entry) { return leaving.contains(entry.fixture); };
    if (std::none_of(fixtures.begin(), fixtures.end(), leaves) && std::none_of(cells.begin(), cells.end(), leaves)) {
        return false;
    }
    // In a matrix the index is the place. When B leaves A, B, C, the list becomes A, empty, C;
    // without a matrix it becomes A, C.
    if (matrix) {
        std::replace_if(fixtures.begin(), fixtures.end(), leaves, EffectFixture());
        std::replace_if(cells.begin(), cells.end(), leaves, EffectCell());
    } else {
        EraseIf(fixtures, leaves);
        EraseIf(cells, leaves);
    }
    // When nothing but empty places is left, the effect goes back to being unbound and lets go of
    // its matrix.
    if (std::none_of(fixtures.begin(), fixtures.end(), [](const EffectFixture &entry) { return entry.fixture; })) {
        ClearFixtures();
        ReleaseMatrix();
    }
    return true;
}

bool CEffect::HasEnabledFixture() const {
    return std::any_of(fixtures.begin(), fixtures.end(), [](const EffectFixture &entry) { return entry.enabled; });
}
