/*
 * Shows one layer: its name, a button for each kind of effect and the blend modes. It changes
 * nothing itself: SetEffect fills the controls, and what the user does goes out as signals. Button
 * numbers are indexes into the table of kinds, which KindOf and ButtonOf translate to effect types
 * and back.
 */
#include "grelmo/windows/scenes/editor/effect_tab_wnd.h"

#include <QLineEdit>

#include "grelmo/effects/blend_modes.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/buttons/blend_modes_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ButtonGridLook kTypeLook{{120, 120}, 40, 0, 10}, kBlendLook{{60, 30}, 20};
// Two rows of five hold exactly the ten kinds below; an eleventh needs a larger grid.
constexpr int kTypeRows = 2, kTypeColumns = 5;
constexpr int kNameMargin = 10;

struct Kind {
    Text name;
    EffectTile icon;
    EffectType type;  // of a new effect
};

// The order here is the order of the buttons. Steps has to stay last, since its button is the one
// that a volume takes over.
constexpr Kind kKinds[] = {{Text::Color, EffectTile::Color, EffectType::Gradient},
                           {Text::Picture, EffectTile::Picture, EffectType::Picture},
                           {Text::Gif, EffectTile::Gif, EffectType::Gif},
                           {Text::Video, EffectTile::Video, EffectType::Video},
                           {Text::Text, EffectTile::Text, EffectType::Text},
                           {Text::Shapes, EffectTile::Shapes, EffectType::Matrix2D},
                           {Text::Graphics, EffectTile::Graphics, EffectType::Shader},
                           {Text::Particles, EffectTile::Particles, EffectType::Particles},
                           {Text::Objects3D, EffectTile::Objects, EffectType::Object3D},
                           {Text::Steps, EffectTile::Steps, EffectType::Steps}};
constexpr int kLastButton = int(std::size(kKinds)) - 1;
/// Takes the last button in a volume.
constexpr Kind kSpaceKind{Text::Matrix3D, EffectTile::Matrix3D, EffectType::Matrix3D};
// The types listed apart have no row of their own. ButtonOf sends Color to the Gradient button and
// Broadcast and Matrix3D to the last one; BlackOut has no button.
static_assert(HasEachEffectType(kKinds,
                                {EffectType::BlackOut, EffectType::Color, EffectType::Broadcast, kSpaceKind.type}));

const Kind &KindOf(int button) {
    return button == kLastButton && GetProject()->Layout().is3D ? kSpaceKind : kKinds[button];
}

/// -1 for none.
int ButtonOf(EffectType type) {
    if (type == EffectType::Color) {
        return ButtonOf(EffectType::Gradient);
    }
    if (type == EffectType::Matrix3D || type == EffectType::Broadcast) {
        return kLastButton;
    }
    const Kind *kind = std::find_if(std::begin(kKinds), std::end(kKinds), [=](auto &row) { return row.type == type; });
    // The distance from the start of the table is the button: Gif, in the third row, gives 2.
    return kind == std::end(kKinds) ? -1 : int(kind - kKinds);
}

}  // namespace

QString LayerName(const CEffect *effect) {
    // An effect without a name is shown like an empty layer, under the general word for a layer.
    return effect && !effect->name.isEmpty() ? effect->name : Translate(Text::Layer);
}

CEffectTabWnd::CEffectTabWnd(QWidget *parent)
    : QWidget(parent),
      nameEdit(new QLineEdit(this)),
      removeButton(Editor::Button(Icon32::Remove, Text::Remove, [this] { emit removeWanted(); })),
      typeButtons(new OLButtonsWnd(kTypeLook, this)),
      blendButtons(new OLButtonsWnd(kBlendLook, this)) {
    using namespace Editor;
    FillBackground(*this, CSkinManager::Color(SkinColor::Panel));
    nameEdit->setObjectName("layer name");
    blendButtons->setObjectName("blend modes");
    for (int button = 0; button <= kLastButton; ++button) {
        typeButtons->AddButton(CSkinManager::Picture(KindOf(button).icon), Translate(KindOf(button).name));
    }
    typeButtons->SetGrid(kTypeRows, kTypeColumns);
    AddBlendModeButtons(*blendButtons);
    // Else Remove would come to lie where the user has just pressed Add.
    for (QWidget *control : std::initializer_list<QWidget *>{removeButton, blendButtons}) {
        QSizePolicy policy = control->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        control->setSizePolicy(policy);
    }
    QLayout *top = Row({KeyboardButton(*nameEdit, false), nameEdit,
                        Button(Icon32::Add, Text::Add, [this] { emit addWanted(); }), removeButton},
                       kGap, {kNameMargin, 0, kNameMargin, 0});
    setLayout(Column({top, kStretch, Row({typeButtons}), kStretch, Row({blendButtons})}, 0, kAllAround));

    // Reacts to typing only. SetEffect fills the field with setText, which doesn't emit
    // textEdited, so showing a layer never renames it.
    connect(nameEdit, &QLineEdit::textEdited, this, &CEffectTabWnd::nameEdited);
    // Pressing the button that is already selected asks for the type shown, not for the one a new
    // effect would get. A Color effect thus opens as Color, although its button stands for
    // Gradient.
    connect(typeButtons, &OLButtonsWnd::selChanged, this,
            [this](int button) { emit typeChosen(button == ButtonOf(shownType) ? shownType : KindOf(button).type); });
    // The button number serves as the row in kBlendModes, just as SetEffect selects the button by
    // row.
    connect(blendButtons, &OLButtonsWnd::selChanged, this,
            [this](int row) { emit blendModeChosen(kBlendModes[row].mode); });
}

// Null stands for an empty layer: no type button is selected and the first blend mode is.
void CEffectTabWnd::SetEffect(const CEffect *effect, bool showLayerControls) {
    shownType = effect ? effect->type : EffectType::None;
    nameEdit->setText(effect ? effect->name : LayerName(nullptr));
    typeButtons->SetSelected(ButtonOf(shownType));
    // A mode without a row in the table gives a negative number and is shown as the first one; the
    // effect keeps its mode.
    blendButtons->SetSelected(effect ? std::max(GetBlendModeRow(effect->blendMode), 0) : 0);
    removeButton->setVisible(showLayerControls);
    blendButtons->setVisible(showLayerControls);
}
