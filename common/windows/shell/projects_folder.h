#pragma once

#include <QString>

/// Where the user keeps his shows: the folder of the last file that he chose, at first "Projects" beside the program.
/// For AskOpenFile and AskSaveFile, which change it.
QString &ProjectsFolder();
