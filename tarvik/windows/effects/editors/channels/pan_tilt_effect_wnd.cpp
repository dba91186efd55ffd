/*
 * Edits a pan/tilt effect in place: the controls write straight into `effect` and end in Changed,
 * which marks it modified, works out its length and has the frames computed again. The shape takes
 * a longer way. The grid works on effect.shape itself, its news arrives as posChanged, and
 * TakeShape compares the result with `knownShape` to tell a real change from a mere selection. The
 * preview belongs to the inner pan/tilt window, whose player is started, stopped, positioned and
 * ticked from here. Frames exist only after SetTarget has bound the fixtures, so playing starts
 * there at the earliest.
 */
#include "tarvik/windows/effects/editors/channels/pan_tilt_effect_wnd.h"

#include "common/widgets/editors/pan_tilt_grid.h"
#include "common/widgets/editors/point_count_dlg.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/editors/channels/pan_tilt_wnd.h"
#include "tarvik/windows/levels_window.h"
#include "tarvik/windows/presets/pan_tilt/offset_preset.h"

namespace {

// The shortest step replaces a duration of zero or less. The largest offset bounds the pan and
// tilt faders in both directions.
constexpr int kShortestStepMs = 40, kLargestOffset = 64;
constexpr int kShapeButton = 32, kShapeIcon = 24;

/// By the type of the shape.
constexpr Icon24 kShapeIcons[] = {Icon24::RandomShape, Icon24::LinesShape,        Icon24::CircleShape,
                                  Icon24::StarShape,   Icon24::CrossShape,        Icon24::FlowerShape,
                                  Icon24::VortexShape, Icon24::UprightEightShape, Icon24::LyingEightShape};

// Read in both directions: Tools looks up which button belongs to the grid's mode, UseTool which
// mode belongs to the button.
constexpr std::pair<EffectTool, CPanTiltGrid::Mode> kModeTools[] = {{EffectTool::DefaultMode, CPanTiltGrid::Default},
                                                                    {EffectTool::StartMode, CPanTiltGrid::Start},
                                                                    {EffectTool::MoveMode, CPanTiltGrid::Move},
                                                                    {EffectTool::AddMode, CPanTiltGrid::Add},
                                                                    {EffectTool::RemoveMode, CPanTiltGrid::Remove}};

QString NameOf(const PanTiltShapeChoice &choice) {
    return choice.text ? Translate(*choice.text) : GetPanTiltShapeName(choice.type);
}

}  // namespace

// The edited effect must really be a CPanTiltEffect, as the cast is unchecked. `effect` refers to
// the object that the base class holds, and `panTilt` is built from it, so the order of the
// members matters. `panTilt` also has to exist before the parameters box, which asks its grid for
// the precision.
CPanTiltEffectWnd::CPanTiltEffectWnd(std::unique_ptr<CEffect> edited, bool playsAtOnce)
    : CEffectWnd(std::move(edited)),
      effect(static_cast<CPanTiltEffect &>(Effect())),
      panTilt(new CPanTiltWnd(runtime, effect, this)),
      knownShape(effect.shape),
      playsAtOnce(playsAtOnce) {
    QBoxLayout *shape = NewEffectColumn({NewShapeButtons(), panTilt, nullptr});
    shape->setAlignment(panTilt, Qt::AlignHCenter);
    QBoxLayout *settings =
        NewEffectColumn({NewDurationBox(), NewEffectPane(NewEffectRow({NewParametersBox(), NewOffsetBox()}, 0))}, 0);
    settings->setStretch(1, 1);
    SetPanes(NewEffectBox(Text::PanTilt, shape), NewEffectPane(settings));
    connect(panTilt, &CPanTiltWnd::posChanged, this, &CPanTiltEffectWnd::TakeShape);
    ShowLength();
}

QWidget *CPanTiltEffectWnd::NewShapeButtons() {
    QBoxLayout *row = NewEffectRow({}, 0);
    for (const PanTiltShapeChoice &choice : PanTiltShapeChoices()) {
        // The type serves as index into kShapeIcons, so a new type of shape needs its icon at the
        // matching place. Both lambdas copy the choice because they outlive the loop.
        auto *button = new CSkinButton(
            kShapeIcons[choice.type], [choice] { return NameOf(choice); }, kShapeButton, kShapeIcon);
        connect(button, &QToolButton::clicked, this, [this, choice] { ChooseShape(choice); });
        row->addWidget(button);
    }
    return NewEffectPane(row);
}

