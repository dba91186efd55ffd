#include "tarvik/shell/files/trigger_files.h"

#include <QDir>
#include <QFileInfo>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/branding.h"

void CTriggerFiles::OpenTriggers() {
    DeskState &state = GetDesk().state;
    if (state.triggerChanges.HasUnsaved() &&
        !AskToSave(&window, GetBranding().displayName, [this, &state] { return SaveTriggers(state.showPath); })) {
        return;
    }
    const QString path = AskOpenFile(&window, Translate(Text::OpenTriggers), ProjectsFolder(),
                                     Translate(Text::Triggers) + QStringLiteral(" (*.olt)"));
    if (path.isEmpty()) {
        return;
    }
    const FileReport report = GetShow()->triggers.LoadTriggers(path);
    if (!report.ok) {
        ShowError(&window, Translate(Text::Error),
                  Translate(Text::CannotOpen).arg(QFileInfo(path).fileName()) + '\n' + TranslateMessage(report.error));
        return;
    }
    state.triggerPath = path;
    state.triggerChanges.SetSaved();
    state.showChanges.Add();  // it names its trigger file
    GetDesk().ViewsOutdated(View::EditMarks);
}

bool CTriggerFiles::SaveTriggers(const QString &showPath) {
    DeskState &state = GetDesk().state;
    if (!state.triggerChanges.HasUnsaved()) {
        return true;
    }
    QString path = state.triggerPath;
    if (!QFileInfo(path).isFile()) {
        const QString name = showPath.isEmpty() ? QStringLiteral("project") : QFileInfo(showPath).completeBaseName();
        path = AskSaveFile(&window, Translate(Text::SaveTriggers), ProjectsFolder(), name + QStringLiteral(".olt"),
                           Translate(Text::Projects) + QStringLiteral(" (*.olt)"), QStringLiteral("olt"));
        if (path.isEmpty()) {
            return false;
        }
    }
    return Write(path);
}

bool CTriggerFiles::SaveTriggersAs(const QString &showPath) {
    return QFileInfo(GetDesk().state.triggerPath).isFile() ? WriteBeside(showPath) : SaveTriggers(showPath);
}

bool CTriggerFiles::SaveFirstTriggers(const QString &showPath) {
    return !GetDesk().state.triggerChanges.HasUnsaved() || WriteBeside(showPath);
}

bool CTriggerFiles::WriteBeside(const QString &showPath) {
    const QFileInfo show(showPath);
    QString name = show.completeBaseName();
    const auto path = [&] { return show.dir().filePath(name + QStringLiteral(".olt")); };
    for (int i = 2; QFileInfo::exists(path()); ++i) {
        name = QStringLiteral("%1 %2").arg(show.completeBaseName()).arg(i);
    }
    return Write(path());
}

bool CTriggerFiles::Write(const QString &path) {
    DeskState &state = GetDesk().state;
    const FileReport report = GetShow()->triggers.SaveTriggers(path);
    if (!report.ok) {
        ShowError(&window, Translate(Text::Error), Translate(Text::CannotSave) + '\n' + TranslateMessage(report.error));
        return false;
    }
    if (path != state.triggerPath) {
        state.triggerPath = path;
        state.showChanges.Add();  // it names its trigger file
    }
    state.triggerChanges.SetSaved();
    return true;
}

void CTriggerFiles::ResetTriggers() {
    if (!AskToRemove(&window, Translate(Text::PresetAndChannelTriggers))) {
        return;
    }
    GetShow()->triggers.ResetTriggers();
    GetDesk().state.triggerPath.clear();
    GetDesk().state.triggerChanges.SetSaved();  // there is nothing left to write
    GetDesk().state.showChanges.Add();
    GetDesk().ViewsOutdated(View::EditMarks);
}
