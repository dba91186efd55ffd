/*
 * Writes one small shell script for each launch key, which starts the program with that key's name
 * as an option.
 */
#include "common/windows/shortcuts/shortcut_scripts.h"

#include <QDir>
#include <QFile>

#include "common/triggers/key_names.h"

namespace {

/// The shell takes every character of it as it is.
QString Quoted(QString text) {
    // A quote inside ends the quoting, adds an escaped quote and resumes: it's becomes 'it'\''s'.
    return '\'' + text.replace('\'', QStringLiteral("'\\''")) + '\'';
}

bool WriteScript(const QString &path, const QByteArray &text) {
    QFile file(path);
    // The flush brings out write errors that buffering would hide.
    return file.open(QIODevice::WriteOnly) && file.write(text) == text.size() && file.flush() &&
           file.setPermissions(file.permissions() | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther);
}

}  // namespace

bool WriteShortcutScripts(const QString &folder, const QString &program) {
    bool isWhole = QDir().mkpath(folder);
    for (const QString &key : LaunchKeys().Names()) {
        // One failure doesn't stop the others from being written.
        isWhole &= WriteScript(QStringLiteral("%1/%2.sh").arg(folder, key),
                               QStringLiteral("#!/bin/sh\nexec %1 -%2\n").arg(Quoted(program), key).toUtf8());
    }
    return isWhole;
}
