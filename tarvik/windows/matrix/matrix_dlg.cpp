/*
 * Lets the user arrange the cells of a lamp matrix, number them, edit their beams and light them
 * one after another. The grid and the panels for size and order show the same layout, so the grid
 * is refreshed after a panel has changed it. UpdateControls derives what is enabled from whether a
 * preview runs, whether beams are edited and whether cells are selected; it has to run after each
 * change of these. A preview runs exactly while finder holds a value, and it excludes both kinds
 * of editing.
 */
#include "tarvik/windows/matrix/matrix_dlg.h"

#include <QActionGroup>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QScreen>
#include <QScrollArea>
#include <QSlider>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/matrix/matrix_order_panel.h"
#include "tarvik/windows/matrix/matrix_size_panel.h"
#include "tarvik/windows/matrix/matrix_wnd.h"
#include "tarvik/windows/patch/beams_look.h"

namespace {

// Screen space that stays free around the grid when the window opens, and below that the distance
// kept from the screen's edge when it grows.
constexpr QSize kScreenReserve(400, 400);
constexpr int kEdgeReserve = 100;

// The scroll area takes ownership of the content, and stretches it when there is more room than it
// needs.
QScrollArea *NewArea(QWidget *content) {
    auto *area = new QScrollArea;
    area->setWidgetResizable(true);
    area->setAlignment(Qt::AlignCenter);
    area->setWidget(content);
    return area;
}

// Tells whether the numbering runs row by row, each from left to right. In a 2 x 2 matrix the
// order (0,0), (1,0), (0,1), (1,1) does. A snake that goes from (1,0) to (1,1) and then back to
// (0,1) doesn't, as (1,1) sorts after (0,1). An empty order counts as in rows.
bool IsInRows(const CMatrixLayout &matrix) {
    const auto isBefore = [&matrix](int a, int b) {
        const QPoint first = matrix.Cells()[size_t(a)].place, second = matrix.Cells()[size_t(b)].place;
        return std::pair(first.y(), first.x()) < std::pair(second.y(), second.x());
    };
    const QVector<int> order = matrix.BuildOrder();
    return std::is_sorted(order.begin(), order.end(), isBefore);
}

}  // namespace

// A layout that isn't numbered in plain rows is taken as wired by hand, so that numbering it anew
// asks first. The cells are also kept as they were on opening, for IsChanged to compare with.
CMatrixDlg::CMatrixDlg(CProfile &edited, CMatrixLayout &editedLayout, int mostFixtures, QWidget *parent)
    : CEntryDlg(Translate(Text::Matrix), parent),
      profile(edited),
      matrix(editedLayout),
      grid(new CMatrixWnd(matrix)),
      beams(new CBeamsView(GetBeamsLook())),
      gridArea(NewArea(grid)),
      beamsArea(NewArea(beams)),
      sizePanel(new CMatrixSizePanel(matrix, mostFixtures, this)),
      orderPanel(new CMatrixOrderPanel(matrix, this)),
      playSlider(new QSlider(Qt::Horizontal, this)),
      isWired(!IsInRows(matrix)),
      opening(matrix.Plan().cells) {
    auto *bar = new QToolBar(this);
    bar->setIconSize({32, 32});
    AddEditing(*bar);
    AddDisplay(*bar);
    AddPreview(*bar);
    UseToolButtonStyle(bar);
    // Keeps the window wide enough for the whole bar, so that no button moves into the overflow
    // menu.
    bar->setMinimumWidth(bar->sizeHint().width());

    auto *row = new QHBoxLayout;
    row->addWidget(gridArea, 1);
    row->addWidget(beamsArea, 1);
    row->addWidget(orderPanel);
    // Grid and beams share one place in the row, and EditBeams swaps which of them is visible.
    beamsArea->hide();
    Content().addWidget(bar);
    Content().addWidget(sizePanel);
    Content().addLayout(row, 1);

    connect(grid, &CMatrixWnd::selChanged, this, &CMatrixDlg::UpdateControls);
    // Slots run in the order in which they were connected: the selection, which may name cells
    // that are gone, is cleared before the grid is refreshed.
    connect(sizePanel, &CMatrixSizePanel::layoutChanged, grid, &CMatrixWnd::ClearSelection);
    connect(sizePanel, &CMatrixSizePanel::layoutChanged, grid, &CMatrixWnd::Refresh);
    connect(sizePanel, &CMatrixSizePanel::sizeApplied, this, &CMatrixDlg::FitToMatrix);
    connect(orderPanel, &CMatrixOrderPanel::orderChosen, this, [this](const auto &order, auto universe) {
        // No selection means that all cells get new numbers, and only then is the user asked about
        // the wiring.
        const bool all = grid->Selection().isEmpty();
        if (!all || MayNumberAll()) {
            matrix.ApplyOrder(order, grid->Selection(), universe);
            // Numbering all cells leaves nothing made by hand, so the next time nobody is asked.
            // Numbering a part does, and the question comes back.
            isWired = !all;
            grid->Refresh();
        }
    });
    UpdateControls();
}

