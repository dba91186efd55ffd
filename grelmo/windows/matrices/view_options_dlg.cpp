/*
 * Edits how the matrix view looks: cells, background and the display of intensities. The controls
 * write into the open project or the options at once, so the view follows while the dialog is
 * open. The cell controls go through ApplyCells, which rebuilds the view; the picture's controls
 * go through ShowPicture, which reads the state back from the project. To find out whether
 * anything has changed, the dialog compares a text of the settings taken at the end of its
 * construction with a fresh one.
 */
#include "grelmo/windows/matrices/view_options_dlg.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

#include "common/widgets/colors/color_label.h"
#include "common/widgets/form.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/views/matrix_view.h"

namespace {

constexpr float kHundredths = 100, kTenths = 10;
constexpr int kLargestCell = 100, kLargestPlaneCell = 200, kLargestSpace = 100;  // hundredths
constexpr float kUsualSpace = 0.05f;

ProjectContent &Project() {
    return GetProject()->content;
}

// Video output has no gaps between cells, nor has a flat matrix that is shown as a plane.
bool HasSpaces() {
    return Project().dmxOutput && (Project().layout.is3D || Project().view.separateCells);
}

QColor ViewColor() {
    return Project().view.color.isValid() ? Project().view.color : CSkinManager::Color(SkinColor::View);
}

}  // namespace

CViewOptionsDlg::CViewOptionsDlg(CMatrixView &matrixView, QWidget *parent)
    : CEntryDlg(Translate(Text::Options), parent), view(matrixView) {
    setMinimumWidth(400);
    QCheckBox *dims = Form::CheckBox(Text::ShowEffectsIntensity, GetOptions()->view.showIntensity);
    connect(dims, &QCheckBox::toggled, this, [](bool on) { GetOptions()->view.showIntensity = on; });
    Content().setSpacing(20);
    Content().addWidget(Form::Group(Text::Matrix, MakeCellControls()), 1);
    Content().addWidget(Form::Group(Text::Background, MakeBackgroundControls()));
    Content().addWidget(Form::Group(Text::DimmerView, Form::Row({dims, nullptr})));
    // ShowCells and ShowPicture use the controls that the Make methods create, so they come after
    // them.
    ShowCells();
    ShowPicture();
    // Taken last, so that nothing the set-up may write counts as a change by the user.
    textBefore = Written();
}

/// The picture's pixels follow the camera, so its place in the plane counts.
QByteArray CViewOptionsDlg::Written() const {
    // A scratch project that holds only what this dialog edits, so that other changes don't count.
    // It is written as it would be for the file; the display of intensities belongs to the options
    // and is appended.
    ProjectContent shown;
    shown.layout.cells = Project().layout.cells;
    shown.view = Project().view;
    shown.view.background.rect = view.camera.ScreenToPlane(shown.view.background.rect).toRect();
    return StoredText([&shown](CProjectXml &file) { WriteViewOptions(file, shown); }) +
           QByteArray::number(GetOptions()->view.showIntensity);
}

bool CViewOptionsDlg::IsChanged() const {
    // Compares values, not actions: a setting that the user has put back himself counts as
    // unchanged.
    return Written() != textBefore;
}

void CViewOptionsDlg::done(int result) {
    // Accepting and rejecting both pass through here, so the picture is released in the view
    // however the dialog closes.
    view.EnableBackgroundPicture(false);
    CEntryDlg::done(result);
}

// --- Cells

QLayout *CViewOptionsDlg::MakeCellControls() {
    auto *grid = new QGridLayout;
    grid->setSpacing(20);
    // The first row depends on the project: transparency for a volume, the type for flat DMX
    // output, nothing for video. The axes follow from row 1 on.
    if (Project().layout.is3D) {
        // Runs from 1 to 10, that is from 0.1 to 1.0, so the cells can't become fully invisible.
        // An alpha of 0.7 shows as 7.
        auto *alpha = new CSpinButtonCtrl(1, int(kTenths), false, this);
        alpha->SetValue(qRound(Project().view.cellAlpha * kTenths));
        connect(alpha, &CSpinButtonCtrl::valueChanged, this,
                [](int tenths) { Project().view.cellAlpha = float(tenths) / kTenths; });
        grid->addWidget(Form::Label(Text::Transparency), 0, 0);
        grid->addWidget(alpha, 0, 1);
    } else if (Project().dmxOutput) {
        AddTypeRow(*grid);
    }
    for (int axis = 0; axis < (Project().layout.is3D ? 3 : 2); ++axis) {
        AddAxis(*grid, axis);
    }
    return grid;
}

