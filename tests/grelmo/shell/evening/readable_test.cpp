/*
 * Shows the windows of a running mapper in each language and has ExpectReadable and ExpectNamed
 * look at them. The mapper and its project come from MapperEvening, so there is a scene, a
 * selection and a transition for the dialogs that need one. Dialogs are made anew for every
 * language, while the main window stays open and has to change its texts in place. Windows with
 * several pages are checked page by page.
 */
#include <QListWidget>

#include "common/network/artnet_node.h"
#include "common/widgets/editors/point_count_dlg.h"
#include "common/widgets/times/time_dlg.h"
#include "common/windows/devices/firmware_version_dlg.h"
#include "common/windows/devices/get_ni_dlg.h"
#include "common/windows/options/artnet/virtual_node_dlg.h"
#include "common/windows/shell/about_dlg.h"
#include "common/windows/standalone/tabs/rtc_calib_dlg.h"
#include "common/windows/standalone/tabs/summer_dates_dlg.h"
#include "common/windows/standalone/writing/write_memory_dlg.h"
#include "common/windows/triggers/calendar/calendar_dlg.h"
#include "grelmo/effects/effect_step.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/windows/effects/steps/time_step_dlg.h"
#include "grelmo/windows/levels/dmx_levels_dlg.h"
#include "grelmo/windows/matrices/matrix_bg_dlg.h"
#include "grelmo/windows/matrices/matrix_info_dlg.h"
#include "grelmo/windows/matrices/view_options_dlg.h"
#include "grelmo/windows/options/options_dlg.h"
#include "grelmo/windows/options/options_host.h"
#include "grelmo/windows/output/record_video_dlg.h"
#include "grelmo/windows/patch/dmx_patch_dlg.h"
#include "grelmo/windows/patch/dvi_patch_dlg.h"
#include "grelmo/windows/patch/strips/strip_shape_dlg.h"
#include "grelmo/windows/profiles/edit_profile_dlg.h"
#include "grelmo/windows/project/import_dlg.h"
#include "grelmo/windows/project/project_settings_dlg.h"
#include "grelmo/windows/scenes/editor/edit_scene_dlg.h"
#include "grelmo/windows/selections/edit_selection_dlg.h"
#include "grelmo/windows/standalone/ms_help_dlg.h"
#include "grelmo/windows/standalone/panels/sa_color_dlg.h"
#include "grelmo/windows/standalone/scroll_sa_wnd.h"
#include "grelmo/windows/timeline/bpm_dlg.h"
#include "grelmo/windows/transitions/edit_transition_dlg.h"
#include "grelmo/windows/triggers/edit_trigger_dlg.h"
#include "grelmo/windows/triggers/shortcut_lists.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"
#include "grelmo/windows/wizard/firmware_models.h"
#include "grelmo/windows/wizard/get_ip_dlg.h"
#include "grelmo/windows/wizard/wizard_dlg.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/window_faults.h"
#include "tests/grelmo/shell/evening/mapper_evening.h"

namespace {

/// On a small screen.
struct ReadableMapper : MapperEvening {
    void SetUp() override {
        // Goes first, as it makes the mapper and waits until that is as wide as the screen.
        MapperEvening::SetUp();
        // Leaves the maximized or full screen state, in which the window system would decide the
        // size.
        mapper->showNormal();
        // Fixes both the smallest and the largest size, so contents that need more room are
        // squeezed and can't widen the window.
        mapper->setFixedSize(1366, 730);
    }
};

}  // namespace

