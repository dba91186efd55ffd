/*
 * Keeps a window of preset controls for each set of profiles that has been selected, and shows the
 * one that fits the selection. Changes to levels and states mostly just set flags; CatchUp works
 * them off at the next tick, or earlier if a trigger needs current levels. Effects, turns and
 * picked colours go to the controls of the current window only. A colour editor borrows a colour
 * control from that window, or uses one kept here if it has none, and must give it back before the
 * window changes.
 */
#include "tarvik/windows/presets/presets_wnd.h"

#include <QBoxLayout>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/windows/presets/color/color_preset_ctrl.h"
#include "tarvik/windows/presets/preset_fader.h"
#include "tarvik/windows/presets/sel_presets_wnd.h"

CPresetsWnd::CPresetsWnd(QWidget *parent) : QWidget(parent), row(new QHBoxLayout(this)) {
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    // Stays the last item of the row: SetCurrent inserts windows just before it.
    row->addStretch();
}

// --- Which controls are shown

void CPresetsWnd::Clear() {
    // Must come first: it takes the editor off its control and forgets the current window while
    // both still exist.
    SetCurrent(nullptr);
    qDeleteAll(std::exchange(windows, {}));
}

void CPresetsWnd::Rebuild() {
    Clear();
    UpdatePresets();
}

/// New controls take the texts and the skin as they are now.
void CPresetsWnd::LanguageChanged() {
    // The editor may be using ownColorControl, so it has to let go before that is deleted.
    ReleaseEditorControl();
    delete std::exchange(ownColorControl, nullptr);
    if (GetShow()->UniverseCount() > 0) {
        Rebuild();
    }
}

void CPresetsWnd::UpdatePresets() {
    SetCurrent(GetWindowOfSelection());
    if (current) {
        // Told even if the window stays the same, since other fixtures with the same profiles may
        // be selected now.
        for (CPresetCtrl *control : current->Controls()) {
            control->SelectionChanged();
        }
    }
    // If the window has changed, SetCurrent has released the editor's control, and the editor gets
    // one from the new window here.
    ServeColorEditor();
    areLevelsOutdated = true;
}

CSelPresetsWnd *CPresetsWnd::GetWindowOfSelection() {
    // Brings selectionInfo up to date before it is read below.
    GetShow()->selection.UpdateSelectionInfo();
    const SelectionInfo &selection = GetShow()->Content().selectionInfo;
    if (selection.profiles.isEmpty()) {
        return nullptr;
    }
    for (CSelPresetsWnd *window : qAsConst(windows)) {
        // The order counts in this comparison: the same profiles in another order get a window of
        // their own.
        if (window->Profiles() == selection.profiles) {
            return window;
        }
    }
    auto *window = new CSelPresetsWnd(selection, this);
    connect(window, &CSelPresetsWnd::mergeChannels, this, &CPresetsWnd::MergeChannels);
    // Windows stay in the list while hidden, so a return to an earlier selection finds its
    // controls again.
    windows.append(window);
    return window;
}

void CPresetsWnd::SetCurrent(CSelPresetsWnd *window) {
    if (window == current) {
        return;
    }
    ReleaseEditorControl();
    if (current) {
        // Works on current, as ReleaseEditorControl above partly does, so both must run before
        // current is replaced.
        ClearDrawModes();
        row->removeWidget(current);
        current->hide();
    }
    current = window;
    if (current) {
        row->insertWidget(row->count() - 1, current, 1);
        current->show();
        // ShowEffect reaches only the current window, so one that was hidden may have missed
        // changes to the driven channels.
        ShowEffect();
    }
}

void CPresetsWnd::MergeChannels(int channelType, bool merge) {
    if (!current) {
        return;
    }
    // A copy, because it is still needed below when current is already null.
    const QVector<CFixtureProfileData *> profiles = current->Profiles();
    for (const CFixtureProfileData *profile : profiles) {
        for (int i = 0; i < profile->GetChannelCount(); ++i) {
            CProfileChannel &channel = *profile->GetChannel(i);
            // Channels of other types keep their setting.
            channel.common = channel.type == channelType ? merge : channel.common;
        }
    }

    SetCurrent(nullptr);
    // Runs over a copy of the list, as windows shrinks in the loop. A window goes if it shares
    // even one profile with the current one: with windows for A, for A and B, and for C, a change
    // made in the first removes the first two. UpdatePresets then builds a new one for the
    // selection.
    for (CSelPresetsWnd *window : QVector<CSelPresetsWnd *>(windows)) {
        const auto isChanged = [&profiles](CFixtureProfileData *profile) { return profiles.contains(profile); };
        if (std::any_of(window->Profiles().begin(), window->Profiles().end(), isChanged)) {
            windows.removeOne(window);
            window->deleteLater();  // one of its menus is asking
        }
    }
    UpdatePresets();
    if (current) {
        current->UpdateLayout();
    }
}