void CViewOptionsDlg::AddTypeRow(QGridLayout &grid) {
    QRadioButton *matrix = Form::Radio(Text::Matrix), *plane = Form::Radio(Text::Plane);
    (Project().view.separateCells ? matrix : plane)->setChecked(true);
    grid.addWidget(Form::Label(Text::Type), 0, 0);
    grid.addLayout(Form::Row({nullptr, matrix, nullptr, plane, nullptr}), 0, 1, 1, 3);
    // One connection serves both buttons: choosing the plane switches this one off and calls
    // SetMatrixType(false). It is made after the initial setChecked, which therefore changes
    // nothing.
    connect(matrix, &QRadioButton::toggled, this, &CViewOptionsDlg::SetMatrixType);
}

// Must be called in the order X, Y, Z: ShowCells uses the position in `axes` as the index of the
// component. Each axis takes two columns, so Z gets columns 4 and 5.
void CViewOptionsDlg::AddAxis(QGridLayout &grid, int axis) {
    const auto label = [axis](Text text) {
        return Form::Label([text, axis] { return Translate(text) + ' ' + QChar('X' + axis); });
    };
    // The pointer to member lets one function make the controls for both size and spacing. Sizes
    // start at 1 and spaces at 0, so a cell never vanishes.
    const auto spin = [this, axis](int minimum, int maximum, QVector3D CellGeometry::*values) {
        auto *control = new CSpinButtonCtrl(minimum, maximum, false, this);
        connect(control, &CSpinButtonCtrl::valueChanged, this, [this, axis, values](int hundredths) {
            // Changes one component in a copy and hands the whole geometry to SetCells; the other
            // axes keep their values.
            CellGeometry cells = Project().layout.cells;
            (cells.*values)[axis] = float(hundredths) / kHundredths;
            Project().layout.SetCells(cells);
            ApplyCells();
        });
        return control;
    };
    const AxisControls &added =
        axes.emplace_back(AxisControls{spin(1, kLargestCell, &CellGeometry::size), label(Text::Space),
                                       spin(0, kLargestSpace, &CellGeometry::spacing)});
    grid.addWidget(label(Text::Size), 1, 2 * axis);
    grid.addWidget(added.size, 1, 2 * axis + 1);
    grid.addWidget(added.spaceLabel, 2, 2 * axis);
    grid.addWidget(added.space, 2, 2 * axis + 1);
}

void CViewOptionsDlg::SetMatrixType(bool separateCells) {
    // A gap as wide as the pitch would leave no cell.
    const QVector3D pitch = Project().layout.cells.Pitch();
    // At least a hundredth is left for the cell, the smallest size the controls allow. A pitch of
    // 0.10 gets the usual gap of 0.05, a pitch of 0.04 only 0.03. Z doesn't matter, as only flat
    // matrices offer the choice.
    GetProject()->SetViewMatrixType(separateCells,
                                    std::min(kUsualSpace, std::min(pitch.x(), pitch.y()) - 1 / kHundredths));
    ShowCells();
    ApplyCells();
}

void CViewOptionsDlg::ShowCells() {
    const CellGeometry cells = Project().layout.cells;
    for (int axis = 0; axis < int(axes.size()); ++axis) {
        const AxisControls &controls = axes[size_t(axis)];
        // Without spaces a cell may fill the whole pitch, hence the wider range: 1.50 shows as 150
        // in a plane, but as 100 where there are spaces.
        const int largest = HasSpaces() ? kLargestCell : kLargestPlaneCell;
        // Filling the control must not count as an edit: valueChanged would write the shown,
        // perhaps clamped size back into the project. The range comes first, or the old one could
        // cut the new value.
        const QSignalBlocker quiet(controls.size);
        controls.size->SetRange(1, largest);
        controls.size->SetValue(std::min(largest, qRound(cells.size[axis] * kHundredths)));
        controls.space->SetValue(qRound(cells.spacing[axis] * kHundredths));
        controls.spaceLabel->setVisible(HasSpaces());
        controls.space->setVisible(HasSpaces());
    }
}