QWidget *CPanTiltEffectWnd::NewDurationBox() {
    auto *duration = new CSMsTimeEdit(this);
    duration->SetTime(effect.pointTime);
    connect(duration, &CDurationEdit::timeChanged, this, [this, duration](int ms) {
        // Setting the corrected time below may report a change once more, and this ends that
        // round. An entry of 0 becomes 40, and a second call with 40 finds nothing to do.
        if (ms == effect.pointTime) {
            return;
        }
        effect.pointTime = ms > 0 ? ms : kShortestStepMs;
        duration->SetTime(effect.pointTime);
        Changed();
    });
    return NewEffectBox(Text::StepDuration, NewEffectRow({nullptr, duration, nullptr}));
}

// The start value is set before the connection is made, so building a fader never runs `change`.
// The object name is taken from the caption once and stays.
CProSliderCtrl *CPanTiltEffectWnd::NewFader(const Form::CCaption &caption, std::pair<int, int> range, int value,
                                            const std::function<void(int)> &change) {
    auto *fader = new CProSliderCtrl({}, {}, this);
    fader->setObjectName(caption());
    Form::Follow(fader, [fader, caption] { fader->Slider().SetCaption(caption()); });
    fader->Slider().SetRange(range.first, range.second);
    fader->Slider().SetValue(value, false);
    connect(fader, &CProSliderCtrl::valueChanged, this, change);
    return fader;
}

QWidget *CPanTiltEffectWnd::NewParametersBox() {
    QWidget *phasing = NewFader(Text::Phasing, {0, 100}, effect.phase, [this](int percent) {
        effect.phase = percent;
        Changed();
    });
    // Changed is not called here: a new path is noticed in TakeShape, which runs once the grid
    // reports its position.
    QWidget *steps = NewFader(Text::Steps, {1, 10}, effect.shape.pointsPerControl, [this](int points) {
        effect.shape.pointsPerControl = points;
        panTilt->Grid().Refresh();
    });
    // The precision is an option of the program and not part of the effect, so the effect is not
    // marked as modified.
    QWidget *precision = NewFader(Text::Precision, {1, 10}, panTilt->Grid().Precision(), [this](int value) {
        GetOptions()->ptPrecision = value;
        panTilt->Grid().SetPrecision(value);
    });
    return NewEffectBox(Text::Parameters, NewEffectRow({phasing, steps, precision}));
}

QWidget *CPanTiltEffectWnd::NewOffsetBox() {
    // The value passed in is ignored, since TakeOffsets reads all three faders whichever of them
    // moved.
    const auto take = [this](int) { TakeOffsets(); };
    panOffset = NewFader("dX", {-kLargestOffset, kLargestOffset}, effect.panOffset, take);
    tiltOffset = NewFader("dY", {-kLargestOffset, kLargestOffset}, effect.tiltOffset, take);
    // The range stays at 0 until SetTarget knows how many heads there are.
    reference = NewFader("Ref", {0, 0}, 0, take);

    auto *presets = new CPTOffsetPreset(this);
    connect(presets, &COffsetPreset::picked, this, [this](int slot) {
        const Fan fan = COffsetPreset::Get(slot);
        // All three faders are set before the effect reads them. Taking them one by one would mix
        // the preset with the old offsets.
        panOffset->Slider().SetValue(fan.pan, false);
        tiltOffset->Slider().SetValue(fan.tilt, false);
        reference->Slider().SetValue(fan.reference, false);
        TakeOffsets();
    });
    connect(presets, &COffsetPreset::saveRequested, this, [this](int slot) {
        COffsetPreset::Save(slot, {effect.panOffset, effect.tiltOffset, effect.offsetReference});
    });
    return NewEffectBox(Text::Offset, NewEffectRow({panOffset, tiltOffset, reference, presets}));
}

// --- The fixtures

void CPanTiltEffectWnd::SetTarget(CMatrix *) {
    // The matrix plays no part. Binding and computing come first, because the number of cells read
    // below depends on the fixtures.
    Bind(nullptr);
    Recompute();
    panTilt->ShowFineControls(GetShow()->Content().selectionInfo.anyFinePanTilt);
    const int heads = int(effect.cells.size());
    // The reference is an index of a head: with 4 heads the fader runs from 0 to 3, and a stored 5
    // falls back to 0. Without heads the effect keeps its stored reference.
    if (heads > 0 && effect.offsetReference >= heads) {
        effect.offsetReference = 0;
    }
    reference->Slider().SetRange(0, std::max(heads - 1, 0));
    reference->Slider().SetValue(effect.offsetReference, false);
    // The flag is used up by the first binding, even if that one has no fixtures to play, so later
    // selections don't start the preview again.
    if (std::exchange(playsAtOnce, false)) {
        TogglePlay();
    }
}

void CPanTiltEffectWnd::MarkChannels() {
    CEffectMarks &marks = GetShow()->effectMarks;
    marks.drivesPanTilt = true;
    marks.MarkPanTiltEffectChannels();
    ShowEffectChannels({EffectChannels::Positions});
    panTilt->ApplyFan();
}

