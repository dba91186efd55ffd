/*
 * Edits a fan with three sliders and tells its owner which axes to apply again. A slider reports
 * its own axes, while a picked preset sets all three sliders and reports both axes. SetFan is
 * silent, so the owner can load a fan without starting a change. The show is read just for the
 * number of selected fixtures, and the window's place goes to the options whenever it is hidden.
 */
#include "tarvik/windows/presets/pan_tilt/pan_tilt_offset_wnd.h"

#include <QBoxLayout>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/program/window_places.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/presets/pan_tilt/offset_preset.h"

namespace {

constexpr int kLargestStep = 64;
constexpr QSize kResetButton(34, 24);
constexpr QSize kFirstSize(240, 240);

}  // namespace

CPanTiltOffsetWnd::CPanTiltOffsetWnd(const QPoint &firstPlace, QWidget *parent) : QDialog(parent) {
    setWindowTitle(Translate(Text::Offset));
    setPalette(QPalette(CSkinManager::Color(SkinColor::PanelLight)));
    setFocusPolicy(Qt::StrongFocus);
    setFocus();  // not a slider's number, which would take the keys of triggers
    // Keys that arrive here are meant for the parent, so the controls below should not take the
    // focus lightly.
    PassKeysToParent(*this);

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(6, 6, 6, 6);
    row->setSpacing(10);
    row->addStretch();
    pan = AddSlider(*row, QStringLiteral("dX"), Qt::Horizontal);
    tilt = AddSlider(*row, QStringLiteral("dY"), Qt::Vertical);
    // Pan and tilt share the reference, so moving it reports both axes.
    reference = AddSlider(*row, QStringLiteral("Ref"), Qt::Horizontal | Qt::Vertical);
    row->addStretch();
    auto *presets = new COffsetPreset(this);
    row->addWidget(presets);
    row->addStretch();

    connect(presets, &COffsetPreset::picked, this, [this](int slot) {
        SetFan(COffsetPreset::Get(slot));
        // SetFan emits nothing, so the pick is reported by hand.
        emit fanChanged(Qt::Horizontal | Qt::Vertical);
    });
    connect(presets, &COffsetPreset::saveRequested, this, [this](int slot) { COffsetPreset::Save(slot, GetFan()); });

    // Must come before Restore, or it would overwrite the stored place.
    setGeometry({firstPlace, kFirstSize});
    CWindowPlaces::Restore(*this, GetOptions()->offsetWindow);
}

CProSlider *CPanTiltOffsetWnd::AddSlider(QHBoxLayout &row, const QString &caption, Qt::Orientations axes) {
    auto *slider = new CProSlider(caption, false, this);
    slider->setObjectName(caption);
    // For the reference this range is temporary; SetFan replaces it.
    slider->SetRange(-kLargestStep, kLargestStep);
    connect(slider, &CProSlider::sliderMoved, this, [this, axes] { emit fanChanged(axes); });

    auto *reset = new QPushButton(CSkinManager::Picture(Icon16::Tick), {}, this);
    reset->setFlat(true);
    reset->setFixedSize(kResetButton);
    // Without this a click would take the focus from the window.
    reset->setFocusPolicy(Qt::NoFocus);
    // Buttons in a dialog are auto-default, and Enter could press one of them.
    reset->setAutoDefault(false);
    // Passes true where SetFan passes false, since a reset is a change by the user and not a
    // silent update.
    connect(reset, &QPushButton::pressed, slider, [slider] { slider->SetValue(0, true); });

    auto *column = new QVBoxLayout;
    column->setSpacing(2);
    column->addWidget(slider, 1);
    column->addWidget(reset);
    row.addLayout(column);
    return slider;
}

Fan CPanTiltOffsetWnd::GetFan() const {
    return {pan->Value(), tilt->Value(), reference->Value()};
}

void CPanTiltOffsetWnd::SetFan(const Fan &fan) {
    pan->SetValue(fan.pan, false);
    tilt->SetValue(fan.tilt, false);
    // Set before the value, so the value meets the range of the present selection. Five fixtures
    // give 0 to 4; an empty selection would give -1 and is held at 0.
    reference->SetRange(0, std::max(GetShow()->selection.Fixtures().size() - 1, 0));
    reference->SetValue(fan.reference, false);
}

// Runs also when the owner hides the window, so the place is kept without the user closing it.
void CPanTiltOffsetWnd::hideEvent(QHideEvent *) {
    GetOptions()->offsetWindow = CWindowPlaces::PlaceOf(*this);
}