void CViewOptionsDlg::ApplyCells() {
    FollowMatrices();
    view.Rebuild();
}

// --- Background

QLayout *CViewOptionsDlg::MakeBackgroundControls() {
    auto *color = new CColorLabel(ViewColor(), true, this);
    color->setFixedSize(60, 60);
    showsPicture = Form::CheckBox(Form::CCaption(Text::Picture).WithColon());
    QPushButton *browse = Form::Button("...");
    browse->setFixedSize(26, 22);
    browse->setFocusPolicy(Qt::NoFocus);
    picturePath = Form::Display();
    QRadioButton *fullScreen = Form::Radio(Text::Fullscreen), *resized = Form::Radio(Text::Resize);
    (Project().view.background.fit ? fullScreen : resized)->setChecked(true);
    auto *intensity = new CHorizontalSlider(this);
    intensity->SetValue(qRound(Project().view.background.opacity * kHundredths), false);

    auto *grid = new QGridLayout;
    grid->setSpacing(10);
    grid->setColumnStretch(1, 1);
    grid->addWidget(Form::Label(Text::Color), 0, 0);
    grid->addWidget(color, 0, 1, Qt::AlignHCenter);
    grid->addWidget(showsPicture, 1, 0);
    grid->addLayout(Form::Row({browse, picturePath}), 1, 1);
    grid->addWidget(Form::Label(Text::Mode), 2, 0);
    grid->addLayout(Form::Row({fullScreen, resized, nullptr}), 2, 1);
    Form::AddRow(grid, Text::Intensity, intensity);

    connect(color, &CColorLabel::pressed, this, [this, color] {
        // A cancel leaves the colour alone. Without a colour of its own the project starts from
        // the skin's, and a choice then fixes it in the project.
        if (const std::optional<QColor> chosen = AskColor(this, ViewColor())) {
            color->SetColor(Project().view.color = *chosen);
            GetMapper().ViewsOutdated(View::Selections);
        }
    });
    // On `clicked`, because ShowPicture sets the box itself and `toggled` would lead back into
    // SwitchPicture.
    connect(showsPicture, &QCheckBox::clicked, this, &CViewOptionsDlg::SwitchPicture);
    connect(browse, &QPushButton::clicked, this, &CViewOptionsDlg::BrowsePicture);
    connect(fullScreen, &QRadioButton::toggled, this, [this](bool on) {
        Project().view.background.fit = on;
        ShowPicture();
    });
    connect(intensity, &CHorizontalSlider::sliderMoved, this,
            [](int percent) { Project().view.background.opacity = float(percent) / kHundredths; });
    return grid;
}

// Clears `shown` first and leaves it to the view's SetBackgroundPicture to bring the picture up.
// Without a file, or if the view can't take the stored one, the user is asked for another.
// ShowPicture then sets the box to what came of it, so it may spring back to off.
void CViewOptionsDlg::SwitchPicture(bool on) {
    Project().view.background.shown = false;
    const QString file = Project().view.background.file;
    if (on && (file.isEmpty() || !view.SetBackgroundPicture(file))) {
        BrowsePicture();
    }
    ShowPicture();
}

void CViewOptionsDlg::BrowsePicture() {
    // Static, so the folder outlasts the dialog and the next one starts from it.
    static QString folder = "Media";
    // After a cancel the path is empty, and the picture in use stays.
    if (const QString file = AskBackgroundPicture(this, folder); !file.isEmpty()) {
        view.SetBackgroundPicture(file);
        ShowPicture();
    }
}

void CViewOptionsDlg::ShowPicture() {
    const ViewBackground &background = Project().view.background;
    showsPicture->setChecked(background.shown);
    picturePath->setText(background.file);
    // The view gets true only for a picture that is shown in the resize mode; one that fills the
    // screen has no place of its own to change.
    view.EnableBackgroundPicture(background.shown && !background.fit);
}