TEST_F(ReadableMapper, Dialogs) {
    QWidget *const parent = mapper.get();
    CProject &project = mapper->project;
    ProjectContent &content = project.content;
    // Find goes by the class name, and the cast relies on it: name and type have to be changed
    // together.
    CMatrixView &view = static_cast<CDockMatrixViewWnd *>(user->Find("CDockMatrixViewWnd"))->MatrixView();
    auto &standAlone = *static_cast<CScrollSaWnd *>(user->Find("CScrollSaWnd"));
    // These are what some of the dialogs below work on. The table's functions hold them by
    // reference and run later, so they have to be declared out here.
    CTriggerButtonData button("Trigger #1");
    CEffectStep step;
    TimeMedia media;
    CSummerDates dates;

    // Functions and not finished dialogs, because each language needs dialogs that were built
    // while it was set.
    const std::function<QWidget *()> dialogs[] = {
        [&] { return new CWizardDlg(mapper->devices, mapper->midiIn, mapper->midiOut, parent); },
        [&] { return new CAboutDlg(GetBranding(), mapper->devices, parent); },
        [&] { return new CGetIpDlg(parent); },
        [&] { return new CFirmwareVersionDlg(MapperFirmwareProgram().ftdi, parent); },
        [&] { return new CProjectSettingsDlg(true, parent); },
        [&] {
            return new CImportDlg({"Red", "Blue"}, {"Fade"}, parent);
        },
        [&] { return new CDmxPatchDlg(content.layout, nullptr, project.universes, parent); },
        [&] {
            return new CDviPatchDlg({100, 100}, parent);
        },
        [&] { return new CStripShapeDlg(parent); },
        [&] { return new CNbPTPointsDlg(Translate(Text::Shape), 4, parent); },
        [&] { return new CEditProfileDlg(parent); },
        [&] { return new CMatrixInfoDlg(content.layout, 0, {}, parent); },
        [&] { return new CMatrixBgDlg(*content.layout.matrices.At(0), {}, parent); },
        [&] { return new CViewOptionsDlg(view, parent); },
        [&] { return new CRecordVideoDlg(view, parent); },
        [&] { return new CEditSelectionDlg(*content.selections.At(0), parent); },
        [&] { return new CEditTransitionDlg(*content.transitions.At(0), parent); },
        [&] { return new CEditTriggerDlg(button, parent); },
        [&] { return new CEditSceneDlg(*content.scenes.At(0), parent); },
        [&] { return new CTimeStepDlg(step, parent); },
        [&] { return new CBpmDlg(media, parent); },
        [&] { return new CMSHelpDlg(parent); },
        [&] { return new CSaColorDlg({}, parent); },
        [&] { return new CSummerDatesDlg(dates, dates, parent); },
        [&] { return new CRtcCalibDlg(standAlone.host, -31, parent); },
        [&] {
            return new CWriteMemoryDlg(standAlone.session, {SaWriteChoice::Memory, SaWriteChoice::ArtNet}, parent);
        },
        [&] { return new CColorDlg(Qt::red, parent); },
        [&] { return new CDMXLevelsDlg(parent); },
        [&] {
            return new CCalendarDlg({2026, 5, 1}, parent);
        },
        [&] { return new CVirtualNodeDlg({}, parent); },
        [&] { return new CGetNiDlg(Translate(Text::ArtNet), parent); },
        [&] { return new CTimeDlg(1000, 0, 100000, parent); },
    };
    InEachLanguage([&] {
        for (const auto &make : dialogs) {
            // Deleted at the end of each turn, long before the parent would do it. Qt then takes
            // it off the parent's children, so it isn't deleted twice and dialogs don't pile up
            // over the languages.
            const std::unique_ptr<QWidget> dialog(make());
            // Qt lays a window out when it is shown; before that the sizes of its parts mean
            // little.
            dialog->show();
            ExpectReadable(*dialog);
            ExpectNamed(*dialog);
        }
        // For dialogs that the mapper opens by itself, so that the test has no pointer to them. It
        // looks while the dialog is open and then rejects it, which lets the call that opened it
        // go on.
        const Answer look = [](QDialog &dialog) {
            ExpectReadable(dialog);
            ExpectNamed(dialog);
            dialog.reject();
        };
        CUser reader;
        // One look for each of the two calls below. They have to be lined up first, because the
        // test can't act while such a dialog is waiting for its user.
        reader.Will({look, look});
        // The dialog is rejected, so the same scene can serve the next language.
        mapper->Triggers().EditTrigger(content.scenes.At(0)->triggers, parent);
        ShowShortcuts(parent);
    });
}

/// Each opens with the scene that holds its effect.
TEST_F(ReadableMapper, EffectEditors) {
    InEachLanguage([&] {
        // The project was written with one scene for each type of effect, so this goes through all
        // their editors.
        for (const auto &scene : mapper->project.content.scenes) {
            // Names the scene in a failure, since the checks are the same for all of them.
            SCOPED_TRACE(scene->name.toStdString());
            CEditSceneDlg dialog(*scene, mapper.get());
            dialog.show();
            // The editor is looked at after a step of time, not just as it was opened.
            dialog.Tick(1000);
            ExpectReadable(dialog);
            ExpectNamed(dialog);
            // Leaves the way a user does who cancels, before the destructor runs.
            dialog.reject();
        }
        // A further dialog for the part that appears only behind a button. The first scene is
        // enough, as its effect was covered above.
        CEditSceneDlg dialog(*mapper->project.content.scenes.At(0), mapper.get());
        dialog.show();
        // The button is found by its text, which has to be translated here, inside the loop: a
        // text fetched before would fit one language only. The click acts at once, so the checks
        // already see its result.
        Button(dialog, Translate(Text::DmxLevels)).click();
        ExpectReadable(dialog);
        ExpectNamed(dialog);
        dialog.reject();
    });
}

TEST_F(ReadableMapper, Options) {
    // Holds the mapper's own parts and not copies, so it must not be used after the mapper is
    // gone. The function that takes a device record does nothing here.
    const OptionsHost host{mapper->devices,
                           *mapper->dmxThread,
                           mapper->midiIn,
                           mapper->midiOut,
                           mapper->serial,
                           mapper->networks,
                           &mapper->remote,
                           [](const CDeviceRecord &) {},
                           [this](Connection connection) { return mapper->statusIcons.Picture(connection); }};
    InEachLanguage([&] {
        // Made inside the loop, so its texts and its list of pages are built in the language being
        // checked.
        COptionsDlg dialog(host, COptionsDlg::General, mapper.get());
        dialog.show();
        // Takes the first list found in the dialog for the list of pages. If another one came
        // first, its rows would be walked and the pages not changed.
        auto *pages = dialog.findChild<QListWidget *>();
        for (int row = 0; row < pages->count(); ++row) {
            // Choosing a row brings up its page. The checks stand inside the loop because they are
            // meant for the page that is showing now.
            pages->setCurrentRow(row);
            ExpectReadable(dialog);
            ExpectNamed(dialog);
        }
    });
}

TEST_F(ReadableMapper, Docks) {
    const auto look = [this] {
        for (QDockWidget *dock : mapper->findChildren<QDockWidget *>()) {
            // Checked means that the dock is open, also when it lies behind another one in the
            // same group of tabs. Closed docks stay closed.
            if (dock->toggleViewAction()->isChecked()) {
                // Brings an open dock to the front of its tabs, so it has been shown at least once
                // before the checks.
                dock->raise();
            }
        }
        ExpectReadable(*mapper);
        ExpectNamed(*mapper);
    };
    // The same window goes through all the languages, so a text that was set only when it was
    // built would stay behind.
    InEachLanguage(look);
    // Opens the stand-alone window through its command, as a user would, and the same look is
    // taken again with it in place.
    mapper->commands[Command::StandAlone].trigger();
    InEachLanguage(look);
}
