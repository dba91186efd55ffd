/*
 * Finds a place for the file that holds a show's triggers, and writes, reads and resets it. Disk
 * work is handed to the show's saver in two functions: one does the work, the other gets its
 * result and changes the desk state or tells the user. The path of the file is part of the show's
 * content, so a new path marks the show as changed, while edits of the triggers are counted apart.
 * SaveTriggers asks FindPlace for the path first and treats an empty one as nothing to do.
 */
#include "tarvik/shell/files/trigger_files.h"

#include <QDir>
#include <QFileInfo>
#include <memory>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"
#include "common/windows/shell/splash.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tarvik/model/settings/branding.h"

namespace {

/// What the disk says about the triggers of a show.
struct Places {
    bool hasFile = false;
    QString free;  // beside the show, with its name
};

// Tries the show's own base name, then numbers from 2 up. For a show "Tour" with "Tour.olt" and
// "Tour 2.olt" on the disk, `free` ends in "Tour 3.olt". The present trigger file counts as taken
// too, so `free` never names an existing file at the time of the look.
Places LookFor(const QString &triggerPath, const QString &showPath) {
    const QFileInfo show(showPath);
    QString name = show.completeBaseName();
    // Holds `name` by reference, so each call builds the path from the name the loop has just set.
    const auto path = [&] { return show.dir().filePath(name + QStringLiteral(".olt")); };
    for (int i = 2; QFileInfo::exists(path()); ++i) {
        name = QStringLiteral("%1 %2").arg(show.completeBaseName()).arg(i);
    }
    return {QFileInfo(triggerPath).isFile(), path()};
}

}  // namespace

void CTriggerFiles::FindPlace(const QString &showPath, bool asks, const std::function<void(const QString &path)> &use) {
    const DeskState &state = GetDesk().state;
    const QString &known = GetShow()->Content().triggerPath;
    // A first save has no former path, and a show that names no trigger file has none to part
    // from; neither counts as renamed.
    const bool isRenamed = !state.showPath.isEmpty() && showPath != state.showPath && !known.isEmpty();
    // Nothing to write and no new name: the disk isn't asked, and `use` runs before this method
    // returns.
    if (!state.triggerChanges.HasUnsaved() && !isRenamed) {
        use({});
        return;
    }
    // The work gets copies of both paths. The answer reads the path and the changes afresh,
    // because they may differ by then.
    GetShow()->saver.Run([known, showPath] { return LookFor(known, showPath); },
                         [this, showPath, asks, isRenamed, use](const Places &places) {
                             const QString &now = GetShow()->Content().triggerPath;
                             // Saving a show under a new name must not leave two shows writing one
                             // trigger file: "a" with "a.olt", saved as "b", gets "b.olt".
                             // Triggers in memory are enough for this, even if their old file is
                             // gone.
                             if (isRenamed && (places.hasFile || GetShow()->triggers.HasAny())) {
                                 use(places.free);
                             } else if (places.hasFile) {
                                 use(now);
                             } else if (!GetDesk().state.triggerChanges.HasUnsaved()) {
                                 use({});  // the show was opened without them: it goes on naming the file that was away
                             } else if (asks) {
                                 use(AskName(showPath));
                             } else {
                                 // Nobody may be asked here. Triggers that never had a file get
                                 // the free name; those whose file is named but not found get an
                                 // empty path, so no second file appears beside the show.
                                 use(now.isEmpty() ? places.free : QString());  // else the disk of their file is away
                             }
                         });
}

QString CTriggerFiles::AskName(const QString &showPath) {
    CloseSplash();
    // A show that was never saved has no name to lend, so a fixed one is suggested.
    const QString name = showPath.isEmpty() ? QStringLiteral("project") : QFileInfo(showPath).completeBaseName();
    return AskSaveFile(&window, Translate(Text::SaveTriggers), ProjectsFolder(showPath), name + QStringLiteral(".olt"),
                       Translate(Text::Projects) + QStringLiteral(" (*.olt)"), QStringLiteral("olt"));
}

