#include "tarvik/windows/effects/effects_wnd.h"

#include <QApplication>
#include <QScrollArea>

#include "common/effects/play_speed.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/duration_edit.h"
#include "common/widgets/wait_cursor.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/edit_effect_wnd.h"
#include "tarvik/windows/effects/editors/color_effect_wnd.h"
#include "tarvik/windows/effects/editors/editor_kinds.h"
#include "tarvik/windows/effects/effect_buttons.h"
#include "tarvik/windows/effects/effect_tool_bar.h"
#include "tarvik/windows/fixtures_window.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/editors/dmx_output_button.h"
#include "tarvik/windows/pages/editors/editor_stack.h"

namespace {

constexpr QSize kLeastSize(360, 100);

using ColorTargets = std::vector<std::pair<QString, int>>;

/// Where the colours of an effect can go on such fixtures, with the value of CColorEffect::channel.
ColorTargets TargetsOf(const CFixtureProfileData *profile) {
    static const QStringList models{"RGB", "CMY", "HSV"};
    if (!profile) {
        return {{models.first(), CColorEffect::ColorHeads}};
    }
    const ProfileTables &tables = profile->tables;
    ColorTargets targets;
    if (!tables.heads.empty()) {
        targets.emplace_back(models.value(int(tables.colorModel)), CColorEffect::ColorHeads);
    }
    if (!tables.dimmers.empty()) {
        targets.emplace_back(Translate(Text::Dimmer), CColorEffect::Dimmers);
    }
    if (!tables.colorDimmers.empty()) {
        targets.emplace_back(Translate(Text::ColorDimmer), CColorEffect::ColorDimmers);
    }
    for (size_t i = 0; i < tables.others.size(); ++i) {
        const CProfileChannel &channel = *tables.others[i].channel;
        if (!channel.IsDimmer() && !channel.IsColorDimmer()) {
            targets.emplace_back(channel.name, int(i));
        }
    }
    return targets;
}

}  // namespace

CEffectsWnd::CEffectsWnd(CScene &scene, EffectType type, bool existing)
    : CPageEditor(PagesMode::Effects),
      scene(scene),
      effectScene(scene.IsEffectScene() ? static_cast<CEffectScene *>(&scene) : nullptr),
      type(type),
      existing(existing),
      speed(GetShow()->playback.IsScenePlaying(&scene) ? GetShow()->live.SpeedOf(scene.speed) : kNormalPlaySpeed),
      toolBar(new CEffectToolBar(this)),
      area(new QScrollArea(this)),
      buttons(new CEffectButtons(effectScene, this)) {
    setWindowTitle(scene.name);
    if (effectScene) {
        SetTabs(CEditEffectWnd::Tabs(true), CEditEffectWnd::kEffectTab);
    }
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setFocusPolicy(Qt::NoFocus);
    toolBar->copyLive->setEnabled(effectScene);
    toolBar->loopLength->setVisible(!effectScene);
    toolBar->channels->hide();
    // On a small screen the editor scrolls rather than squeeze the second row of tools.
    toolBar->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    QBoxLayout *column = NewEffectColumn({toolBar, area, buttons}, 0);
    column->setStretchFactor(area, 1);
    setLayout(column);
    Connect();
}

void CEffectsWnd::Connect() {
    connect(buttons, &CEffectButtons::accepted, this, &CEffectsWnd::Accept);
    connect(buttons, &CEffectButtons::cancelled, this, &CEffectsWnd::Cancel);
    connect(toolBar, &CEffectToolBar::chosen, this, &CEffectsWnd::UseTool);
    connect(toolBar->copyLive, &QToolButton::clicked, this, &CEffectsWnd::CopyLive);
    connect(toolBar->loopLength, &CDurationEdit::timeChanged, this, &CEffectsWnd::SetLoopLength);
    Form::OnChosen(toolBar->channels, this, [this](int index) { ChooseChannel(index); });
    connect(toolBar->assignIds, &QToolButton::clicked, this, [] {
        if (CFixturesWindow *fixtures = GetMainWnd().Windows().fixtures) {
            fixtures->AssignIDs();
        }
    });
}

QSize CEffectsWnd::minimumSizeHint() const {
    return kLeastSize;
}

