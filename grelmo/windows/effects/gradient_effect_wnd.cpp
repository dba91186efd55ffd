/*
 * Edits a gradient by keeping the peg control and the effect in step. LoadPegs fills the control
 * from the effect once, and after that changes to the pegs are made in the control and copied back
 * by ApplyPegs, which also has the effect set itself up again. Shape, motion, direction and length
 * are written to the effect directly before the same call. The Show methods go the other way and
 * make the fields and buttons match the selected peg.
 */
#include "grelmo/windows/effects/gradient_effect_wnd.h"

#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/duration_edit.h"
#include "grelmo/widgets/buttons/effects_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/windows/effects/parts/direction_ctrl.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kPegsHeight = 100;
constexpr int kIconSize = 32;
constexpr int kGroupGap = 40;

// Only red, green and blue pass between the picker, the control and the effect; the alpha of the
// color is dropped here.
Rgbw LevelsOf(const QColor &color) {
    return {quint8(color.red()), quint8(color.green()), quint8(color.blue())};
}

QColor ColorOf(const GradientPeg &peg) {
    return {peg.color.red, peg.color.green, peg.color.blue};
}

CEffectsWnd *NewList(std::initializer_list<std::pair<Icon32, QString>> entries, int selected) {
    auto *list = new CEffectsWnd(kIconSize, Editor::kGap, true);
    for (const auto &[icon, name] : entries) {
        list->AddButton(CSkinManager::Picture(icon), name);
    }
    list->SetGrid(1, list->Count());
    list->SetSelected(selected);
    return list;
}

}  // namespace

CGradientEffectWnd::CGradientEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Gradient, source, parent),
      pegs(new CGradientCtrl(false, this)),
      time(new CHMSMsTimeEdit(this, TimeEditSize::Large)),
      picker(new CColorPicker(this)) {
    using namespace Editor;
    auto *direction = new CFullDirectionCtrl(int(effect.direction), this);
    pegs->setFixedHeight(kPegsHeight);
    QLayout *controls = Column(
        {time, kStretch, CreateKindLists(), kStretch, CreatePegButtons(), kStretch, {direction, 0, Qt::AlignHCenter}});
    SetContent(Column({pegs, {Row({controls, kStretch, picker, kStretch}), 1}}, kGap, kAboveButtons));
    // Needs the fade and loop buttons, which CreatePegButtons has made above. The signals are
    // connected afterwards, so filling the control doesn't write back into the effect.
    LoadPegs();

    connect(pegs, &CGradientCtrl::pegChanged, this, &CGradientEffectWnd::ShowPeg);
    connect(pegs, &CGradientCtrl::pegMoved, this, [this] {
        ShowTime();
        ApplyPegs(false);
    });
    connect(time, &CDurationEdit::timeChanged, this, &CGradientEffectWnd::OnTimeChanged);
    connect(picker, &CColorPicker::colorChanged, this, [this](const QColor &color) {
        pegs->SetPegColor(pegs->Selected(), LevelsOf(color));
        ApplyPegs(false);
    });
    connect(direction, &CDirectionPad::valuePicked, this, [this](int value) {
        effect.direction = GradientDirection(value);
        ApplyPegs(false);
    });
    // Comes after LoadPegs, so the effect starts with at least two pegs.
    Restart();
}

QLayout *CGradientEffectWnd::CreateKindLists() {
    // The row number is cast to GradientShape and back, so the entries have to stay in the order
    // of that enum.
    CEffectsWnd *shapes = NewList({{Icon32::Linear, Translate(Text::Linear)},
                                   {Icon32::Radial, Translate(Text::Radial)},
                                   {Icon32::Conical, Translate(Text::Conical)}},
                                  int(effect.shape));
    connect(shapes, &CEffectsWnd::selChanged, this, [this](int shape) {
        effect.shape = GradientShape(shape);
        ApplyPegs(true);
    });
    // Static is row 0 and dynamic row 1, so the flag itself serves as the selected row.
    CEffectsWnd *types =
        NewList({{Icon32::StaticColors, Translate(Text::Static)}, {Icon32::DynamicColors, Translate(Text::Dynamic)}},
                effect.moving);
    connect(types, &CEffectsWnd::selChanged, this, [this](int type) {
        effect.moving = type != 0;
        ApplyPegs(true);
    });
    shapes->setObjectName("shapes");
    types->setObjectName("types");
    return Editor::Row({shapes, Editor::kStretch, types}, kGroupGap);
}

