/*
 * Runs the editing of one scene, with its steps, undo entries, masks, settings and playback.
 * EditScene() makes a history and Leave() drops it; in between it stands for an open session, and
 * handlers that can be called outside one test it. Commands from the tool bar and the keys meet in
 * Run(), change the scene and mostly end in StepsChanged(), which fills the table and adds an undo
 * entry. While the scene plays, its steps are locked. Tick() follows starts and stops from
 * elsewhere, and PlayOn() restores the playback before the scene is left.
 */
#include "tarvik/windows/scenes/edit_scene_wnd.h"

#include <QApplication>
#include <QLabel>
#include <QScrollArea>
#include <QSplitter>

#include "common/triggers/trigger_match.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/program/editing_keys.h"
#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/time_pair_dlg.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/levels_window.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/masks/masks_wnd.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/editors/button_editors.h"
#include "tarvik/windows/pages/editors/dmx_output_button.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/scenes/effects_list.h"
#include "tarvik/windows/scenes/record_dmx_dlg.h"
#include "tarvik/windows/scenes/scene_properties.h"
#include "tarvik/windows/scenes/steps_table.h"
#include "tarvik/windows/scenes/undo_table.h"

namespace {

constexpr QSize kLeastSize(360, 180);
constexpr int kLeastWidthSideBySide = 860;  // in a narrower pane the settings stand below the steps
constexpr int kStepsShare = 400, kUndoShare = 120;
constexpr int kMargin = 4, kButtonsHeight = 50, kSettingsWidth = 420;

// Kinds of undo entries beside those of the level windows, which are positive.
constexpr int kTimeCellKind = -1, kCopyLiveKind = -2;

constexpr std::pair<EditingKey, SceneCommand> kKeys[] = {
    {EditingKey::Remove, SceneCommand::Remove}, {EditingKey::Copy, SceneCommand::Copy},
    {EditingKey::Paste, SceneCommand::Paste},   {EditingKey::Cut, SceneCommand::Cut},
    {EditingKey::Redo, SceneCommand::Redo},     {EditingKey::Undo, SceneCommand::Undo}};

// Acts on the level windows of the whole desk, not of this editor, so Leave() has to switch them
// on again.
void SetLevelsEditable(bool on) {
    for (CLevelsWindow *window : GetMainWnd().Windows().LevelsWindows()) {
        window->SetEditable(on);
    }
}

}  // namespace

// NewStepsView() puts the tool bar, the tables and the splitter into layouts, so they must be
// initialised before the steps view.
CEditSceneWnd::CEditSceneWnd(CPage &page, CScene &scene)
    : CPageEditor(PagesMode::SceneEditor),
      page(page),
      scene(&scene),
      toolBar(new CSceneToolBar(this)),
      playingNote(new QLabel(this)),
      steps(new CStepsTable(this)),
      effects(new CEffectsList(this)),
      undoTable(new CUndoTable(this)),
      propertiesArea(new QScrollArea(this)),
      splitter(new QSplitter(this)),
      stepsView(NewStepsView()),
      masks(new CMasksWnd(this)) {
    SetTabs({{Text::Edit, Icon16::Edit}, {Text::Masks, Icon16::Mask}}, kStepsTab);
    setFocusProxy(steps);
    masks->hide();
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(stepsView);
    column->addWidget(masks);
    Connect();
    qApp->installEventFilter(this);  // the levels are set in other windows
}

CEditSceneWnd::~CEditSceneWnd() {
    steps->disconnect(this);  // it outlives the members, and a cell may still be open
}

