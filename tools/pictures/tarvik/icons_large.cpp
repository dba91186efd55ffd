/*
 * Builds the desk's icon strips as tables on the first call of TarvikStrips and hands out the same
 * list by reference from then on. Each icon pairs a place in its strip with the words for its
 * picture, and each strip adds the file name, tile size and number of columns to such a list. The
 * lists for 16, 24 and 32 pixels come in through icons_small.h, the larger ones stand here. Places
 * count along a row and then down: in ten columns, place 23 is the fourth tile of the third row.
 */
#include "tools/pictures/tarvik/icons_small.h"

const std::vector<Strip> &TarvikStrips() {
    static const std::vector<Icon> icons48 = {
        {0, "lightbulb-outline dim"},
        {1, "lightbulb amber"},
        {2, "lightbulb-outline dim; close dim br"},
        {3, "lightbulb-outline red; close red br"},
        {4, "skip-next"},
        {5, "pause dim"},
        {6, "pause amber"},
        {7, "band"},
        {8, "band:high"},
        {9, "band:low"},
        {10, "text:ON green"},
        {11, "text:OFF red"},
        {12, "cursor-pointer"},
        {13, "palette; contrast-circle amber br"},
        {14, "eject tl; movie amber br"},
        {15, "eject tl; wave amber br"},
        {16, "eject tl; fader amber br"},
        {17, "eject tl; view-grid amber br"},
        {18, "eject red"},
    };
    // With 18 and 19 left out, order:V1 begins a row: 20 / 10 columns gives row 2, and 20 % 10
    // gives tile 0.
    static const std::vector<Icon> icons49 = {
        {0, "chaser"},    {1, "gradient"},  {2, "wave"},        {3, "head"},      {4, "gobo"},      {5, "color-cells"},
        {6, "image"},     {7, "filmstrip"}, {8, "format-text"}, {9, "animation"}, {10, "order:H1"}, {11, "order:H2"},
        {12, "order:H3"}, {13, "order:H4"}, {14, "order:H5"},   {15, "order:H6"}, {16, "order:H7"}, {17, "order:H8"},
        {20, "order:V1"}, {21, "order:V2"}, {22, "order:V3"},   {23, "order:V4"}, {24, "order:V5"}, {25, "order:V6"},
        {26, "order:V7"}, {27, "order:V8"},
    };
    static const std::vector<Icon> icons52 = {
        {0, "arrow-left"}, {1, "arrow-right"}, {2, "help-circle blue"}, {3, "close red"}};
    // Places 5 and 8 have no entry. The numbers after a gap must stay as they are, because the
    // number alone decides where a tile lies.
    static const std::vector<Icon> icons64 = {
        {0, "plug:midi"}, {1, "plug:dmx"}, {2, "plug:rs232"}, {3, "volume-high"}, {4, "monitor"},
        {6, "keyboard"},  {7, "memory"},   {9, "delete red"}, {10, "power dim"},  {11, "power green"},
    };
    static const std::vector<Icon> icons96 = {{0, "lan"}, {1, "usb"}, {2, "ethernet"}, {3, "wifi"}};
    static const std::vector<Icon> icons128 = {
        {0, "desktop-tower | arrow-right green | memory"},
        {1, "desktop-tower | settings | memory"},
        {2, "desktop-tower | arrow-right green | memory"},
        {3, "desktop-tower | arrow-right green | memory; sd amber br"},
        {4, "desktop-tower | arrow-right green | sd amber"},
        {5, "desktop-tower | arrow-right green | server-network"},
    };
    static const std::vector<Icon> options = {{0, "settings"},    {1, "usb"},           {2, "music-note"}, {3, "lan"},
                                              {4, "flash amber"}, {5, "lines:Art/Net"}, {6, "lock"}};
    // The icon lists are copied into the strips here, on the first call. The three global lists
    // must be built by then, so don't call this while other globals are still being initialised.
    static const std::vector<Strip> strips = {
        {"Icons_16x16", 16, 16, 10, kIcons16},  {"Icons_24x24", 24, 24, 10, kIcons24},
        {"Icons_32x32", 32, 32, 10, kIcons32},  {"Icons_48x48", 48, 48, 10, icons48},
        {"Icons_49x49", 49, 49, 10, icons49},   {"Icons_52x52", 52, 52, 4, icons52},
        {"Icons_64x64", 64, 64, 10, icons64},   {"Icons_96x96", 96, 96, 4, icons96},
        {"Icons_128x64", 128, 64, 6, icons128}, {"Options", 64, 48, 7, options}};
    return strips;
}
