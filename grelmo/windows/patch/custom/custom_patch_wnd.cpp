/*
 * Edits its own copy of a custom patch, shown flat or as a volume in space. Tools, panel and
 * dialog change the patch and then call Refresh, which adds the undo point and brings views,
 * controls and test steps in line. Where just the selection or the mode changes, UpdateTools is
 * enough. Draft and MakeResult turn the patch into a layout for the dialog. For test play,
 * CountTestSteps notes the order of the columns, and ShowTestStep then lights one of them per
 * step.
 */
#include "grelmo/windows/patch/custom/custom_patch_wnd.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QComboBox>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QStackedWidget>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/windows/patch/custom/3d_custom_matrix_view.h"
#include "grelmo/windows/patch/custom/custom_view.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/parts/test_play_bar.h"
#include "grelmo/windows/patch/parts/wiring_panel.h"

// The base class reads the profile and the start from first before it is moved into patch; from
// there on only patch may be used.
CCustomPatchWnd::CCustomPatchWnd(CCustomPatch first, const QString &background, CTestOutput &output)
    : CPatchPage(first.Profile(), first.Range().start, output),
      patch(std::move(first)),
      view(new CCustomView(patch, output, this)),
      spaceView(new C3DCustomMatrixView(this)),
      views(new QStackedWidget(this)),
      sideTools(NewPatchToolBar(Qt::Vertical)),
      panel(new CWiringPanel(patch.ZWay())),
      startsAtUniverse(Form::CheckBox(Form::CCaption(Text::StartAtDmxUniverse).WithColon())),
      startUniverse(Form::List({})),
      stageSpin(NewAxisSpin(Axis::Z, patch.Size().stages, false)) {
    startUniverse->setObjectName("start universe");
    stageSpin->setObjectName("stage");
    view->SetBackground(background);
    auto *scroll = new QScrollArea(this);
    scroll->setWidgetResizable(true);
    scroll->setWidget(view);
    views->addWidget(scroll);
    views->addWidget(spaceView);
    AddTools();
    CompletePanel();
    Arrange(sideTools, views, panel);
    connect(view, &CCustomView::changed, this, [this] {
        UpdateTools();
        finder->SetChannel(patch.LowestChannel());
    });
    FillStartUniverses();
    Refresh();
}

void CCustomPatchWnd::AddTools() {
    const QString addRemove =
        Translate(Text::Add) + " / " + Translate(Text::Remove) + " (" + Translate(Text::ShiftForZAxis) + ')';
    AddTool(tools, Icon32::New, Translate(Text::New), [this] {
        patch.FillOrClear();
        Refresh();
    });
    addRemoveTool = AddTool(tools, Icon32::Remove, addRemove, [this] {
        view->AddRemovePixels(QGuiApplication::keyboardModifiers().testFlag(Qt::ShiftModifier));
        Refresh();
    });
    tools->addSeparator();
    const auto switchMode = [this] { SetAddRemoveMode(!view->IsAddRemoveMode()); };
    selectModeTool = AddTool(tools, Icon32::SelectOn, Translate(Text::Select), switchMode);
    addRemoveModeTool = AddTool(tools, Icon32::AddOrRemoveOff, addRemove, switchMode);
    tools->addSeparator();
    const auto addHistory = [this](SkinPicture icon, Text text, void (CCustomPatch::*restore)()) {
        return AddTool(tools, icon, Translate(text), [this, restore] {
            // Undo and redo can bring back another size, which the dialog has to hear of at the
            // end.
            const CellCount before = patch.Size();
            (patch.*restore)();
            panel->ShowZWay(patch.ZWay());
            // The range comes before the value, as the restored stage may lie beyond the old
            // range. The patch counts stages from 0, the control from 1.
            stageSpin->SetRange(1, patch.Size().stages);
            stageSpin->SetValue(patch.Stage() + 1);
            // The list of universes begins at the start address, so the start must be shown before
            // the list is filled again.
            if (patch.Range().start != Start()) {
                ShowStart(patch.Range().start);
                FillStartUniverses();
            }
            Refresh();
            ShowProfile(patch.Profile());
            if (!(patch.Size() == before)) {
                emit sizeChanged();
            }
        });
    };
    undoTool = addHistory(Icon32::Undo, Text::Undo, &CCustomPatch::Undo);
    redoTool = addHistory(Icon32::Redo, Text::Redo, &CCustomPatch::Redo);

    AddTool(sideTools, Icon32::ZoomOut, Translate(Text::ZoomOut), [this] { view->Zoom(-1); });
    AddTool(sideTools, Icon32::ZoomIn, Translate(Text::ZoomIn), [this] { view->Zoom(1); });
    backgroundTool = AddTool(sideTools, Icon32::Background, Translate(Text::Open), [this] {
        OfferBackground(backgroundTool, !view->Background().isEmpty(),
                        [this](const QString &file) { view->SetBackground(file); });
    });
    pathTool = AddTool(sideTools, Icon32::PathHidden, Translate(Text::DrawFixturesPath), [this] {
        view->ShowPath(!view->ShowsPath());
        ShowIcon(pathTool, view->ShowsPath() ? Icon32::PathShown : Icon32::PathHidden);
    });
    viewTool = AddTool(sideTools, Icon32::View3DOff, Translate(Text::View3D), [this] { SwitchView(); });
}

