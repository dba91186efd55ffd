/*
 * Brings the patch, scenes or time lines of another show file into the open one. Each import
 * passes its reading step to Import, which runs it within ChangeShow of the show and reports
 * errors and warnings. Patch and scenes first ask for a file through AskShow and may end with the
 * question to restart for more universes. Scenes take two steps: the file is read, the user
 * chooses, and the choice is then finished or dropped.
 */
#include "tarvik/shell/files/show_imports.h"

#include <QFileInfo>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/files/open_file.h"
#include "common/windows/shell/projects_folder.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/shell/files/filed_show.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fixtures/view/arrangement.h"
#include "tarvik/windows/fixtures/view/view_canvas.h"
#include "tarvik/windows/import_dlg.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"

/// Empty when nothing is to be imported.
QString CShowImports::AskShow() {
    // Both checks come before the file dialog, so nobody picks a file in vain.
    if (windows.timeLine && windows.timeLine->IsPlaying()) {
        ShowError(&window, Translate(Text::Import), Translate(Text::TimelineBlocksImport));
        return {};
    }
    if (!file.MayChange()) {
        return {};
    }
    return AskOpenFile(&window, Translate(Text::OpenProject), ProjectsFolder(),
                       Translate(Text::Projects) + QStringLiteral(" (*.ol1 *.ol2 *.ol3)"));
}

bool CShowImports::Import(Text progress, const QString &path, const std::function<FileReport()> &read) {
    FileReport report;
    const QString name = QFileInfo(path).fileName();
    // Comes before ChangeShow, outside the time in which the desk is marked as busy.
    file.ReadAhead(path);
    show.ChangeShow(Translate(progress).arg(name), [&] { report = read(); });
    // A failure for want of universes isn't reported here, as AskToRestart asks about it. A
    // success can still carry a message, which becomes a warning.
    if (!report.ok && !GetDesk().state.restartRequired) {
        ShowError(&window, Translate(Text::Import),
                  Translate(Text::CannotOpen).arg(name) + '\n' + TranslateMessage(report.error));
    } else if (report.ok && !report.error.isEmpty()) {
        ShowWarning(&window, Translate(Text::Import), TranslateMessage(report.error));
    }
    return report.ok;
}

void CShowImports::AskToRestart() {
    if (show.NeedsRestart() && show.AskToRestart()) {
        window.close();
    }
}

void CShowImports::ImportPatch() {
    const QString path = AskShow();
    if (path.isEmpty()) {
        return;
    }
    PatchReport report;
    const auto read = [&] {
        // The lambda hands Import just the general part of the report, while the outer variable
        // keeps the fixtures for the steps after it.
        report = GetShow()->import.ImportPatch(path);
        CGroup &general = *GetShow()->Content().allFixturesGroup;
        CFixtureItems items;
        items.Build(general, 0);
        // Arranged within the change, so the new fixtures are already in place when ChangeShow has
        // the windows show the patch.
        MoveImportedItems(items, report.fixtures, CViewCanvas(general, general, items).Rect());
        return report;
    };
    if (Import(Text::ImportingPatch, path, read)) {
        // Only after a success, and after ChangeShow has ended.
        GetMainWnd().PatchChanged(report);
    }
    AskToRestart();
}

void CShowImports::ImportScenes() {
    const QString path = AskShow();
    if (path.isEmpty()) {
        return;
    }
    ScenesReport scenes;
    if (!Import(Text::ImportingScenes, path, [&] { return scenes = GetShow()->import.ImportScenes(path); })) {
        AskToRestart();
        return;
    }
    CImportDlg dialog(Translate(Text::Scenes), scenes.names, true, &window);
    // Lives to the end of the function, so it also covers the second change and the switch of the
    // page.
    const CModalGuard guard;
    if (dialog.exec() != QDialog::Accepted) {
        // The import was begun by the reading and has to be ended on a cancel too; an empty choice
        // takes nothing over.
        GetShow()->import.FinishImportScenes({}, false);
        return;
    }
    // A second change of its own: the first ended before the dialog, so the desk wasn't busy while
    // the user was choosing.
    show.ChangeShow(Translate(Text::Loading),
                    [&dialog] { GetShow()->import.FinishImportScenes(dialog.Chosen(), dialog.OnNewPage()); });
    // The page is switched only if a new one was wanted and at least one scene was ticked.
    if (windows.pages && dialog.OnNewPage() && dialog.Chosen().contains(true)) {
        windows.pages->SetCurrentPage(GetShow()->Content().pages.Count());
    }
}

void CShowImports::ImportTimeLines(const QString &path, bool append) {
    TimeLineReport report;
    Import(Text::OpeningProject, path, [&] { return report = GetShow()->import.ImportTimeLines(path, append); });
    // Judged by the list alone, whatever Import returned. The names are joined into one message,
    // as in "a, b".
    if (!report.missing.isEmpty()) {
        ShowInformation(&window, Translate(Text::Import),
                        Translate(Text::OthersPlayInstead).arg(report.missing.join(", ")));
    }
}
