/*
 * Gathers the desk's shortcuts into seven lists and runs the dialog that shows them. The fixed
 * keys are plain texts; the other rows pair a caption with a pointer to a trigger set in the
 * options, in the show or in a marker of the shown time line. Those owners must therefore stay
 * alive and in place while the dialog runs. EditListedTrigger goes along as a callback that edits
 * one such set and tells those concerned.
 */
#include "tarvik/windows/triggers/shortcut_lists.h"

#include <QCoreApplication>
#include <algorithm>

#include "common/timeline/blocks.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shortcuts/shortcuts_dlg.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/options/desk_hooks.h"
#include "tarvik/windows/time_line_window.h"

namespace {

using Store = COptionsStore;
using Row = ShortcutList::Row;
using Rows = std::vector<Row>;

// The slash is needed because the folder is appended to the directory of the program, which Qt
// returns without one at its end.
constexpr char kScriptFolder[] = "/Shortcuts";

// A title without a trigger set or a key makes the row a heading.
Row Section(const Form::CCaption &title) {
    return {title()};
}

// The null stands where other rows have their trigger set. `more` follows the translated action,
// as in "CTRL + Click", which adds a scene and edits it.
Row Key(const char *key, Text action, const QString &more = {}) {
    return {Translate(action) + more, nullptr, QLatin1String(key)};
}

// The row gets the address of the options' own set, not a copy, so an edit through it changes the
// options.
Row CommandRow(const Form::CCaption &name, Store::Command command) {
    return {name(), &GetOptions()->commandTriggers[command]};
}

QString PlayPause() {
    return Translate(Text::Play) + '/' + Translate(Text::Pause);
}

// A scene holds its sets in an indexed collection, and the lists offer only the one that starts
// it.
CTriggerSet &TriggersOf(CScene &scene) {
    return scene.triggers[CScene::StartTrigger];
}

// Appends a row for each item without clearing `rows`, so calls can follow one another. The prefix
// goes in front of each name.
template <class Item>
void AddRows(Rows &rows, const OwnedList<Item> &items, const QString &prefix = {}) {
    for (const auto &item : items) {
        // The choice has to fall at compile time, since TriggersOf accepts nothing but scenes,
        // while the other item types have a single set in `triggers`.
        if constexpr (std::is_base_of_v<CScene, Item>) {
            rows.push_back({prefix + item->name, &TriggersOf(*item)});
        } else {
            rows.push_back({prefix + item->name, &item->triggers});
        }
    }
}

/// No rows, no section.
void AddSection(ShortcutList &list, Text title, const Rows &rows) {
    if (!rows.empty()) {
        list.rows.push_back(Section(title));
        list.rows.insert(list.rows.end(), rows.begin(), rows.end());
    }
}

// The keys are written out by hand and have no trigger set behind them. When a key of the desk
// changes, its text must be changed here too.
ShortcutList FixedKeys() {
    return {Translate(Text::Shortcuts),
            {Section(Text::General),
             Key("CTRL + N", Text::New),
             Key("CTRL + O", Text::Open),
             Key("CTRL + S", Text::Save),
             Key("SHIFT + CTRL + S", Text::SaveAs),
             Key("CTRL + P", Text::PrintThePatch),
             Key("CTRL + Q", Text::Close),
             Key("CTRL + B", Text::AddScene),
             Key("CTRL + Click", Text::AddScene, " + " + Translate(Text::Edit)),
             Key("SHIFT + Click", Text::AddScene, " + " + Translate(Text::LiveLevels)),
             Key("CTRL + T", Text::AddTriggerButton),
             Key("CTRL + Y", Text::ReleaseAll),
             Key("CTRL + E", Text::ReleaseAllScenes),
             Key("CTRL + F", Text::ReleaseAllEffects),
             Key("CTRL + L", Text::ReleaseLiveActions),
             Key("CTRL + K", Text::DmxMute),
             Key("CTRL + D", Text::DmxLevels),
             Key("CTRL + U", Text::TurnOnOff),
             Key("F1-F12", Text::SelectAGroupOfFixtures),
             Key("SHIFT + ALT + Click", Text::EditTriggers),
             Key("SHIFT + Click", Text::ActivatePrecisionForSliders),
             Section(Text::Steps),
             Key("CTRL + M", Text::AddStep),
             Key("CTRL + A", Text::SelectAll),
             Key("CTRL + X", Text::Cut),
             Key("CTRL + C", Text::Copy),
             Key("CTRL + V", Text::Paste),
             Key("Delete", Text::RemoveSteps)},
            {ShortcutList::Key}};
}

// Mixes three sources: the command triggers and beat triggers of the options, and the pages and
// groups of the show.
ShortcutList Commands(const ShowContent &content) {
    // It must be a reference: the rows below keep addresses inside it, and those of a local copy
    // would dangle after the return.
    auto &beats = GetOptions()->beatTriggers;
    ShortcutList list{Translate(Text::Triggers),
                      {Section(Text::General),
                       CommandRow(Text::ReleaseAllScenes, Store::ReleaseScenes),
                       CommandRow(Text::ReleaseAllEffects, Store::ReleaseEffects),
                       CommandRow(Text::ReleaseLiveActions, Store::ReleaseLive),
                       CommandRow(Text::ReleaseLiveCommands, Store::ReleaseCommands),
                       CommandRow(Text::ReleaseAll, Store::ReleaseAll),
                       CommandRow(Text::DmxMute, Store::DmxMute),
                       Section(Text::LiveTriggers),
                       CommandRow(Text::Blackout, Store::CommonBlackOut),
                       CommandRow(Text::FullWhite, Store::CommonBeamOn),
                       CommandRow(Text::Next, Store::CommonNext),
                       CommandRow(Text::Pause, Store::CommonPause),
                       CommandRow(Text::Dimmer, Store::CommonDimmer),
                       CommandRow(Text::Speed, Store::CommonSpeed),
                       Section(Text::ScenesTriggers),
                       CommandRow(Text::Blackout, Store::BlackOut),
                       CommandRow(Text::FullWhite, Store::BeamOn),
                       CommandRow(Text::Pause, Store::Pause),
                       CommandRow(Text::Dimmer, Store::Dimmer),
                       CommandRow(Text::Speed, Store::Speed),
                       CommandRow(Text::Phasing, Store::Phasing),
                       Section("BPM"),
                       {Translate(Text::TurnOnOff), &beats.onOff},
                       {Translate(Text::BeatTimesFour), &beats.manual},
                       {Translate(Text::BeatOn), &beats.press},
                       {Translate(Text::BeatFader), &beats.fader},
                       Section(Text::Tabs)}};
    // The list so far ends with the heading for the tabs, so the pages must come right behind it,
    // before the heading of the groups. Both headings stay even if no rows follow.
    AddRows(list.rows, content.pages);
    list.rows.push_back(Section(Text::Groups));
    AddRows(list.rows, content.groups);
    return list;
}

// The commands are listed in any case, the section of the buttons only if the show has some.
ShortcutList Fading(const ShowContent &content) {
    ShortcutList list{Translate(Text::Fading),
                      {Section(Text::Fading), CommandRow(PlayPause(), Store::PlayFading),
                       CommandRow(Text::Stop, Store::StopFading), CommandRow(Text::Cursor, Store::CursorFading)}};
    Rows buttons;
    AddRows(buttons, content.fadingButtons);
    AddSection(list, Text::Buttons, buttons);
    return list;
}

// Markers come from the time line window, so only those of the shown time line are listed. Without
// the window the list has just the commands.
ShortcutList TimeLine() {
    ShortcutList list{Translate(Text::Timeline),
                      {Section(Text::Timeline), CommandRow(PlayPause(), Store::PlayTimeLine),
                       CommandRow(Text::Stop, Store::StopTimeLine), CommandRow("Go", Store::GoTimeLine),
                       CommandRow(Text::Previous, Store::PrevTimeLine), CommandRow(Text::Next, Store::NextTimeLine)}};
    Rows markers;
    if (const CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine) {
        for (CTimeMarker *marker : timeLine->Markers()) {
            markers.push_back({marker->GetLabel(), &marker->triggers});
        }
    }
    AddSection(list, Text::Marker, markers);
    return list;
}

ShortcutList Effects(const ShowContent &content) {
    ShortcutList list{Translate(Text::Effects), {Section(Text::Effects)}};
    AddRows(list.rows, content.effectScenes);
    return list;
}

// Collects over all pages before it builds the sections, so there is one section for scenes and
// one for buttons instead of a pair for each page. The prefix tells the pages apart: a scene
// "Intro" on the page "Main" is listed as "Main - Intro".
ShortcutList Scenes(const ShowContent &content) {
    Rows scenes, buttons;
    for (const auto &page : content.pages) {
        const QString prefix = page->name + QLatin1String(" - ");
        AddRows(scenes, page->scenes, prefix);
        AddRows(buttons, page->buttons, prefix);
    }
    ShortcutList list{Translate(Text::Scenes), {}};
    AddSection(list, Text::Scenes, scenes);
    AddSection(list, Text::Triggers, buttons);
    return list;
}

ShortcutList Channels(const ShowContent &content) {
    Rows custom, channels;
    AddRows(custom, content.customChannels);
    for (const auto &channel : content.channelTriggers) {
        // Universe and address count from 0 in the data and from 1 on screen: universe 0 and
        // address 9 give " U1 @10".
        const QString place = QStringLiteral(" U%1 @%2").arg(channel->universe + 1).arg(channel->address + 1);
        channels.push_back({Translate(Text::Channel) + place, &channel->triggers});
    }
    // Names the Midi and Dmx kinds and a text for the channel, which the other lists of triggers
    // leave at their defaults. It starts without rows, since both sections may turn out empty.
    ShortcutList list{Translate(Text::Channels), {}, {ShortcutList::Midi, ShortcutList::Dmx}, Text::Channel};
    AddSection(list, Text::CustomChannels, custom);
    AddSection(list, Text::Channels, channels);
    return list;
}

// Returns false if the edit came to nothing; then no change is reported and the time line window
// hears nothing.
bool EditListedTrigger(CTriggerSet &triggers, QWidget *parent) {
    if (!EditCommandTrigger(triggers, parent)) {
        return false;
    }
    const OwnedList<ChannelTrigger> &ofChannels = GetShow()->Content().channelTriggers;
    // Compares addresses, not contents: a row points at the very set inside its channel, and
    // another set with equal contents must not count.
    if (std::any_of(ofChannels.begin(), ofChannels.end(),
                    [&triggers](const auto &channel) { return &channel->triggers == &triggers; })) {
        GetDesk().state.triggerChanges.Add();  // these have a file of their own
    }
    // The window is told of every accepted edit, not only of those to its markers.
    if (CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine) {
        timeLine->TriggersEdited(triggers);
    }
    return true;
}

}  // namespace

void ShowShortcuts(QWidget *parent) {
    const ShowContent &content = GetShow()->Content();
    // Made before the dialog, the guard is destroyed after it and so covers its whole life.
    const CModalGuard guard;
    // The lists are built once, from the show and the time line as they are at this moment.
    CShortCutsDlg dialog({FixedKeys(), Commands(content), Fading(content), TimeLine(), Effects(content),
                          Scenes(content), Channels(content)},
                         EditListedTrigger, QCoreApplication::applicationDirPath() + kScriptFolder, parent);
    dialog.editsByName = false;
    dialog.exec();
}