QWidget *CEditSceneWnd::NewStepsView() {
    auto *left = new QWidget(splitter);
    auto *tables = new QGridLayout(left);
    tables->setContentsMargins(0, 0, 0, 0);
    tables->setSpacing(0);
    tables->addWidget(steps, 0, 0);
    tables->addWidget(undoTable, 0, 1);
    tables->addWidget(effects, 1, 0, 1, 2);
    // The steps and the undo entries share the width as 400 to 120: of 1040 pixels they get 800
    // and 240. The effects run below both.
    tables->setColumnStretch(0, kStepsShare);
    tables->setColumnStretch(1, kUndoShare);

    // On a low screen the settings scroll, and Ok and Cancel stay in sight.
    propertiesArea->setFrameShape(QFrame::NoFrame);
    propertiesArea->setWidgetResizable(true);
    auto *right = new QWidget(splitter);
    auto *side = new QVBoxLayout(right);
    side->setContentsMargins(0, 0, 0, kMargin);
    side->addWidget(propertiesArea, 1);
    side->addWidget(new CCustomButtonBox);

    splitter->setChildrenCollapsible(false);
    // When the window grows, the steps get the extra room and the settings keep their size.
    splitter->setStretchFactor(0, 1);
    Form::Follow(splitter, [this] { splitter->setHandleWidth(CSkinManager::SplitterHandle()); });

    auto *view = new QWidget(this);
    auto *column = new QVBoxLayout(view);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(toolBar);
    column->addWidget(playingNote);
    column->addWidget(splitter, 1);
    playingNote->setMargin(kMargin);
    playingNote->setWordWrap(true);
    playingNote->hide();
    Form::Follow(playingNote, [this] { playingNote->setText(Translate(Text::StopMakesEditable)); });
    return view;
}

QSize CEditSceneWnd::minimumSizeHint() const {
    return kLeastSize;
}

void CEditSceneWnd::resizeEvent(QResizeEvent *) {
    ArrangePanes();
}

/// The settings get the room that they need, unless the user has moved the handle in the same arrangement.
void CEditSceneWnd::ArrangePanes() {
    const Qt::Orientation orientation = width() < kLeastWidthSideBySide ? Qt::Vertical : Qt::Horizontal;
    // restoreState() also brings back the stored orientation, so it has to run before the
    // comparison. It fails when nothing usable is stored, and then the sizes are worked out below.
    const bool isMoved =
        splitter->restoreState(GetOptions()->sceneEditorState) && splitter->orientation() == orientation;
    if (isMoved || !properties) {
        return;
    }
    splitter->setOrientation(orientation);
    const QSize needed = properties->sizeHint() + QSize(0, kButtonsHeight);
    const bool isVertical = orientation == Qt::Vertical;
    const int whole = isVertical ? height() - toolBar->sizeHint().height() : width();
    // At most half goes to the settings. Side by side in 1000 pixels, a hint of 380 is raised to
    // 420, which leaves 580 for the steps. One below the other in 470 pixels, a need of 300 is cut
    // to 235.
    const int settings = std::min(isVertical ? needed.height() : std::max(needed.width(), kSettingsWidth), whole / 2);
    splitter->setSizes({whole - settings, settings});
}

