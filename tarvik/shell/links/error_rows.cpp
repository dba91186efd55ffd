#include "tarvik/shell/links/error_rows.h"

#include "tarvik/widgets/skin_manager.h"

std::vector<CErrorIcons::Row> DeskErrorRows() {
    const auto blinking = [](Icon32 icon) {
        return [icon](CErrorIcons::Look look) {
            return look == CErrorIcons::Look::Failed ? CSkinManager::Picture(icon) : QPixmap();
        };
    };
    return {
        {Connection::Usb, QStringLiteral("USB"), blinking(Icon32::Usb)},
        {Connection::Network, QStringLiteral("Network"), blinking(Icon32::NetworkOff)},
        {Connection::ArtNet, QStringLiteral("ArtNet"), blinking(Icon32::ArtNetOff)},
        {Connection::Visualiser, QStringLiteral("3D"), blinking(Icon32::VisualiserOff)},
        {Connection::RemoteServer, QStringLiteral("Smartphones"), blinking(Icon32::RemoteOff)},
    };
}
