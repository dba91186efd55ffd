/*
 * Runs the page on which strips are drawn, shaped, addressed and tested, around one patch that it
 * shares with the view and the shaper. The main tools other than zoom go through Edit, which stops
 * a test, ends the view's mode, makes the change and refreshes. The view answers through signals,
 * and UpdateTools derives icons and locks anew from the present state. For a test, CountTestSteps
 * lists the fixtures and ShowTestStep lights one by its index.
 */
#include "grelmo/windows/patch/strips/strip_patch_wnd.h"

#include <QKeyEvent>
#include <QScrollArea>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/profiles/profile.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/parts/test_play_bar.h"
#include "grelmo/windows/patch/strips/strip_shape_dlg.h"

namespace {

constexpr int kUsualCellCount = 10;

}  // namespace

// The base reads profile and start from `first` before it is moved into the patch, as bases are
// set up ahead of members. The tools must exist before UpdateTools, which sets their icons.
CStripPatchWnd::CStripPatchWnd(CStripPatch first, CTestOutput &output)
    : CPatchPage(first.Profile(), first.Start(), output),
      patch(std::move(first)),
      view(new CStripMatrixView(patch, output, this)),
      sideTools(NewPatchToolBar(Qt::Vertical)),
      cellCount(new CSpinButtonCtrl(1, kUniverseChannels, false, this)),
      announcedSize(patch.Size()) {
    cellCount->setObjectName("cells");
    cellCount->SetValue(kUsualCellCount);
    cellCount->setFixedWidth(cellCount->sizeHint().width());
    AddMainTools();
    AddSideTools();
    auto *scroll = new QScrollArea(this);
    scroll->setWidget(view);
    Arrange(sideTools, scroll, nullptr);
    connect(view, &CStripMatrixView::modeChanged, this, &CStripPatchWnd::Refresh);
    connect(view, &CStripMatrixView::stripPicked, finder, &CChannelFields::SetChannel);
    connect(view, &CStripMatrixView::selectionMoved, this, [this] { shapes.TakePlace(); });
    UpdateTools();
}

void CStripPatchWnd::AddMainTools() {
    const auto addEdit = [this](SkinPicture icon, Text text, const std::function<void()> &change) {
        return AddTool(tools, icon, Translate(text), [this, change] { Edit(change); });
    };
    addTool = AddTool(tools, Icon32::AddStrip, Translate(Text::AddStripHint), [this] { SwitchDrawing(false); });
    growTool =
        AddTool(tools, Icon32::DrawStrip, Translate(Text::AddStripByClicksHint), [this] { SwitchDrawing(true); });
    tools->addWidget(cellCount);
    addEdit(Icon32::Duplicate, Text::Duplicate, [this] {
        if (!patch.DuplicateSelected()) {
            WarnOfNoFreeAddress(this);
        }
    });
    removeTool = addEdit(Icon32::Remove, Text::Remove, [this] { patch.RemoveSelected(); });
    addEdit(Icon32::Shape, Text::Shape, [this] { ShowShapeDialog(); });
    tools->addSeparator();
    AddTool(tools, Icon32::ZoomOut, Translate(Text::ZoomOut), [this] { view->Zoom(-1); });
    AddTool(tools, Icon32::ZoomIn, Translate(Text::ZoomIn), [this] { view->Zoom(1); });
    tools->addSeparator();
    const auto addHistory = [this, addEdit](SkinPicture icon, Text text, void (CStripPatch::*restore)()) {
        // Undo and redo may bring back another profile or start address, so the fields of the page
        // are set from the restored patch.
        return addEdit(icon, text, [this, restore] {
            (patch.*restore)();
            ShowProfile(patch.Profile());
            ShowStart(patch.Start());
        });
    };
    undoTool = addHistory(Icon32::Undo, Text::Undo, &CStripPatch::Undo);
    redoTool = addHistory(Icon32::Redo, Text::Redo, &CStripPatch::Redo);
}

void CStripPatchWnd::AddSideTools() {
    // The tool keeps a reference to the flag itself, so the flag has to live as long as the tool.
    // Line and curve share view->curved: a click on either one switches to the other.
    const auto flip = [this](bool &flag) {
        return [this, &flag] {
            flag = !flag;
            UpdateTools();
        };
    };
    addressTool =
        AddTool(sideTools, Icon32::AddressingOff, Translate(Text::SetDmxAddresses), [this] { SwitchAddressing(); });
    sideTools->addSeparator();
    modeTool = AddTool(sideTools, Icon32::Pointer, Translate(Text::Mode), flip(picksWholeStrips));
    lineTool = AddTool(sideTools, Icon32::LinesOn, Translate(Text::Line), flip(view->curved));
    curveTool = AddTool(sideTools, Icon32::CurvesOff, Translate(Text::Curve), flip(view->curved));
    sideTools->addSeparator();
    backgroundTool = AddTool(sideTools, Icon32::Background, Translate(Text::Open), [this] {
        if (view->IsEditingBackground()) {
            view->EndMode();
            return;
        }
        OfferBackground(backgroundTool, !patch.backgroundFile.isEmpty(),
                        [this](const QString &file) { view->SetBackgroundPicture(file); });
    });
}

