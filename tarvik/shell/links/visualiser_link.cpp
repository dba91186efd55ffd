/*
 * Switches the link to the visualiser on and off and answers what its manager asks for. A start
 * opens the link first and only then launches the program, so the link is ready when the program
 * calls. From then on the manager's signals lead: they ask for version and patch, and turn the
 * feeding of levels on or off. A close from the other side takes the same path as a stop at the
 * desk.
 */
#include "tarvik/shell/links/visualiser_link.h"

#include <QCoreApplication>
#include <QProcess>

#include "tarvik/document/sections/patch_section.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/links/device_links.h"
#include "tarvik/shell/ticker.h"

namespace {

// The parts serve twice, as program arguments and as numbers for SendText, which needs at least
// three of them: "4.1.2" gives 4, 1 and 2.
QStringList Version() {
    return QString::fromLatin1(kProgramVersion).split('.');
}

}  // namespace

CVisualiserLink::CVisualiserLink(CDeviceLinks &deviceLinks, CMainActions &mainActions, CTicker &deskTicker)
    : links(deviceLinks), actions(mainActions), ticker(deskTicker) {
    connect(&manager, &C3DManager::sendIp, this, [this] {
        const QStringList version = Version();
        manager.SendText(version[0].toInt(), version[1].toInt(), version[2].toInt());
    });
    connect(&manager, &C3DManager::sendPatch, this, &CVisualiserLink::Send3DPatch);
    connect(&manager, &C3DManager::runningChanged, this, &CVisualiserLink::FeedLevels);
    connect(&manager, &C3DManager::close, this, &CVisualiserLink::Stop3DLink);
}

void CVisualiserLink::On3DLink() {
    isOn ? Stop3DLink() : Start3DLink();
}

void CVisualiserLink::Start3DLink() {
    COptionsStore &options = *GetOptions();
    const QString &address = options.localAddresses.link3D;
    LinkCard &card = options.linkCards[Connection::Visualiser];
    if (card.address != address) {
        card = {address, address, {}};  // usually it runs on this computer, also when there is no network
    }
    // isOn is tested first, so a running link isn't opened a second time.
    if (isOn ||
        links.network.Open({Connection::Visualiser, options.localAddresses.link3D, card, Translate(Text::Start3D),
                            [this](const QString &address) { return manager.Open(address); }}) != LinkState::Open) {
        return;
    }
    // Cleared only once the link is open; a start that fails leaves it as it was.
    options.restart3DLink = false;
    isOn = true;
    actions.SetText(Command::Link3D, Text::Stop3D);
    // When it isn't installed here, one on another computer may call.
    const QString folder = QCoreApplication::applicationDirPath();
    QProcess::startDetached(folder + QStringLiteral("/3D.exe"), Version(), folder);
}

void CVisualiserLink::Stop3DLink() {
    if (!isOn) {
        return;
    }
    // Cleared first, so that a close signal during the next two calls finds nothing left to stop.
    // The other side is told before the link closes, as nothing can be sent after that.
    isOn = false;
    manager.SendClose();
    manager.Close();
    actions.SetText(Command::Link3D, Text::Start3D);
}

void CVisualiserLink::Send3DPatch() {
    if (!isOn) {
        return;
    }
    // Written anew from the open show at each call, so there is no stored patch to keep in step.
    CTarvikFile file;
    file.NewPatch3DDocument();
    Write3DPatch(file, GetShow()->Content());
    manager.SendPatch(file.GetXml(0));
}

/// The ticker tells a new listener all levels once, so that the picture is right from the start.
void CVisualiserLink::FeedLevels(bool on) {
    // Emptying it is all that switching off takes: the ticker then has no listener here, and no
    // levels are sent.
    ticker.steps.outputChanged = nullptr;
    if (on) {
        ticker.steps.outputChanged = [this](int universe, const Levels &levels) {
            manager.SendLevels(universe, levels.data());
        };
    }
}
