#pragma once

#include <QByteArray>
#include <QString>

// Sorvane.ini: the data store as lines of keys and values. Passwords stand there in a protected form.

namespace sorvane {

class CDataStore;

/// What is missing or malformed keeps the value that the store has.
void LoadSettings(CDataStore &store, const QString &path);
/// On failure the old file stays as it was.
bool SaveSettings(const CDataStore &store, const QString &path);
/// What the file holds then.
QByteArray SettingsOf(const CDataStore &store);

}  // namespace sorvane
