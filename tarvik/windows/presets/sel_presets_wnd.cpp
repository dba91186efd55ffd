#include "tarvik/windows/presets/sel_presets_wnd.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/windows/presets/channel/channel_preset_ctrl.h"
#include "tarvik/windows/presets/color/color_preset_ctrl.h"
#include "tarvik/windows/presets/edited_levels.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_ctrl.h"

namespace {

/// One for all heads where the profile merges them, else one for each.
QVector<HeadChoice> GetHeadChoices(Heads heads, size_t count, const CProfileChannel &firstChannel) {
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
    for (const HeadChoice &choice : GetHeadChoices(heads, all.size(), *all.front().pans.front().channel)) {
        Add(new CPanTiltPresetCtrl(selection, choice, this));
    }
}

void CSelPresetsWnd::Add(CPresetCtrl *control) {
    connect(control, &CPresetCtrl::mergeChannels, this, &CSelPresetsWnd::mergeChannels);
    PlaceControl(control);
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

void CSelPresetsWnd::UpdateEditStates() {
    const CEditedLevels edited;
    for (CPresetCtrl *control : Controls()) {
        control->ShowStates(GetShow()->selection.Fixtures(), edited);
    }
}
