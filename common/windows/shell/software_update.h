#pragma once

#include <QObject>

class CDownloadManager;

/// Fetches a newer version while the splash screen shows how far it is, closes the main window and starts the setup.
class CSoftwareUpdate : public QObject {
public:
    CSoftwareUpdate(QWidget &window, CDownloadManager &downloads, const QString &version);

    void Start();

private:
    void End(const QString &message, bool hasFailed);

    QWidget &window;
    CDownloadManager &downloads;
    const QString version;  // that runs
};
