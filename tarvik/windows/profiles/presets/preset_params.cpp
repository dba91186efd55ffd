/*
 * Edits the parameter range and the movement of one preset, through panels that write straight
 * into it. SetPreset hands over the preset; the virtual Load then brings the subclass's widgets in
 * line with it and ends in ShowRange with the scale that fits. The static AppliesTo functions tell
 * whether a panel suits a preset. The widgets' callbacks use the preset without a check, so it
 * must be set before the user can reach them.
 */
#include "tarvik/windows/profiles/presets/preset_params.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>

#include "common/profiles/profile_preset.h"
#include "common/widgets/form.h"

namespace {

constexpr int kWidth = 190, kLineHeight = 17;
// Rows of the grid. The base class leaves the middle one to its subclasses.
enum Line { kMaxLine, kMiddleLine, kMinLine };

}  // namespace

CPresetParamsWnd::CPresetParamsWnd(QWidget *parent)
    : QWidget(parent),
      grid(new QGridLayout(this)),
      maxLabel(Form::Label(Text::Max)),
      minLabel(Form::Label(Text::Min)),
      maxField(new CParameterField([this](int value) { preset->paramMax = value; }, this)),
      minField(new CParameterField([this](int value) { preset->paramMin = value; }, this)) {
    setFixedWidth(kWidth);
    maxField->setFixedHeight(kLineHeight);
    minField->setFixedHeight(kLineHeight);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setHorizontalSpacing(2);
    grid->setVerticalSpacing(1);
    grid->setColumnStretch(1, 1);
    // Keeps the height of the middle row when its widgets are hidden, so the minimum doesn't move
    // up for presets without a target.
    grid->setRowMinimumHeight(kMiddleLine, kLineHeight);
    grid->addWidget(maxLabel, kMaxLine, 0);
    grid->addWidget(maxField, kMaxLine, 1);
    grid->addWidget(minLabel, kMinLine, 0);
    grid->addWidget(minField, kMinLine, 1);
}

void CPresetParamsWnd::SetPreset(CProfilePreset *shown) {
    preset = shown;
    // Null is only stored, since Load reads through the pointer.
    if (preset) {
        Load();
    }
}

void CPresetParamsWnd::ShowRange(const ParameterScale &scale) {
    maxLabel->setText(scale.Name() + " :");
    minLabel->setText(scale.Name() + " :");
    maxField->ShowValue(scale, preset->paramMax);
    minField->ShowValue(scale, preset->paramMin);
}

// --- With a target

bool C3DParamsWnd::AppliesTo(const CProfilePreset &preset) {
    return ParameterScale::OfPreset(preset.type).kind != ParameterScale::None;
}

C3DParamsWnd::C3DParamsWnd(const CProfile &profile, QWidget *parent)
    : CPresetParamsWnd(parent),
      targetLabel(Form::Label(Text::Target)),
      targets(new CTargetList(
          profile, {}, [this](int index) { preset->targetIndex = index; }, this)) {
    targets->setFixedHeight(kLineHeight);
    grid->addWidget(targetLabel, kMiddleLine, 0);
    grid->addWidget(targets, kMiddleLine, 1);
}

void C3DParamsWnd::Load() {
    // A preset can have a range without a target; then just the middle row is hidden.
    const bool hasTarget = GetPresetFields(preset->type) & PresetFields::Target;
    targetLabel->setVisible(hasTarget);
    targets->setVisible(hasTarget);
    targets->ShowTarget(preset->targetIndex);
    ShowRange(ParameterScale::OfPreset(preset->type));
}

// --- Gobos and prisms

bool CGoboParamsWnd::AppliesTo(const CProfilePreset &preset) {
    return GetPresetFields(preset.type) & PresetFields::Function;
}

CGoboParamsWnd::CGoboParamsWnd(const CProfile &, QWidget *parent) : CPresetParamsWnd(parent) {
    // Makes the handlers for three boxes that share one field: checking stores the box's kind,
    // unchecking goes back to Still. So at most one of them is on.
    const auto function = [this](int kind) {
        return [this, kind](bool on) { preset->function = on ? kind : CProfilePreset::Still; };
    };
    indexBox = NewBox("Index", function(CProfilePreset::Indexed));
    rotaryBox = NewBox("Rotary", function(CProfilePreset::Rotary));
    shakeBox = NewBox("Shake", function(CProfilePreset::Shaking));
    // The directions have no off state: unchecking CW stores 1, and the Load that follows checks
    // CCW.
    clockwiseBox = NewBox("CW", [this](bool on) { preset->effectRotation = on ? 0 : 1; });
    counterBox = NewBox("CCW", [this](bool on) { preset->effectRotation = on ? 1 : 0; });
    grid->addWidget(indexBox, kMaxLine, 2);
    grid->addWidget(rotaryBox, kMiddleLine, 2);
    grid->addWidget(shakeBox, kMinLine, 2);
    grid->addWidget(clockwiseBox, kMiddleLine, 0);
    grid->addWidget(counterBox, kMiddleLine, 1);
}

QCheckBox *CGoboParamsWnd::NewBox(const char *text, const std::function<void(bool)> &store) {
    QCheckBox *box = Form::CheckBox(text);
    box->setFixedHeight(kLineHeight);
    // setChecked doesn't emit clicked, so the Load in here can't set the handler off again. The
    // store is captured by copy because the argument may end with the call.
    connect(box, &QCheckBox::clicked, this, [this, store](bool on) {
        store(on);
        Load();
        parentWidget()->update();  // its picture tells the movement
    });
    return box;
}

void CGoboParamsWnd::Load() {
    indexBox->setChecked(preset->function == CProfilePreset::Indexed);
    rotaryBox->setChecked(preset->function == CProfilePreset::Rotary);
    shakeBox->setChecked(preset->function == CProfilePreset::Shaking);
    shakeBox->setEnabled(preset->type == PresetType::Gobo);
    const bool turns = indexBox->isChecked() || rotaryBox->isChecked();
    clockwiseBox->setEnabled(turns);
    counterBox->setEnabled(turns);
    // Without a turning function both are unchecked, but effectRotation keeps its value, so the
    // old direction is back once Index or Rotary is checked.
    clockwiseBox->setChecked(turns && preset->effectRotation == 0);
    counterBox->setChecked(turns && preset->effectRotation != 0);
    // The scale depends on the function, so a click that changes it needs a new Load.
    ShowRange(ParameterScale::OfGobo(preset->function));
}