void CCustomPatchWnd::CompletePanel() {
    // Shown as on, but not for the user to change here.
    panel->stopsAtEndOfZ->setChecked(true);
    panel->stopsAtEndOfZ->setEnabled(false);
    startUniverse->setFixedWidth(80);
    panel->xyLayout->addLayout(Form::Row({startsAtUniverse, nullptr, startUniverse}));
    panel->xyLayout->addSpacing(10);
    panel->zLayout->addWidget(stageSpin);
    panel->zLayout->addSpacing(10);
    panel->FitWidth();

    connect(startsAtUniverse, &QCheckBox::toggled, this, [this](bool on) {
        UpdateTools();
        if (on) {
            ProposeUniverse(Start() / kUniverseChannels);
        }
    });
    connect(panel->xyWays, &OLButtonsWnd::selChanged, this, &CCustomPatchWnd::ApplyWay);
    connect(panel, &CWiringPanel::zWayChosen, this, [this](int way) {
        patch.SetZWay(way);
        Refresh();
    });
    connect(panel, &CWiringPanel::rangeChosen, this, [this](int firstAddress, int perUniverse) {
        patch.SetUniverseRange(firstAddress, perUniverse);
        Refresh();
        emit sizeChanged();
    });
    connect(stageSpin, &CSpinButtonCtrl::valueChanged, this, [this](int stage) {
        // Showing another stage is no edit, so there is no Refresh and no undo point. The test
        // steps belong to the stage, though, and are counted again.
        patch.SetStage(stage - 1);
        view->update();
        testBar->Recount();
        UpdateTools();
    });
}

void CCustomPatchWnd::FillStartUniverses() {
    startUniverse->clear();
    // The list begins at the universe of the start address: with 512 channels in each, a start of
    // 1030 lies in universe 2 counted from 0, and the first entry is 3.
    startUniverse->addItems(Form::Numbers(Start() / kUniverseChannels + 1, kUniverses));
}

/// One in which no other panel lies.
void CCustomPatchWnd::ProposeUniverse(int first) {
    // A row counts from the universe of the start: if that is 2 and universe 5 is free, row 3 is
    // chosen.
    startUniverse->setCurrentIndex(patch.FreeUniverse(first) - Start() / kUniverseChannels);
}

void CCustomPatchWnd::Refresh() {
    // Comes after the change, so the undo point holds the new state; the call in the constructor
    // records the first one.
    patch.AddUndoPoint();
    view->Refresh();
    // The view in space is filled only while it is shown. SwitchView makes up for that with its
    // own Refresh.
    if (views->currentWidget() == spaceView) {
        spaceView->SetCells(patch);
    }
    testBar->Recount();
    panel->ShowRange(patch.Range());
    panel->ShowZ(patch.Size().stages > 1);
    UpdateTools();
}

void CCustomPatchWnd::UpdateTools() {
    // One tool both adds and removes: with a selection it removes, with just a band it adds.
    // During test play and in the add and remove mode it does neither and is disabled.
    const bool selects = !testBar->IsPlaying() && !view->IsAddRemoveMode();
    const bool hasSelection = selects && patch.HasSelection();
    const bool adds = selects && !hasSelection && view->HasBand();
    ShowIcon(addRemoveTool, adds ? Icon32::Add : Icon32::Remove);
    addRemoveTool->setEnabled(hasSelection || adds);
    startsAtUniverse->setEnabled(hasSelection);
    // The universe that is next in turn stays while the user selects the fixtures for it.
    startUniverse->setEnabled(hasSelection && startsAtUniverse->isChecked());
    // Row -1 leaves the field empty. When the box gets checked, -1 becomes 0, while a row that was
    // already proposed stays.
    startUniverse->setCurrentIndex(startsAtUniverse->isChecked() ? std::max(0, startUniverse->currentIndex()) : -1);
}

void CCustomPatchWnd::SetAddRemoveMode(bool on) {
    view->SetAddRemoveMode(on);
    ShowIcon(selectModeTool, on ? Icon32::SelectOff : Icon32::SelectOn);
    ShowIcon(addRemoveModeTool, on ? Icon32::AddOrRemoveOn : Icon32::AddOrRemoveOff);
    UpdateTools();
}

void CCustomPatchWnd::SwitchView() {
    const bool inSpace = views->currentWidget() != spaceView;
    // The constructor added the flat view first, so it has index 0 and the view in space 1.
    views->setCurrentIndex(inSpace ? 1 : 0);
    ShowIcon(viewTool, inSpace ? Icon32::View3DOn : Icon32::View3DOff);
    Refresh();
}

