/*
 * Asks the X server for the resource settings of its first screen and looks there for Xft.dpi.
 * ReadDesktop returns that text with the most dots the screen has room for, and LetterDots keeps
 * the setting between 96 and that bound. Without a server, a reply or such a line it stays at 96.
 */
#include "common/platform/desktop_letters.h"

#include <xcb/xcb.h>

#include <QByteArray>
#include <algorithm>
#include <cstdlib>
#include <memory>

namespace {

constexpr int kUsualDots = 96;
constexpr int kLeastWidth = 1366, kLeastHeight = 768;  // of a screen on which all windows fit at the usual size

struct Desktop {
    QByteArray settings;  // lines of "name: value"
    int mostDots = kUsualDots;
};

Desktop ReadDesktop() {
    // Counted in units of four bytes: up to 256 KiB of settings are read.
    constexpr uint32_t kMostWords = 1 << 16;
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                              &xcb_disconnect);
    if (xcb_connection_has_error(server.get())) {
        return {};
    }
    const xcb_screen_t &screen = *xcb_setup_roots_iterator(xcb_get_setup(server.get())).data;
    const auto request =
        xcb_get_property(server.get(), 0, screen.root, XCB_ATOM_RESOURCE_MANAGER, XCB_ATOM_STRING, 0, kMostWords);
    const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> reply(
        xcb_get_property_reply(server.get(), request, nullptr), &std::free);
    if (!reply) {
        return {};
    }
    // A screen of 1920 by 1080 gives min(134, 135) = 134, as the divisions round down.
    return {
        {static_cast<const char *>(xcb_get_property_value(reply.get())), xcb_get_property_value_length(reply.get())},
        std::min(kUsualDots * screen.width_in_pixels / kLeastWidth,
                 kUsualDots * screen.height_in_pixels / kLeastHeight)};
}

}  // namespace

int LetterDots() {
    const Desktop desktop = ReadDesktop();
    for (const QByteArray &line : desktop.settings.split('\n')) {
        if (line.startsWith("Xft.dpi:")) {
            const int wanted = int(line.mid(line.indexOf(':') + 1).trimmed().toDouble());
            // The lower bound comes last: 1280 by 720 allows only 89 dots, which must still give
            // 96. Text that is no number counts as 0 and ends at 96 too.
            return std::max(std::min(wanted, desktop.mostDots), kUsualDots);
        }
    }
    return kUsualDots;
}
