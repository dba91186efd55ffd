#include "common/platform/keyboard.h"

#include <xcb/xcb.h>

#include <cstdlib>

bool IsKeyDown(quint32 scanCode) {
    static const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                                     &xcb_disconnect);
    if (xcb_connection_has_error(server.get())) {
        return false;
    }
    const std::unique_ptr<xcb_query_keymap_reply_t, decltype(&std::free)> keys(
        xcb_query_keymap_reply(server.get(), xcb_query_keymap(server.get()), nullptr), &std::free);
    return keys && scanCode < 8 * sizeof(keys->keys) && (keys->keys[scanCode / 8] >> (scanCode % 8) & 1) != 0;
}
