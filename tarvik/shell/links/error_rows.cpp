/*
 * Lists the desk's connections, each with a name and a function that gives its picture: the icon
 * for the failed look, an empty pixmap for others.
 */
#include "tarvik/shell/links/error_rows.h"

#include "tarvik/widgets/skin_manager.h"

std::vector<CErrorIcons::Row> DeskErrorRows() {
    const auto blinking = [](SkinPicture icon) {
        // The function holds its own copy of the icon, since it lives on in the returned rows.
        return [icon](CErrorIcons::Look look) {
            return look == CErrorIcons::Look::Failed ? CSkinManager::Picture(icon) : QPixmap();
        };
    };
    return {
        {Connection::Usb, "USB", blinking(Icon32::Usb)},
        {Connection::Network, Text::Network, blinking(Icon32::NetworkOff)},
        {Connection::ArtNet, "ArtNet", blinking(Icon32::ArtNetOff)},
        {Connection::Visualiser, "3D", blinking(Icon32::VisualiserOff)},
        {Connection::RemoteServer, Text::Smartphones, blinking(Icon32::RemoteOff)},
        {Connection::Midi, Text::Midi, blinking(Icon64::Midi)},
        {Connection::Serial, "RS232", blinking(Icon64::Serial)},
    };
}
