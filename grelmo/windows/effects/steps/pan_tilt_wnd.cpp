/*
 * Keeps a movement path, its grid and four byte sliders in step. A position from the grid goes
 * through ShowPosition, which splits it over the sliders, and a moved slider goes through
 * TakeSliders, which joins the bytes and sets the grid. A shape button changes the caller's
 * PanTiltShape directly and has the grid rebuild itself from it.
 */
#include "grelmo/windows/effects/steps/pan_tilt_wnd.h"

#include "common/profiles/channel_types.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "common/widgets/editors/point_count_dlg.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/channel_sliders.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

/// For the first of PanTiltShapeChoices; the others have no button.
constexpr Icon24 kShapeIcons[] = {Icon24::LinesShape,      Icon24::CircleShape, Icon24::UprightEightShape,
                                  Icon24::LyingEightShape, Icon24::RandomShape, Icon24::StarShape,
                                  Icon24::CrossShape,      Icon24::FlowerShape};
constexpr int kShapesInRow = 4;

QString NameOf(const PanTiltShapeChoice &choice) {
    return choice.text ? Translate(*choice.text) : GetPanTiltShapeName(choice.type);
}

}  // namespace

CPanTiltWnd::CPanTiltWnd(PanTiltShape &shape, int start, QWidget *parent)
    : QWidget(parent), shape(shape), grid(new CPanTiltGrid(&shape, start, this)) {
    QBoxLayout *row = Editor::Row({Editor::Column({CreateShapeButtons(), grid, Editor::kStretch})});
    for (size_t part = 0; part < kParts; ++part) {
        // Both pan parts come before kTilt in the enum, so the comparison is enough to tell the
        // axis. Reordering Part would break it.
        const int type = part < kTilt ? ChannelType::Pan : ChannelType::Tilt;
        const QString suffix = part == kFinePan || part == kFineTilt ? QStringLiteral(" (fine)") : QString();
        sliders[part] = NewChannelSlider(GetChannelTypeName(type, kMapperProfiles) + suffix, type);
        connect(sliders[part], &CVSliderCtrl::valueChanged, this, &CPanTiltWnd::TakeSliders);
        row->addWidget(sliders[part]);
    }
    setLayout(row);
    connect(grid, &CPanTiltGrid::positionChanged, this, &CPanTiltWnd::ShowPosition);
    // The grid got its position before the signal was connected, so the sliders are filled once by
    // hand.
    ShowPosition(grid->Position().x(), grid->Position().y());
}

QLayout *CPanTiltWnd::CreateShapeButtons() {
    auto *buttons = new QGridLayout;
    buttons->setSpacing(Editor::kGap);
    for (int i = 0; i < int(std::size(kShapeIcons)); ++i) {
        // Icon and choice are paired by index, so the choices must begin in the order of
        // kShapeIcons. The callbacks keep their own copy, as they run long after this loop.
        const PanTiltShapeChoice choice = PanTiltShapeChoices()[i];
        buttons->addWidget(
            Editor::Button(
                kShapeIcons[i], [choice] { return NameOf(choice); }, [this, choice] { ChooseShape(choice); }),
            i / kShapesInRow, i % kShapesInRow);
    }
    return buttons;
}

void CPanTiltWnd::ChooseShape(const PanTiltShapeChoice &choice) {
    CNbPTPointsDlg dialog(NameOf(choice), choice.points, this);
    // A cancelled dialog leaves the shape untouched. After Accepted, the typed number is first
    // adjusted to the type, and the grid rebuilds last because it reads the shape through its
    // pointer.
    if (dialog.exec() == QDialog::Accepted) {
        shape.type = choice.type;
        shape.controlCount = AdjustPointCount(choice.type, dialog.Number());
        grid->RebuildShape();
    }
}

// Hidden fine sliders keep their values and still count in TakeSliders.
void CPanTiltWnd::ShowFineControls(bool on) {
    sliders[kFinePan]->setVisible(on);
    sliders[kFineTilt]->setVisible(on);
}

void CPanTiltWnd::ShowPosition(int pan, int tilt) {
    // Splits each 16-bit position into a high and a low byte: 33000 becomes 128 and 232.
    const int bytes[kParts] = {pan >> 8, pan & 255, tilt >> 8, tilt & 255};
    for (size_t part = 0; part < kParts; ++part) {
        sliders[part]->SetValue(bytes[part], false);
    }
}

// The reverse of ShowPosition: 128 << 8 | 232 gives 33000 again. The fine values must stay within
// 0 to 255, or they would spill into the high byte.
void CPanTiltWnd::TakeSliders() {
    grid->SetPosition(sliders[kPan]->Value() << 8 | sliders[kFinePan]->Value(),
                      sliders[kTilt]->Value() << 8 | sliders[kFineTilt]->Value());
}
