/*
 * Shows the dialogs, option pages, tools and editors of the desk in one language after another,
 * and has each checked for being readable and named. The window is held at a small fixed size,
 * where long translations run out of room first. InEachLanguage runs the body that it is given,
 * which builds its dialogs afresh or brings the show back to its saved state, so that a pass
 * doesn't inherit from the one before. LookAt is where all of them meet for the checks.
 */
#include "common/widgets/numbers/text_progress.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/firmware_version_dlg.h"
#include "common/windows/shell/about_dlg.h"
#include "common/windows/standalone/tabs/summer_dates_dlg.h"
#include "common/windows/triggers/trigger_dlg.h"
#include "common/windows/triggers/trigger_surroundings.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/widgets/panels/time_pair_dlg.h"
#include "tarvik/windows/devices/firmware_models.h"
#include "tarvik/windows/devices/wizard_dlg.h"
#include "tarvik/windows/fixtures/dialogs/assign_ids_dlg.h"
#include "tarvik/windows/fixtures/dialogs/fixture_options_dlg.h"
#include "tarvik/windows/fixtures/dialogs/group_options_dlg.h"
#include "tarvik/windows/import_dlg.h"
#include "tarvik/windows/live/bpm_wnd.h"
#include "tarvik/windows/live/commands/add_channel_dlg.h"
#include "tarvik/windows/live/input_help_dlgs.h"
#include "tarvik/windows/media/video_opt_dlg.h"
#include "tarvik/windows/options/options_dlg.h"
#include "tarvik/windows/pages/dialogs/add_scene_dlg.h"
#include "tarvik/windows/pages/dialogs/offset_scene_dlg.h"
#include "tarvik/windows/pages/dialogs/scenes_list_dlg.h"
#include "tarvik/windows/patch/add_fixtures_dlg.h"
#include "tarvik/windows/profiles/assign_beam_dlg.h"
#include "tarvik/windows/profiles/presets/edit_channel_dlg.h"
#include "tarvik/windows/profiles/target_dlg.h"
#include "tarvik/windows/scenes/record_dmx_dlg.h"
#include "tarvik/windows/scenes/scene_media_dlg.h"
#include "tarvik/windows/standalone/areas/sa_areas_dlg.h"
#include "tarvik/windows/standalone/sa_dimmer_channels_dlg.h"
#include "tarvik/windows/standalone/stand_alone_dlg.h"
#include "tarvik/windows/timeline/filter_dlg.h"
#include "tests/common/support/window_faults.h"
#include "tests/tarvik/shell/evening/desk_evening.h"

namespace {

/// On a small screen, in each language that is shipped.
struct ReadableDesk : DeskEvening {
    void SetUp() override {
        DeskEvening::SetUp();
        // Leaves a maximised or full-screen state first, so that the fixed size is that of an
        // ordinary window.
        desk->showNormal();
        desk->setFixedSize(1366, 730);
        // The dialogs test takes the last selected fixture, which needs a selection that isn't
        // empty.
        Select(false);
    }

    // Looks at the window as it stands: it has to be shown, and on the right page, before the
    // call.
    static void LookAt(QWidget &window) {
        ExpectReadable(window);
        ExpectNamed(window);
    }
    // Found anew at each call, and only this part of the desk is checked: the editors open in it,
    // and the rest was seen with the tools.
    void LookAtPages() { LookAt(*user->Find("CPagesWnd")); }
};

}  // namespace

