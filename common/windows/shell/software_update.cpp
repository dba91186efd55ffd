#include "common/windows/shell/software_update.h"

#include "common/base/texts.h"
#include "common/network/download_manager.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/splash.h"

CSoftwareUpdate::CSoftwareUpdate(QWidget &mainWindow, CDownloadManager &downloadManager, const QString &ownVersion)
    : window(mainWindow), downloads(downloadManager), version(ownVersion) {
    connect(&downloads, &CDownloadManager::progress, this, [](qint64 received, qint64 total) {
        const qint64 percent = total > 0 ? received * 100 / total : 0;
        ShowSplashMessage(QStringLiteral("%1... %2 %").arg(Translate(Text::UpdateSoftware)).arg(percent));
    });
    connect(&downloads, &CDownloadManager::upToDate, this,
            [this] { End(Translate(Text::VersionIsNewest).arg(version), false); });
    connect(&downloads, &CDownloadManager::failed, this,
            [this](const QString &reason) { End(TranslateMessage(reason), true); });
    connect(&downloads, &CDownloadManager::ready, this, [this] {
        CloseSplash();
        // The setup replaces the program, so that one has to end first, with all its questions.
        if (window.close()) {
            downloads.StartSetup();
        }
    });
}

void CSoftwareUpdate::End(const QString &message, bool hasFailed) {
    CloseSplash();
    (hasFailed ? ShowError : ShowInformation)(&window, Translate(Text::UpdateSoftware), message);
}

void CSoftwareUpdate::Start() {
    ShowSplashMessage(Translate(Text::UpdateSoftware) + QStringLiteral("..."));
    downloads.FetchNewer(version);
}
