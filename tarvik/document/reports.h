#pragma once

#include <QtCore/QStringList>
#include <QtCore/QVector>

#include "tarvik/model/forward.h"

/// What a tick changed beyond the levels.
struct TickResult {
    bool scenesEnded = false;
    bool playbackStopped = false;  // the last playing scene ended
    bool editStepChanged = false;  // the edited scene plays and reached another step
};

/// How a load, a save or an import went. `error` is a message for the user; empty when there is nothing to say.
struct FileReport {
    bool ok = false;
    QString error;
};

/// What an import of the patch brought, so that default effects can be offered for it.
struct PatchReport : FileReport {
    QVector<CFixtureProfileData *> profiles;
    CMatrix *matrix = nullptr;
};

/// The scenes that an import read. They wait in the show until CShowImport::FinishImportScenes.
struct ScenesReport : FileReport {
    QStringList names;
};