void CEditSceneWnd::Connect() {
    // The signal comes from a handle that is dragged, not from setSizes(), so the computed sizes
    // are not stored as the user's choice.
    connect(splitter, &QSplitter::splitterMoved, [this] { GetOptions()->sceneEditorState = splitter->saveState(); });
    // Looks for the button boxes among the child widgets, so Connect() has to run after the views
    // have been built and put into the layout.
    for (const CCustomButtonBox *box : findChildren<CCustomButtonBox *>()) {
        connect(box->okButton, &QPushButton::clicked, this, [this] { Close(true); });
        connect(box->cancelButton, &QPushButton::clicked, this, [this] { Close(false); });
    }
    connect(toolBar, &CSceneToolBar::chosen, this, &CEditSceneWnd::Run);
    connect(toolBar->dmxOutput, &CDmxOutputButton::refreshed, this, [this](bool isOn) { steps->SetWarning(!isOn); });
    connect(undoTable, &CUndoTable::chosen, this, &CEditSceneWnd::Restore);
    connect(effects, &CEffectsList::chosen, this, [this](EffectType type) { OpenEffect(type, false); });
    connect(steps, &CStepsTable::stepsSelected, this, &CEditSceneWnd::OnSelStepChanged);
    // Select all has no scene command and doesn't pass through Run(), so it makes the same tests
    // itself.
    EditingCommands keys{{EditingKey::SelectAll, [this] {
                              if (stepsView->isVisible() && !playing) {
                                  steps->selectAll();
                              }
                          }}};
    for (const auto &[key, command] : kKeys) {
        // The command is copied under its own name, because a structured binding can't be captured
        // directly.
        keys.emplace_back(key, [this, command = command] { Run(command); });
    }
    OfferEditingKeys(*this, keys, EditingPane::Editor);
    connect(masks, &CMasksWnd::masksChosen, this,
            [this] { PushUndo(CSceneHistory::kSingleChange, Translate(Text::Masks)); });
    connect(steps, &CStepsTable::editWanted, this, &CEditSceneWnd::EditEffect);
    // Every change in a time cell is pushed with the same kind, and the series ends when the cell
    // is closed.
    connect(steps, &CStepsTable::timeEdited, this, [this] {
        UpdateDuration();
        PushUndo(kTimeCellKind, Translate(Text::TimedSteps));
    });
    connect(steps, &CStepsTable::timeEditEnded, this, [this] {
        // Leave() drops the history before it empties the table, so a cell that closes then finds
        // none.
        if (history) {
            history->EndSeries();
        }
    });
    connect(steps, &CStepsTable::menuWanted, this, [this](const QPoint &point) {
        if (scene->currentStep && scene->currentStep->effect) {
            QMenu *menu = NewPopupMenu(this);
            menu->addAction(CSkinManager::Picture(Icon16::Edit), Translate(Text::Edit), this, [this] { EditEffect(); });
            PopUpBeside(*menu, point);
        }
    });
}

// --- Commands and keys

void CEditSceneWnd::Run(SceneCommand command) {
    // Playing and going to the scene beside it remain possible while the scene plays. All other
    // commands are held back then, copying and undo among them.
    const bool changesSteps =
        command != SceneCommand::Play && command != SceneCommand::Previous && command != SceneCommand::Next;
    if (!history || !stepsView->isVisible() || (changesSteps && playing)) {
        return;
    }
    switch (command) {
        case SceneCommand::Add:
            return AddStep();
        case SceneCommand::Remove:
            return DelSteps();
        case SceneCommand::Cut:
            return CutSteps();
        case SceneCommand::Copy:
            return CopySteps();
        case SceneCommand::Paste:
            return PasteSteps();
        case SceneCommand::Time:
            return TimeSteps();
        case SceneCommand::Undo:
            // No test is needed here: at the first entry this asks for -1, which Restore()
            // ignores, as it does a number past the end.
            return Restore(history->Position() - 1);
        case SceneCommand::Redo:
            return Restore(history->Position() + 1);
        case SceneCommand::Play:
            return Play();
        case SceneCommand::Record:
            return Record();
        case SceneCommand::CopyLive:
            return CopyLive();
        case SceneCommand::ShowSteps:
            return EffectToSteps();
        case SceneCommand::Previous:
            return EditNeighbour(-1);
        case SceneCommand::Next:
            return EditNeighbour(1);
        case SceneCommand::Count:
            return;
    }
}

// The result tells whether the key was used. Ctrl+M counts as used even if Run() refuses it, and
// while the scene plays no key is taken.
bool CEditSceneWnd::KeyPressed(int key, bool ctrl) {
    if (playing) {
        return false;
    }
    if (ctrl) {
        if (key == Qt::Key_M) {
            Run(SceneCommand::Add);
        }
        return key == Qt::Key_M;
    }
    if (key == Qt::Key_Return || key == Qt::Key_Escape) {
        Close(key == Qt::Key_Return);
        return true;
    }
    return false;
}

