#pragma once

#include <QString>

// Every text of a program is a numbered line of a table with one column for each language. The tables and the current
// language are one for the process and belong to the GUI thread.

constexpr int kLanguages = 15;  ///< columns: 0 English, 1 French, 2 German ... 14 Japanese

/// Reads "translation.csv" and "help.csv" of the folder, which ends with "/". False when one of them can't be read; its
/// texts are then empty.
bool LoadTranslations(const QString &folder);

/// Text n in the current language, in English where that cell is empty, or an empty text beyond the table.
QString Translate(int n);

/// The same of the help table, with its marks turned into line breaks and tabs.
QString TranslateHelp(int n);

int GetLanguage();
/// Any number is kept; one that is no column reads as English.
void SetLanguage(int language);
/// The name of a language in that language itself; empty for a number that is no column.
QString GetLanguageName(int language);