// `then` is dropped when nothing is unsaved, when no path comes back and when the write fails, so
// a caller can't count on it being called.
void CTriggerFiles::SaveTriggers(const std::function<void()> &then) {
    if (!GetDesk().state.triggerChanges.HasUnsaved()) {
        return;
    }
    FindPlace(GetDesk().state.showPath, true, [this, then](const QString &path) {
        if (path.isEmpty()) {
            return;
        }
        // BuildFile runs while this function is being made, not later in the saver's work.
        const auto write = [file = GetShow()->triggers.BuildFile(), path] {
            FileReport report;
            report.ok = file->Save(path, true, &report.error);
            return report;
        };
        // Taken before the write starts: if the count is 7 here and an edit makes it 8 meanwhile,
        // SetSaved still gets 7, the count of what was written.
        const quint64 changes = GetDesk().state.triggerChanges.Count();
        GetShow()->saver.Run(write, [this, path, changes, then](const FileReport &report) {
            if (!report.ok) {
                ShowError(&window, Translate(Text::Error),
                          Translate(Text::CannotSave) + '\n' + TranslateMessage(report.error));
                return;
            }
            DeskState &state = GetDesk().state;
            state.triggerChanges.SetSaved(changes);
            // The exchange stores the new path and returns the old one, so saving to the same file
            // again doesn't mark the show as changed.
            if (std::exchange(GetShow()->Content().triggerPath, path) != path) {
                state.showChanges.Add();  // it names its trigger file
            }
            if (then) {
                then();
            }
        });
    });
}

void CTriggerFiles::OpenTriggers() {
    if (GetDesk().state.triggerChanges.HasUnsaved()) {
        const auto answer = AskToSave(&window, GetBranding().displayName, Translate(Text::PresetAndChannelTriggers));
        // The save goes on after this call, so opening starts over from its end, and Yes leaves at
        // the next test like a cancelled question. Only No goes on at once and gives up the
        // changes.
        if (answer == QMessageBox::Yes) {
            SaveTriggers([this] { OpenTriggers(); });
        }
        if (answer != QMessageBox::No) {
            return;
        }
    }
    const QString path = AskOpenFile(&window, Translate(Text::OpenTriggers), ProjectsFolder(),
                                     Translate(Text::Triggers) + QStringLiteral(" (*.olt)"));
    if (!path.isEmpty()) {
        Read(path);
    }
}

void CTriggerFiles::Read(const QString &path) {
    // Shared by both functions: the work fills it, the answer hands it to the triggers. If loading
    // fails, the present triggers and their path stay as they are.
    const auto file = std::make_shared<CTriggersFile>();
    const auto load = [file, path] {
        FileReport report;
        report.ok = file->Load(path, &report.error);
        return report;
    };
    GetShow()->saver.Run(load, [this, file, path](const FileReport &report) {
        if (!report.ok) {
            ShowError(
                &window, Translate(Text::Error),
                Translate(Text::CannotOpen).arg(QFileInfo(path).fileName()) + '\n' + TranslateMessage(report.error));
            return;
        }
        GetShow()->triggers.TakeTriggers(*file);
        GetShow()->Content().triggerPath = path;
        DeskState &state = GetDesk().state;
        state.triggerChanges.SetSaved();
        state.showChanges.Add();  // it names its trigger file
        GetDesk().ViewsOutdated(View::EditMarks);
    });
}

void CTriggerFiles::ResetTriggers() {
    if (!AskToRemove(&window, Translate(Text::PresetAndChannelTriggers))) {
        return;
    }
    GetShow()->triggers.ResetTriggers();
    // Without a path FindPlace no longer finds the old file, so triggers made later are given a
    // new place instead of overwriting it.
    GetShow()->Content().triggerPath.clear();
    GetDesk().state.triggerChanges.SetSaved();  // there is nothing left to write
    GetDesk().state.showChanges.Add();
    GetDesk().ViewsOutdated(View::EditMarks);
}