void CStripPatchWnd::UpdateTools() {
    const CStripDrawing *drawing = view->Drawing();
    const bool grows = drawing && drawing->growing;
    ShowIcon(addTool, drawing && !grows ? Icon32::AddStripActive : Icon32::AddStrip);
    ShowIcon(growTool, grows ? Icon32::DrawStripActive : Icon32::DrawStrip);
    ShowIcon(addressTool, view->IsAddressing() ? Icon32::AddressingOn : Icon32::AddressingOff);
    ShowIcon(modeTool, picksWholeStrips ? Icon32::Move : Icon32::Pointer);
    ShowIcon(lineTool, view->curved ? Icon32::LinesOff : Icon32::LinesOn);
    ShowIcon(curveTool, view->curved ? Icon32::CurvesOn : Icon32::CurvesOff);
    ShowIcon(backgroundTool, view->IsEditingBackground() ? Icon32::Ok : Icon32::Background);
    for (QAction *tool : {undoTool, redoTool}) {
        tool->setEnabled(!drawing);
    }
    // With several beams a strip is a single fixture, so the profile sets its length and the user
    // can't.
    if (patch.Beams() > 1) {
        cellCount->SetValue(patch.Beams());
    }
    cellCount->setEnabled(!drawing && patch.Beams() == 1);
    if (drawing) {
        ColorSpin(*cellCount, CSkinManager::Color(grows ? SkinColor::Queued : SkinColor::Selected));
    } else {
        ColorSpin(*cellCount, CSkinManager::Color(SkinColor::Panel), CSkinManager::Color(SkinColor::Text));
    }
    // An open shape dialog makes the mouse pick whole strips without touching the user's own
    // choice, which applies again once the dialog is hidden.
    view->picksWholeStrips = picksWholeStrips || (shapeDlg && shapeDlg->isVisible());
}

void CStripPatchWnd::Refresh() {
    view->Refresh();
    UpdateTools();
    // The exchange hands back the size last announced and stores the present one, so the signal
    // goes out just when the two differ.
    if (std::exchange(announcedSize, patch.Size()) != patch.Size()) {
        emit sizeChanged();
    }
}

// The order counts: EndMode completes what was drawn, and the undo point of an open shaping must
// be stored before the change, or one undo would take back both. hasShaped is cleared first, since
// the change may set it again.
void CStripPatchWnd::Edit(const std::function<void()> &change) {
    testBar->Stop();
    view->EndMode();
    if (std::exchange(hasShaped, false)) {
        patch.AddUndoPoint();
    }
    change();
    Refresh();
}

bool CStripPatchWnd::CheckCellCount() {
    if (cellCount->GetValue() > patch.MostCells()) {
        ShowInformation(this, Translate(Text::Error), Translate(Text::StripTooLong));
        return false;
    }
    if (!patch.HasRoomFor(cellCount->GetValue())) {
        WarnOfNoFreeAddress(this);
        return false;
    }
    return true;
}

void CStripPatchWnd::SwitchDrawing(bool growing) {
    // Read before Edit, which ends the drawing. If none was going on, one begins. If it had
    // points, Edit has completed the strip and nothing is left to do. If it had none, a second
    // click on either tool adds a default strip of the set length.
    const bool wasDrawing = view->Drawing(), wasDrawn = wasDrawing && view->Drawing()->HasPoints();
    Edit([&] {
        if (wasDrawn || !CheckCellCount()) {
            return;
        }
        if (wasDrawing) {
            patch.AddDefaultStrip(cellCount->GetValue());
            patch.AddUndoPoint();
        } else {
            view->BeginDrawing(cellCount->GetValue(), growing);
        }
    });
}