void CEditSceneWnd::TabChosen(int tab) {
    const bool showsSteps = tab == kStepsTab;
    stepsView->setVisible(showsSteps);
    masks->setVisible(!showsSteps);
    SetMode(showsSteps ? PagesMode::SceneEditor : PagesMode::Masks);
    // Masks can be edited while the scene plays, its steps can't. SetPlaying() keeps to the same
    // rule.
    SetLevelsEditable(!showsSteps || !playing);
    if (showsSteps) {
        steps->setFocus();
        // Gives the level windows the selected step again, unless the scene is playing.
        OnSelStepChanged();
        GetShow()->edit.RefreshChannelStates();
    } else {
        masks->ShowCurrentMask();
    }
}

// --- Beginning and end

void CEditSceneWnd::EditScene(CScene &next) {
    // Also serves to go on to another scene in the same window, so the history, the masks and the
    // settings of the one before are all replaced.
    scene = &next;
    GetShow()->layers.ClearSceneEditLevels();
    BeginEditing(next);
    // Without this the new history would be built while the old one still exists.
    history.reset();
    history = std::make_unique<CSceneHistory>(next);
    undoTable->ShowHistory(*history);
    masks->SetScene(next);
    properties = new CSceneProperties(page, next);
    // The scroll area owns the widget and deletes the settings of the scene before. The panes are
    // arranged afterwards, since their sizes depend on the hint of the new one.
    propertiesArea->setWidget(properties);
    ArrangePanes();
    connect(properties, &CSceneProperties::loopsChanged, this, &CEditSceneWnd::UpdateDuration);
    toolBar->dmxOutput->Refresh();

    FollowShow();  // the current step of a playing one isn't the table's to choose
    RefreshSteps(0);
    // Comes after the table has been filled, as the row of a playing step is looked up there.
    SetPlaying(playing);
    GetShow()->edit.RefreshChannelStates();
}

bool CEditSceneWnd::IsChanged() const {
    return history && (history->IsChanged() || properties->IsChanged());
}

/// Cancel goes back to here.
void CEditSceneWnd::KeepEdits() {
    properties->Store();
    history->Keep();
}

bool CEditSceneWnd::Keep() {
    if (Editors().Front() != this) {
        Editors().Close(false);  // an effect that was only looked at
    }
    Close(true);
    return !history;
}

void CEditSceneWnd::Drop() {
    if (Editors().Front() != this) {
        Editors().Close(false);  // an effect that was only looked at
    }
    Revert();
    Leave(false);
}

// Returns whether the scene may be left. Yes has to store just the settings, because the steps
// were edited in the scene itself; No takes both back; Cancel changes nothing and stays.
bool CEditSceneWnd::Cancel() {
    if (!IsChanged()) {
        return true;
    }
    const auto answer = AskToSave(this, GetBranding().displayName, NameThings({}, {scene->name}));
    if (answer == QMessageBox::Yes) {
        properties->Store();
    } else if (answer == QMessageBox::No) {
        Revert();
    }
    return answer != QMessageBox::Cancel;
}

void CEditSceneWnd::Revert() {
    properties->Revert();
    // The settings are kept apart from the history, so they are reverted even when no step was
    // changed.
    if (!history->IsChanged()) {
        return;
    }
    // The table lets go of the steps before the history puts the old ones back.
    steps->ShowSteps(nullptr, -1);
    history->RestoreOpening();
    GetDesk().state.showChanges.Add();  // what was edited may be in the file already
    // A scene that is still on the page starts over with the restored steps, and a video effect is
    // started again at the scene's speed.
    if (page.FindEntry(scene)) {
        scene->Rewind();
        if (CMatrixVideoEffect *video = scene->Video()) {
            page.StartVideoEffect(*video, scene->speed);
        }
    }
}

void CEditSceneWnd::Close(bool accepted) {
    // Without a session there is nothing to store or ask, so a second call does nothing.
    if (!history) {
        return;
    }
    if (accepted) {
        properties->Store();
    } else if (!Cancel()) {
        return;
    }
    // Passes on which button was pressed, not whether edits were kept: Cancel answered with Yes
    // stores them and still leaves with false.
    Leave(accepted);
}