// --- Following the show

void CPresetsWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::Selection)) {
        UpdatePresets();
    }
    // The flags only gather here, so many reports between two ticks cost one reload.
    areLevelsOutdated |= views.testFlag(View::PresetValues);
    areStatesOutdated |= views.testFlag(View::EditMarks);
}

void CPresetsWnd::EditModeChanged(bool on) {
    if (!on) {
        ClearEffectChannels();
    }
    areLevelsOutdated = true;
}

void CPresetsWnd::TimerTick(int) {
    CatchUp();
    if (current && isVisible()) {
        // After CatchUp, so that the light is followed on the basis of the levels just loaded.
        current->FollowLight();
    }
}

void CPresetsWnd::CatchUp() {
    areStatesOutdated |= GetDesk().state.levelsChanged;  // all that a drawing tool says of the channels it takes
    if (current && areLevelsOutdated) {
        current->LoadLevels();
    }
    // States are renewed after new levels as well, not just when they are outdated themselves.
    if (current && (areLevelsOutdated || areStatesOutdated)) {
        current->UpdateEditStates();
    }
    // Cleared even without a window. Nothing is lost by that, since SetCurrent marks the levels as
    // outdated again for the next one, by way of ShowEffect.
    areLevelsOutdated = areStatesOutdated = false;
}

void CPresetsWnd::TurnPreset(bool fine, int channelType, int index, int value, bool toggles) {
    if (!current) {
        return;
    }
    if (areLevelsOutdated) {
        CatchUp();  // a key toggles what the fixtures have now
    }
    for (CPresetCtrl *control : current->Controls()) {
        control->Turn({fine, channelType, index, value, toggles});
    }
}

void CPresetsWnd::ClearDrawModes() {
    if (current) {
        for (CColorPresetCtrl *control : current->ColorControls()) {
            control->ClearDrawMode();
        }
    }
}

void CPresetsWnd::ColorPicked(const HeadColor &rgb) {
    if (current) {
        for (CColorPresetCtrl *control : current->ColorControls()) {
            control->OnColorPicked(rgb);
        }
    }
}

// --- Effects

void CPresetsWnd::ShowEffectChannels(const EffectChannels &channels) {
    // Effects may report the same channels repeatedly; only a new entry is worth telling the
    // controls.
    if (!driven.contains(channels)) {
        driven.append(channels);
        ShowEffect();
    }
}

void CPresetsWnd::ClearEffectChannels() {
    driven.clear();
    ShowEffect();
}

void CPresetsWnd::ShowEffect() {
    if (current) {
        for (CPresetCtrl *control : current->Controls()) {
            // Each control gets the whole list, also when it is empty: that is how it learns that
            // nothing is driven any more.
            control->ShowEffect(driven);
        }
    }
    areLevelsOutdated = true;
}

void CPresetsWnd::SetColorEditor(EffectColorEditor *editor) {
    // The old editor loses its control before the new one is stored. With null as the new editor,
    // ServeColorEditor returns at once and no control is served.
    ReleaseEditorControl();
    colorEditor = editor;
    ServeColorEditor();
    areLevelsOutdated = true;
}

void CPresetsWnd::ReleaseEditorControl() {
    if (editorControl) {
        // The pointer is null before SetEditor runs, so a colour reported during that call finds
        // no control to show it.
        std::exchange(editorControl, nullptr)->SetEditor(nullptr);
    }
    if (ownColorControl) {
        ownColorControl->hide();
    }
}

void CPresetsWnd::ServeColorEditor() {
    if (!colorEditor) {
        return;
    }
    if (current && !current->ColorControls().isEmpty()) {
        editorControl = current->ColorControls().first();
    } else {
        if (!ownColorControl) {
            ownColorControl = new CColorPresetCtrl(this);
            // At the far left, ahead of the current window. It is made on first need and
            // afterwards only hidden and shown.
            row->insertWidget(0, ownColorControl, 0, Qt::AlignLeft);
        }
        editorControl = ownColorControl;
        editorControl->show();
    }
    editorControl->SetEditor(colorEditor);
    // Said each time a control is assigned, because one control may have white and the next may
    // not.
    colorEditor->ColorControlChanged(editorControl->HasWhite());
}

void CPresetsWnd::ShowEffectColor(const Rgbw &color) {
    if (editorControl) {
        editorControl->ShowColor(color);
    }
}
