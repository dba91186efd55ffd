/*
 * Opens the level monitor, the master dimmer, the options, the about box and the manual. The
 * monitor and the slider are created on first use and kept, while the options dialog and the about
 * box are built for each call and run modally. The dimmer's value lives in the project: the slider
 * writes it there, and the timer tick reads it back to redraw the button.
 */
#include "grelmo/shell/frame/tool_windows.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QPainter>
#include <QToolBar>
#include <QUrl>

#include "common/base/universe.h"
#include "common/devices/stored_devices.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/about_dlg.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_wnd.h"
#include "grelmo/windows/levels/dmx_levels_dlg.h"

namespace {

constexpr QSize kDimmerSize(50, 400);
constexpr int kDigitsHeight = 12;  // two digits fit into the icon

QIcon DimmerIcon(int percent) {
    const QRect place({}, CMainActions::kToolSize);
    QPixmap picture = Centred(CSkinManager::Picture(Icon24::Intensity), place.size());
    if (percent >= kFullIntensity) {
        return picture;
    }
    QPainter painter(&picture);
    // DestinationIn keeps the picture's colours and multiplies its opacity by the brush's alpha,
    // 100 of 255, which leaves about 39 percent. The mode must return to SourceOver before the
    // text, or the digits would only mask the picture further and not show in their own colour.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    painter.fillRect(place, QColor(0, 0, 0, 100));
    painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
    QFont font = QApplication::font();
    font.setPixelSize(kDigitsHeight);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(CSkinManager::Color(SkinColor::Warning));
    painter.drawText(place, Qt::AlignCenter, QStringLiteral("%1%").arg(percent));
    return picture;
}

QString ManualPath() {
    // A program in /opt/mapper with a product named Demo looks for /opt/mapper/Manuals/Demo.pdf.
    return QStringLiteral("%1/Manuals/%2.pdf").arg(QCoreApplication::applicationDirPath(), ProductName());
}

}  // namespace

void CToolWindows::DmxLevels() {
    // Connected only when built, so that repeated calls do not pile up connections.
    if (!levels) {
        levels = new CDMXLevelsDlg(&mapper);
        mapper.Windows().Add(*levels);
        QObject::connect(levels, &CLevelsDlg::shownChanged, &mapper.commands[Command::DmxLevels], &QAction::setChecked);
        QObject::connect(levels, &CLevelsDlg::optionsWanted, &mapper, [this] { OnOptions(); });
    }
    levels->Toggle();
}

void CToolWindows::ShowDimmer() {
    if (!dimmer) {
        dimmer = new CVSliderWnd(&mapper);
        QObject::connect(dimmer, &CVSliderWnd::sliderMoved, &mapper,
                         [this](int percent) { mapper.project.masterDimmer = percent; });
    }
    if (dimmer->isVisible()) {
        return;
    }
    const QWidget *button = mapper.commands.ToolBar().widgetForAction(&mapper.commands[Command::Dimmer]);
    // Centres the slider under its button. For a button 40 wide the offset is (40 - 50) / 2 = -5,
    // so the slider stands out by 5 on either side.
    const QPoint below = button->mapToGlobal(QPoint((button->width() - kDimmerSize.width()) / 2, button->height()));
    dimmer->ShowAt(below, kDimmerSize, mapper.project.masterDimmer);
}

/// Remote controls and another project move it too.
void CToolWindows::TimerTick(int) {
    // The exchange stores the new value and yields the old one, so the icon is painted once for
    // each change and not on every tick. As shownDimmer starts at full, a project at full
    // intensity causes no painting at first.
    if (const int percent = mapper.project.masterDimmer; std::exchange(shownDimmer, percent) != percent) {
        mapper.commands[Command::Dimmer].setIcon(DimmerIcon(percent));
    }
}

void CToolWindows::ShowOptionsOf(Connection connection) {
    static const std::map<Connection, COptionsDlg::Row> kPages{
        {Connection::Usb, COptionsDlg::Devices},          {Connection::Network, COptionsDlg::Devices},
        {Connection::ArtNet, COptionsDlg::ArtNet},        {Connection::Sacn, COptionsDlg::Sacn},
        {Connection::RemoteServer, COptionsDlg::Network}, {Connection::Midi, COptionsDlg::AudioMidi},
        {Connection::Serial, COptionsDlg::Network}};
    // A connection without a row in the table makes at() throw, so a new one needs its page there
    // before it can be passed in.
    ShowOptions(kPages.at(connection));
}

void CToolWindows::ShowOptions(COptionsDlg::Row row) {
    // The general button and the connections both come through here, so one check covers them.
    if (!mapper.lock.CheckLock(kLockOptions)) {
        return;
    }
    const OptionsHost host{mapper.devices,
                           *mapper.dmxThread,
                           mapper.midiIn,
                           mapper.midiOut,
                           mapper.serial,
                           mapper.networks,
                           &mapper.remote,
                           [this](const CDeviceRecord &record) { OnPortsChanged(record); },
                           [this](Connection connection) { return mapper.statusIcons.Picture(connection); }};
    const CModalGuard guard;
    COptionsDlg dialog(host, row, &mapper);
    QObject::connect(&dialog, &COptionsDlg::applied, &mapper, [this] { mapper.networks.links.FollowChoices(); });
    // This is a reference into the settings: the place is read before the dialog runs and written
    // back once it has closed, whether it was accepted or cancelled.
    QRect &place = mapper.options.dialogRects[COptionsStore::OptionsDialog];
    CWindowPlaces::Restore(dialog, place);
    dialog.exec();
    place = CWindowPlaces::PlaceOf(dialog);
}

void CToolWindows::OnPortsChanged(const CDeviceRecord &record) {
    // What came in before belongs to another source.
    const std::array<quint8, kUniverseChannels> dark{};
    // Universes of ports in other modes are left as they are.
    for (const DevicePort &port : record.ports) {
        if (port.mode == kPortInput) {
            mapper.dmxThread->Input().Set(port.universe, dark.data());
        }
    }
    StorePortSettings(mapper.devices, mapper.options.deviceConfigs);
    mapper.SetModified();
}

void CToolWindows::About() {
    const CModalGuard guard;
    CAboutDlg(GetBranding(), mapper.devices, &mapper).exec();
}

bool CToolWindows::HasManual() {
    return QFileInfo::exists(ManualPath());
}

void CToolWindows::StartManual() {
    if (HasManual()) {
        QDesktopServices::openUrl(QUrl::fromLocalFile(ManualPath()));
    } else {  // only the wizard asks then, which lies above all boxes but its own
        ShowInformation(QApplication::activeWindow(), Translate(Text::Help), Translate(Text::ManualNotInstalled));
    }
}
