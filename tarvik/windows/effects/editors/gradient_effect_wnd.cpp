/*
 * Edits a gradient as a row of coloured pegs over a duration. The gradient control holds the pegs
 * while the user works; TakePegs copies them into the effect as a whole and has new frames
 * computed. The colour control follows the selected peg through ShowSelectedPeg and answers
 * through EffectColorChanged. Since each frame has a time of its own, Computed fetches these times
 * and Tick passes the right one to the player.
 */
#include "tarvik/windows/effects/editors/gradient_effect_wnd.h"

#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/entries/choice_list.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"
#include "tarvik/widgets/values/direction_ctrl.h"
#include "tarvik/windows/effects/controls/effect_layout.h"

namespace {

constexpr int kSettingsHeight = 80, kIntensityWidth = 80, kButtonSize = 24;
constexpr int kLeastGradientHeight = 100, kMostGradientHeight = 140, kLeastHintHeight = 30;

}  // namespace

CGradientEffectWnd::CGradientEffectWnd(std::unique_ptr<CEffect> edited)
    : CColorEffectWnd(std::move(edited)),
      effect(static_cast<CGradientEffect &>(Effect())),
      gradient(new CGradientCtrl(GetShow()->Content().selectionInfo.anyWhite, this)),
      duration(new CSMsTimeEdit(this)),
      direction(new CFullDirectionCtrl(effect.direction, this)) {
    QVector<GradientPeg> pegs;
    for (const CGradientEffect::Peg &peg : effect.pegs) {
        pegs.append({peg.color, peg.position});
    }
    gradient->SetPegs(pegs, std::max(effect.length, kShortestFrameMs));
    // The signals of the control are connected later, in NewGradientBox, so the constructor calls
    // ShowSelectedPeg itself. That has to wait until NewSettings has made the delete button.
    gradient->Select(0);
    SetPane(NewEffectColumn({NewSettings(), NewEffectPane(NewEffectRow({NewIntensityBox(), NewGradientBox()}, 0))}, 0));
    ShowSelectedPeg();
}

QWidget *CGradientEffectWnd::NewSettings() {
    duration->SetTime(effect.length);
    connect(duration, &CDurationEdit::timeChanged, this, &CGradientEffectWnd::SetLength);

    QComboBox *type = NewChoiceList(
        [] {
            return QStringList{Translate(Text::Static), Translate(Text::Dynamic)};
        },
        effect.gradientType != 0);
    // Index 0 is static, 1 is dynamic; a stored type other than 0 is shown as dynamic.
    connect(type, qOverload<int>(&QComboBox::currentIndexChanged), this, [this](int index) {
        effect.gradientType = index;
        Changed(true);
    });

    auto *remove = new CSkinButton(Icon32::Remove, Text::Remove, kButtonSize, kButtonSize);
    deleteButton = remove;
    connect(remove, &QToolButton::clicked, this, [this] {
        gradient->RemovePeg(gradient->Selected());
        // The old index could now mean the next peg, so nothing stays selected. ShowSelectedPeg
        // then disables the button and leaves the colour control as it was.
        gradient->Select(-1);
        ShowSelectedPeg();
        TakePegs();
    });

    QWidget *settings =
        NewEffectPane(NewEffectRow({NewEffectBox(Text::Duration, NewEffectRow({nullptr, duration, nullptr})),
                                    NewEffectBox(Text::Type, NewEffectRow({nullptr, type, remove, nullptr}))},
                                   0));
    settings->setFixedHeight(kSettingsHeight);
    return settings;
}

QWidget *CGradientEffectWnd::NewIntensityBox() {
    auto *intensity = new CProSliderCtrl({}, {}, this);
    intensity->Slider().SetRange(1, 100);
    intensity->Slider().SetValue(effect.intensity, false);
    // SetIntensity rescales the present frames where it can, so dragging the slider need not
    // compute new ones.
    connect(intensity, &CProSliderCtrl::valueChanged, this, &CGradientEffectWnd::SetIntensity);
    QWidget *box = NewEffectBox(Text::Intensity, NewEffectRow({intensity}));
    box->setMinimumWidth(kIntensityWidth);
    box->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);  // some languages have a longer word
    return box;
}

