#pragma once

#include <QString>

/// How a load, a save or an import went. `error` is a message for the user; empty when there is nothing to say.
struct FileReport {
    bool ok = false;
    QString error;
    bool isTaken = false;  // somebody else has changed the file, which wasn't written over
};
