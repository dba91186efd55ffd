/*
 * Gathers the mapper's fixed keys, the triggers of scenes, buttons and selections, and the time
 * line's commands into lists, and runs a dialog on them. The rows point at the trigger sets of the
 * project and the options instead of copying them, so these must stay in place until the dialog
 * has closed. The lists are built afresh for each call.
 */
#include "grelmo/windows/triggers/shortcut_lists.h"

#include <QCoreApplication>

#include "common/widgets/modal_boxes.h"
#include "common/windows/shortcuts/shortcuts_dlg.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr char kScriptFolder[] = "/Shortcuts/Tavron";

// Null in place of a trigger set marks these keys as plain text.
ShortcutList FixedKeys() {
    return {Translate(Text::Shortcuts),
            {{Translate(Text::General)},
             {Translate(Text::New), nullptr, "CTRL + N"},
             {Translate(Text::Open), nullptr, "CTRL + O"},
             {Translate(Text::Save), nullptr, "CTRL + S"},
             {Translate(Text::SaveAs), nullptr, "SHIFT + CTRL + S"},
             {Translate(Text::Close), nullptr, "CTRL + Q"}},
            {ShortcutList::Key}};
}

template <class Item>
ShortcutList ListOf(const QString &title, const OwnedList<Item> &items) {
    // The first row has only the title and serves as a heading; without items it stands alone.
    ShortcutList list{title, {{title}}};
    for (const auto &item : items) {
        list.rows.push_back({item->name, &item->triggers});
    }
    return list;
}

ShortcutList TimeLineCommands() {
    auto &commands = GetOptions()->timeLineTriggers;
    ShortcutList list{Translate(Text::Timeline),
                      {{Translate(Text::Timeline)},
                       {Translate(Text::Play) + '/' + Translate(Text::Pause), &commands.play},
                       {Translate(Text::Stop), &commands.stop},
                       {"Go", &commands.go},
                       {Translate(Text::Previous), &commands.previous},
                       {Translate(Text::Next), &commands.next},
                       {Translate(Text::AddMarker), &commands.addMarker}}};
    TimeLineFace *timeLine = GetMainWnd().timeLine;
    // Without a time line the markers are an empty list, and their heading is left out as well.
    const auto markers = timeLine ? timeLine->Markers() : std::vector<TimeLineFace::Marker>();
    if (!markers.empty()) {
        list.rows.push_back({Translate(Text::Marker)});
    }
    for (const TimeLineFace::Marker &marker : markers) {
        // A marker brings a pointer to its triggers, so no address is taken here.
        list.rows.push_back({marker.label, marker.triggers});
    }
    return list;
}

}  // namespace

void ShowShortcuts(QWidget *parent) {
    const ProjectContent &content = GetProject()->content;
    const auto edit = [](CTriggerSet &set, QWidget *dialog) {
        return GetMainWnd().Triggers().EditTrigger(set, dialog);
    };
    // Lives until the function ends, and so covers the whole run of the dialog.
    const CModalGuard guard;
    CShortCutsDlg({FixedKeys(), ListOf(Translate(Text::Effects), content.scenes),
                   ListOf(Translate(Text::Triggers), content.triggerButtons),
                   ListOf(Translate(Text::Selections), content.selections), TimeLineCommands()},
                  edit, QCoreApplication::applicationDirPath() + kScriptFolder, parent)
        .exec();
}
