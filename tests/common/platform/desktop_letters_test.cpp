#include "common/platform/desktop_letters.h"

#include <gtest/gtest.h>
#include <xcb/xcb.h>

#include "tests/harness/display.h"

TEST(DesktopLetters, OnlyTheDesktopsOwnWishMakesThemLargerWhereThereIsRoom) {
    for (const auto &[size, most] :
         {std::pair(QSize(1366, 768), 96), {QSize(1920, 1080), 134}, {QSize(3840, 2160), 192}}) {
        const CDisplay display(size);  // of 361 mm, which the server rounds to 96.1 dots per inch
        qputenv("DISPLAY", display.Name());
        xcb_connection_t *server = xcb_connect(nullptr, nullptr);
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(server)).data->root;
        const auto dots = [=](const QByteArray &settings) {
            xcb_change_property(server, XCB_PROP_MODE_REPLACE, root, XCB_ATOM_RESOURCE_MANAGER, XCB_ATOM_STRING, 8,
                                uint32_t(settings.size()), settings.constData());
            xcb_flush(server);
            free(xcb_get_input_focus_reply(server, xcb_get_input_focus(server), nullptr));  // the server has done it
            return LetterDots();
        };
        EXPECT_EQ(LetterDots(), 96);
        EXPECT_EQ(dots("Xft.antialias:\t1\nXft.dpi:\t192\nXcursor.size:\t24\n"), most);
        EXPECT_EQ(dots("Xft.dpi: 82"), 96);
        EXPECT_EQ(dots("Xft.dpi: many"), 96);
        xcb_disconnect(server);
    }
}