CMatrix *CEffectsWnd::SelectedMatrix() {
    const CGroup &group = *GetShow()->Content().currentGroup;
    return group.selectedMatrices.size() == 1 && group.IsMatrixSelection() ? group.selectedMatrices.first() : nullptr;
}

/// An effect that needs a matrix takes the first one when none is selected.
CMatrix *CEffectsWnd::MatrixToFill() {
    CMatrix *selected = SelectedMatrix();
    return selected ? selected : GetShow()->Content().currentGroup->matrices.value(0);
}

CColorEffectWnd *CEffectsWnd::ColorEditor() const {
    return editor && editor->Effect().IsColorEffect() ? static_cast<CColorEffectWnd *>(editor) : nullptr;
}

// --- Beginning

void CEffectsWnd::Opened() {
    CShow &show = *GetShow();
    show.effectMarks.effectEditing = true;
    toolBar->dmxOutput->Refresh();
    if (effectScene) {
        openingProfileLevels = effectScene->profileLevels;
        openingDmxLevels = effectScene->dmxLevels;
        effectScene->levelsModified = false;
        show.edit.LoadEffectSceneLevels();
    } else {
        show.effectSteps.BeginBackdrop(scene);
    }
    bool isNew = true;
    std::unique_ptr<CEffect> effect = TakeEffectToEdit(isNew);
    if (CFixturesWindow *fixtures = GetMainWnd().Windows().fixtures; fixtures && effect && !isNew && !effectScene) {
        fixtures->SelectGroup(*effect);
    }
    CMatrix *matrix = effect && effect->IsMatrixEffect() ? MatrixToFill() : SelectedMatrix();
    if (effect && (matrix || !effect->IsMatrixEffect())) {
        OpenEditor(std::move(effect), isNew);
    }
    UpdateSelection(matrix);
    FollowRunningEffect();
}

std::unique_ptr<CEffect> CEffectsWnd::TakeEffectToEdit(bool &isNew) {
    std::unique_ptr<CEffect> waiting = GetShow()->effectRuntime.TakeEffect();  // while the parameters were shown
    const CEffect *own = effectScene ? effectScene->FirstEffect() : nullptr;
    if (!effectScene && scene.currentStep) {
        own = scene.currentStep->effect;
    }
    isNew = false;
    if (effectScene && waiting && waiting->Type() == type) {
        return waiting;
    }
    if (existing && own && own->Type() == type) {
        return CloneEffect(own);
    }
    isNew = true;
    return existing && !effectScene ? nullptr : NewEffectToEdit(type, MatrixToFill());
}

void CEffectsWnd::OpenEditor(std::unique_ptr<CEffect> effect, bool isNew) {
    toolBar->loopLength->SetTime(std::max(effect->loopLength, 0));
    editor = NewEditorOfEffect(std::move(effect), isNew).release();  // the scroll area is its parent
    area->setWidget(editor);
    connect(editor, &CEffectWnd::effectLenChanged, this, &CEffectsWnd::ShowLength);
    connect(editor, &CEffectWnd::toolsChanged, this, &CEffectsWnd::ShowTools);
    connect(editor, &CEffectWnd::channelsChanged, this, &CEffectsWnd::MarkChannels);
    ShowLength(editor->Effect().length);
    toolBar->channels->setVisible(ColorEditor());
    if (CPresetsWindow *presets = GetMainWnd().Windows().presets) {
        presets->SetColorEditor(ColorEditor());
    }
}

void CEffectsWnd::FollowRunningEffect() {
    const CEffectPlayback &playback = GetShow()->effectPlayback;
    const int step = editor && effectScene ? playback.GetRunningEffectStep(*effectScene) : -1;
    if (step >= 0) {
        const CEffectScene *instance = playback.FindPlayingEffectScene(*effectScene);
        editor->SetPosition(step, instance ? instance->timeInStep : 0);
    }
}

// --- End

void CEffectsWnd::CloseEditor() {
    if (CPresetsWindow *presets = GetMainWnd().Windows().presets) {
        presets->SetColorEditor(nullptr);
    }
    delete std::exchange(editor, nullptr);
}

void CEffectsWnd::Closed() {
    isLeaving = true;
    CloseEditor();
    GetShow()->effectSteps.EndBackdrop();
    GetShow()->layers.ClearSceneEditLevels();
    GetMainWnd().Editing().RefreshPresetControls();
}

