#pragma once

#include <QString>

/// "Projects" beside the program.
QString OwnProjectsFolder();
/// Where the user keeps his shows: the folder of the last file that he chose, at first "Projects" beside the program.
/// For AskOpenFile and AskSaveFile, which change it. An open project that has a path leads it back to its own folder.
QString &ProjectsFolder(const QString &project = {});
