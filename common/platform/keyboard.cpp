/*
 * Asks the X server which keys are down and what they type. Both questions share one connection,
 * which Server opens at the first call and keeps until the program ends. KeyOfScript looks through
 * the key's symbols for a fitting character, and falls back on a fixed American table for Latin
 * ones.
 */
#include "common/platform/keyboard.h"

#include <xcb/xcb.h>

#include <QLibrary>
#include <cstdlib>
#include <memory>
#include <string_view>

namespace {

/// Null where there is none.
xcb_connection_t *Server() {
    // xcb_connect returns an object even when it fails, so the error is asked for; as that happens
    // at each call, a connection lost later gives null too.
    static const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                                     &xcb_disconnect);
    return xcb_connection_has_error(server.get()) ? nullptr : server.get();
}

// Replies of xcb are allocated with malloc and belong to the caller.
template <class Reply>
std::unique_ptr<Reply, decltype(&std::free)> Owned(Reply *reply) {
    return {reply, &std::free};
}

QChar LetterOf(xcb_keysym_t symbol) {
    // Qt brings this library for its own keys.
    static const auto toUnicode =
        reinterpret_cast<quint32 (*)(quint32)>(QLibrary::resolve("xkbcommon", 0, "xkb_keysym_to_utf32"));
    // A symbol without a character gives 0, and so a null QChar. Capitals make the result
    // independent of the layout's lower case.
    return toUnicode ? QChar(toUnicode(symbol)).toUpper() : QChar();
}

QChar AmericanKey(quint32 scanCode) {
    struct Row {
        quint32 firstCode;
        std::string_view keys;
    };
    static constexpr Row kRows[] = {
        {10, "1234567890-="}, {24, "QWERTYUIOP[]"}, {38, "ASDFGHJKL;'`"}, {52, "ZXCVBNM,./"}};
    for (const Row &row : kRows) {
        // Code 25 lies in the row that starts at 24, at place 1: W.
        if (scanCode >= row.firstCode && scanCode < row.firstCode + row.keys.size()) {
            return QLatin1Char(row.keys[scanCode - row.firstCode]);
        }
    }
    return {};
}

}  // namespace

bool IsKeyDown(quint32 scanCode) {
    xcb_connection_t *server = Server();
    if (!server) {
        return false;
    }
    const auto keys = Owned(xcb_query_keymap_reply(server, xcb_query_keymap(server), nullptr));
    // One bit for each of 256 keys: code 38 is bit 6 of byte 4.
    return keys && scanCode < 8 * sizeof(keys->keys) && (keys->keys[scanCode / 8] >> (scanCode % 8) & 1) != 0;
}

bool IsOfOtherScript(QChar letter) {
    // Latin letters beyond 0xFF, such as those with a double acute, are not of another script.
    return letter.unicode() > 0xFF && letter.script() != QChar::Script_Latin;
}

QChar KeyOfScript(quint32 scanCode, bool isLatin) {
    xcb_connection_t *server = Server();
    // A key code has 8 bits; a larger number would be cut to that of another key.
    if (!server || scanCode > 0xFF) {
        return {};
    }
    const auto request = xcb_get_keyboard_mapping(server, xcb_keycode_t(scanCode), 1);
    const auto mapping = Owned(xcb_get_keyboard_mapping_reply(server, request, nullptr));
    const xcb_keysym_t *symbols = mapping ? xcb_get_keyboard_mapping_keysyms(mapping.get()) : nullptr;
    // With an American and a Russian layout, code 24 has q, Q and then the Russian pair: place 0
    // answers for Latin, place 2 for the other script.
    for (int i = 0; symbols && i < mapping->keysyms_per_keycode; i += 2) {  // each second one is that with Shift
        const QChar letter = LetterOf(symbols[i]);
        if (isLatin ? letter > ' ' && letter <= '~' : IsOfOtherScript(letter)) {
            return letter;
        }
    }
    return isLatin ? AmericanKey(scanCode) : QChar();
}
