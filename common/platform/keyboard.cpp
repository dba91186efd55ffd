#include "common/platform/keyboard.h"

#include <xcb/xcb.h>

#include <QChar>
#include <cstdlib>
#include <memory>
#include <string_view>

namespace {

/// Null where there is none.
xcb_connection_t *Server() {
    static const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                                     &xcb_disconnect);
    return xcb_connection_has_error(server.get()) ? nullptr : server.get();
}

template <class Reply>
std::unique_ptr<Reply, decltype(&std::free)> Owned(Reply *reply) {
    return {reply, &std::free};
}

char AmericanKey(quint32 scanCode) {
    struct Row {
        quint32 firstCode;
        std::string_view keys;
    };
    static constexpr Row kRows[] = {
        {10, "1234567890-="}, {24, "QWERTYUIOP[]"}, {38, "ASDFGHJKL;'`"}, {52, "ZXCVBNM,./"}};
    for (const Row &row : kRows) {
        if (scanCode >= row.firstCode && scanCode < row.firstCode + row.keys.size()) {
            return row.keys[scanCode - row.firstCode];
        }
    }
    return 0;
}

}  // namespace

bool IsKeyDown(quint32 scanCode) {
    xcb_connection_t *server = Server();
    if (!server) {
        return false;
    }
    const auto keys = Owned(xcb_query_keymap_reply(server, xcb_query_keymap(server), nullptr));
    return keys && scanCode < 8 * sizeof(keys->keys) && (keys->keys[scanCode / 8] >> (scanCode % 8) & 1) != 0;
}

char LatinKey(quint32 scanCode) {
    xcb_connection_t *server = Server();
    if (!server || scanCode > 0xFF) {
        return 0;
    }
    const auto request = xcb_get_keyboard_mapping(server, xcb_keycode_t(scanCode), 1);
    const auto mapping = Owned(xcb_get_keyboard_mapping_reply(server, request, nullptr));
    const xcb_keysym_t *symbols = mapping ? xcb_get_keyboard_mapping_keysyms(mapping.get()) : nullptr;
    for (int i = 0; symbols && i < mapping->keysyms_per_keycode; i += 2) {  // each second one is that with Shift
        if (symbols[i] > ' ' && symbols[i] <= '~') {
            return QChar(symbols[i]).toUpper().toLatin1();
        }
    }
    return AmericanKey(scanCode);
}
