#pragma once

#include <QString>

#include "common/base/text_names.h"

// Every text of a program is a line of a table with one column for each language; the build makes their names from
// resources/common/texts/en.txt and help/en.txt. The tables and the current language are one for the process and belong
// to the GUI thread.

constexpr int kLanguages = 15;  ///< columns: 0 English, 1 French, 2 German ... 14 Japanese

/// Reads "translation.csv" and "help.csv" of the folder, which ends with "/". False when one of them can't be read; its
/// texts are then empty.
bool LoadTranslations(const QString &folder);

/// The text in the current language, in English where that cell is empty, or an empty text beyond the table.
QString Translate(Text name);

/// What the engine, which speaks English, has to tell the user: each line that stands in the table in the current
/// language, where a number in it is %1, and all others as they are.
QString TranslateMessage(const QString &english);

/// The same of the help table, with its marks turned into line breaks and tabs.
QString TranslateHelp(Help name);

int GetLanguage();
/// Any number is kept; one that is no column reads as English.
void SetLanguage(int language);
/// The name of a language in that language itself; empty for a number that is no column.
QString GetLanguageName(int language);
