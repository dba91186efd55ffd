/*
 * Runs the editor of a step list: the table chooses rows, the picker and the sliders change the
 * chosen steps, and the tool bar adds, removes, times, copies and plays them. What is chosen
 * begins in the table; OnSelStepChanged hands it to the effect, and from there the levels go out
 * and the picture is drawn. Once the list has changed, the table must be refreshed before a row is
 * chosen in it, which SelectStepRow does in that order. Presses anywhere in the application divide
 * the edits into deeds that can be undone.
 */
#include "grelmo/windows/effects/steps/steps_wnd.h"

#include <QAction>
#include <QApplication>
#include <QToolBar>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/editing_keys.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/windows/effects/parts/channel_sliders.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/effects/steps/steps_table.h"
#include "grelmo/windows/effects/steps/time_step_dlg.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"

namespace {

constexpr int kTableWidth = 420;
constexpr int kBarGap = 6;

/// Steps always play on all matrices.
EffectArea WholeArea() {
    CProject &project = *GetProject();
    return {project.choices.WholeSelection(), 0, project.Layout()};
}

}  // namespace

CStepsWnd::CStepsWnd(CStepEffect &effect, QWidget *parent)
    : QWidget(parent),
      effect(effect),
      table(new CStepsTable(effect, this)),
      picker(new CColorPicker(this)),
      channels(new CChannelSliders(
          [this](int matrix, int channel) { return GetChannelLevel(matrix, channel); },
          [this](int matrix, int channel, quint8 level) { SetChannelLevel(matrix, channel, level); }, this)) {
    using namespace Editor;
    QScrollArea *tableArea = Scrolled(table);
    // With the bar always there, the fixed width leaves the table the same room whether or not its
    // rows fit.
    tableArea->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    tableArea->setFixedWidth(kTableWidth);
    QToolBar *stepBar = CreateStepBar();
    CMatrixCheckBox *beats = BeatBox(effect);
    stepBar->setFixedHeight(beats->height());
    setLayout(Row({Column({stepBar, {tableArea, 1}}, kBarGap),
                   {Column({Row({{CreateModeBar(), 1}, beats}), {picker, 1}, {channels, 1}}, kBarGap), 1}},
                  kGap, kAboveButtons));
    ShowChannels(false);
    connect(table, &CStepsTable::selChanged, this, &CStepsWnd::OnSelStepChanged);
    connect(table, &CStepsTable::drop, this, &CStepsWnd::MoveStep);
    connect(picker, &CColorPicker::colorChanged, this, &CStepsWnd::PaintSteps);

    // Taken before any step's levels go out: ShowStepLevels returns to this snapshot each time,
    // and a later one would hold the levels of a step as well.
    GetProject()->universes.SaveOutputSnapshot();
    effect.Init(WholeArea());
    // The filter sits on the application because presses in the picker, the sliders or a dialog go
    // to those widgets and not to this one.
    qApp->installEventFilter(this);
}

bool CStepsWnd::eventFilter(QObject *, QEvent *event) {
    // What a colour, a slider or a dialog does until the next press is one deed.
    const QEvent::Type type = event->type();
    // The filter runs before the press reaches its widget, so the list is still as it was before
    // the new deed.
    if (type == QEvent::MouseButtonPress || type == QEvent::KeyPress || type == QEvent::Wheel) {
        history.Record();
    }
    // False lets the event go on; true would swallow every event of the application.
    return false;
}