bool CMatrixDlg::MayNumberAll() {
    // Asks only if there is a wiring to lose. On false the caller must leave the layout alone.
    return !isWired || AskToGoOn(this, windowTitle(), Translate(Text::WiredFixturesWouldMove));
}

// --- The tool bar

void CMatrixDlg::AddEditing(QToolBar &bar) {
    editingActions += bar.addAction(CSkinManager::Picture(Icon32::New), Translate(Text::New), this, [this] {
        if (MayNumberAll()) {
            matrix.ResetLayout();
            isWired = false;
            grid->ClearSelection();
        }
    });
    // Gets its icon and text from UpdateControls, as it adds or removes by turns. It isn't among
    // the editingActions because it also needs a selection or a band.
    addRemoveAction = bar.addAction({}, grid, &CMatrixWnd::AddRemoveCells);
    bar.addSeparator();

    auto *modes = new QActionGroup(this);
    modes->addAction(bar.addAction(CSkinManager::Picture(Icon32::Select), Translate(Text::Select), this,
                                   [this] { grid->SetMode(CMatrixWnd::Mode::Select); }));
    modes->addAction(bar.addAction(CSkinManager::Picture(Icon32::AddOrRemove),
                                   Translate(Text::Add) + " / " + Translate(Text::Remove), this,
                                   [this] { grid->SetMode(CMatrixWnd::Mode::AddRemove); }));
    for (QAction *mode : modes->actions()) {
        mode->setCheckable(true);
        editingActions += mode;
    }
    modes->actions().first()->setChecked(true);
    bar.addSeparator();

    beamsAction = bar.addAction(CSkinManager::Picture(Icon32::Beams), Translate(Text::Edit));
    beamsAction->setCheckable(true);
    // Bound to toggled and not to triggered, because done() unchecks the action by code and needs
    // EditBeams to run then too.
    connect(beamsAction, &QAction::toggled, this, &CMatrixDlg::EditBeams);
}

void CMatrixDlg::AddDisplay(QToolBar &bar) {
    for (QAction *toggle :
         {bar.addAction(CSkinManager::Picture(Icon32::DrawingType), Translate(Text::TypeOfDrawing) + " (Address / Id)",
                        grid, &CMatrixWnd::ShowNumbers),
          bar.addAction(CSkinManager::Picture(Icon32::FixturesPath), Translate(Text::DrawFixturesPath), grid,
                        &CMatrixWnd::ShowPath)}) {
        toggle->setCheckable(true);
        editingActions += toggle;
    }
    auto *zoom = new QSlider(Qt::Horizontal, this);
    zoom->setRange(0, CMatrixWnd::kZoomLevels - 1);
    zoom->setPageStep(1);
    zoom->setValue(CMatrixWnd::kFirstZoom);
    zoom->setTickPosition(QSlider::TicksAbove);
    zoom->setFixedWidth(60);
    connect(zoom, &QSlider::valueChanged, grid, &CMatrixWnd::SetZoom);
    // Each click goes one level up and wraps round: with four levels, 2 is followed by 3 and then
    // by 0.
    editingActions += bar.addAction(CSkinManager::Picture(Icon32::Display), Translate(Text::Display), zoom,
                                    [zoom] { zoom->setValue((zoom->value() + 1) % CMatrixWnd::kZoomLevels); });
    bar.addSeparator();
    // The bar disables an inserted widget through the action that it returns for it, so the slider
    // follows the other editing actions.
    editingActions += bar.addWidget(zoom);
    bar.addSeparator();
}

