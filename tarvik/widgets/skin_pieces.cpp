/*
 * Tells where the irregular pictures of a skin are found: rectangles within its button and slider
 * images, and paths for pictures with files of their own. CSkinManager::Load() cuts and loads them
 * in this order, and Picture() later finds each by the number of its enum name. The order
 * therefore has to match ButtonPiece, SliderPiece and CommonPicture entry by entry; an entry added
 * or moved on one side alone shifts the pictures after it.
 */
#include "tarvik/widgets/skin_pieces.h"

const QVector<QRect> &ButtonPieces() {
    static const QVector<QRect> pieces = [] {
        QVector<QRect> all;
        // Numbers 0 to 5, Effect to EmptyCell, in the top row: Running is 3 and starts at x = 420.
        for (int i = 0; i < 6; ++i) {
            all.append({140 * i, 0, 140, 60});
        }
        // Numbers 6 to 9, wider pieces in the second row: FadingSelected is 7, so i = 1 and x =
        // 200.
        for (int i = 0; i < 4; ++i) {
            all.append({200 * i, 60, 200, 60});
        }
        all << QRect(0, 120, 80, 40) << QRect(80, 120, 80, 40) << QRect(160, 120, 26, 26);
        return all;
    }();
    return pieces;
}

const QVector<QRect> &SliderPieces(bool large) {
    // Both tables have 48 entries with the same meaning by number, so whoever asks for a piece
    // needn't know which one was cut. Entry 9, ValueHandle, is 34 by 20 here and 34 by 46 in the
    // large table.
    static const QVector<QRect> smallPieces = {
        {0, 0, 34, 38},    {0, 38, 34, 10},    {0, 48, 34, 24},    {48, 0, 34, 38},    {48, 48, 34, 24},
        {96, 0, 34, 48},   {96, 59, 34, 32},   {144, 0, 34, 48},   {144, 59, 34, 32},  {192, 0, 34, 20},
        {240, 0, 20, 10},  {240, 10, 20, 10},  {240, 20, 20, 10},  {240, 30, 20, 10},  {240, 40, 20, 10},
        {240, 50, 20, 10}, {240, 60, 20, 10},  {240, 70, 20, 10},  {0, 96, 40, 16},    {0, 112, 40, 16},
        {0, 128, 40, 16},  {0, 144, 40, 38},   {48, 96, 16, 24},   {64, 96, 16, 24},   {80, 96, 16, 24},
        {96, 96, 22, 24},  {48, 128, 52, 26},  {48, 160, 16, 20},  {64, 160, 16, 20},  {80, 160, 16, 20},
        {96, 160, 10, 20}, {128, 96, 20, 60},  {148, 96, 20, 60},  {168, 96, 20, 60},  {188, 96, 30, 60},
        {224, 96, 60, 20}, {224, 116, 60, 20}, {224, 136, 60, 20}, {224, 156, 60, 30}, {272, 0, 20, 15},
        {292, 0, 20, 15},  {312, 0, 20, 15},   {272, 16, 20, 15},  {304, 16, 21, 22},  {272, 32, 16, 20},
        {288, 32, 16, 20}, {272, 64, 16, 20},  {288, 64, 16, 20}};
    // The value, DMX, wide and tall handles and the button knob are larger here; pieces such as
    // the DMX groove keep their size and only lie elsewhere.
    static const QVector<QRect> largePieces = {
        {0, 0, 34, 38},    {0, 38, 34, 10},    {0, 48, 34, 24},    {48, 0, 34, 38},    {48, 48, 34, 24},
        {96, 0, 34, 48},   {96, 59, 34, 32},   {144, 0, 34, 48},   {144, 59, 34, 32},  {192, 0, 34, 46},
        {240, 0, 20, 10},  {240, 10, 20, 10},  {240, 20, 20, 10},  {240, 30, 20, 10},  {240, 40, 20, 10},
        {240, 50, 20, 10}, {240, 60, 20, 10},  {240, 70, 20, 10},  {0, 112, 40, 16},   {0, 128, 40, 16},
        {0, 144, 40, 16},  {0, 160, 40, 46},   {48, 112, 16, 24},  {64, 112, 16, 24},  {80, 112, 16, 24},
        {96, 112, 38, 24}, {48, 144, 52, 26},  {48, 176, 16, 20},  {64, 176, 16, 20},  {80, 176, 16, 20},
        {96, 176, 10, 20}, {208, 112, 20, 60}, {228, 112, 20, 60}, {248, 112, 20, 60}, {268, 112, 48, 60},
        {144, 96, 60, 20}, {144, 116, 60, 20}, {144, 136, 60, 20}, {144, 156, 60, 48}, {272, 0, 20, 15},
        {292, 0, 20, 15},  {312, 0, 20, 15},   {272, 16, 20, 15},  {304, 16, 21, 22},  {272, 32, 16, 20},
        {288, 32, 16, 20}, {272, 64, 16, 20},  {288, 64, 16, 20}};
    return large ? largePieces : smallPieces;
}

QStringList CommonPictures(const QString &skinFolder) {
    static const QStringList common = {
        "Logo",      "video",     "Button",  "ButtonSel", "ButtonDisable", "ChannelsCaption", "Cursor",
        "CursorSel", "DragTab",   "Fixture", "Intensity", "SoundLevel",    "SoundLevelSmall", "VArrowTop",
        "VArrowMid", "VArrowBot", "Warning", "HSplit",    "VSplit",        "MultiPresets"};
    // These follow the 20 common ones: ColorWheel is number 20 and SubGroups 29. A new common name
    // pushes them all back by one, so its enum name must go in at the same place.
    static const QStringList own = {"ColorPicker/ColorPicker",
                                    "ColorPicker/ColorPickerSmall",
                                    "DipSwitch/DipSwitch",
                                    "DipSwitch/9Bit",
                                    "DipSwitch/10Bit",
                                    "Channels/Micro",
                                    "Misc/Block",
                                    "Misc/BlockSel",
                                    "Misc/SelectRect",
                                    "Misc/SubGroups"};
    QStringList paths;
    for (const QString &name : common) {
        paths.append(":/Tarvik/Images/Common/" + name + ".png");
    }
    for (const QString &name : own) {
        // Joined without a separator, so skinFolder has to end with "/".
        paths.append(skinFolder + name + ".png");
    }
    return paths;
}
