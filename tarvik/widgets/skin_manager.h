#pragma once

#include <QColor>
#include <QPixmap>
#include <QString>

#include "tarvik/widgets/skin_colors.h"
#include "tarvik/widgets/skin_pictures.h"
#include "tarvik/widgets/skin_sheets.h"

/// The desk's look: one of four skins is current. Windows ask for colours, pictures and sizes by name when they are
/// built or painted; a name means the same in every skin. GUI thread only.
///
/// Widgets that other programs share ask Theme() instead, which reads from here.
class CSkinManager {
public:
    CSkinManager() = delete;

    /// 1 light, 2 for touch screens, 3 for night eyes, 4 dark; another number loads 1. Every widget repaints.
    static void Load(int skin);
    static int Skin();

    static QColor Color(SkinColor name);
    static QString StyleSheet(SkinSheet name);

    // In pixels.
    static int SplitterHandle();
    static int MediumMargin();
    static int SmallMargin();

    /// Picture(Icon16::Play), Picture(SliderPiece::DmxHandle). Null for none.
    static QPixmap Picture(SkinPicture name);
    static QPixmap FixtureSymbol(int symbol);  ///< by a profile's symbol index

    /// Holds the icons of the channel types; ends with "/".
    static QString ChannelsFolder();
};