void CEffectsWnd::Leave(bool accepted) {
    effectScene ? Editors().CloseAll() : Editors().Close(accepted);
}

/// The steps of a scene hold levels of certain fixtures; an effect scene takes those that are selected at its start.
bool CEffectsWnd::HasFixtures() {
    if (effectScene || !editor || editor->Effect().HasEnabledFixture()) {
        return true;
    }
    ShowInformation(this, Translate(Text::Warning), Translate(Text::SelectFixturesForEffect));
    return false;
}

bool CEffectsWnd::HasFile(const CEffect &effect, QWidget *parent) {
    if (effect.LacksFile()) {
        ShowInformation(parent, Translate(Text::Warning), Translate(Text::SelectFileFirst));
    }
    return !effect.LacksFile();
}

void CEffectsWnd::Accept(CEffectSteps::Refresh refresh) {
    // The desk plays on while a long effect becomes steps, and hears of keys.
    if (isLeaving || !HasFixtures() || (editor && !HasFile(editor->Effect(), this))) {
        return;
    }
    isLeaving = true;
    if (editor) {
        const CWaitCursor waiting;
        editor->Finish();
        const CEffect &effect = editor->Effect();
        StoreLastEffect(effect);
        if (scene.name.isEmpty() || scene.name.startsWith(QLatin1String("Effect"))) {
            scene.name = effect.Name();
        }
        const int frame = editor->GetFrame(), offset = editor->GetOffset();
        CloseEditor();
        GetShow()->effectSteps.ApplyEffectToScene(&scene, existing, refresh, frame, offset);
    }
    Leave(true);
}

bool CEffectsWnd::Keep() {
    Accept(CEffectSteps::Refresh::None);
    return isLeaving;
}

bool CEffectsWnd::IsChanged() const {
    return !isLeaving && ((effectScene && effectScene->levelsModified) || (editor && editor->Effect().modified));
}

void CEffectsWnd::Cancel() {
    if (!isLeaving && copy.MayClose()) {
        Drop();
    }
}

void CEffectsWnd::Drop() {
    if (editor) {
        StoreLastEffect(editor->Effect());
    }
    if (effectScene) {
        effectScene->profileLevels = openingProfileLevels;
        effectScene->dmxLevels = openingDmxLevels;
        effectScene->levelsModified = false;
    }
    CloseEditor();
    CEffectWorker::Discard(GetShow()->effectRuntime);
    GetShow()->effectRuntime.Clear(true);
    Leave(false);
}

/// The effect waits in the runtime meanwhile.
void CEffectsWnd::TabChosen(int tab) {
    if (tab == CEditEffectWnd::kEffectTab || isLeaving) {
        return;
    }
    if (editor) {
        editor->Finish();
    }
    Editors().Close(false);
}

bool CEffectsWnd::KeyPressed(int key, bool ctrl) {
    // A remote control can send keys while a dialog of the editor waits.
    if (key != Qt::Key_Escape || ctrl || QApplication::activeModalWidget()) {
        return false;
    }
    Cancel();
    return true;
}

// --- What it shows

void CEffectsWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::Selection)) {
        UpdateSelection(SelectedMatrix());
    }
}

void CEffectsWnd::UpdateSelection(CMatrix *matrix) {
    UpdateButtons();
    if (!editor) {
        return;
    }
    FillChannelList();
    editor->SetTarget(matrix);
    MarkChannels();
    ShowTools();
    ArrangeEditor();
}

void CEffectsWnd::UpdateButtons() {
    if (effectScene) {
        const bool hasSelection = !GetShow()->selection.Fixtures().isEmpty();
        buttons->EnableApplying(hasSelection, existing && GetShow()->playback.IsScenePlaying(&scene));
        toolBar->assignIds->setEnabled(hasSelection);
    }
}

void CEffectsWnd::FillChannelList() {
    if (!ColorEditor()) {
        return;
    }
    int &channel = static_cast<CColorEffect &>(editor->Effect()).channel;
    const CFixtureProfileData *profile = GetShow()->Content().selectionInfo.profiles.value(0);
    QComboBox &list = *toolBar->channels;
    list.clear();
    for (const auto &[name, target] : TargetsOf(profile)) {
        list.addItem(name, target);
    }
    const int own = list.findData(channel);
    if (existing && (!effectScene || effectScene->FirstEffect()->Type() == type)) {
        list.setCurrentIndex(own);  // it may be for others than the first of the selection
        return;
    }
    list.setCurrentIndex(std::max(own, 0));
    if (profile) {  // without fixtures nothing speaks against the effect's own choice
        channel = list.currentData().toInt();
    }
}

