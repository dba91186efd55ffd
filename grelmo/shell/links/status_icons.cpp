/*
 * Chooses the picture for each connection's status icon from three sources: the stored error
 * flags, the open devices and the sockets reported through SetRunning. The base class gets one row
 * per connection, each with a function that it calls for a picture in a given look. Device errors
 * and list changes come in as signals and go straight to the base class.
 */
#include "grelmo/shell/links/status_icons.h"

#include <map>

#include "common/devices/device_manager.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

struct Pictures {
    Icon32 off, on, failed;
};

// Has no entry for MIDI and RS232, and Picture uses at, which throws for a missing key. Their rows
// bring their own picture function.
const std::map<Connection, Pictures> kPictures{
    {Connection::Usb, {Icon32::UsbOff, Icon32::UsbOn, Icon32::UsbError}},
    {Connection::Network, {Icon32::EthernetOff, Icon32::EthernetOn, Icon32::EthernetError}},
    {Connection::RemoteServer, {Icon32::RemoteOff, Icon32::RemoteOn, Icon32::RemoteError}},
    {Connection::ArtNet, {Icon32::ArtNetOff, Icon32::ArtNetOn, Icon32::ArtNetError}},
    {Connection::Sacn, {Icon32::SacnOff, Icon32::SacnOn, Icon32::SacnError}},
};

/// Nobody asks for their pictures before the icons are built.
std::vector<CErrorIcons::Row> Rows(const CStatusIcons *icons) {
    const auto row = [icons](Connection connection, const Form::CCaption &name) -> CErrorIcons::Row {
        return {connection, name, [icons, connection](auto look) { return icons->Picture(connection, look); }};
    };
    // These two show up only after a failure; in other looks they get an empty picture.
    const auto whenFailed = [](SkinPicture icon) {
        return [icon](CErrorIcons::Look look) {
            return look == CErrorIcons::Look::Failed ? CSkinManager::Picture(icon) : QPixmap();
        };
    };
    return {row(Connection::Usb, "USB"),
            row(Connection::Network, "Ethernet"),
            row(Connection::RemoteServer, Text::Smartphones),
            row(Connection::ArtNet, "Art-Net"),
            row(Connection::Sacn, "sACN"),
            {Connection::Midi, Text::Midi, whenFailed(Icon64::Midi)},
            {Connection::Serial, "RS232", whenFailed(Icon64::Serial)}};
}

}  // namespace

// Rows runs before the base class is built, so it may only store the pointer and not call through
// it.
CStatusIcons::CStatusIcons(CDeviceManager &deviceManager)
    : CErrorIcons(GetOptions()->errorFlags, Rows(this)), devices(deviceManager) {
    connect(&devices, &CDeviceManager::error, this, &CErrorIcons::Error);
    connect(&devices, &CDeviceManager::listChanged, this, &CErrorIcons::Draw);
}

void CStatusIcons::SetRunning(Connection connection, bool isRunning) {
    running[size_t(connection)] = isRunning;
    Draw();
}

bool CStatusIcons::IsOn(Connection connection) const {
    const DmxSettings &outputs = GetOptions()->dmx;
    // Devices have no running flag: one open device of the right kind is enough, provided that
    // device output is switched on.
    if (connection == Connection::Usb || connection == Connection::Network) {
        const QList<DeviceRef> records = devices.OpenList();
        return outputs.devices && std::any_of(records.begin(), records.end(), [connection](const DeviceRef &record) {
                   return record->IsNetwork() == (connection == Connection::Network);
               });
    }
    // An open socket isn't enough: with its output switched off, Art-Net or sACN stays dark.
    const bool isSwitchedOff =
        (connection == Connection::ArtNet && !outputs.artNet) || (connection == Connection::Sacn && !outputs.sacn);
    return running[size_t(connection)] && !isSwitchedOff;
}

QPixmap CStatusIcons::Picture(Connection connection) const {
    return Picture(connection, GetOptions()->errorFlags[connection] ? Look::Failed : Look::Working);
}

QPixmap CStatusIcons::Picture(Connection connection, Look look) const {
    const Pictures &pictures = kPictures.at(connection);
    if (look == Look::Failed) {
        return CSkinManager::Picture(pictures.failed);
    }
    // Only the working look asks whether the connection is on; a failed one was dealt with above,
    // and what remains is dark.
    return CSkinManager::Picture(look == Look::Working && IsOn(connection) ? pictures.on : pictures.off);
}
