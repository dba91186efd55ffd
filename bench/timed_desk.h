/*
 * Starts a complete desk on a show file, waits until it runs and then measures the gaps between
 * its ticks. It does so by wrapping one step of the desk's ticker, so the ticks need a running
 * event loop. A user starts `sinceTick` before the work to be measured and reads `longest` after
 * it.
 */
#pragma once

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QTest>
#include <algorithm>

#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/tarvik.h"

/// The whole desk with a show open. It knows the longest time between two ticks since `sinceTick` was started.
class CTimedDesk {
public:
    explicit CTimedDesk(const QString &path) : desk(path) {
        desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
        desk.options.nbUniverses = 16;
        desk.startRoad.ShowWizard();
        if (!QTest::qWaitFor([this] { return desk.state.started; }, 20000)) {
            qFatal("The desk doesn't come.");
        }
        QTest::qWait(1000);  // its windows are painted

        // The capture copies the former step before the assignment replaces it, so the wrapper can
        // still call it. restart() returns the milliseconds since the last tick and begins the
        // next gap in one go.
        desk.ticker.steps.links = [this, links = desk.ticker.steps.links](int elapsedMs) {
            longest = std::max(longest, sinceTick.restart());
            links(elapsedMs);
        };
    }

    ~CTimedDesk() {
        // Marked as saved, the show gives the desk no unsaved changes to ask about while it
        // closes.
        desk.state.showChanges.SetSaved();
        desk.close();
        const QDir folder(QCoreApplication::applicationDirPath());
        for (const QString &name : folder.entryList({ProductName() + ".*"})) {
            QFile::remove(folder.filePath(name));
        }
    }

    Tarvik desk;
    QElapsedTimer sinceTick;
    qint64 longest = 0;
};
