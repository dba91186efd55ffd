/*
 * Lets the user shape a pan/tilt path and watch it run. The path widget edits effect.shape in
 * place, and each positionChanged of its grid leads to OnPathChanged, which recalculates the start
 * and the samples. SetPlaying starts and stops the player together with the preview of the grid.
 * While it plays, Tick advances the player, writes levels if the option allows it and moves the
 * cursor of the grid. Nothing plays until Load has brought fixtures.
 */
#include "grelmo/windows/effects/steps/pan_tilt_effect_wnd.h"

#include <QActionGroup>
#include <QToolBar>

#include "common/widgets/editors/pan_tilt_grid.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/effects/steps/pan_tilt_wnd.h"

namespace {

constexpr int kLengthWidth = 400;

struct ModeRow {
    CPanTiltGrid::Mode mode;
    Icon32 icon;
    Text text;
};

constexpr ModeRow kModes[] = {{CPanTiltGrid::Default, Icon32::Pointer, Text::Default},
                              {CPanTiltGrid::Start, Icon32::StartPoint, Text::SelectStartingPoint},
                              {CPanTiltGrid::Move, Icon32::Move, Text::Move},
                              {CPanTiltGrid::Add, Icon32::AddPoint, Text::Add},
                              {CPanTiltGrid::Remove, Icon32::RemovePoint, Text::Remove}};

}  // namespace

CPanTiltEffectWnd::CPanTiltEffectWnd(std::unique_ptr<CPresetEffect> preset, bool autoPlay, QWidget *parent)
    : CPresetEditor(std::move(preset), parent),
      autoPlay(autoPlay),
      path(new CPanTiltWnd(effect.shape, effect.start, this)) {
    using namespace Editor;
    // Has to precede CreateSliders, which takes the initial value of its precision slider from the
    // grid.
    path->Grid().SetPrecision(GetOptions()->ptPrecision);
    connect(&path->Grid(), &CPanTiltGrid::positionChanged, this, &CPanTiltEffectWnd::OnPathChanged);
    QWidget *length = NewLengthEdit();
    length->setFixedWidth(kLengthWidth);
    setLayout(Column(
        {Row({length, kStretch, CreateToolBar()}), {Row({kStretch, CreateSliders(), kStretch, path, kStretch}), 1}},
        kGap, kAboveButtons));
}

QToolBar *CPanTiltEffectWnd::CreateToolBar() {
    QToolBar *bar = Editor::ToolBar();
    playAction = Editor::AddAction(*bar, Icon32::Play, Text::Play, [this] { SetPlaying(!player.IsPlaying()); });
    directionAction = Editor::AddAction(*bar, {}, Text::SwitchDirection, [this] {
        effect.backwards = !effect.backwards;
        // The samples depend on the direction, and Runtime() promises samples that match the
        // effect.
        runtime.Generate();
        ShowDirection();
    });
    // The action was added without an icon, so this gives it the one for the stored direction. It
    // needs directionAction to be set already.
    ShowDirection();
    // A QActionGroup is exclusive by default: checking one mode unchecks the one before.
    auto *modes = new QActionGroup(bar);
    for (const ModeRow &row : kModes) {
        QAction *action = Editor::AddAction(*bar, row.icon, row.text, [this, row] { path->Grid().SetMode(row.mode); });
        action->setCheckable(true);
        action->setChecked(row.mode == CPanTiltGrid::Default);
        modes->addAction(action);
    }
    return bar;
}

QLayout *CPanTiltEffectWnd::CreateSliders() {
    CPanTiltGrid &grid = path->Grid();
    return Editor::Row({
        Editor::Slider(Text::Phasing, Icon24::Phasing, {0, 100}, effect.phi, [this](int phi) { effect.phi = phi; }),
        Editor::Slider(Text::Steps, Icon24::Steps, {1, 10}, effect.shape.pointsPerControl,
                       [this, &grid](int points) {
                           effect.shape.pointsPerControl = points;
                           grid.Refresh();
                       }),
        Editor::Slider(Text::Precision, Icon24::Precision, {1, 10}, grid.Precision(),
                       [&grid](int precision) {
                           // Precision belongs to the options, not to the effect, so the next
                           // editor starts with it as well.
                           GetOptions()->ptPrecision = precision;
                           grid.SetPrecision(precision);
                       }),
    });
}

void CPanTiltEffectWnd::ShowDirection() {
    directionAction->setIcon(CSkinManager::Picture(effect.backwards ? Icon32::Backwards : Icon32::Forwards));
}

// StartIndex counts control points, but effect.start counts points of the finished path. Control
// point 3 with 5 points per control gives 3 * 5 = 15, so a new number of points per control also
// moves the start.
void CPanTiltEffectWnd::OnPathChanged() {
    // Also outside the start mode: the start is a control point, wherever that now lies on the path.
    effect.start = path->Grid().StartIndex() * effect.shape.pointsPerControl;
    runtime.Generate();
}

void CPanTiltEffectWnd::Load(const PresetFixtures &fixtures, const QVector<int> &) {
    SetFixtures(fixtures);
    const auto &moved = runtime.Fixtures();
    // One fixture that pairs 16-bit channels is enough to show the fine sliders; without fixtures
    // they are hidden.
    path->ShowFineControls(
        std::any_of(moved.begin(), moved.end(), [](const auto &fixture) { return fixture.profile->pairs16Bit; }));
    // Load runs again when the step editor restarts. Clearing the flag here keeps that from
    // starting a movement the user has stopped. It is used up even if there were no fixtures to
    // play.
    if (std::exchange(autoPlay, false)) {
        SetPlaying(true);
    }
}

// A request to play without fixtures ends in the branch that stops. The icon therefore follows the
// state of the player and not the request.
void CPanTiltEffectWnd::SetPlaying(bool on) {
    if (on && !runtime.Fixtures().empty()) {
        player.Start(true);
        path->Grid().StartPreview();
    } else {
        player.Stop();
        path->Grid().StopPreview();
    }
    playAction->setIcon(CSkinManager::Picture(player.IsPlaying() ? Icon32::Stop : Icon32::Play));
}

void CPanTiltEffectWnd::Tick(int elapsedMs) {
    // Besides skipping idle ticks, this keeps the division below from having zero points.
    const int points = runtime.SampleCount();
    if (!player.IsPlaying() || points == 0) {
        return;
    }
    // The second argument is the time of one step in milliseconds: 5000 ms over 40 points gives
    // 125. Both values can change during play, so they are passed on each tick.
    player.SetSteps(points, double(effect.length) / points);
    player.Tick(elapsedMs);
    // The option only holds back the output; the cursor on the grid moves either way.
    if (GetOptions()->previewOutput) {
        runtime.Show(player.Step(), player.Fraction(), GetProject()->universes);
    }
    const QPoint position = runtime.GetPositionBetween(0, player.Step(), player.Fraction());
    path->Grid().MoveCursor(position.x(), position.y());
}
