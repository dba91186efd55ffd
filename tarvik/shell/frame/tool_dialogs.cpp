#include "tarvik/shell/frame/tool_dialogs.h"

#include <QApplication>
#include <QCoreApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QUrl>
#include <algorithm>

#include "common/base/texts.h"
#include "common/devices/device_catalogue.h"
#include "common/devices/device_manager.h"
#include "common/network/download_manager.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/widgets/splash.h"
#include "tarvik/windows/devices/about_dlg.h"

CToolDialogs::CToolDialogs(QWidget &mainWindow, CDownloadManager &downloadManager, CDeviceManager &deviceManager)
    : window(mainWindow), downloads(downloadManager), devices(deviceManager) {
    connect(&downloads, &CDownloadManager::progress, this, [](qint64 received, qint64 total) {
        const qint64 percent = total > 0 ? received * 100 / total : 0;
        ShowSplashMessage(QStringLiteral("%1... %2 %").arg(Translate(Text::UpdateSoftware)).arg(percent));
    });
    connect(&downloads, &CDownloadManager::upToDate, this, [this] {
        EndUpdate(QStringLiteral("Version %1 is the newest.").arg(QString::fromLatin1(kProgramVersion)));
    });
    connect(&downloads, &CDownloadManager::failed, this, &CToolDialogs::EndUpdate);
    connect(&downloads, &CDownloadManager::ready, this, [this] {
        CloseSplash();
        // The setup replaces the program, so that one has to end first, with all its questions.
        if (window.close()) {
            downloads.StartSetup();
        }
    });
}

void CToolDialogs::EndUpdate(const QString &message) {
    CloseSplash();
    ShowInformation(&window, Translate(Text::UpdateSoftware), message);
}

void CToolDialogs::UpdateSoftware() {
    ShowSplashMessage(Translate(Text::UpdateSoftware) + QStringLiteral("..."));
    downloads.FetchNewer(QString::fromLatin1(kProgramVersion));
}

void CToolDialogs::About() {
    const CModalGuard guard;
    CAboutDlg dialog(devices, &window);
    if (aboutPlace.isValid()) {
        dialog.setGeometry(aboutPlace);
    }
    dialog.exec();
    aboutPlace = dialog.geometry();
}

void CToolDialogs::ShowIP() {
    const QString addresses = ListLocalAddresses();
    ShowInformation(&window, QStringLiteral("IP"), addresses.isEmpty() ? QStringLiteral("Undefined...") : addresses);
}

void CToolDialogs::OpenManual(int index) {
    static const QStringList kManuals{GetBranding().displayName};
    const QString path = QStringLiteral("%1/Manuals/%2_%3.pdf")
                             .arg(QCoreApplication::applicationDirPath(), kManuals.value(index, kManuals[0]));
    for (const int language : {GetLanguage(), 0}) {
        if (QFileInfo::exists(path.arg(language))) {
            QDesktopServices::openUrl(QUrl::fromLocalFile(path.arg(language)));
            return;
        }
    }
    // The wizard asks before the desk shows, and lies above all boxes but its own.
    QWidget *parent = window.isVisible() ? &window : QApplication::activeWindow();
    ShowInformation(parent, Translate(Text::Help), QStringLiteral("The manual isn't installed."));
}

void CToolDialogs::StartSorvane() {
    const QString folder = QCoreApplication::applicationDirPath();
    if (!QProcess::startDetached(folder + QStringLiteral("/Sorvane"), {}, folder)) {
        ShowInformation(&window, QStringLiteral("Sorvane"), QStringLiteral("Sorvane isn't installed."));
    }
}

void CToolDialogs::SetStandAloneLimits(const CDeviceManager &devices) {
    StandAloneValues &values = GetShow()->standAlone;
    const QList<DeviceRef> records = devices.OpenList();
    if (records.isEmpty()) {
        return;
    }
    int contacts = 0;
    bool hasRemote = false;
    for (const DeviceRef &record : records) {
        contacts = std::max(contacts, record->hasContacts ? ContactCount(*record) : 0);
        hasRemote = hasRemote || record->hasRemote;
        if (record->hasAreas) {
            values.pageCount = kSaAreas;
            values.flagA = true;
            values.flagB = false;
        }
    }
    values.contactTriggers = std::min(values.contactTriggers, contacts);
    values.remoteTriggers = hasRemote ? values.remoteTriggers : 0;
}