void CMatrixDlg::AddPreview(QToolBar &bar) {
    playAction = bar.addAction(CSkinManager::Picture(Icon32::Play), Translate(Text::Play), this, &CMatrixDlg::Play);
    nextAction = bar.addAction(CSkinManager::Picture(Icon32::Next), Translate(Text::Next), this, &CMatrixDlg::Next);
    bar.addSeparator();
    bar.addWidget(playSlider);
    // The one path by which the lit cell changes during a preview: the timer, Next and the user's
    // dragging all just move the slider.
    connect(playSlider, &QSlider::valueChanged, this, &CMatrixDlg::LightCurrent);
    connect(&timer, &QTimer::timeout, this, &CMatrixDlg::Step);
}

void CMatrixDlg::UpdateControls() {
    const bool isPlaying = finder.has_value();
    const bool isEditing = !isPlaying && !beamsAction->isChecked();
    const bool hasSelection = !grid->Selection().isEmpty();
    // With no selection but a band drawn in the grid, the button adds cells; otherwise it removes
    // the selected ones.
    const bool adds = !hasSelection && grid->HasBand();
    for (QAction *action : qAsConst(editingActions)) {
        action->setEnabled(isEditing);
    }
    addRemoveAction->setEnabled(isEditing && (hasSelection || adds));
    addRemoveAction->setIcon(CSkinManager::Picture(adds ? Icon32::Add : Icon32::Remove));
    addRemoveAction->setText(Translate(adds ? Text::Add : Text::Remove));
    beamsAction->setEnabled(!isPlaying);
    // Stays enabled during a preview, since the same button stops it.
    playAction->setEnabled(!beamsAction->isChecked());
    playAction->setIcon(CSkinManager::Picture(isPlaying ? Icon32::Stop : Icon32::Play));
    nextAction->setEnabled(isPlaying);
    playSlider->setEnabled(isPlaying);
    sizePanel->setEnabled(isEditing);
    sizePanel->UpdateRanges();
    orderPanel->setEnabled(isEditing);
    orderPanel->SetHasSelection(hasSelection);
}

// --- The preview

void CMatrixDlg::Play() {
    if (finder) {
        timer.stop();
        // Reset before the slider goes back to 0, so that the LightCurrent this calls returns at
        // once and lights nothing.
        finder.reset();
        playSlider->setValue(0);
        grid->EndPreview();
    } else {
        // The order is built once for the whole preview. It stays valid because UpdateControls
        // disables editing until the preview ends.
        previewOrder = matrix.BuildOrder();
        playSlider->setRange(0, std::max(previewOrder.size() - 1, 0));
        finder.emplace();
        timer.start(CLampFinder::kStepMs);
        // The slider already stands at 0 and sends no valueChanged, so the first cell has to be
        // lit by hand.
        LightCurrent();
    }
    UpdateControls();
}

void CMatrixDlg::Next() {
    // The first press only halts the automatic run at the current cell; each further press goes
    // one cell on.
    if (timer.isActive()) {
        timer.stop();
    } else {
        Step();
    }
}