QToolBar *CStepsWnd::CreateStepBar() {
    QToolBar *bar = Editor::ToolBar();
    const auto add = [this, bar](Icon32 icon, Text text, void (CStepsWnd::*command)()) {
        return Editor::AddAction(*bar, icon, text, [this, command] {
            // A time still being typed goes to its step first, so that the command finds it there
            // and the rows still match the open editor.
            table->CommitTime();
            (this->*command)();
        });
    };
    add(Icon32::Add, Text::Add, &CStepsWnd::NewStep);
    QAction *remove = add(Icon32::Remove, Text::Remove, &CStepsWnd::DelSteps);
    playAction = add(Icon32::Play, Text::Play, &CStepsWnd::Play);
    QAction *time = add(Icon32::Time, Text::Time, &CStepsWnd::TimeSteps);
    QAction *cut = add(Icon32::Cut, Text::Cut, &CStepsWnd::CutSteps);
    QAction *copy = add(Icon32::Copy, Text::Copy, &CStepsWnd::CopySteps);
    pasteAction = add(Icon32::Paste, Text::Paste, &CStepsWnd::PasteSteps);
    stepActions = {remove, time, cut, copy};
    // The first four keys trigger the actions and so commit an open time just as the buttons do.
    // Undo and redo have no button; BringBack commits it through Settle.
    OfferEditingKeys(*this,
                     {{EditingKey::Remove, [remove] { remove->trigger(); }},
                      {EditingKey::Cut, [cut] { cut->trigger(); }},
                      {EditingKey::Copy, [copy] { copy->trigger(); }},
                      {EditingKey::Paste, [this] { pasteAction->trigger(); }},
                      {EditingKey::Redo, [this] { BringBack(&CStepHistory::Redo); }},
                      {EditingKey::Undo, [this] { BringBack(&CStepHistory::Undo); }}},
                     EditingPane::Editor);
    bar->addSeparator();
    // The commands of these two are signals: the button commits the time and then emits, and the
    // work is left to whoever listens.
    movementActions.push_back(add(Icon32::CurveEffect, Text::Curve, &CStepsWnd::curveEffect));
    movementActions.push_back(add(Icon32::PanTiltEffect, Text::PanTilt, &CStepsWnd::panTiltEffect));
    return bar;
}

QToolBar *CStepsWnd::CreateModeBar() {
    QToolBar *bar = Editor::ToolBar();
    colorAction = Editor::AddAction(*bar, {}, Text::Color, [this] { ShowChannels(false); });
    channelsAction = Editor::AddAction(*bar, {}, Text::Channels, [this] { ShowChannels(true); });
    return bar;
}

void CStepsWnd::ShowChannels(bool on) {
    picker->setVisible(!on);
    channels->setVisible(on);
    colorAction->setIcon(CSkinManager::Picture(on ? Icon32::Palette : Icon32::PaletteOn));
    channelsAction->setIcon(CSkinManager::Picture(on ? Icon32::ChannelsOn : Icon32::ChannelsOff));
}

// Asks the effect and not the table, so the chosen rows must have been handed over before.
void CStepsWnd::UpdateActions() {
    for (QAction *action : stepActions) {
        action->setEnabled(effect.CurrentStep() != nullptr);
    }
    pasteAction->setEnabled(!clipboard.Steps().IsEmpty());
}

// What is chosen

void CStepsWnd::SelectStepRow(int row) {
    // The table must know a new row before it can choose it. SelectRow sends no signal, so the
    // rest is told by hand.
    table->Refresh();
    table->SelectRow(row);
    OnSelStepChanged();
}

void CStepsWnd::OnSelStepChanged() {
    // The effect's selection is built anew in the order in which the rows were chosen. Levels,
    // picture and buttons read it and therefore follow.
    effect.ClearSelection();
    for (const int row : table->Selection()) {
        effect.SelectRow(row);
    }
    ShowStepLevels();
    ShowSelectedStep();
    UpdateActions();
}

void CStepsWnd::ShowStepLevels() {
    CUniverseStore &universes = GetProject()->universes;
    // Without going back first, levels of the step shown before would stay on channels that this
    // one does not set. With no current step the snapshot alone goes out.
    universes.RestoreOutputSnapshot();
    if (const CEffectStep *step = effect.CurrentStep()) {
        step->ApplyLevels(universes);
    }
    channels->ShowLevels();
}

void CStepsWnd::ShowSelectedStep() {
    effect.image.fill(Qt::black);
    // Of several chosen steps the last one is shown, stretched to the whole image. A null image is
    // passed over, as QPainter cannot paint on it.
    if (!effect.SelectedSteps().empty() && !effect.image.isNull()) {
        QPainter(&effect.image).drawImage(effect.image.rect(), effect.SelectedSteps().back()->image);
    }
}

