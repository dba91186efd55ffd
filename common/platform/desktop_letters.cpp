#include "common/platform/desktop_letters.h"

#include <xcb/xcb.h>

#include <QByteArray>
#include <cstdlib>
#include <memory>

namespace {

constexpr double kUsualDots = 96;

/// The lines "name: value" in which an X desktop keeps its settings.
QByteArray ReadSettings() {
    constexpr uint32_t kMostWords = 1 << 16;
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                              &xcb_disconnect);
    if (xcb_connection_has_error(server.get())) {
        return {};
    }
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(server.get())).data->root;
    const auto request =
        xcb_get_property(server.get(), 0, root, XCB_ATOM_RESOURCE_MANAGER, XCB_ATOM_STRING, 0, kMostWords);
    const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> reply(
        xcb_get_property_reply(server.get(), request, nullptr), &std::free);
    return reply ? QByteArray(static_cast<const char *>(xcb_get_property_value(reply.get())),
                              xcb_get_property_value_length(reply.get()))
                 : QByteArray();
}

}  // namespace

double DesktopLetterDots() {
    for (const QByteArray &line : ReadSettings().split('\n')) {
        if (line.startsWith("Xft.dpi:")) {
            return std::max(line.mid(line.indexOf(':') + 1).trimmed().toDouble(), kUsualDots);
        }
    }
    return kUsualDots;
}