void CCustomPatchWnd::ApplyWay(int way) {
    // A way is applied once and not kept as a setting, so no button stays marked.
    panel->xyWays->SetSelected(-1);
    using Applied = CCustomPatch::Applied;
    std::optional<int> universe;
    // The list is enabled only with a selection and the box checked; otherwise the patch is given
    // no universe. The entry "3" is passed on as 2, since the patch counts from 0.
    if (startUniverse->isEnabled()) {
        universe = startUniverse->currentText().toInt() - 1;
    }
    Applied applied = patch.ApplyWay(way, universe);
    // The first try reports that wired fixtures would move, and only the user's consent leads to
    // the second, which may move them. Both can find no room, so that is checked afterwards.
    if (applied == Applied::WouldMoveWired) {
        if (!AskToGoOn(this, Translate(Text::Warning), Translate(Text::WiredFixturesWouldMove))) {
            return;
        }
        applied = patch.ApplyWay(way, universe, true);
    }
    if (applied == Applied::NoRoom) {
        WarnOfNoFreeAddress(this);
        return;
    }
    if (universe) {
        // With the next free universe proposed, the user can wire one after the other without
        // touching the list.
        ProposeUniverse(*universe + 1);
    }
    finder->SetChannel(patch.LowestChannel());
    Refresh();
}

void CCustomPatchWnd::keyPressEvent(QKeyEvent *event) {
    const bool control = event->modifiers().testFlag(Qt::ControlModifier);
    // Delete works only on a selection, although the same tool would add pixels for a band. The
    // keys go through the tools, so what is disabled during test play doesn't react to them
    // either.
    QAction *tool = event->key() == Qt::Key_Delete && patch.HasSelection() ? addRemoveTool
                    : control && event->key() == Qt::Key_Z                 ? undoTool
                    : control && event->key() == Qt::Key_Y                 ? redoTool
                                                                           : nullptr;
    if (tool && tool->isEnabled()) {
        tool->trigger();
    } else {
        // Lets the parent widget have the key.
        event->ignore();
    }
}

// --- From the dialog

bool CCustomPatchWnd::CheckFit(int fixtureChannels, int stages) {
    // Stops even if the new values then don't fit: testOrder holds indices of columns, which a
    // change of the patch can make stale.
    testBar->Stop();
    const bool fits = CCustomPatch::Fits(fixtureChannels, stages);
    if (!fits) {
        WarnOfNoFreeAddress(this);
    }
    return fits;
}

void CCustomPatchWnd::SetSize(CellCount size) {
    if (CheckFit(patch.FixtureChannels(), size.stages)) {
        patch.Resize(size);
        // 1 is within the old range and the new one, so the value is set before the range shrinks.
        stageSpin->SetValue(1);
        stageSpin->SetRange(1, size.stages);
        Refresh();
    }
}

bool CCustomPatchWnd::TakeProfile(const PixelProfile &newProfile) {
    // The new profile is checked with the present number of stages, as SetSize checks new stages
    // with the present profile. On false the patch is unchanged.
    if (!CheckFit(ChannelsOf(*newProfile), patch.Size().stages)) {
        return false;
    }
    patch.SetProfile(newProfile);
    Refresh();
    return true;
}

void CCustomPatchWnd::TakeStart() {
    testBar->Stop();
    patch.SetStart(Start());
    // Its first entry depends on the start, so the list is filled anew before Refresh sets the
    // row.
    FillStartUniverses();
    Refresh();
}

void CCustomPatchWnd::Find(int channel) {
    // This only changes the selection, so it adds no undo point.
    patch.SelectByAddress(channel);
    view->update();
    UpdateTools();
}

void CCustomPatchWnd::ShowHighlights() {
    view->update();
}

CMatrixLayout CCustomPatchWnd::Draft() const {
    CMatrixLayout draft = MakeCustomLayout(patch, patch.Size().stages > 1);
    SetBackground(draft, view->Background());
    return draft;
}

std::optional<CMatrixLayout> CCustomPatchWnd::MakeResult(bool isVolumeProject) {
    // In a volume project, even a patch with a single stage becomes a volume; Draft goes by the
    // stages alone.
    CMatrixLayout result = MakeCustomLayout(patch, isVolumeProject || patch.Size().stages > 1);
    SetBackground(result, view->Background());
    return result;
}

// --- Test play

int CCustomPatchWnd::CountTestSteps() {
    testOrder = patch.OnStage(patch.Stage());
    return int(testOrder.size());
}

void CCustomPatchWnd::ShowTestStep(int step) {
    // The step must be below the number that CountTestSteps returned last, and the order is that
    // of the stage shown at that time.
    const int column = testOrder[size_t(step)];
    output.Light(patch.ChannelOf(column, patch.Stage()), patch.FixtureChannels());
    view->ShowLit(column);
}

void CCustomPatchWnd::ShowTesting(bool on) {
    view->SetTesting(on);
    for (QAction *tool : tools->actions() + sideTools->actions()) {
        // The view can still be switched during test play.
        tool->setEnabled(!on || tool == viewTool);
    }
    for (QWidget *control : std::initializer_list<QWidget *>{panel->firstAddress, panel->perUniverse, panel->xyWays}) {
        control->setEnabled(!on);
    }
    // Has to come last: the loop enables every tool when the test ends, and this disables again
    // what the selection doesn't allow.
    UpdateTools();
}