// --- The user's changes

void CPanTiltEffectWnd::ChooseShape(const PanTiltShapeChoice &choice) {
    const CModalGuard guard;
    CNbPTPointsDlg dialog(NameOf(choice), choice.points, this);
    if (dialog.exec() == QDialog::Accepted) {
        effect.shape.type = choice.type;
        // The number from the dialog is fitted to the type before the grid builds the path from
        // it. Cancelling leaves the effect untouched.
        effect.shape.controlCount = AdjustPointCount(choice.type, dialog.Number());
        panTilt->Grid().RebuildShape();
    }
}

void CPanTiltEffectWnd::TakeShape() {
    const PanTiltShape &shape = effect.shape;
    const bool isReshaped = shape.type != knownShape.type || shape.path != knownShape.path;
    // The start counts points of the path, not control points: control point 3 with 5 points per
    // control gives 15. Raising the steps to 10 moves the same start to 30, which is why a
    // reshaped path also sets it anew.
    const int start = panTilt->Grid().StartIndex() * shape.pointsPerControl;
    // Selecting a point changes the effect only in start mode, and only if it is another start
    // than before.
    if (!isReshaped && (panTilt->Grid().GetMode() != CPanTiltGrid::Start || start == effect.start)) {
        return;
    }
    knownShape = shape;
    // A start beyond the end of the path, as after a change to fewer points, goes back to the
    // first one.
    effect.start = start < shape.path.size() ? start : 0;
    Changed();
}

void CPanTiltEffectWnd::TakeOffsets() {
    effect.panOffset = panOffset->Slider().Value();
    effect.tiltOffset = tiltOffset->Slider().Value();
    effect.offsetReference = reference->Slider().Value();
    // ApplyFan reads the offsets from the effect, so they have to be stored first.
    panTilt->ApplyFan();
    Changed();
}

void CPanTiltEffectWnd::Changed() {
    effect.modified = true;
    ShowLength();
    Recompute();
}

void CPanTiltEffectWnd::Computed(CEffectRuntime &computed) {
    // The length from ShowLength is put back afterwards, so it holds whatever taking over the
    // computed frames does to it.
    const int length = effect.length;
    if (!runtime.TakeComputed(computed)) {
        DropFrames();  // no fixtures
    }
    effect.length = length;
}

void CPanTiltEffectWnd::ShowLength() {
    // The product is formed in 64 bits and then limited: 50 points of 40 ms give 2000 ms, while
    // 1000 points of 3000000 ms would overflow an int and end at INT_MAX. An empty path gives 0.
    effect.length = int(qBound<qint64>(0, qint64(effect.pointTime) * effect.shape.path.size(), INT_MAX));
    emit effectLenChanged(effect.length);
}

// --- Tools and preview

EffectTools CPanTiltEffectWnd::Tools() const {
    EffectTools tools{
        {EffectTool::Play, false, true, panTilt->Player().IsPlaying() ? Icon24::Stop : Icon24::Play},
        {EffectTool::SwitchDirection, false, true, effect.backwards ? Icon32::Backwards : Icon32::Forwards}};
    for (const auto &[tool, mode] : kModeTools) {
        tools.push_back({tool, mode == panTilt->Grid().GetMode()});
    }
    return tools;
}

void CPanTiltEffectWnd::UseTool(EffectTool tool) {
    if (tool == EffectTool::Play) {
        TogglePlay();
    } else if (tool == EffectTool::SwitchDirection) {
        effect.backwards = !effect.backwards;
        Changed();
    }
    for (const auto &[modeTool, mode] : kModeTools) {
        if (modeTool == tool) {
            panTilt->Grid().SetMode(mode);
            // The faders are brought up to date with the point that is selected in the new mode.
            panTilt->ShowPosition();
        }
    }
}

void CPanTiltEffectWnd::TogglePlay() {
    // Stopping works at any time, but starting needs fixtures.
    if (panTilt->Player().IsPlaying()) {
        panTilt->StopPreview();
    } else if (!effect.fixtures.empty()) {
        panTilt->StartPreview();
    }
}

void CPanTiltEffectWnd::SetPosition(int frame, int offset) {
    panTilt->Player().SetStep(frame, offset);
}

int CPanTiltEffectWnd::GetFrame() const {
    return panTilt->Player().Step();
}

int CPanTiltEffectWnd::GetOffset() const {
    return int(panTilt->Player().Elapsed());
}

int CPanTiltEffectWnd::Tick(int elapsedMs) {
    if (panTilt->Player().IsPlaying()) {
        panTilt->PreviewTick(elapsedMs);
    }
    return -1;
}