const QVector<int> &CStepsWnd::Matrices() const {
    return channels->Matrices();
}

void CStepsWnd::RebuildChannels() {
    const CProject &project = *GetProject();
    if (const EffectArea whole = WholeArea(); effect.image.size() != whole.size) {
        effect.InitPicture(whole);
        ShowSelectedStep();
    }
    // Needed before the sliders are rebuilt and shown, since GetChannelLevel looks up their
    // fixtures here.
    fixtures = FixturesInSelection(project.choices.Selection(), project.Layout());
    channels->Rebuild();
    const bool hasChannels = CChannelSliders::AreOffered();
    channelsAction->setEnabled(hasChannels);
    if (!hasChannels) {
        ShowChannels(false);
    }
    // Where the pixels go to the dimmers, the colours are free.
    const bool isMovable = hasChannels || std::any_of(Matrices().begin(), Matrices().end(), [&project](int index) {
                               return project.Layout().matrices.At(index)->outputKind != OutputKind::Rgb;
                           });
    for (QAction *action : movementActions) {
        action->setEnabled(isMovable);
    }
    ShowStepLevels();
}

void CStepsWnd::FollowLayout(const LayoutChange &change) {
    // The list itself is not touched here, only the copies kept for undoing and pasting.
    history.FollowMatrices(change);
    clipboard.FollowMatrices(change);
}

// The list

/// After which new steps go; -1 in an empty list.
int CStepsWnd::InsertRow() const {
    // The row chosen last counts, not the lowest one: after choosing row 5 and then row 2, new
    // steps go after row 2. With nothing chosen in a list of 4 rows it is row 3.
    return table->Selection().isEmpty() ? effect.GetRowCount() - 1 : table->Selection().last();
}

void CStepsWnd::NewStep() {
    const int row = InsertRow();
    effect.NewStep(row, effect.CurrentStep());
    // In an empty list the row is -1, so the new step is found at row 0.
    SelectStepRow(row + 1);
    GetMainWnd().SetModified();
}

void CStepsWnd::DelSteps() {
    effect.RemoveSelectedSteps();
    // If the list is empty now, there is no row 0: the table chooses none and the effect's
    // selection stays cleared.
    SelectStepRow(0);
}

void CStepsWnd::BringBack(bool (CStepHistory::*how)()) {
    // Playing ends and an open time is taken over before the list changes, so that neither meets
    // rows that have gone.
    Settle();
    if (!(history.*how)()) {
        return;
    }
    const QVector<int> &rows = table->Selection();
    // The chosen rows stay chosen if all of them still exist. With rows 1 and 4 chosen and 4 rows
    // left, 4 is out of range and row 0 is chosen instead.
    if (rows.isEmpty() || *std::max_element(rows.begin(), rows.end()) >= effect.GetRowCount()) {
        SelectStepRow(0);
    } else {
        table->Refresh();
        OnSelStepChanged();
    }
    GetMainWnd().SetModified();
}

void CStepsWnd::MoveStep(int row, int target) {
    if (row != target) {
        effect.ClearSelection();
        effect.SelectRow(row);
        const CStepList moved = effect.CopySelectedSteps();
        effect.RemoveSelectedSteps();
        // Pasting goes after the given row, counted without the moved one. In A B C D, moving row
        // 1 to 3 leaves A C D and pastes after row 2: A C D B. Moving row 3 to 1 pastes after row
        // 0: A D B C. Target 0 gives -1, the front.
        effect.PasteSteps(target - 1, moved);
        SelectStepRow(target);
        GetMainWnd().SetModified();
    }
}

void CStepsWnd::CopySteps() {
    clipboard = effect.CopySelectedSteps();
    UpdateActions();
}

void CStepsWnd::CutSteps() {
    // The copy comes first, since DelSteps removes the very steps it reads.
    CopySteps();
    DelSteps();
    GetMainWnd().SetModified();
}