QWidget *CGradientEffectWnd::NewGradientBox() {
    gradient->setMinimumHeight(kLeastGradientHeight);
    gradient->setMaximumHeight(kMostGradientHeight);
    connect(gradient, &CGradientCtrl::pegChanged, this, [this] {
        ShowSelectedPeg();
        // Only another number of pegs is taken over here, such as 4 in the control against 3 in
        // the effect. With equal numbers just the display follows, and the effect isn't marked as
        // modified. Moved pegs keep their number and have their own signal below.
        if (size_t(gradient->Pegs().size()) != effect.pegs.size()) {
            TakePegs();
        }
    });
    connect(gradient, &CGradientCtrl::pegMoved, this, &CGradientEffectWnd::TakePegs);
    connect(direction, &CDirectionPad::valuePicked, this, [this](int way) {
        effect.direction = way;
        Changed();
    });

    auto *hint = new QLabel(this);
    hint->setAlignment(Qt::AlignCenter);
    hint->setFrameStyle(QFrame::StyledPanel | QFrame::Plain);
    hint->setWordWrap(true);
    hint->setMinimumHeight(kLeastHintHeight);
    Form::Follow(hint, [hint] { hint->setText(Translate(Text::GradientHint)); });

    QBoxLayout *column = NewEffectColumn({gradient, hint, direction, nullptr});
    column->setAlignment(direction, Qt::AlignHCenter);
    column->setStretchFactor(gradient, 1);
    return NewEffectBox(Text::Gradient, column);
}

// --- Playing

void CGradientEffectWnd::SetTarget(CMatrix *matrix) {
    // The direction is offered only while a matrix is selected.
    direction->setVisible(matrix);
    CColorEffectWnd::SetTarget(matrix);
}

void CGradientEffectWnd::Computed(CEffectRuntime &computed) {
    // The worker filled in the times on its copy of the effect, so they are fetched from there;
    // Tick needs them to match the new frames.
    effect.frameTimes = static_cast<const CGradientEffect &>(*computed.Effect()).frameTimes;
    CColorEffectWnd::Computed(computed);
}

int CGradientEffectWnd::Tick(int elapsedMs) {
    // Also keeps the remainder below from dividing by zero. With the output switched off the
    // gradient stands still.
    if (!GetOptions()->dmxEditOutput || runtime.FrameCount() == 0) {
        return -1;
    }
    // A frame's time is that of the fade into it.
    player.frameTime = effect.frameTimes.value((player.GetFrame() + 1) % runtime.FrameCount());
    return CColorEffectWnd::Tick(elapsedMs);
}

// --- The user's changes

void CGradientEffectWnd::ShowSelectedPeg() {
    const int peg = gradient->Selected();
    // The two end pegs can't be removed: of 3 pegs only number 1 can. With no selection the index
    // is -1 and the button is off as well.
    deleteButton->setEnabled(peg > 0 && peg < gradient->Pegs().size() - 1);
    if (peg >= 0) {
        ShowInColorControl(gradient->Pegs()[peg].color);
    }
}

// Replaces the version of the base class, which works on a chooser that this editor doesn't make.
void CGradientEffectWnd::ColorControlChanged(bool) {
    ShowSelectedPeg();
}

void CGradientEffectWnd::EffectColorChanged(const Rgbw &color) {
    // If the control refuses the colour, the effect stays unchanged and nothing is computed.
    if (gradient->SetPegColor(gradient->Selected(), color)) {
        TakePegs();
    }
}

void CGradientEffectWnd::TakePegs() {
    // Rebuilt from scratch, so added, removed, moved and recoloured pegs all take this one way, in
    // the order of the control.
    effect.pegs.clear();
    for (const GradientPeg &peg : gradient->Pegs()) {
        effect.pegs.push_back({peg.color, peg.pos});
    }
    Changed();
}

void CGradientEffectWnd::SetLength(int ms) {
    // Stops an echo: should setting the field below report the time again, it equals the length
    // stored just before.
    if (ms == effect.length) {
        return;
    }
    // A length of 25 ms becomes 40, and the field and the gradient control show the corrected
    // value.
    effect.length = std::max(ms, kShortestFrameMs);
    duration->SetTime(effect.length);
    gradient->SetDuration(effect.length);
    Changed(true);
    // Sent at once, without waiting for the new frames.
    emit effectLenChanged(effect.length);
}
