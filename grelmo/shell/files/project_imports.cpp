/*
 * Adds scenes or time lines from another project to the open one. Both commands get a path from
 * AskProject, have the project's files read it, let the outcome be told and end in ShowImported,
 * which counts a change and makes the windows load again. An empty path, a failed read or a
 * cancelled choice ends them before that, so nothing counts as changed.
 */
#include "grelmo/shell/files/project_imports.h"

#include <QFileInfo>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/files/open_file.h"
#include "common/windows/shell/splash.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/project/import_dlg.h"
#include "grelmo/windows/project/project_dialogs.h"

/// Empty when nothing is to be imported.
QString CProjectImports::AskProject() {
    // With an editor open no dialog appears, and the empty path ends the command as a cancel
    // would.
    const QString path = GetMainWnd().IsEditorOpen() ? QString() : AskProjectToOpen(&window);
    if (!path.isEmpty()) {
        file.ReadAhead(path);
    }
    return path;
}

void CProjectImports::ShowImported() {
    GetMapper().state.changes.Add();
    GetMainWnd().Windows().ForEach(&CMapperWindow::ProjectLoaded, false);
}

void CProjectImports::ImportScenes() {
    const QString path = AskProject();
    if (path.isEmpty()) {
        return;
    }
    CProjectFiles &files = GetProject()->files;
    ShowSplashMessage(Translate(Text::ImportingScenes).arg(QFileInfo(path).fileName()));
    const ImportReport report = files.ImportScenes(path);
    CloseSplash();
    file.Tell(path, report);
    if (!report.ok) {
        return;
    }
    const CModalGuard guard;
    CImportDlg choices(report.scenes, report.transitions, &window);
    if (choices.exec() != QDialog::Accepted) {
        // The import begun by ImportScenes is finished on cancel too, with nothing chosen.
        files.FinishImportScenes({}, {});
        return;
    }
    files.FinishImportScenes(choices.ChosenScenes(), choices.ChosenTransitions());
    GetMapper().StoreViews();
    ShowImported();
}

void CProjectImports::ImportTimeLines() {
    const QString path = AskProject();
    if (path.isEmpty()) {
        return;
    }
    // Before the import here, whereas scenes store the views only after it has succeeded.
    GetMapper().StoreViews();
    const TimeLineReport report = GetProject()->files.ImportTimeLines(path, false);
    file.Tell(path, report);
    if (!report.ok) {
        return;
    }
    ShowImported();
    if (!report.missing.isEmpty()) {
        ShowInformation(&window, Translate(Text::Import),
                        Translate(Text::OthersPlayInstead).arg(report.missing.join(", ")));
    }
}
