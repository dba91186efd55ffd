/*
 * Builds the tool window of figures, grid fields and two sliders, and keeps their state in one
 * shape. A click on a figure or, for a grid, on a way gathers the fields into the shape and emits
 * shapeChanged; a slider writes its own value and emits sizeChanged. The receiver then reads the
 * result through Shape().
 */
#include "grelmo/windows/patch/strips/strip_shape_dlg.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/form.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

/// In the order of StripShape::Kind.
constexpr std::pair<Icon32, Text> kFigures[] = {{Icon32::Circle, Text::Circle},
                                                {Icon32::Triangle, Text::Triangle},
                                                {Icon32::Square, Text::Square},
                                                {Icon32::Matrix, Text::Matrix}};

}  // namespace

CStripShapeDlg::CStripShapeDlg(QWidget *parent) : QDialog(parent, Qt::Tool) {
    setWindowTitle(Translate(Text::Shape));
    auto *figures = new OLButtonsWnd({{48, 48}, 10, 10, 8}, this);
    for (const auto &[icon, text] : kFigures) {
        figures->AddButton(CSkinManager::Picture(icon), Translate(text));
    }
    figures->SetGrid(1, figures->Count());
    CSpinButtonCtrl *columns = NewAxisSpin(Axis::X, kLongestPatchSide, false);
    CSpinButtonCtrl *rows = NewAxisSpin(Axis::Y, kLongestPatchSide, false);
    columns->SetValue(shape.columns);
    rows->SetValue(shape.rows);
    OLButtonsWnd *ways = NewWayButtons(48);
    ways->SetSelected(shape.way);
    auto *across = new CVSliderCtrl(this), *down = new CVSliderCtrl(this);
    for (const auto &[control, value] : {std::pair{across, &shape.across}, {down, &shape.down}}) {
        control->SetRange(0, 100);
        control->SetValue(*value, false);
        // The pointer leads into the member shape, which is assigned in place, so it still holds
        // after a change of figure. It is captured by a name of its own since C++17 lambdas can't
        // capture a structured binding. A percentage that is already set emits nothing.
        connect(control, &CVSliderCtrl::valueChanged, this, [this, value = value](int percent) {
            if (std::exchange(*value, percent) != percent) {
                emit sizeChanged();
            }
        });
    }
    auto *buttons = new CCustomButtonBox(kOkButton, {}, this);

    auto *gridChoices = new QVBoxLayout;
    gridChoices->addLayout(Form::Row({nullptr, columns, NewTimesLabel(), rows, nullptr}));
    gridChoices->addWidget(ways, 0, Qt::AlignHCenter);
    auto *layout = new QGridLayout(this);
    layout->setContentsMargins(20, 20, 20, 20);
    layout->setSpacing(20);
    layout->addWidget(figures, 0, 0, Qt::AlignHCenter);
    layout->addWidget(Form::Group(Text::Matrix, gridChoices), 1, 0);
    layout->addWidget(across, 0, 1, 2, 1);
    layout->addWidget(down, 0, 2, 2, 1);
    layout->addWidget(buttons, 2, 0, 1, 3);

    figures->setObjectName("figures");
    ways->setObjectName("ways");
    across->setObjectName("across");
    // The fields have no signals of their own tied to the shape, so turning columns or rows has no
    // effect until a figure or way is clicked.
    const auto announce = [=] {
        shape.columns = columns->GetValue();
        shape.rows = rows->GetValue();
        shape.way = ways->Selected();
        emit shapeChanged();
    };
    connect(figures, &OLButtonsWnd::selChanged, this, [=](int kind) {
        // Resets the shape to the defaults of the new kind, which drops columns, rows and way too;
        // announce puts those back from the controls. The down slider applies from Rectangle on
        // and shows 0 for the kinds before it.
        shape = {StripShape::Kind(kind)};
        down->setEnabled(kind >= StripShape::Rectangle);
        across->SetValue(shape.across, false);
        down->SetValue(down->isEnabled() ? shape.down : 0, false);
        announce();
    });
    connect(ways, &OLButtonsWnd::selChanged, this, [=] {
        // For other figures nothing is announced; the way is read at the next click on a figure.
        if (shape.kind == StripShape::Grid) {
            announce();
        }
    });
    connect(buttons->okButton, &QPushButton::clicked, this, &QDialog::accept);
}
