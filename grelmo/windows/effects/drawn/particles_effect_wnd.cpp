/*
 * Lays out the particle editor and links its controls to the working effect. Controls write
 * straight into the effect; the view's mouse signals set zoom and emitter, and a new type first
 * puts the flight settings back to their defaults. Data flows the other way in UpdateControls,
 * which copies the effect into the sliders and adapts the last two to the type. The parameter
 * table and the slider list share one order.
 */
#include "grelmo/windows/effects/drawn/particles_effect_wnd.h"

#include <QComboBox>
#include <QScrollArea>
#include <QTabWidget>

#include "common/widgets/pictures/file_grid.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/color_cells.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ThumbLook kSprites{{38, 38}, 6, 7, false};
constexpr int kSpacing = 10;
constexpr float kSpiralTurning = 50;

// One slider: its look, its range and the setting it writes, held as a pointer to member so that
// loops can read, write and reset it by its position in the table.
struct Parameter {
    Text caption;
    Icon24 icon;
    Editor::Range range;
    float ParticleSettings::*field;
};

/// The last two mean something else for each type.
constexpr Parameter kParameters[] = {
    {Text::Size, Icon24::Size, {1, 100}, &ParticleSettings::particleSize},
    {Text::Speed, Icon24::ParticleSpeed, {10, 100}, &ParticleSettings::particleSpeed},
    {Text::Duration, Icon24::Life, {1, 10}, &ParticleSettings::lifeTime},
    {Text::Gravity, Icon24::Gravity, {0, 100}, &ParticleSettings::gravity},
    {Text::Rotation, Icon24::Rotation, {-720, 720}, &ParticleSettings::particleRotation},
    {Text::Opening, Icon24::Opening, {0, 100}, &ParticleSettings::opening},
    {Text::Direction, Icon24::Direction, {0, 100}, &ParticleSettings::heading},
};

}  // namespace

CParticlesEffectWnd::CParticlesEffectWnd(const CEffect *source, QWidget *parent)
    : CViewEffectWnd(EffectType::Particles, source, parent) {
    using namespace Editor;
    auto *tabs = new QTabWidget(this);
    AddTab(*tabs, CreateColorsTab(), Text::Colors);
    AddTab(*tabs, CreateParametersTab(), Text::Parameters);
    setLayout(
        Row({CreateLeftColumn(), {Column({{Row({tabs}, 0, {0, kGap, kGap, 0}), 1}, CreateButtonBar()}, 0), 1}}, 0));

    connect(view, &CEffectView::zoomChanged, this, [this](float step) {
        // A step that would pass a limit stops at the limit.
        effect.zoom = std::clamp<float>(effect.zoom + step, CParticlesEffect::kLeastZoom, CParticlesEffect::kMostZoom);
    });
    connect(view, &CEffectView::posChanged, this,
            [this](const QPoint &point) { effect.SetEmitterFromView(point, view->size()); });
    // After the sliders, which show their first caption again in a new language.
    Form::Follow(this, [this] { UpdateControls(); });
    Restart();
}

QLayout *CParticlesEffectWnd::CreateLeftColumn() {
    // In the order of ParticleType
    QComboBox *types =
        Form::List({Translate(Text::Random), Translate(Text::Beam), Translate(Text::Spiral), Translate(Text::Fire)},
                   int(effect.particleType));
    // Connected after the list has been given the effect's own type, so opening the editor doesn't
    // reset its settings.
    connect(types, qOverload<int>(&QComboBox::currentIndexChanged), this, &CParticlesEffectWnd::OnTypeChanged);
    auto *sprites =
        new CFileGrid(QStringLiteral(":/Grelmo/Images/Common/Particles"), QStringLiteral("*.png"), kSprites);
    connect(sprites, &CFileGrid::selChanged, this, [this](const QString &file) { effect.spriteFile = file; });
    QScrollArea *area = Editor::Scrolled(sprites);
    area->setFixedWidth(view->width());
    return Editor::Column({types, view, {area, 1}}, Editor::kGap, Editor::kAllAround);
}

QWidget *CParticlesEffectWnd::CreateColorsTab() {
    auto *page = new QWidget(this);
    const ColorCells colors(
        PointersTo(effect.colors), effect.colorCount, false, [this](int) { effect.BuildColorRamp(); }, page);
    connect(colors.chooser, &CColorChooser::nbColorChanged, this, [this](int count) {
        // Stored before the ramp is built, so that the new count is in place by then.
        effect.colorCount = count;
        effect.BuildColorRamp();
    });
    page->setLayout(
        Editor::Column({{colors.chooser, 0, Qt::AlignHCenter}, {colors.picker, 1}}, kSpacing, QMargins() + kSpacing));
    return page;
}

QWidget *CParticlesEffectWnd::CreateParametersTab() {
    using namespace Editor;
    CVSliderCtrl *count = Slider(Text::Particles, Icon24::ParticleCount,
                                 {CParticlesEffect::kFewest, CParticlesEffect::kMost}, effect.count, [this](int value) {
                                     effect.count = value;
                                     // A new number of particles also rewinds the effect, which
                                     // the other sliders don't do.
                                     effect.Rewind();
                                 });
    QBoxLayout *row = Row({count}, kSpacing, QMargins() + kSpacing);
    for (const Parameter &parameter : kParameters) {
        // Sliders start at 0 and get the effect's values in UpdateControls, which finds them by
        // their place in this list.
        row->addWidget(
            sliders.emplace_back(Slider(parameter.caption, parameter.icon, parameter.range, 0,
                                        [this, &parameter](int value) { effect.*parameter.field = float(value); })));
    }
    auto *page = new QWidget(this);
    page->setLayout(row);
    return page;
}

// Settings tuned for one type don't carry over to the next. The table's fields, zoom and emitter
// go back to the defaults, while count, colours and sprite stay.
void CParticlesEffectWnd::OnTypeChanged(int type) {
    const ParticleSettings defaults;
    for (const Parameter &parameter : kParameters) {
        effect.*parameter.field = defaults.*parameter.field;
    }
    effect.zoom = defaults.zoom;
    effect.emitter = defaults.emitter;
    effect.particleType = ParticleType(type);
    if (effect.particleType == ParticleType::Spiral) {
        // Has to come after the defaults, which would overwrite it. For a spiral, UpdateControls
        // labels this field as a speed.
        effect.heading = kSpiralTurning;
    }
    UpdateControls();
}

void CParticlesEffectWnd::UpdateControls() {
    for (size_t i = 0; i < sliders.size(); ++i) {
        // The value is rounded to a whole number, so a stored 2.6 is shown as 3.
        sliders[i]->SetValue(qRound(effect.*kParameters[i].field), false);
    }
    // Counted from the end: with seven parameters these are 5 and 6, Opening and Direction.
    // Another entry after them in the table would break this.
    CVSliderCtrl &opening = *sliders[sliders.size() - 2], &heading = *sliders.back();
    const bool isSpiral = effect.particleType == ParticleType::Spiral;
    heading.SetText(Translate(isSpiral ? Text::Speed : Text::Direction));
    heading.SetSkinPicture(isSpiral ? Icon24::Speed : Icon24::Direction);
    opening.setEnabled(effect.particleType != ParticleType::Random);
    heading.setEnabled(effect.particleType != ParticleType::Random);
}
