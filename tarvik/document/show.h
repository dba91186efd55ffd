#pragma once

#include "common/files/file_saver.h"
#include "common/media/sound_player.h"
#include "tarvik/document/editing/color_edit.h"
#include "tarvik/document/editing/default_levels.h"
#include "tarvik/document/editing/edit_levels.h"
#include "tarvik/document/editing/effect_marks.h"
#include "tarvik/document/editing/pan_tilt_edit.h"
#include "tarvik/document/editing/position_presets.h"
#include "tarvik/document/editing/preset_edit.h"
#include "tarvik/document/level_layers.h"
#include "tarvik/document/live_commands.h"
#include "tarvik/document/output.h"
#include "tarvik/document/playback.h"
#include "tarvik/document/playing/control_triggers.h"
#include "tarvik/document/playing/effect_binding.h"
#include "tarvik/document/playing/effect_playback.h"
#include "tarvik/document/playing/effect_steps.h"
#include "tarvik/document/playing/scene_sound.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/show_file.h"
#include "tarvik/document/show_import.h"
#include "tarvik/document/structure/groups.h"
#include "tarvik/document/structure/masks.h"
#include "tarvik/document/structure/pages.h"
#include "tarvik/document/structure/patch.h"
#include "tarvik/document/structure/selection.h"
#include "tarvik/effects/playing/effect_runtime.h"

/// Values for the stand-alone windows, set for the device that is connected.
struct StandAloneValues {
    int pageCount = 1;                                                   // pages of the show that the device holds
    bool usesAreas = false;                                              // its memory has an area for each of them
    int buttonTriggers = 10, contactTriggers = 15, remoteTriggers = 10;  // choices offered
    // What the device writers work on; filled by CShow::PrepareStandAloneLists.
    QVector<CFixture *> fixtures;
    std::vector<QVector<CScene *>> scenes;  // page by page
};

/// The show document. It holds the open show and hands each concern to an object of its own: whoever wants to set a
/// colour calls show.colors.SetColor. GUI thread only.
class CShow {
public:
    CShow();
    ~CShow();
    Q_DISABLE_COPY(CShow)

    /// Once, when the desk starts: allocates the levels and makes a new show.
    void SetUniverseCount(int count);
    int UniverseCount() const { return int(layers.outputLevels.size()); }

    /// The open show. Another object takes its place when a show is opened or made new. While a file is read, this is
    /// the show that is being read.
    ShowContent &Content() { return *content; }
    const ShowContent &Content() const { return *content; }

    void NewShow();
    /// The open show stays, and plays on, when the file can't be read. Else `closing` runs before it goes. Afterwards
    /// the windows hear of it, then StartSavedScenes. An open show with an error is one whose trigger file can't be
    /// read, or whose pictures, sounds or videos are missing.
    FileReport LoadFromFile(const QString &path, const std::function<void()> &closing = {});
    /// What played when the show was saved, if the settings want it; and the saved selection.
    void StartSavedScenes();
    /// Reads a show that isn't opened. It takes the place of the open one until `read` returns, so that functions of
    /// the model that ask for the show find it; nothing else runs meanwhile. Null when `read` returns false.
    std::unique_ptr<ShowContent> ReadContent(const std::function<bool(ShowContent &)> &read);
    /// Recomputes what follows from the patch. `sortGroups`: fixtures in the order of their addresses.
    void UpdatePatch(bool sortGroups);
    void PrepareStandAloneLists();
    /// Others hold lists of the scenes: none may be deleted.
    bool AreScenesLocked() const;

    bool editBusy = false;  // an edit runs: what windows send back meanwhile is an echo

    CLevelLayers layers{*this};
    CPlayback playback{*this};
    COutput output{*this};
    CLiveCommands live{*this};

    CPages pages{*this};
    CMasks masks{*this};
    CPatch patch{*this};
    CGroups groups{*this};
    CSelection selection{*this};

    CEditLevels edit{*this};
    CDefaultLevels defaults{*this};
    CColorEdit colors{*this};
    CPresetEdit presets{*this};
    CPanTiltEdit panTilt{*this};
    CPositionPresets positions{*this};
    CEffectMarks effectMarks{*this};

    CEffectPlayback effectPlayback{*this};
    CEffectSteps effectSteps{*this};
    CEffectBinding effectBinding{*this};
    CControlTriggers triggers{*this};

    CShowImport import{*this};
    CFileSaver saver{[this](const auto &breathe) { return BuildShowDocument(*this, breathe); }};

    CEffectRuntime effectRuntime;  // of the effect that is being edited
    CSoundPlayer soundPlayer;
    CSceneSound sceneSound{soundPlayer};
    StandAloneValues standAlone;

private:
    std::unique_ptr<ShowContent> MakeContent() const;
    void Replace(std::unique_ptr<ShowContent> next);

    std::unique_ptr<ShowContent> content;
};
