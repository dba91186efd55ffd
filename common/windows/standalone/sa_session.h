#pragma once

#include <QObject>

#include "common/windows/standalone/sa_devices.h"
#include "common/windows/standalone/sa_scenes.h"
#include "common/windows/standalone/writing/sa_own_shows.h"

/// All that the stand-alone windows of a program have in common. They don't know each other: each edits through the
/// session, and shows anew whatever it shows when the session has changed. Their controls only report what the user
/// does, so showing never writes back.
class CSaSession : public QObject {
    Q_OBJECT

public:
    explicit CSaSession(SaHost &host) : host(host) {}

    /// When the window opens: lists the scenes, and asks the interfaces what they were written with.
    void Start();
    /// When it closes: lets go of the scenes, and ends the stand-alone mode.
    void Stop();

    /// Runs `show` now, and after every change of the session, the language or the skin.
    void Follow(QObject *view, const std::function<void()> &show);
    /// Something has changed that belongs to the show.
    void SetModified();

    SaHost &host;
    CSaScenes scenes{*this};
    CSaDevices devices{*this};
    CSaOwnShows ownShows{*this};

signals:
    void changed();
};
