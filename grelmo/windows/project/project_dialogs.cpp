#include "grelmo/windows/project/project_dialogs.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"

namespace {

const QString kSuffix = QStringLiteral("ol4");
const QString kFilter = QStringLiteral("Projects (*.ol4)");
const QString kOpenFilter = QStringLiteral("Projects (*.ol4 *.ol5)");  // also the backups on cards

}  // namespace

QString AskProjectToOpen(QWidget *parent) {
    return AskOpenFile(parent, Translate(Text::OpenProject), ProjectsFolder(), kOpenFilter);
}

QString AskProjectToSave(QWidget *parent, const QString &path, const QString &name) {
    return AskSaveFile(parent, Translate(Text::SaveAs), ProjectsFolder(path), name + '.' + kSuffix, kFilter, kSuffix);
}