void CEditSceneWnd::Leave(bool accepted) {
    // The history goes first, so that the selection change from emptying the table is ignored.
    // PlayOn() still needs the scene, and the stack closes the editor last, when nothing more is
    // to be done here.
    history.reset();
    steps->ShowSteps(nullptr, -1);
    PlayOn();
    SetLevelsEditable(true);
    Editors().Close(accepted);
}

void CEditSceneWnd::EditNeighbour(int direction) {
    CScene &next = *page.SceneBeside(*scene, direction, false);
    // The question about changes comes last, so the user isn't asked when there is no other scene
    // or it can't be edited. PlayOn() must run before EditScene() replaces the scene.
    if (&next != scene && CanEditScene(next, this) && Cancel()) {
        PlayOn();
        EditScene(next);
    }
}

// --- What it shows

void CEditSceneWnd::RefreshSteps(int row) {
    steps->ShowSteps(scene, row);
    UpdateDuration();
}

void CEditSceneWnd::OnSelStepChanged() {
    // In a playing scene the current step comes from the playback, and storing the table's
    // selection would override it.
    if (playing || !history) {
        return;
    }
    steps->StoreSelection();
    GetShow()->edit.UpdateEditLevels(true);
    // What is changed in the next step becomes an undo entry of its own.
    history->EndSeries();
    UpdateButtons();
}

void CEditSceneWnd::UpdateDuration() {
    // Computed before the total is read. UpdateButtons() reads the history, so this needs an open
    // session.
    scene->ComputeDuration();
    toolBar->time->SetTime(scene->TotalLength());
    UpdateButtons();
}

void CEditSceneWnd::UpdateButtons() {
    const CStepRenderer *step = scene->currentStep;
    const std::pair<SceneCommand, bool> states[] = {{SceneCommand::Add, true},
                                                    {SceneCommand::Remove, step},
                                                    {SceneCommand::Time, step},
                                                    {SceneCommand::Cut, step},
                                                    {SceneCommand::Copy, step},
                                                    {SceneCommand::CopyLive, step},
                                                    {SceneCommand::Paste, GetShow()->Content().copiedSteps != nullptr},
                                                    {SceneCommand::Record, GetDesk().state.dmxInputAvailable},
                                                    {SceneCommand::ShowSteps, step && step->effect},
                                                    {SceneCommand::Undo, history->Position() > 0},
                                                    {SceneCommand::Redo, history->Position() < history->Count() - 1}};
    for (const auto &[command, isPossible] : states) {
        toolBar->Enable(command, isPossible && !playing);
    }
    // Stays enabled during playback, because the same button stops the scene.
    toolBar->Enable(SceneCommand::Play, playing || scene->HasContent());
}

void CEditSceneWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::Selection) && history) {
        // Levels set for another selection of fixtures don't join the entry before.
        history->EndSeries();
        effects->UpdateEffectItems();
    }
    if (views.testFlag(View::MaskRow)) {
        masks->MarkRowChanged();
    }
}

/// Steps whose effect lost fixtures are plain ones now, and after other changes there is nothing left to undo.
void CEditSceneWnd::PatchChanged() {
    if (isVisible()) {
        undoTable->ShowHistory(*history);
        // The current row is negative when none is selected, and then the first one is shown.
        RefreshSteps(std::max(steps->CurrentRow(), 0));
    }
}

// --- The steps

void CEditSceneWnd::StepsChanged(int row, Text label) {
    if (scene->steps.IsEmpty()) {
        GetShow()->layers.ClearSceneEditLevels();  // else what was set by hand would go dark, and the next step take it
    }
    RefreshSteps(row);
    GetShow()->edit.RefreshChannelStates();
    PushUndo(CSceneHistory::kSingleChange, Translate(label));
}

// True means that the user has been told and the caller must stop. The scene is left as it is.
bool CEditSceneWnd::RefusesForVideo(Text message) {
    const bool hasVideo = scene->Video();
    if (hasVideo) {
        ShowInformation(this, Translate(Text::Warning), Translate(message));
    }
    return hasVideo;
}

