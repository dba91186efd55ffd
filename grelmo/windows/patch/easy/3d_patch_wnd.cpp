/*
 * Keeps a wiring and an address range, and sends each change of them through Rewire(), which
 * copies the range into the wiring and brings the view, the test bar and the panel up to date. The
 * view holds the fixtures that come of it, and test steps are indices into them. The layouts are
 * made from the wiring itself; the view just tells MakeResult() whether there are fixtures at all.
 */
#include "grelmo/windows/patch/easy/3d_patch_wnd.h"

#include <QBoxLayout>
#include <QCheckBox>

#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/windows/patch/easy/3d_matrix_view.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/parts/test_play_bar.h"
#include "grelmo/windows/patch/parts/wiring_panel.h"

C3DPatchWnd::C3DPatchWnd(const PixelProfile &profile, const Wiring &first, bool mayBeVolume, CTestOutput &output)
    : CPatchPage(profile, first.startChannel, output),
      wiring(first),
      range{first.startChannel, first.firstAddress, first.lastAddress, first.channels},
      offersVolume(mayBeVolume),
      beams(profile->GetBeamCount()),
      view(new C3DMatrixView(output, this)),
      panel(new CWiringPanel(first.zWay)),
      asVolume(Form::CheckBox(Text::Matrix3D)) {
    if (range.PerUniverse() < 1) {
        range.FillUniverses();
    }
    AddTool(tools, Icon32::ViewXY, "XY", [this] { view->SetAngles(CVolumeView::kPlaneXY); });
    AddTool(tools, Icon32::ViewXZ, "XZ", [this] { view->SetAngles(CVolumeView::kPlaneXZ); });
    AddTool(tools, Icon32::ViewYZ, "YZ", [this] { view->SetAngles(CVolumeView::kPlaneYZ); });
    pathTool = AddTool(tools, Icon32::PathHidden, Translate(Text::DrawFixturesPath), [this] {
        view->ShowPath(!view->ShowsPath());
        ShowIcon(pathTool, view->ShowsPath() ? Icon32::PathShown : Icon32::PathHidden);
    });
    // Set before ConnectPanel(), so that showing the first values doesn't rewire a page that is
    // still being built.
    panel->stopsAtEndOfZ->setChecked(wiring.jumpUniverse);
    panel->xyWays->SetSelected(wiring.xyWay);
    panel->column->addWidget(asVolume);
    Arrange(nullptr, view, panel);
    ConnectPanel();
    connect(view, &C3DMatrixView::setAddress, finder, &CChannelFields::SetChannel);
    Rewire();
}

void C3DPatchWnd::ConnectPanel() {
    const auto set = [this](auto &field) {
        // `field` is a member of `wiring`, which lives as long as the page, so the handler may
        // hold the reference after `set` has returned.
        return [this, &field](int value) {
            field = value;
            Rewire();
        };
    };
    connect(panel->stopsAtEndOfZ, &QCheckBox::toggled, this, set(wiring.jumpUniverse));
    connect(panel->xyWays, &OLButtonsWnd::selChanged, this, set(wiring.xyWay));
    connect(panel, &CWiringPanel::zWayChosen, this, set(wiring.zWay));
    connect(panel, &CWiringPanel::rangeChosen, this, [this](int firstAddress, int perUniverse) {
        range.first = firstAddress;
        range.SetPerUniverse(perUniverse);
        Rewire();
    });
}

void C3DPatchWnd::Rewire() {
    wiring.startChannel = range.start;
    wiring.firstAddress = range.first;
    wiring.lastAddress = range.last;
    wiring.channels = range.channels;
    // The view comes first, because the number of test steps is its number of fixtures.
    // SetWiring() also puts out the step of a running test, which Recount() then has to bring
    // back.
    view->SetWiring(wiring);
    testBar->Recount();
    panel->ShowRange(range);
    panel->ShowZ(wiring.stages > 1);
    asVolume->setVisible(offersVolume && wiring.stages == 1 && beams > 1);
}

void C3DPatchWnd::SetSize(CellCount size) {
    // Rewiring puts out the lit fixture, so the same size again must do nothing.
    if (size.columns != wiring.columns || size.rows != wiring.rows || size.stages != wiring.stages) {
        wiring.columns = size.columns;
        wiring.rows = size.rows;
        wiring.stages = size.stages;
        Rewire();
    }
}

bool C3DPatchWnd::TakeProfile(const PixelProfile &newProfile) {
    beams = newProfile->GetBeamCount();
    // The channels of a fixture decide how many fit into a universe, so the range is fitted to
    // them before it goes into the wiring.
    range.channels = ChannelsOf(*newProfile);
    range.FillUniverses();
    Rewire();
    return true;
}

void C3DPatchWnd::TakeStart() {
    range.start = Start();
    range.FillUniverses();
    Rewire();
}

void C3DPatchWnd::Find(int channel) {
    view->SelectByAddress(channel);
}

int C3DPatchWnd::CountTestSteps() {
    return view->FixtureCount();
}

void C3DPatchWnd::ShowTestStep(int step) {
    view->Light(step);
}

void C3DPatchWnd::ShowTesting(bool on) {
    view->SetPlaying(on);
    panel->xyWays->setEnabled(!on);
    panel->zWays->setEnabled(!on);
}

void C3DPatchWnd::EndTests() {
    CPatchPage::EndTests();
    // A click or a search lights a fixture without test play, so it is put out here in any case.
    view->Light(C3DMatrixView::kNone);
}

void C3DPatchWnd::ShowHighlights() {
    view->Recolor();
}

CMatrixLayout C3DPatchWnd::Draft() const {
    // Unlike MakeResult(), a draft ignores the check box and is made even when there are no
    // fixtures.
    return MakeGridLayout(wiring, Profile(), wiring.stages > 1);
}

std::optional<CMatrixLayout> C3DPatchWnd::MakeResult(bool isVolumeProject) {
    if (view->FixtureCount() == 0) {
        WarnOfNoFreeAddress(this);
        return {};
    }
    // isHidden() and not isVisible(), which is also false while the page around the box isn't
    // shown. A hidden box keeps its tick, so one left from a profile with several beams must not
    // count for a profile with a single beam.
    return MakeGridLayout(wiring, Profile(),
                          isVolumeProject || wiring.stages > 1 || (!asVolume->isHidden() && asVolume->isChecked()));
}