void CEffectsWnd::MarkChannels() {
    CEffectMarks &marks = GetShow()->effectMarks;
    GetMainWnd().Editing().RefreshPresetControls();
    marks.ClearFilters();
    marks.effectEditing = true;
    marks.ShowBackdrop();
    if (!existing) {
        GetShow()->effectSteps.KeepFrameOfLamps(scene);
    }
    editor->MarkChannels();
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues | View::EditMarks);
}

void CEffectsWnd::ShowTools() {
    EffectTools tools = editor->Tools();
    if (editor->Effect().IsMatrixEffect()) {
        tools.push_back(
            {EffectTool::ApplyToSelection, static_cast<CMatrixColorEffect &>(editor->Effect()).appliesToSelection});
    }
    toolBar->ShowTools(tools);
}

void CEffectsWnd::ShowLength(int ms) {
    toolBar->time->SetTime(ms);
    if (editor->Effect().loopLength <= 0) {
        toolBar->loopLength->SetTime(ms);
    }
}

void CEffectsWnd::resizeEvent(QResizeEvent *) {
    ArrangeEditor();
}

void CEffectsWnd::ArrangeEditor() {
    if (editor) {
        editor->ArrangeFor(width());
    }
}

void CEffectsWnd::Tick(int elapsedMs) {
    toolBar->dmxOutput->Tick(elapsedMs);
    UpdateButtons();  // triggers start and stop the scene
    if (!editor) {
        return;
    }
    const qint64 hundredths = spareHundredths + ScaleFinely(elapsedMs, speed);
    spareHundredths = int(hundredths % 100);
    if (const int position = editor->Tick(int(hundredths / 100)); position >= 0) {
        toolBar->time->SetTime(position);
    }
}

// --- The tools

void CEffectsWnd::UseTool(EffectTool tool) {
    if (!editor) {
        return;
    }
    if (tool != EffectTool::ApplyToSelection) {
        editor->UseTool(tool);
        ShowTools();
        return;
    }
    auto &effect = static_cast<CMatrixColorEffect &>(editor->Effect());
    effect.appliesToSelection = !effect.appliesToSelection;
    effect.modified = true;
    UpdateSelection(SelectedMatrix());
}

void CEffectsWnd::ChooseChannel(int index) {
    auto &effect = static_cast<CColorEffect &>(editor->Effect());
    const int channel = toolBar->channels->itemData(index).toInt();
    if (std::exchange(effect.channel, channel) == channel) {
        return;
    }
    effect.modified = true;
    if (effectScene) {
        effectScene->profileLevels.clear();
    }
    GetShow()->layers.ClearSceneEditLevels();
    editor->SetTarget(SelectedMatrix());  // a fixture may have more dimmers than heads
    MarkChannels();
}

void CEffectsWnd::SetLoopLength(int ms) {
    // The editor also reports a time that was only looked at.
    if (!editor || ms == (editor->Effect().loopLength > 0 ? editor->Effect().loopLength : editor->Effect().length)) {
        return;
    }
    CEffect &effect = editor->Effect();
    effect.loopLength = ms;
    effect.modified = true;
    if (ms > 0 && ms < effect.length) {
        editor->LimitLength(ms);
    }
}

void CEffectsWnd::CopyLive() {
    CShow &show = *GetShow();
    for (const CFixture *fixture : qAsConst(show.Content().currentGroup->fixtures)) {
        for (int offset = 0; offset < fixture->ChannelCount(); ++offset) {
            const auto universe = size_t(fixture->Universe()), address = size_t(fixture->Address() + offset);
            if (show.Content().IsChannel(int(universe), int(address)) && show.layers.liveMarks[universe][address]) {
                effectScene->SetProfileLevel(*fixture->profile, offset, show.layers.liveLevels[universe][address]);
            }
        }
    }
    show.edit.LoadEffectSceneLevels();
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues | View::EditMarks);
}