int CEditSceneWnd::RowForNewSteps() const {
    // Without a current row the last one counts. An empty table gives -1, which is why callers
    // raise the row to 0 before showing it.
    return steps->CurrentRow() < 0 ? steps->RowCount() - 1 : steps->CurrentRow();
}

void CEditSceneWnd::AddStep() {
    if (RefusesForVideo(Text::NoStepsWithVideo)) {
        return;
    }
    const CLevelsWindow *cursors = GetMainWnd().Windows().cursors;
    const int row = steps->CurrentRow();
    scene->AddStep(row, !cursors || !cursors->IsShown(), scene->currentStep);
    // Shows the row below the current one: after row 2 that is 3, and without a current row, -1 +
    // 1 = 0.
    StepsChanged(row + 1, Text::NewStep);
}

void CEditSceneWnd::DelSteps() {
    scene->DeleteSelectedSteps();
    StepsChanged(0, Text::DeletedSteps);
}

void CEditSceneWnd::CutSteps() {
    CopySelectedSteps(*scene);
    scene->DeleteSelectedSteps();
    StepsChanged(0, Text::CutSteps);
}

void CEditSceneWnd::CopySteps() {
    CopySelectedSteps(*scene);
    // The scene is unchanged, so no undo entry is made, but pasting may have become possible.
    UpdateButtons();
}

void CEditSceneWnd::PasteSteps() {
    if (!RefusesForVideo(Text::NoStepsWithVideo)) {
        const int row = RowForNewSteps();
        PasteCopiedSteps(*scene, row);
        StepsChanged(std::max(row, 0), Text::PastedSteps);
    }
}

void CEditSceneWnd::TimeSteps() {
    const CStepRenderer *current = scene->currentStep;
    // The dialog begins with the times of the current step, and a step with an effect doesn't open
    // it. What is entered goes to all selected steps.
    if (!current || current->effect) {
        return;
    }
    // Static, so that the place is still known the next time the dialog is opened.
    static QRect place;
    CTimePairDlg dialog(Text::Time, {Text::FadeTime, current->fade}, {Text::HoldTime, current->wait}, this);
    if (!RunDialogAt(dialog, place)) {
        return;
    }
    for (CStepRenderer *step : qAsConst(scene->selectedSteps)) {
        SetStepTimes(*step, dialog.First(), dialog.Second());
    }
    StepsChanged(0, Text::TimedSteps);
}

void CEditSceneWnd::EffectToSteps() {
    // Each selected step is detached from its effect, so without a selection there is nothing to
    // do and no undo entry.
    if (!RefusesForVideo(Text::VideoIsNoStep) && !scene->selectedSteps.isEmpty()) {
        DetachSelectedSteps(*scene);
        StepsChanged(0, Text::NewSteps);
    }
}

void CEditSceneWnd::CopyLive() {
    if (scene->selectedSteps.isEmpty()) {
        return;
    }
    CopyLiveToSelectedSteps(*scene);
    // The rows stay the same, so the table isn't filled again; just the levels and channel states
    // are brought up to date.
    GetShow()->edit.UpdateEditLevels(true);
    GetShow()->edit.RefreshChannelStates();
    PushUndo(kCopyLiveKind, Translate(Text::CopyLive));
}

void CEditSceneWnd::Record() {
    if (RefusesForVideo(Text::NoStepsWithVideo)) {
        return;
    }
    static QRect place;
    CRecordDmxDlg dialog(this);
    const bool isAccepted = RunDialogAt(dialog, place);
    const CScene *recorded = GetShow()->Content().recordScene.get();
    // A cancelled dialog, or one that left no recorded scene, inserts nothing.
    if (isAccepted && recorded) {
        const int row = RowForNewSteps();
        InsertStepsOf(*recorded, *scene, row);
        StepsChanged(std::max(row, 0), Text::NewSteps);
    }
    GetDesk().state.showChanges.Add();
}