void CMatrixDlg::Step() {
    // Waits while the user holds the slider. After the last cell it starts again: with a maximum
    // of 3, 3 is followed by (3 + 1) % 4 = 0.
    if (!playSlider->isSliderDown()) {
        playSlider->setValue((playSlider->value() + 1) % (playSlider->maximum() + 1));
    }
}

void CMatrixDlg::LightCurrent() {
    if (!finder) {
        return;
    }
    // An empty matrix has no cell at 0, which gives -1: the grid is told so, and no lamp is lit.
    const int cell = previewOrder.value(playSlider->value(), -1);
    grid->ShowPreview(cell);
    if (cell >= 0) {
        // A position counts through all universes. With 512 channels in each, position 515 is
        // channel 3 of universe 1, both counted from 0.
        const int position = matrix.Cells()[size_t(cell)].position;
        finder->Light(position / kUniverseChannels, position % kUniverseChannels, matrix.Channels());
    }
}

void CMatrixDlg::EditBeams(bool on) {
    if (on) {
        beams->LoadBeams(&profile);
    } else {
        // Leaving the beams view is what writes them into the profile.
        beams->SaveBeams(profile);
    }
    gridArea->setHidden(on);
    beamsArea->setVisible(on);
    UpdateControls();
}

// --- The window

bool CMatrixDlg::IsChanged() const {
    // A size that was typed but not yet applied counts as a change too, since accepting the dialog
    // applies it.
    return !(matrix.Plan().cells == opening) || sizePanel->HasTypedSize();
}

void CMatrixDlg::done(int result) {
    timer.stop();
    finder.reset();
    if (result == Accepted) {
        // If the beams are still shown, this runs EditBeams(false) and so saves them. On any other
        // result that step is left out.
        beamsAction->setChecked(false);
        if (sizePanel->HasTypedSize()) {
            sizePanel->ApplyMatrixSize();  // who types 4 x 2 and confirms doesn't want the hundred that were offered
        }
    }
    CEntryDlg::done(result);
}

void CMatrixDlg::keyPressEvent(QKeyEvent *event) {
    // With a selection the action stands for removing, so the key does the same as the button.
    if (event->key() == Qt::Key_Delete && !grid->Selection().isEmpty()) {
        addRemoveAction->trigger();
    } else {
        CEntryDlg::keyPressEvent(event);
    }
}

QSize CMatrixDlg::SizeAround(const QSize &shown) const {
    // Takes the window without its grid area and adds the wanted content: a window of 800 x 600
    // with an area of 500 x 400 needs 602 x 402 to show 300 x 200. The layout must have given the
    // area its size for this to hold.
    return size() - gridArea->size() + shown + QSize(2, 2);
}

void CMatrixDlg::showEvent(QShowEvent *event) {
    // Opens in the middle of the parent's screen, so there must be a parent. On 1920 x 1080 free
    // pixels the grid gets at most 1520 x 680, and the window is never smaller than its contents
    // allow.
    const QRect room = parentWidget()->screen()->availableGeometry();
    QRect place(QPoint(),
                SizeAround(grid->minimumSize().boundedTo(room.size() - kScreenReserve)).expandedTo(minimumSizeHint()));
    place.moveCenter(room.center());
    setGeometry(place);
    CEntryDlg::showEvent(event);
}

void CMatrixDlg::FitToMatrix() {
    const QPoint room = screen()->availableGeometry().bottomRight() - geometry().topLeft();
    // Where the window is already so near the edge that no room is left, the limit is dropped and
    // the wanted size counts.
    const auto limited = [](int wanted, int most) { return most > 0 ? std::min(wanted, most) : wanted; };
    const QSize wanted = SizeAround(grid->minimumSize());
    const QSize fitted(limited(wanted.width(), room.x() - kEdgeReserve),
                       limited(wanted.height(), room.y() - kEdgeReserve));
    // A window that is large enough in both directions keeps its size, so a smaller matrix doesn't
    // shrink it.
    if (fitted.width() > width() || fitted.height() > height()) {
        resize(fitted);
    }
}