TEST_F(ReadableDesk, Dialogs) {
    // The desk is the parent of each dialog, as in use. The dialogs still go before it, and a
    // deleted child takes itself off its parent's list, so nothing is deleted twice.
    QWidget *const parent = desk.get();
    CPage &page = *desk->document.Content().pages.At(0);
    CScene &scene = *page.scenes.At(0);
    CGroup &group = *desk->document.Content().allFixturesGroup;
    // The head gives the profile and channel that the profile dialogs below work on, so its
    // profile needs at least one channel.
    CFixture &head = *group.selectedFixtures.last();
    const CProfile &profile = *head.profile;
    const CProfileChannel &channel = *profile.GetChannel(0);
    // This and the locals below are captured by reference in the factories. They have to stay
    // declared outside the loop, where they outlive all the dialogs.
    CSummerDates dates;
    int tab = 0;
    bool closes = false, learns = false, takes = true;
    QRect place;
    const TriggerSurroundings surroundings{tab, place, closes, learns, takes, 4, [](int) { return nullptr; }};

    // Factories and not finished dialogs, since a dialog takes its texts when it is built: one
    // made before the change of language could keep the old ones. Each returns a new object that
    // the caller owns. A new dialog needs only a row here.
    const std::function<QWidget *()> dialogs[] = {
        [&] { return new CWizardDlg(2, desk->devices, desk->midiIn, desk->midiOut, parent); },
        [&] { return new CAboutDlg(GetBranding(), desk->devices, parent); },
        [&] { return new CStandAloneDlg(desk->devices, *desk->dmxThread, parent); },
        [&] { return new CBPMWnd(parent); },
        [&] { return new CTriggerDlg(scene.triggers[CScene::StartTrigger], surroundings, parent); },
        [&] { return new CSummerDatesDlg(dates, dates, parent); },
        [&] { return new CTextProgressBarWnd(parent); },
        [&] { return new CFirmwareVersionDlg(DeskFirmwareProgram().ftdi, parent); },
        [&] { return new CMidiHelpDlg(parent); },
        [&] { return new CSoundHelpDlg(parent); },
        [&] {
            return new CTimePairDlg(Text::Time, {Text::FadeTime, 100}, {Text::HoldTime, 200}, parent);
        },
        [&] { return new CAddFixturesDlg([](CPatchCopy &) { return false; }, parent); },
        [&] { return new CAssignIdsDlg(parent); },
        [&] { return new CFixtureOptionsDlg(group.selectedFixtures, parent); },
        [&] {
            return new CGroupOptionsDlg(group, {600, 400}, {100, 100}, parent);
        },
        [&] { return new CImportDlg(Translate(Text::Scenes), {"Scene 1"}, true, parent); },
        [&] { return new CAddChannelDlg(nullptr, parent); },
        [&] { return new CAddSceneDlg(nullptr, parent); },
        [&] { return new COffsetSceneDlg(scene, parent); },
        [&] { return new CScenesListDlg(page, scene, parent); },
        [&] { return new CSceneMediaDlg(scene, parent); },
        [&] { return new CRecordDmxDlg(parent); },
        [&] { return new CVideoOptDlg(parent); },
        [&] { return new CFilterDlg({}, parent); },
        [&] { return new CAssignBeamDlg(profile, parent); },
        [&] { return new CEditChannelDlg(profile, channel, parent); },
        [&] { return new CTargetDlg(profile, channel, parent); },
        [&] {
            return new CSaAreasDlg({100, 200, 300, 400, 511}, true, parent);
        },
        [&] { return new CSaDimmerChannelsDlg(parent); },
    };
    InEachLanguage([&] {
        for (const auto &make : dialogs) {
            // Gone at the end of each turn, so just one dialog of the list is open at a time and
            // none is left when the language changes.
            const std::unique_ptr<QWidget> dialog(make());
            dialog->show();
            LookAt(*dialog);
        }
    });
}

TEST_F(ReadableDesk, Options) {
    InEachLanguage([this] {
        // Lives on the stack, inside the pass for one language. It is destroyed before the desk,
        // its parent, could delete it.
        COptionsDlg dialog(*desk->Engine(), COptionsDlg::General, desk.get());
        dialog.show();
        auto *pages = dialog.findChild<QListWidget *>();
        // Choosing a row brings its page to the front, so the checks see one page after another in
        // the same dialog. A page added to the list is covered without a change here.
        for (int row = 0; row < pages->count(); ++row) {
            pages->setCurrentRow(row);
            LookAt(dialog);
        }
    });
}

TEST_F(ReadableDesk, ToolsAndEditors) {
    InEachLanguage([this] {
        // Counts through all the tools, and the whole desk is looked at, since a tool changes how
        // much room the other parts get.
        for (int tool = 0; tool < CToolTabs::kTools; ++tool) {
            ShowTool(CToolTabs::Tool(tool));
            LookAt(*desk);
        }
        EditScene(*this);
        LookAtPages();
        // The button editor that comes next is to start from the saved show, without the scene
        // editor still open.
        desk->file.OpenFirst(show);  // ends the editor
        AddTriggerButton(*this);
        LookAtPages();
        // The counter belongs to the fixture and isn't a local: AddEffect gets no number, only the
        // desk with this counter in it. The loop makes as many rounds as there are kinds of step
        // effects.
        for (round = 0; round < int(kStepEffectKinds.size()); ++round) {
            AddEffect(*this);
            LookAtPages();
        }
        // What was added goes again, or the next language would start with the effects and the
        // button of this one.
        desk->file.OpenFirst(show);
        // Qt deletes such objects only once control is back in the event loop, which doesn't
        // happen between two languages here. Without this call the old editor would still be there
        // when the next pass begins.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);  // of the editor
    });
}