void CEditSceneWnd::EditEffect() {
    if (scene->currentStep && scene->currentStep->effect) {
        OpenEffect(scene->currentStep->effect->Type(), true);
    }
}

// With existing set, the editor opens the effect of the current step; the effects list passes
// false. If no editor is made for the type, the scene editor stays in front.
void CEditSceneWnd::OpenEffect(EffectType type, bool existing) {
    if (playing || !CEditorStack::MayEdit()) {
        return;
    }
    history->EndSeries();
    if (std::unique_ptr<CPageEditor> editor = NewEffectEditor(*scene, type, existing)) {
        Editors().Open(std::move(editor));
    }
}

void CEditSceneWnd::Uncovered(bool accepted) {
    const CStepRenderer *selected = scene->selectedSteps.isEmpty() ? nullptr : scene->selectedSteps.last();
    toolBar->dmxOutput->Refresh();
    // The scene may have been started or stopped while another editor lay on top. This is read
    // before the table is filled, because OnSelStepChanged() depends on it.
    playing = IsScenePlaying();
    // Goes back to the step that was selected last. Without one, or if it has no visible row, the
    // first row is taken.
    RefreshSteps(std::max(scene->GetVisibleIndex(selected), 0));
    SetPlaying(playing);
    if (accepted) {
        PushUndo(CSceneHistory::kSingleChange, Translate(Text::NewEffect));
    } else if (history->Push(UndoKind::Release, Translate(Text::ReleasedChannels))) {
        NewUndoEntry();  // the level windows can do that meanwhile
    }
}

void CEditSceneWnd::StepsEdited(int kind, const QString &name) {
    PushUndo(kind, name);
}

void CEditSceneWnd::PushUndo(int kind, const QString &label) {
    GetDesk().state.showChanges.Add();
    // Push() tells whether a new entry was made. If not, the undo table stays as it is, though the
    // show has been counted as changed.
    if (history->Push(kind, label)) {
        NewUndoEntry();
    }
}

void CEditSceneWnd::NewUndoEntry() {
    GetDesk().state.showChanges.Add();
    undoTable->ShowHistory(*history);
    UpdateButtons();
}

/// Each press of the mouse begins another deed. What is typed into a cell is one.
bool CEditSceneWnd::eventFilter(QObject *object, QEvent *event) {
    // Qt sends the second press of a double click as an event of its own, so both kinds begin a
    // movement.
    const bool isPress = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    if (isPress && history && !steps->IsEditing()) {
        history->BeginMovement();
    }
    // The filter just watches, and the base class decides what becomes of the event.
    return CPageEditor::eventFilter(object, event);
}

void CEditSceneWnd::FollowHand(int elapsedMs) {
    if (!history || steps->IsEditing()) {
        return;
    }
    // The release is found by asking for the buttons at each tick, so it is noticed in whichever
    // window it happens.
    if (QApplication::mouseButtons() == Qt::NoButton) {
        history->EndMovement();
    }
    history->Wait(elapsedMs);
}

void CEditSceneWnd::Restore(int entry) {
    if (playing || entry < 0 || entry >= history->Count() || entry == history->Position()) {
        return;
    }
    const int row = std::max(steps->CurrentRow(), 0);  // the next level is meant for the same step
    history->Restore(entry);
    // Levels set by hand belong to the state before, and would otherwise lie over the restored
    // steps.
    GetShow()->layers.ClearSceneEditLevels();
    undoTable->ShowHistory(*history);
    masks->SetScene(*scene);
    // The restored scene may be shorter: from row 7, with the last step in row 4, row 4 is
    // selected.
    RefreshSteps(std::min(row, scene->GetVisibleIndex(scene->steps.At(scene->steps.Count() - 1))));
    GetShow()->edit.RefreshChannelStates();
}

// --- Playing

bool CEditSceneWnd::IsScenePlaying() const {
    // A scene that is on its way out is still on the page but counts as stopped.
    return page.FindEntry(scene) && !page.IsEnding(*scene);
}

