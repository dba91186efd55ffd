/*
 * Shows saved selections beside the live one, and in their place, when asked, a page for choosing
 * or making a shape. The splitter is the lasting first page; ShowPage puts at most one temporary
 * page after it. What the user picks goes to the project's choices and is then announced. Changes
 * in playing only set `isOutdated`, and the next tick refreshes both panes once, however many
 * changes came before.
 */
#include "grelmo/windows/selections/dock_selections_wnd.h"

#include <QAction>
#include <QGuiApplication>
#include <QScrollArea>
#include <QSplitter>
#include <QStackedWidget>
#include <QStyle>

#include "common/triggers/trigger_match.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/selections/live_selections_wnd.h"
#include "grelmo/windows/selections/picture_color_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/selections/selections_wnd.h"

namespace {

constexpr int kHandleWidth = 4, kShapeColumns = 5;
constexpr ButtonGridLook kShapeButtons{{60, 60}, 20, 20, 10};

// Indexed by shape number, so the order must be that of the built-in shapes.
const Form::CCaption kShapeNames[CShapes::kBuiltIn] = {
    Text::Rect,  Text::Circle, Text::Triangle, Text::Diamond, Text::Hexagon,     Text::PlusShape, Text::Cross,
    "X",         Text::Star,   Text::Sun,      Text::Flag,    Text::Moon,        Text::Flower,    Text::Stain,
    Text::Cloud, Text::Heart,  Text::Hand,     Text::Paw,     Text::PuzzlePiece, Text::Leaf};

QString ShapeName(int shape) {
    // Custom shapes are counted from 1: the one at index kBuiltIn gets the number 1.
    return shape < CShapes::kBuiltIn ? kShapeNames[shape]()
                                     : Translate(Text::CustomShape).arg(shape - CShapes::kBuiltIn + 1);
}

QPixmap ShapePicture(int shape) {
    return QPixmap::fromImage(GetProject()->shapes.At(shape));
}

}  // namespace

CDockSelectionsWnd::CDockSelectionsWnd(QWidget *parent)
    : OLDockWidget("Selections", Text::Selections, parent),
      saved(new CSelectionsWnd),
      live(new CLiveSelectionsWnd),
      splitter(new QSplitter),
      pages(new QStackedWidget(this)) {
    AddTitleAction(Icon32::Add, Text::Add, [this] { AddSelection(); });
    AddTitleAction(Icon32::Stop, Text::Stop, [this] { StopSelection(); });
    shapeAction = AddTitleAction({}, Text::Shape, [this] { SelectShape(); });
    AddTitleAction(Icon32::Align, Text::Align, [this] {
        if (GetMainWnd().Lock().CheckLock(kLockMoveButtons)) {
            saved->ClearPositions();
        }
    });
    AddTitleLabel();
    AddTitleButtons();

    splitter->setHandleWidth(kHandleWidth);
    splitter->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::Splitter));
    splitter->addWidget(NewScrollArea(saved));
    QWidget *liveArea = NewScrollArea(live);
    // A button has room there beside the scroll bar of the rows, however narrow the pane has been.
    liveArea->setMinimumWidth(CButtonPanel::kGap + CSelectionsWnd::kCell.width() +
                              style()->pixelMetric(QStyle::PM_ScrollBarExtent));
    splitter->addWidget(liveArea);
    // The saved selections start with two thirds of the room, the live one with a third.
    splitter->setSizes({2 * width(), width()});
    pages->addWidget(splitter);
    setWidget(pages);
    // Reads the project, so one must exist before this dock is built.
    UpdateShapeIcon();
}

void CDockSelectionsWnd::resizeEvent(QResizeEvent *event) {
    OLDockWidget::resizeEvent(event);
    // A pane higher than wide stacks its two parts; a square one keeps them side by side.
    splitter->setOrientation(height() > width() ? Qt::Vertical : Qt::Horizontal);
}

void CDockSelectionsWnd::AddSelection() {
    const bool wantsEditor = QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier);
    if (saved->AddSelection() && wantsEditor) {
        // A new selection is the last of the list, hence the index.
        saved->EditSelection(GetProject()->content.selections.Count() - 1);
    }
}

void CDockSelectionsWnd::StopSelection() {
    GetProject()->playback.StopAllOnSelection();
    ChooseWholeSelection();
}

// --- Shapes

void CDockSelectionsWnd::ShowPage(QWidget *page) {
    if (QWidget *before = pages->currentWidget(); before != splitter) {
        pages->removeWidget(before);
        before->deleteLater();  // it may be the one that asks for this
    }
    // Null leads back to the splitter at index 0. Another page is added and shown, and the stack
    // owns it from then on.
    pages->setCurrentIndex(page ? pages->addWidget(page) : 0);
}

