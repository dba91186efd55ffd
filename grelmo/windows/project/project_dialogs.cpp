/*
 * Asks for a project file, passing on the projects folder and a filter made of a translated word
 * and fixed patterns.
 */
#include "grelmo/windows/project/project_dialogs.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"

namespace {

constexpr char kPatterns[] = " (*.ol4 *.ol5)";  // also the backups on cards

}  // namespace

QString AskProjectToOpen(QWidget *parent) {
    return AskOpenFile(parent, Translate(Text::OpenProject), ProjectsFolder(), Translate(Text::Projects) + kPatterns);
}