void CStepsWnd::PasteSteps() {
    const int row = InsertRow();
    effect.PasteSteps(row, clipboard);
    // The row before the pasted steps stays chosen; in an empty list, where it is -1, the first
    // pasted one is chosen.
    SelectStepRow(std::max(row, 0));
    GetMainWnd().SetModified();
}

/// Those of a group have the times of its curve or movement.
void CStepsWnd::TimeSteps() {
    std::vector<CEffectStep *> timed;
    std::copy_if(effect.SelectedSteps().begin(), effect.SelectedSteps().end(), std::back_inserter(timed),
                 [](const CEffectStep *step) { return !step->group; });
    const CModalGuard guard;
    if (timed.empty()) {
        return;
    }
    // The dialog starts with the times of the last of these steps, and cancelling leaves them all
    // as they were.
    CTimeStepDlg dialog(*timed.back(), this);
    if (dialog.exec() != QDialog::Accepted) {
        return;
    }
    // Each step gets both times, even if only one of them was changed in the dialog.
    for (CEffectStep *step : timed) {
        dialog.ApplyTo(*step);
    }
    table->Refresh();
    GetMainWnd().SetModified();
}

// Playing

void CStepsWnd::Play() {
    if (playing) {
        Settle();
        return;
    }
    ChooseWholeSelection();
    effect.Init(WholeArea());
    SetPlaying(true);
}

void CStepsWnd::SetPlaying(bool on) {
    playing = on;
    playAction->setIcon(CSkinManager::Picture(on ? Icon32::Stop : Icon32::Play));
    // The mark starts at row 0, and Tick moves it on when Advance returns true.
    table->SetPlayingRow(on ? 0 : -1);
}

void CStepsWnd::Settle() {
    table->CommitTime();
    SetPlaying(false);
    // Playing has moved the effect's current step; this puts the chosen rows and their levels back
    // in its place.
    OnSelStepChanged();
}

void CStepsWnd::Tick(int elapsedMs) {
    if (playing && effect.Advance(elapsedMs)) {
        table->SetPlayingRow(effect.GetStepIndex(effect.CurrentStep()));
    }
}

// Colours and levels

void CStepsWnd::PaintSteps(const QColor &color) {
    const CProject &project = *GetProject();
    const CMatrixSelection &selection = project.choices.Selection();
    const QImage shape = selection.ShapeMask(project.shapes);
    const QSize size = WholeArea().size;
    for (const AreaParts &area : selection.areaLists) {
        // Without a mask each part is painted by itself. With one, the mask is stretched once over
        // the rectangle around all parts of the area: parts at x 0 to 9 and 20 to 29 share a mask
        // 30 wide, gap included.
        QRect bounds;
        for (const CMatrixArea &part : area) {
            bounds |= part.GetGlobalRect();
            if (shape.isNull()) {
                effect.PaintSelectedSteps(part.GetGlobalRect(), color, shape, size);
            }
        }
        if (!shape.isNull()) {
            effect.PaintSelectedSteps(bounds, color, shape.scaled(bounds.size()), size);
        }
    }
    ShowSelectedStep();
}

/// That of the first fixture which the slider moves.
int CStepsWnd::GetChannelLevel(int matrix, int channel) const {
    // Stays 0 when there is no current step or the matrix has no fixture in the selection.
    quint8 level = 0;
    const QVector<PresetFixture> moved = fixtures.value(matrix);
    if (effect.CurrentStep() && !moved.isEmpty()) {
        effect.CurrentStep()->GetLevel(moved.first().universe, moved.first().address + channel, level);
    }
    return level;
}

void CStepsWnd::SetChannelLevel(int matrix, int channel, quint8 level) {
    const QVector<PresetFixture> moved = fixtures.value(matrix);
    // The chosen steps keep the level. It is written to the output below as well, because
    // ShowStepLevels does not run for a slider. A fixture at address 10 gets channel 2 at 12.
    effect.SetSelectedLevel(moved, channel, level);
    CUniverseStore &universes = GetProject()->universes;
    for (const PresetFixture &fixture : moved) {
        universes.SetLevel(fixture.universe, fixture.address + channel, level);
    }
}
