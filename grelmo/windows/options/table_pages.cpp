/*
 * Fills tables of names and pointers for the commands page and the lock page. The pointers lead
 * into the options store, so the shared pages work on the stored triggers and flags themselves,
 * and the store has to outlive them. Both the commands page and the beat group elsewhere edit
 * triggers through EditCommandTrigger, which passes them on to the main window.
 */
#include "grelmo/windows/options/table_pages.h"

#include "common/windows/options/lock_page.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/options/options_host.h"

bool EditCommandTrigger(CTriggerSet &triggers, QWidget *parent) {
    return GetMainWnd().Triggers().EditTrigger(triggers, parent);
}

CommandGroup BeatCommands() {
    auto &beat = GetOptions()->beatTriggers;
    return {Text::Bpm, {{Text::OnOff, &beat.onOff}, {"Tap", &beat.tap}, {Text::Slider, &beat.slider}}};
}

COptionPage *NewCommandsPage() {
    auto &line = GetOptions()->timeLineTriggers;
    auto &transition = GetOptions()->transitionTriggers;
    // A function instead of a fixed text, so that both words are translated anew at each call.
    const auto playPause = [] { return QString(Translate(Text::Play) + '/' + Translate(Text::Pause)); };
    return new CCommandsPage({{Text::Timeline,
                               {{playPause, &line.play},
                                {Text::Stop, &line.stop},
                                {"Go", &line.go},
                                {Text::Previous, &line.previous},
                                {Text::Next, &line.next},
                                {Text::AddMarker, &line.addMarker}}},
                              {Text::Transitions,
                               {{Text::Play, &transition.play},
                                {Text::PlayBack, &transition.playBack},
                                {Text::Pause, &transition.pause},
                                {Text::Slider, &transition.slider}}},
                              BeatCommands()},
                             EditCommandTrigger);
}

COptionPage *NewLockPage() {
    COptionsStore &options = *GetOptions();
    // LockFlag returns a reference into the store; its address lets the page reach the flag later.
    const auto of = [&options](LockFeature feature) { return &options.LockFlag(feature); };
    LockSetup setup;
    setup.groups = {
        {Text::General,
         {{Text::LockClosing, of(kLockClose)}, {Text::Options, of(kLockOptions)}, {Text::Layout, of(kLockLayout)}}},
        {Text::Buttons,
         {{Text::EditionLocked, of(kLockEditButtons)},
          {Text::AddRemoveLocked, of(kLockAddButtons)},
          {Text::MoveLocked, of(kLockMoveButtons)}}},
        {Text::Timeline, {{Text::PlayingLocked, of(kLockPlayTimeLine)}, {Text::EditionLocked, of(kLockEditTimeLine)}}},
    };
    setup.hasPassword = !options.CheckLockPassword({});
    setup.setPassword = [&options](const QString &password) { options.SetLockPassword(password); };
    // When the options are locked, isPassword stays an empty function, which CLockPage has to cope
    // with.
    if (!options.LockFlag(kLockOptions)) {  // else who got here knows it
        setup.isPassword = [&options](const QString &password) { return options.CheckLockPassword(password); };
    }
    // Lets the windows take over the new locks.
    setup.applied = AnnounceOptions;
    return new CLockPage(setup);
}
