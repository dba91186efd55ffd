#pragma once

#include <QtCore/QString>

// The numbered texts of the program, in the language that the user chose.

constexpr int kLanguages = 15;

/// Reads "translation.csv" and "help.csv" of a folder; false when one of them can't be read.
bool LoadTranslations(const QString &folder);

/// The text of a number; English where the language has none, empty where the table has none.
QString Translate(int number);
QString TranslateHelp(int number);

int GetLanguage();
void SetLanguage(int language);
QString GetLanguageName(int language);
