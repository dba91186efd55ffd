/*
 * Opens the about box, the manual and the stand-alone window, and fits the stand-alone values to
 * the open interfaces. The about box is built anew each time and only its place is kept, while the
 * stand-alone window is reused until the support for areas changes. StandAlone sets the limits
 * before it builds or starts that window. The desk's standAloneOpen flag decides whether the
 * command opens or closes it.
 */
#include "tarvik/shell/frame/tool_dialogs.h"

#include <QAction>
#include <QApplication>
#include <QCoreApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>
#include <algorithm>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/devices/models/device_catalogue.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/about_dlg.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/standalone/stand_alone_dlg.h"

CToolDialogs::CToolDialogs(QWidget &mainWindow, CDownloadManager &downloadManager, CDeviceManager &deviceManager)
    : window(mainWindow), update(mainWindow, downloadManager, GetBranding().version), devices(deviceManager) {}

void CToolDialogs::About() {
    const CModalGuard guard;
    CAboutDlg dialog(GetBranding(), devices, &window);
    CWindowPlaces::Restore(dialog, aboutPlace);
    dialog.exec();
    // Taken after exec() returns but while the dialog still exists, so it holds the place where
    // the user left it.
    aboutPlace = CWindowPlaces::PlaceOf(dialog);
}

void CToolDialogs::OpenManual(int index) {
    // An index outside this list falls back to its first name.
    static const QStringList kManuals{GetBranding().displayName};
    // The two arguments fill %1 and %2. The remaining %3 is filled in below with the language
    // number.
    const QString path = QStringLiteral("%1/Manuals/%2_%3.pdf")
                             .arg(QCoreApplication::applicationDirPath(), kManuals.value(index, kManuals[0]));
    // The user's language comes first, then language 0: with language 2, the file ending in _2.pdf
    // is tried before the one ending in _0.pdf.
    for (const int language : {GetLanguage(), 0}) {
        if (QFileInfo::exists(path.arg(language))) {
            QDesktopServices::openUrl(QUrl::fromLocalFile(path.arg(language)));
            return;
        }
    }
    // The wizard asks before the desk shows, and lies above all boxes but its own.
    QWidget *parent = window.isVisible() ? &window : QApplication::activeWindow();
    ShowInformation(parent, Translate(Text::Help), Translate(Text::ManualNotInstalled));
}

void CToolDialogs::StandAlone(QAction &action) {
    if (GetDesk().state.standAloneOpen) {
        CloseStandAlone();
        return;
    }
    // The window is built for what was there; an interface that came since then may have areas.
    const bool usedAreas = GetShow()->standAlone.usesAreas;
    SetStandAloneLimits(devices);
    if (standAlone && GetShow()->standAlone.usesAreas != usedAreas) {
        // Taken off the list before it is deleted, so the list doesn't keep a dead window. The
        // exchange clears the member, which makes the next block build a new one.
        GetMainWnd().Windows().Remove(*standAlone);
        delete std::exchange(standAlone, nullptr);
    }
    if (!standAlone) {
        standAlone = new CStandAloneDlg(devices, GetMainWnd().Engine()->dmx, &window);
        GetMainWnd().Windows().Add(*standAlone);
        // Connected once for each window, so later calls have to pass the same action. Closing the
        // dialog in any way that emits finished unchecks it.
        connect(standAlone, &QDialog::finished, &action, [&action] { action.setChecked(false); });
    }
    action.setChecked(true);
    standAlone->Start();
}

void CToolDialogs::CloseStandAlone() {
    if (GetDesk().state.standAloneOpen && standAlone) {
        standAlone->reject();
    }
}

void CToolDialogs::SetStandAloneLimits(const CDeviceManager &devices) {
    const QList<DeviceRef> records = devices.OpenList();
    if (records.isEmpty()) {
        return;  // what was programmed for the last ones stays
    }
    int contacts = 0;
    bool hasRemote = false, hasAreas = false;
    for (const DeviceRef &record : records) {
        // The largest number on one interface counts, not the sum: interfaces with 4 and 8
        // contacts give 8. One without contacts counts as 0.
        contacts = std::max(contacts, record->hasContacts ? ContactCount(*record) : 0);
        hasRemote = hasRemote || record->hasRemote;
        hasAreas = hasAreas || record->hasAreas;
    }
    // A default-constructed set of values serves as the upper limit for those set below.
    const StandAloneValues most;
    StandAloneValues &values = GetShow()->standAlone;
    values.usesAreas = hasAreas;
    values.pageCount = hasAreas ? kSaAreas : most.pageCount;
    values.contactTriggers = std::min(most.contactTriggers, contacts);
    values.remoteTriggers = hasRemote ? most.remoteTriggers : 0;
}
