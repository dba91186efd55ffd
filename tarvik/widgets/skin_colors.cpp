#include "tarvik/widgets/skin_colors.h"

#include <iterator>

namespace {

struct SkinColor {
    QRgb light;  // skin 1
    QRgb dark;   // skins 2 and 4
    QRgb night;  // skin 3; its text is red, so what lies behind text stays darker than in the others
};

constexpr SkinColor kColors[] = {
    {0xFFFFFF, 0xFFFFFF, 0xFFFFFF},  // 0 lit cell of the test players; universe before the first
    {0x646464, 0x646464, 0x646464},  // 1 other cells while a test plays; ground of the effect previews
    {0xBEBEBE, 0x464646, 0x3C3C3C},  // 2 wizard background
    {0x969696, 0x232323, 0x1E1E1E},  // 3 panel background
    {0xC8C8C8, 0x464646, 0x3C3C3C},  // 4 panel highlight, drop target, top of panel gradients, effect editors
    {0x969696, 0x141414,
     0x141414},  // 5 ground of the trigger summary, header rows, dimmer channel grid; end of the tool bar gradient
    {0xDCDCDC, 0x646464, 0x4B2323},  // 6 button gradient top, button under the mouse, table section rows
    {0xA0A0A0, 0x232323, 0x232323},  // 7 button gradient bottom, selected row, effect tiles
    {0x323232, 0xFFFFFF, 0xFF0000},  // 8 text
    {0x646464, 0xFFFFFF, 0xFF0000},  // 9 text of the trigger summary and of time displays while edited levels go to DMX
    {0x285ADC, 0xFFFFFF, 0xFF0000},  // 10 effect names and slider values on page buttons
    {0xFFFFFF, 0xFFFFFF, 0xFF0000},  // 11 trigger button names
    {0x6E6E6E, 0x141414, 0xFF0000},  // 12 frames, disabled text, centre lines
    {0xC8C8C8, 0xC8C8C8, 0xC80000},  // 13 thin frames of colour swatches, profile rows, grids
    {0x3C3C3C, 0x3C3C3C, 0x3C0000},  // 14 outline of unselected cells, handles, level meter
    {0xE67846, 0x415AEB, 0xFF0000},  // 15 current choice: selection frames, rubber band, checked buttons
    {0xE6E6E6, 0x000000, 0x000000},  // 16
    {0xAAAAAA, 0xB4B4B4, 0xB4B4B4},  // 17
    {0xE67846, 0x000000, 0x000000},  // 18
    {0xAAAAAA, 0x232323, 0x1E1E1E},  // 19 preset picker ground, channel control
    {0xC8C8C8, 0x464646, 0x3C3C3C},  // 20 bottom of a master control's gradient
    {0x6E6E6E, 0x141414, 0x141414},  // 21 preset picker ground, common control
    {0x8C8C8C, 0x5A5A5A, 0x5A5A5A},  // 22 new custom channel
    {0xA0A0A0, 0x8C8C8C, 0x8C8C8C},  // 23 unselected fixture cell, patch block
    {0x9BBEB4, 0x8CAAE6, 0x8CAAE6},  // 24 patch block of a matrix
    {0xF5B482, 0x556EFF,
     0xFF0000},  // 25 selected cell or block, pressed button, half opacity veil over active pictures
    {0xFAE696, 0x6982FF,
     0xFF6464},  // 26 selected cell under a picture, path points, running scene rows, matrix rubber band
    {0xB4D2FF, 0xB4D2FF, 0xFF8C8C},  // 27 drop target
    {0xDCDCDC, 0x141414, 0x141414},  // 28 timeline ground
    {0x7D7DFF, 0x7D7DFF, 0x7D7DFF},  // 29 music line
    {0xBE82FF, 0xBE82FF, 0xBE82FF},  // 30 video line
    {0xDCDCDC, 0xA0A0A0, 0xA0A0A0},  // 31 timeline drop rectangle, dragged row
    {0xB4B4B4, 0x464646, 0x464646},  // 32 odd scene lines, time scale ground
    {0xC8C8F0, 0x555555, 0x555555},  // 33 even scene lines
    {0x6969EB, 0x6969EB, 0x6969EB},  // 34 music block
    {0xAA6EEB, 0xAA6EEB, 0xAA6EEB},  // 35 video block
    {0xFFC83C, 0x556EFF, 0xFFC83C},  // 36 selected media block
    {0x505050, 0x000000, 0x000000},  // 37 block frames
    {0x323232, 0x323232, 0xFF0000},  // 38 scene block labels
    {0x32327D, 0x32327D, 0xFF0000},  // 39 media block labels
    {0x646464, 0x646464, 0x646464},  // 40 marker lines
    {0x00FF00, 0x00FF00, 0x00FF00},  // 41 selected marker lines
    {0x323232, 0x323232, 0x323232},  // 42 wave bars
    {0x3232FF, 0x3232FF, 0xFF3232},  // 43 loop seams of waves
    {0x787878, 0x646464, 0x1E1E1E},  // 44 other tabs
    {0xAAAAAA, 0x232323, 0x282828},  // 45 current tab, tab band
    {0x6E6E6E, 0x323232, 0x141414},  // 46 tab strip ground
    {0x323232, 0x000000, 0x000000},  // 47 tab outlines
    {0xC8C8C8, 0x646464, 0x322323},  // 48 other tabs, far end
    {0xFFFFFF, 0x646464, 0x6E2D2D},  // 49 current tab, far end
    {0x000000, 0xC8C8C8, 0xFF0000},  // 50 other tab texts
    {0xFFFFFF, 0xFFFFFF, 0xFF0000},  // 51 current tab text
    {0xA0A0A0, 0x232323, 0xC8C8C8},  // 52 new scene, new sub-group
    {0xA0A0A0, 0x232323, 0xC8C8C8},  // 53 new trigger button
    {0xFFFFFF, 0xB4B4B4, 0xB4B4B4},  // 54 pan/tilt grids, position and offset buttons
    {0xC8C8C8, 0x8C8C8C, 0x8C8C8C},  // 55 their grid lines, grid of the 2D view
    {0xB4B4B4, 0x323232, 0x323232},  // 56 split bar
    {0xBEB4DC, 0x464646, 0xC86446},  // 57 DMX strips of a fixture, top
    {0x6955CD, 0x5573FA, 0x963214},  // 58 bottom
    {0xB4E61E, 0x464646, 0xBEAA78},  // 59 top
    {0x23B450, 0xC873C8, 0xAA9664},  // 60 bottom
    {0xF5B482, 0x556EFF, 0xFF143C},  // 61 chosen preset in the picker
    {0xE67846, 0x415AEB, 0xFF0000},  // 62 its outline
    {0xC8C8C8, 0x646464, 0xC8C8C8},  // 63 rows of the stand-alone time line
};

}  // namespace

QColor GetSkinColor(int skin, int n) {
    if (n < 0 || n >= int(std::size(kColors))) {
        return {};
    }
    const SkinColor &color = kColors[n];
    return QColor(skin == 1 ? color.light : skin == 3 ? color.night : color.dark);
}