void CDockSelectionsWnd::SelectShape() {
    auto *chooser = new CScrollButtonsWnd(kShapeButtons);
    OLButtonsWnd &buttons = *chooser->buttons;
    offeredShapes.clear();
    for (int shape = 0; shape < GetProject()->shapes.Count(); ++shape) {
        // Shapes without a picture are skipped, so button and shape numbers can differ.
        // `offeredShapes` translates: if shape 2 of 0 to 3 is missing it holds 0, 1, 3, and button
        // 2 means shape 3.
        if (!GetProject()->shapes.At(shape).isNull()) {
            offeredShapes.push_back(shape);
            buttons.AddButton(ShapePicture(shape), ShapeName(shape));
        }
    }
    const int count = int(offeredShapes.size());
    // This button must stay behind the shapes, as OnShapeChanged knows it by an index past the end
    // of `offeredShapes`.
    buttons.AddButton(CSkinManager::Picture(Icon32::Open), Translate(Text::Open));
    buttons.SetFirstRemovable(CShapes::kBuiltIn);
    buttons.KeepLast();
    const auto chosen =
        std::find(offeredShapes.begin(), offeredShapes.end(), GetProject()->choices.GetSelectionShape());
    // A current shape that isn't offered selects the first button instead.
    buttons.SetSelected(chosen == offeredShapes.end() ? 0 : int(chosen - offeredShapes.begin()));
    const int room = width() - 2 * kShapeButtons.margin;  // the last gap is left for the scroll bar
    // At least one column, even when the dock is narrower than a button, and at most five.
    const int columns = std::clamp(room / (kShapeButtons.button.width() + kShapeButtons.spacing), 1, kShapeColumns);
    // The extra row makes room for the button that opens a picture: 19 shapes in 5 columns make 20
    // buttons in 19 / 5 + 1 = 4 rows, and 20 shapes need 5.
    chooser->SetGrid(count / columns + 1, columns, false, false);
    connect(&buttons, &OLButtonsWnd::selChanged, this, &CDockSelectionsWnd::OnShapeChanged);
    connect(&buttons, &OLButtonsWnd::removed, this, &CDockSelectionsWnd::OnShapeRemoved);
    ShowPage(chooser);
}

void CDockSelectionsWnd::OnShapeChanged(int button) {
    if (size_t(button) < offeredShapes.size()) {
        GetProject()->choices.SetSelectionShape(offeredShapes[size_t(button)]);
        AnnounceSelection();
        return ShowPage(nullptr);
    }
    static QString folder;
    const QString path = AskOpenFile(this, Translate(Text::OpenPicture), folder,
                                     Translate(Text::Pictures) + QStringLiteral(" (*.jpg *.bmp *.png)"));
    // Without a path the chooser stays open, so another shape can still be picked.
    if (!path.isEmpty()) {
        MakeCustomShape(path);
    }
}

void CDockSelectionsWnd::MakeCustomShape(const QString &picture) {
    auto *pane = new CPictureColorWnd(picture, this);
    connect(pane, &CPictureColorWnd::cancel, this, [this] { ShowPage(nullptr); });
    connect(pane, &CPictureColorWnd::ok, this, [this, pane] {
        // After a failure the pane stays open with its settings; only success announces the
        // selection and closes it.
        if (!GetProject()->editing.AddCustomShape(pane->Path(), pane->Color(), pane->GetTolerance())) {
            return ShowWarning(this, Translate(Text::Shape), Translate(Text::PictureNotReadable));
        }
        AnnounceSelection();
        ShowPage(nullptr);
    });
    ShowPage(pane);
}

void CDockSelectionsWnd::OnShapeRemoved(int button) {
    // Read before the entry is erased, while button and shape still match.
    const int shape = offeredShapes.at(size_t(button));
    if (!AskToRemove(this, ShapeName(shape))) {
        SelectShape();  // the chooser has taken its button away
        return;
    }
    // The chooser has already dropped the button, so its entry goes too, or later clicks would be
    // translated to the wrong entry.
    offeredShapes.erase(offeredShapes.begin() + button);
    if (GetProject()->editing.RemoveCustomShape(shape)) {
        GetMainWnd().SetModified();
    }
    // Whichever shape was current, the selection is left without one after a removal.
    GetProject()->choices.SetSelectionShape(CMatrixSelection::kNoShape);
    AnnounceSelection();
}

void CDockSelectionsWnd::UpdateShapeIcon() {
    const int shape = GetProject()->choices.GetSelectionShape();
    // A shape number can be stored without its picture being present; the icon then is that of no
    // shape.
    const bool isThere = !GetProject()->shapes.At(shape).isNull();  // another computer may not have it
    shapeAction->setIcon(ShapePicture(isThere ? shape : CMatrixSelection::kNoShape));
}

// --- Following the project

void CDockSelectionsWnd::RefreshSelections() {
    isOutdated = false;
    saved->Relayout();  // selections go with their matrix
    live->Refresh();
}

void CDockSelectionsWnd::ProjectLoaded(bool) {
    // The index belonged to the list of the project before, so it is dropped before the panes are
    // refreshed.
    saved->Select(-1);
    ShowPage(nullptr);  // a chooser would offer the shapes of the project before
    SelectionChanged();
}

void CDockSelectionsWnd::SelectionChanged() {
    UpdateShapeIcon();
    RefreshSelections();
}

void CDockSelectionsWnd::SceneState(CMatrixScene &, bool) {
    // Only marks the panes: several scenes that start or stop between two ticks cost one refresh.
    isOutdated = true;
}

void CDockSelectionsWnd::ViewsOutdated(Views views) {
    // Adds to the mark and never clears it, since an earlier change may still wait for its
    // refresh.
    isOutdated |= views.testFlag(View::Selections);
    if (views.testFlag(View::Shape)) {
        UpdateShapeIcon();
    }
}

void CDockSelectionsWnd::TimerTick(int) {
    // While a time line plays the mark is kept, and the refresh follows on the first tick after it
    // stops. SelectionChanged doesn't wait for this.
    if (isOutdated && !GetMainWnd().IsTimeLinePlaying()) {
        RefreshSelections();
    }
}

void CDockSelectionsWnd::ProcessTrigger(const TriggerEvent &event) {
    for (const auto &selection : GetProject()->content.selections) {
        // Any state other than true chooses nothing. The loop goes on after a match, so selections
        // that share a trigger are all chosen, in list order.
        if (GetTriggerState(selection->triggers, event) == true) {
            ChooseSelection(*selection);
        }
    }
}