QLayout *CGradientEffectWnd::CreatePegButtons() {
    using namespace Editor;
    // Wraps what a button does, so that the time field and the effect follow each change of the
    // pegs. The change is captured by value because the button calls it long after this method has
    // returned.
    const auto button = [this](Icon32 icon, const Form::CCaption &tip, const std::function<void()> &change) {
        return Button(icon, tip, [this, change] {
            change();
            ShowTime();
            ApplyPegs(false);
        });
    };
    // FadePeg reports the state that the icon then has to show.
    fadeButton = button(Icon32::FadeOff, Text::Fade, [this] { ShowFade(pegs->FadePeg()); });
    loopButton = button(Icon32::ColorLoopOff, Text::Loops, [this] { SetColorLoop(!pegs->IsColorLoop()); });
    const auto addTip = [] { return Translate(Text::Add) + '\n' + Translate(Text::GradientHint); };
    return Row({Row({fadeButton, loopButton,
                     button(Icon32::EqualDistances, Text::Space, [this] { pegs->SetUniformDistances(); })}),
                kStretch,
                Row({button(Icon32::Add, addTip, [this] { pegs->AddPeg(); }),
                     button(Icon32::Remove, Text::Remove, [this] { RemovePeg(); })})},
               kGroupGap);
}

void CGradientEffectWnd::LoadPegs() {
    // A gradient needs two ends. An empty list or a single peg is replaced in the effect itself,
    // by black at 0 and white at 1.
    if (effect.pegs.size() < 2) {
        effect.pegs = {{Qt::black, 0}, {Qt::white, 1}};
    }
    QVector<GradientPeg> list;
    for (const ColorPeg &peg : effect.pegs) {
        list.append({LevelsOf(peg.color), peg.position, peg.fade});
    }
    pegs->SetPegs(list, effect.length);
    // The picker must change something from the start.
    pegs->Select(0);
    // The effect isn't given the loop as a setting of its own, so it is derived from the colors:
    // red, blue, red opens with the loop on, black to white with it off.
    SetColorLoop(list.first().color == list.last().color);
    ShowPeg();
}

// Replaces the whole list, so the order and number of pegs are the control's. The flag goes on to
// Setup: true after a new shape, type or typed time, false after changes of color, position or
// direction.
void CGradientEffectWnd::ApplyPegs(bool restart) {
    effect.pegs.clear();
    for (const GradientPeg &peg : pegs->Pegs()) {
        effect.pegs.push_back({ColorOf(peg), peg.pos, peg.fade});
    }
    effect.Setup(restart);
}

void CGradientEffectWnd::ShowPeg() {
    ShowTime();
    // Without a selected peg the picker and the fade button keep what they show.
    if (pegs->Selected() >= 0) {
        const GradientPeg &peg = pegs->Pegs()[pegs->Selected()];
        picker->SetColor(ColorOf(peg));
        ShowFade(peg.fade);
    }
}

/// The field shows what it would change: the time of an inner peg, or else the length.
void CGradientEffectWnd::ShowTime() {
    const int peg = pegs->Selected();
    // Positions are fractions of the duration: a peg at 0.25 of 8000 ms shows 2000. The first peg
    // and an empty selection, which is below 0, both show the length.
    time->SetTime(peg > 0 ? qRound(pegs->Pegs()[peg].pos * pegs->Duration()) : effect.length);
}

void CGradientEffectWnd::ShowFade(bool on) {
    fadeButton->SetSkinPixmap(on ? Icon32::FadeOn : Icon32::FadeOff);
}

// The methods here switch the loop through this one, so that the icon can't differ from the
// control.
void CGradientEffectWnd::SetColorLoop(bool on) {
    pegs->SetColorLoop(on);
    loopButton->SetSkinPixmap(on ? Icon32::ColorLoopOn : Icon32::ColorLoopOff);
}

void CGradientEffectWnd::OnTimeChanged(int ms) {
    // When the control doesn't take the time for a peg, it is meant as the length of the whole
    // gradient. The length is read back from the control, and ShowTime then replaces the typed
    // value with what really holds.
    if (!pegs->SetPegTime(pegs->Selected(), ms)) {
        pegs->SetDuration(ms);
        effect.length = pegs->Duration();
    }
    ShowTime();
    ApplyPegs(true);
}

void CGradientEffectWnd::RemovePeg() {
    // When the control refuses to remove the peg, the user is asked whether the whole gradient
    // should go. If he declines, the pegs stay as they are. After a reset the loop icon and the
    // peg's fields have to be set anew; the button's wrapper then applies the pegs.
    if (!pegs->RemovePeg(pegs->Selected()) && AskToRemove(this, Translate(Text::Gradient))) {
        pegs->ResetPegs();
        SetColorLoop(false);
        ShowPeg();
    }
}
