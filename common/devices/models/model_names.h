#pragma once

#include <QString>
#include <QVector>

struct ModelRename {
    QString from, to;
};

/// Model names under which an edition of the program sells the interfaces. Set once at start; empty for our own
/// edition.
void SetModelRenames(const QVector<ModelRename> &renames);

/// Puts the edition's model names into a text that is about to be shown. True when the edition offers the interface:
/// always for our own, otherwise when something was replaced.
bool GetDeviceModelName(QString &text);
