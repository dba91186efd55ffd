#include "grelmo/windows/project/project_dialogs.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"

namespace {

const QString kSuffix = QStringLiteral("ol4");
constexpr char kPatterns[] = " (*.ol4)";
constexpr char kOpenPatterns[] = " (*.ol4 *.ol5)";  // also the backups on cards

}  // namespace

QString AskProjectToOpen(QWidget *parent) {
    return AskOpenFile(parent, Translate(Text::OpenProject), ProjectsFolder(),
                       Translate(Text::Projects) + kOpenPatterns);
}

QString AskProjectToSave(QWidget *parent, const QString &path, const QString &name) {
    return AskSaveFile(parent, Translate(Text::SaveAs), ProjectsFolder(path), name + '.' + kSuffix,
                       Translate(Text::Projects) + kPatterns, kSuffix);
}
