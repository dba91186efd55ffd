#pragma once

#include <QtCore/QStringList>
#include <QtCore/QVector>

#include "common/files/file_report.h"
#include "tarvik/model/forward.h"

/// What a tick changed beyond the levels.
struct TickResult {
    bool scenesEnded = false;
    bool playbackStopped = false;  // the last playing scene ended
    bool editStepChanged = false;  // the edited scene plays and reached another step
};

/// What a change of the patch brought, so that default effects can be offered for it.
struct PatchNews {
    QVector<CFixture *> fixtures;             // that are new; not those that only joined an existing matrix
    QVector<CFixtureProfileData *> profiles;  // of all that are new
    CMatrix *matrix = nullptr;                // a new one for matrix effects
};

struct PatchReport : FileReport, PatchNews {};

struct TimeLineReport : FileReport {
    QStringList missing;  // scenes that this show doesn't have by name
};

/// The scenes that an import read. They wait in the show until CShowImport::FinishImportScenes.
struct ScenesReport : FileReport {
    QStringList names;
};
