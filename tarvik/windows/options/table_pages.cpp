#include "tarvik/windows/options/table_pages.h"

#include "common/windows/options/commands_page.h"
#include "common/windows/options/lock_page.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/options/desk_hooks.h"

COptionPage *NewCommandsPage() {
    using Store = COptionsStore;
    const auto of = [](Store::Command command) { return &GetOptions()->commandTriggers[command]; };
    const auto playPause = [] { return QString(Translate(Text::Play) + '/' + Translate(Text::Pause)); };
    return new CCommandsPage({{Text::General,
                               {{Text::ReleaseAllScenes, of(Store::ReleaseScenes)},
                                {Text::ReleaseLiveActions, of(Store::ReleaseLive)},
                                {Text::ReleaseAllEffects, of(Store::ReleaseEffects)},
                                {Text::ReleaseAll, of(Store::ReleaseAll)},
                                {Text::DmxMute, of(Store::DmxMute)}}},
                              {Text::Scenes,
                               {{Text::Blackout, of(Store::BlackOut)},
                                {Text::LiveDimmer, of(Store::Dimmer)},
                                {Text::FullWhite, of(Store::BeamOn)},
                                {Text::LiveSpeed, of(Store::Speed)},
                                {Text::Pause, of(Store::Pause)},
                                {Text::Phasing, of(Store::Phasing)}}},
                              {Text::Commands,
                               {{Text::Blackout, of(Store::CommonBlackOut)},
                                {Text::FullWhite, of(Store::CommonBeamOn)},
                                {Text::Next, of(Store::CommonNext)},
                                {Text::Pause, of(Store::CommonPause)},
                                {Text::LiveDimmer, of(Store::CommonDimmer)},
                                {Text::LiveSpeed, of(Store::CommonSpeed)}}},
                              {Text::Fade,
                               {{playPause, of(Store::PlayFading)},
                                {Text::Stop, of(Store::StopFading)},
                                {Text::Cursor, of(Store::CursorFading)}}},
                              {Text::Timeline,
                               {{playPause, of(Store::PlayTimeLine)},
                                {Text::Stop, of(Store::StopTimeLine)},
                                {Text::Previous, of(Store::PrevTimeLine)},
                                {Text::Next, of(Store::NextTimeLine)},
                                {"Go", of(Store::GoTimeLine)}}}},
                             EditCommandTrigger);
}

COptionPage *NewLockPage() {
    COptionsStore &options = *GetOptions();
    const auto of = [&options](LockFeature feature) { return &options.LockFlag(feature); };
    LockSetup setup;
    setup.groups = {
        {Text::General,
         {{Text::LockClosing, of(kLockClose)},
          {Text::LockPresetsTab, of(kLockPresets)},
          {Text::LockCursorsTab, of(kLockCursors)},
          {Text::LockCommandsTab, of(kLockCommands)},
          {Text::LockFadingTab, of(kLockFading)},
          {Text::LockTimelineTab, of(kLockTimeLine)}}},
        {Text::LivePanel,
         {{Text::LockLivePanel, of(kLockLivePanel)},
          {Text::ToolsInLivePanel, &options.lockFlags[COptionsStore::kToolsInLivePanel]}}},
        {Text::Buttons,
         {{Text::EditionLocked, of(kLockEditButtons)},
          {Text::AddRemoveLocked, of(kLockAddButtons)},
          {Text::MoveLocked, of(kLockMoveButtons)},
          {Text::TimelinePlayingLocked, of(kLockPlayButtons)}}},
        {Text::Groups, {{Text::EditionLocked, of(kLockGroupOptions)}, {Text::AddRemoveLocked, of(kLockGroupTabs)}}},
        {Text::PresetsCommands,
         {{Text::LockPresetPlaces, of(kLockPresetPlaces)}, {Text::LockCommandPlaces, of(kLockCommandPlaces)}}},
        {Text::Timeline, {{Text::PlayingLocked, of(kLockPlayTimeLine)}, {Text::EditionLocked, of(kLockEditTimeLine)}}},
    };
    setup.hasPassword = !options.CheckLockPassword({});
    setup.setPassword = [&options](const QString &password) { options.SetLockPassword(password); };
    setup.isPassword = [&options](const QString &password) { return options.CheckLockPassword(password); };
    setup.applied = AnnounceOptions;
    return new CLockPage(setup);
}
