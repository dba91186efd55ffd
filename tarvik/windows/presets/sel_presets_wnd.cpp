/*
 * Builds the preset controls for one set of profiles and keeps them in step with the first
 * selected fixture. The constructor makes the controls, and Add wires each one's sliders before it
 * is placed. From then on the methods read the show's selection at each call, not the one they
 * were built from. LoadLevels, FollowLight and UpdateEditStates each share one CEditedLevels among
 * all controls.
 */
#include "tarvik/windows/presets/sel_presets_wnd.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page_scene.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/presets/channel/channel_preset_ctrl.h"
#include "tarvik/windows/presets/color/color_preset_ctrl.h"
#include "tarvik/windows/presets/edited_levels.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_ctrl.h"

namespace {

// True when at least one playing scene marks a channel within the fixture's range. The range is
// cut at kUniverseChannels, so that the search never runs past the row. A scene without a row for
// the universe counts as not playing here.
bool IsPlayed(const CFixture &fixture) {
    const QVector<CPageScene *> &entries = GetShow()->Content().playingEntries;
    return std::any_of(entries.begin(), entries.end(), [&fixture](const CPageScene *entry) {
        const Levels *marks = entry->scene->active.Row(fixture.Universe());
        const int end = std::min(fixture.Address() + fixture.ChannelCount(), kUniverseChannels);
        return marks && std::any_of(marks->begin() + fixture.Address(), marks->begin() + end,
                                    [](quint8 mark) { return mark != 0; });
    });
}

/// One for all heads where the profile merges them, else one for each.
QVector<HeadChoice> GetHeadChoices(Heads heads, size_t count, const CProfileChannel &firstChannel) {
    // The first channel decides for all heads. Three heads that are not merged give the choices 0,
    // 1 and 2; merged, they give the single choice 0.
    if (firstChannel.common) {
        return {{heads, 0, true}};
    }
    QVector<HeadChoice> choices;
    for (int head = 0; head < int(count); ++head) {
        choices.append({heads, head, false});
    }
    return choices;
}

}  // namespace

CSelPresetsWnd::CSelPresetsWnd(const SelectionInfo &selection, QWidget *parent)
    : CPresetColumns(parent), profiles(selection.profiles) {
    if (selection.allMasterColor) {
        CreateColorControls(selection, Heads::Shared);
    }
    if (selection.allCellColor) {
        CreateColorControls(selection, Heads::Cell);
    }
    if (selection.allMasterPanTilt) {
        CreatePanTiltControls(selection, Heads::Shared);
    }
    if (selection.allPanTilt) {
        CreatePanTiltControls(selection, Heads::Cell);
    }
    for (const ChannelGroup &group : GetChannelGroups(profiles)) {
        Add(new CChannelPresetCtrl(group, this));
    }
    Arrange();
}

void CSelPresetsWnd::CreateColorControls(const SelectionInfo &selection, Heads heads) {
    // The first profile stands for all of them. It must have at least one head of this kind, which
    // the flags tested in the constructor have to ensure.
    const std::vector<ColorHead> &all = profiles.first()->ColorHeads(heads);
    for (const HeadChoice &choice : GetHeadChoices(heads, all.size(), *all.front().color[0].channel)) {
        auto *control = new CColorPresetCtrl(selection, choice, this);
        if (heads == Heads::Cell) {
            colorControls.append(control);
        }
        Add(control);
    }
}

void CSelPresetsWnd::CreatePanTiltControls(const SelectionInfo &selection, Heads heads) {
    const std::vector<PanTiltPair> &all = profiles.first()->Pairs(heads);
    // Here the first pan channel of the first pair decides on merging, so that pair needs at least
    // one pan.
    for (const HeadChoice &choice : GetHeadChoices(heads, all.size(), *all.front().pans.front().channel)) {
        Add(new CPanTiltPresetCtrl(selection, choice, this));
    }
}

void CSelPresetsWnd::Add(CPresetCtrl *control) {
    connect(control, &CPresetCtrl::mergeChannels, this, &CSelPresetsWnd::mergeChannels);
    // The sliders are looked up once, so a control must have made them before it comes here.
    for (CProSlider *slider : control->findChildren<CProSlider *>()) {
        // The range is read at each step, not once. With 0 to 255 every fixture steps by itself;
        // with a narrower one, such as 10 to 20, a single step serves the whole selection.
        slider->stepEach = [control, slider](const std::function<void()> &step) {
            // Within a preset that was chosen for all they are alike.
            const bool isWhole = slider->Minimum() == 0 && slider->Maximum() == 255;
            isWhole ? StepEach(*control, step) : step();
        };
    }
    PlaceControl(control);
}

/// A small change starts from the light of each fixture: they keep what sets them apart.
void CSelPresetsWnd::StepEach(CPresetCtrl &control, const std::function<void()> &step) {
    CShow &show = *GetShow();
    // A copy, because selectedFixtures is replaced within the loop.
    const QVector<CFixture *> all = show.selection.Fixtures();
    bool isDone = false;
    if (all.size() > 1) {
        // Puts the former selection back when the block is left, also by an exception.
        QScopedValueRollback<QVector<CFixture *>> selected(show.Content().currentGroup->selectedFixtures);
        show.edit.AsOneDeed([&] {
            for (auto fixture = all.rbegin(); fixture != all.rend(); ++fixture) {  // the first one stays shown
                show.Content().currentGroup->selectedFixtures = {*fixture};
                // The controls take over this fixture's own levels before the step. With fixtures
                // at 100 and 150, a step of 1 gives 101 and 151.
                if (control.ShowLevels(**fixture, CEditedLevels())) {
                    step();
                    isDone = true;
                }
            }
        });
    }
    // With a single fixture, or when no fixture had levels to show, the step is made once for the
    // selection as it stands.
    if (!isDone) {
        step();
    }
}

void CSelPresetsWnd::LoadLevels() {
    const QVector<CFixture *> &fixtures = GetShow()->selection.Fixtures();
    if (fixtures.isEmpty()) {
        return;
    }
    const CEditedLevels edited;
    for (CPresetCtrl *control : Controls()) {
        control->ShowLevels(*fixtures.first(), edited);
    }
}

void CSelPresetsWnd::FollowLight() {
    const QVector<CFixture *> &fixtures = GetShow()->selection.Fixtures();
    const bool isPlayed = !fixtures.isEmpty() && IsPlayed(*fixtures.first());
    // In the dark the controls keep what was released, so that it can be switched on again.
    if (fixtures.isEmpty() || !(std::exchange(wasPlayed, isPlayed) || isPlayed)) {
        return;
    }
    const CEditedLevels edited;
    for (CPresetCtrl *control : Controls()) {
        control->ShowLight(*fixtures.first(), edited);
    }
}

void CSelPresetsWnd::UpdateEditStates() {
    // Unlike the methods above, this one hands over the whole selection, even an empty one.
    const CEditedLevels edited;
    for (CPresetCtrl *control : Controls()) {
        control->ShowStates(GetShow()->selection.Fixtures(), edited);
    }
}