void CEditSceneWnd::FollowShow() {
    playing = IsScenePlaying();
    // Remembers the start for PlayOn(), where 0 means that there is nothing to bring back. Play()
    // doesn't come through here, so a stop for editing leaves the remembered start alone.
    showStart = playing ? page.FindEntry(scene)->start : 0;
}

void CEditSceneWnd::Play() {
    if (playing) {
        // Remembers that a trigger was held when the scene was stopped. If it has been let go by
        // the time the editor is left, PlayOn() doesn't start the scene again.
        wasHeld |= HasHolder(scene->triggers[CScene::StartTrigger]);
        page.StopScene(*scene, StopFlag::Disarm);
    } else {
        // Starts at the current step instead of at the beginning.
        page.StartScene(scene, {}, scene->steps.IndexOf(scene->currentStep));
    }
    SetPlaying(IsScenePlaying());
}

void CEditSceneWnd::SetPlaying(bool on) {
    // Must be set before OnSelStepChanged() is called below, which does nothing while this is
    // true.
    playing = on;
    for (QWidget *view : std::initializer_list<QWidget *>{steps, undoTable, effects}) {
        view->setDisabled(on);
    }
    toolBar->SetPlaying(on);
    playingNote->setVisible(on);
    SetLevelsEditable(!on || masks->isVisible());
    if (on) {
        FollowPlayingStep();
    } else {
        OnSelStepChanged();
    }
    // Puts the whole length back into the time display, which shows the running time during
    // playback, and sets the buttons for the new state.
    UpdateDuration();
}

/// While it is still the edited scene, so that it fades from the levels that are seen of it now.
void CEditSceneWnd::PlayOn() {
    const bool wasLetGo = wasHeld && !HasHolder(scene->triggers[CScene::StartTrigger]);
    if (showStart && !wasLetGo) {
        // A scene stopped for editing is started at its current step beside the others. Whether
        // started here or still running, its entry then gets back the start that was remembered.
        if (!IsScenePlaying()) {
            StartFlags flags = StartFlag::KeepOthers;
            flags.setFlag(StartFlag::ExternalControl, scene->externalControl);
            page.StartScene(scene, flags, scene->steps.IndexOf(scene->currentStep));
        }
        if (CPageScene *entry = page.FindEntry(scene)) {
            page.ReturnEntry(*entry, showStart);
        }
    }
    // Cleared even if nothing is played on, as the selection belongs to the editing.
    scene->selectedSteps.clear();
}

void CEditSceneWnd::SceneStarted(CPage &startedOn, CScene &started) {
    // If another scene that starts on this page would have released the edited one, it must not
    // come back when the editor is left. A scene with a custom fade doesn't count.
    const bool releases = &started != scene && !started.customFade && CPage::Releases(started, *scene);
    if (&startedOn == &page && releases) {
        showStart = 0;
    }
}

void CEditSceneWnd::FollowPlayingStep() {
    const int row = steps->RowOf(scene->currentStep);
    // A current step that has no row in the table leaves the shown row as it is.
    if (playing && row >= 0) {
        steps->ShowRow(row);
    }
}

void CEditSceneWnd::PlaybackChanged(const TickResult &result) {
    if (result.editStepChanged) {
        FollowPlayingStep();
    }
    if (result.scenesEnded && !playing) {
        GetShow()->edit.RefreshChannelStates();  // only now does it take levels again
    }
}

void CEditSceneWnd::Tick(int elapsedMs) {
    toolBar->dmxOutput->Tick(elapsedMs);
    FollowHand(elapsedMs);
    // Remote controls, beats and other scenes start and stop it too.
    if (playing != IsScenePlaying()) {
        // Unlike Play(), this takes over the start from the page, so a start or stop from outside
        // becomes the state to which PlayOn() returns.
        FollowShow();
        SetPlaying(playing);
    }
    if (playing) {
        toolBar->time->SetTime(scene->displayTime);
    }
}