void CStripPatchWnd::SwitchAddressing() {
    if (view->IsAddressing()) {
        view->EndMode();
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(Translate(Text::SetByAddressesOrder), this, [this] { view->BeginAddressing(false); });
    menu->addAction(Translate(Text::SetByUniversesOrder), this, [this] { view->BeginAddressing(true); });
    PopUpBeside(*menu, PlaceBelow(addressTool));
}

// The dialog is made on first use and kept, with its choices. The tool calls this inside Edit, so
// the Refresh afterwards finds the dialog visible and lets the view pick whole strips.
void CStripPatchWnd::ShowShapeDialog() {
    if (!shapeDlg) {
        shapeDlg = new CStripShapeDlg(this);
        shapeDlg->adjustSize();
        // Not over the strips that it shapes.
        shapeDlg->move(window()->geometry().right() - shapeDlg->width(), mapToGlobal(QPoint()).y());
        connect(shapeDlg, &CStripShapeDlg::shapeChanged, this, [this] {
            Edit([this] {
                // With nothing selected, a figure other than a grid needs a new strip, so the cell
                // count is checked before Begin.
                const bool addsStrip = patch.Selected().empty() && shapeDlg->Shape().kind != StripShape::Grid;
                if (addsStrip && !CheckCellCount()) {
                    return;
                }
                hasShaped = shapes.Begin(shapeDlg->Shape(), cellCount->GetValue());
                if (!hasShaped) {
                    WarnOfNoFreeAddress(this);
                }
            });
        });
        // Goes round Edit, which would end the shaping at each step of a slider. hasShaped leaves
        // the undo point to the next Edit.
        connect(shapeDlg, &CStripShapeDlg::sizeChanged, this, [this] {
            shapes.Apply(shapeDlg->Shape());
            hasShaped = true;
            view->update();
        });
        // One step of undo for all the turns of a control.
        connect(shapeDlg, &QDialog::finished, this, [this] { Edit([] {}); });
    }
    shapes.TakePlace();
    shapeDlg->show();
    shapeDlg->raise();
}

void CStripPatchWnd::keyPressEvent(QKeyEvent *event) {
    const bool control = event->modifiers().testFlag(Qt::ControlModifier);
    // The keys trigger the tools' own actions and keep to their locks, so undo does nothing while
    // a strip is drawn. IsPlaying is asked as well, because ShowTesting disables the toolbar and
    // not its actions. A held key acts once; keys without a tool go on to the parent.
    QAction *tool = event->key() == Qt::Key_Delete         ? removeTool
                    : control && event->key() == Qt::Key_Z ? undoTool
                    : control && event->key() == Qt::Key_Y ? redoTool
                                                           : nullptr;
    if (!tool) {
        event->ignore();
    } else if (!event->isAutoRepeat() && !testBar->IsPlaying() && tool->isEnabled()) {
        tool->trigger();
    }
}

// --- From the dialog

void CStripPatchWnd::SetSize(CellCount size) {
    Edit([&] { patch.SetSize({size.columns, size.rows}); });
}

bool CStripPatchWnd::TakeProfile(const PixelProfile &newProfile) {
    bool suits = false;
    Edit([&] { suits = patch.SetProfile(newProfile); });
    if (!suits) {
        ShowInformation(this, Translate(Text::Warning), Translate(Text::ProfileDoesNotFitStrips));
    }
    return suits;
}

void CStripPatchWnd::TakeStart() {
    Edit([this] { patch.SetStart(Start()); });
}

void CStripPatchWnd::Find(int channel) {
    patch.SelectStripAt(channel);
    shapes.TakePlace();
    view->update();
}

void CStripPatchWnd::EndTests() {
    testBar->Stop();
    view->EndMode();
    if (shapeDlg) {
        // Closing a visible dialog emits finished, and the Edit tied to that stores a shaping
        // still open.
        shapeDlg->close();
    }
}

void CStripPatchWnd::ShowHighlights() {
    view->update();
}

CMatrixLayout CStripPatchWnd::Draft() const {
    return MakeStripLayout(patch, false);
}

// Empty if free addresses are lacking or the user cancels. The used area is set off just while the
// question is open; Yes asks for the optimized layout, No for the plain one.
std::optional<CMatrixLayout> CStripPatchWnd::MakeResult(bool) {
    if (!patch.IsAddressable()) {
        WarnOfNoFreeAddress(this);
        return {};
    }
    view->ShowUsedArea(true);
    const auto answer = AskQuestion(this, Translate(Text::Warning), Translate(Text::OptimizeMatrixQuestion));
    view->ShowUsedArea(false);
    if (answer == QMessageBox::Cancel) {
        return {};
    }
    return MakeStripLayout(patch, answer == QMessageBox::Yes);
}

// --- Test play

int CStripPatchWnd::CountTestSteps() {
    // EndMode comes first, as a strip completed there must be in the list. With one beam, strips
    // of 3 and 2 cells give 5 steps, the fourth being {1, 0, 1}. With 4 beams a strip of 4 cells
    // is one step, {strip, 0, 4}. A strip without cells adds none.
    view->EndMode();
    testOrder.clear();
    for (int strip = 0; strip < int(patch.strips.size()); ++strip) {
        const int cells = patch.strips[size_t(strip)].Count(), perFixture = patch.Beams() > 1 ? cells : 1;
        for (int cell = 0; cell < cells; cell += perFixture) {
            testOrder.push_back({strip, cell, cell + perFixture});
        }
    }
    return int(testOrder.size());
}

void CStripPatchWnd::ShowTestStep(int step) {
    // The step indexes the list made by CountTestSteps, so the strips mustn't change in between. A
    // strip at channel 30 with 3 channels a fixture lights cell 2 from channel 30 + 2 * 3 = 36. A
    // strip that is one fixture has firstCell 0 and lights from its own channel.
    const CStripMatrixView::Lit &fixture = testOrder[size_t(step)];
    output.Light(patch.strips[size_t(fixture.strip)].channel + fixture.firstCell * patch.FixtureChannels(),
                 patch.FixtureChannels());
    view->ShowLit(fixture);
}

void CStripPatchWnd::ShowTesting(bool on) {
    // Cleared at both ends of a test: a fixture left here would keep the mouse blocked afterwards.
    view->ShowLit({});
    tools->setEnabled(!on);
    sideTools->setEnabled(!on);
}
