#pragma once

#include <QColor>
#include <QPixmap>
#include <QString>

/// The desk's look: one of four skins is current. Windows ask for colours, pictures and sizes by number when they are
/// built or painted; a number means the same in every skin, and one outside its list gives nothing. GUI thread only.
///
/// Widgets that other programs share ask Theme() instead, which reads from here.
class CSkinManager {
public:
    CSkinManager() = delete;

    /// 1 light, 2 for touch screens, 3 for night eyes, 4 dark; another number loads 1. Every widget repaints.
    static void Load(int skin);
    static int Skin();

    static QColor Color(int n);
    static QString StyleSheet(int n);

    // In pixels.
    static int SplitterHandle();
    static int MediumMargin();
    static int SmallMargin();

    // Icons, by the size of the tile.
    static QPixmap Icon16(int n);
    static QPixmap Icon24(int n);
    static QPixmap Icon32(int n);
    static QPixmap Icon48(int n);
    static QPixmap Icon49(int n);
    static QPixmap Icon52(int n);
    static QPixmap Icon64(int n);
    static QPixmap Icon96(int n);
    static QPixmap Icon128(int n);  ///< 128 x 64

    static QPixmap OptionsIcon(int n);
    static QPixmap DirectionPixmap(int n);
    static QPixmap FixtureSymbol(int n);  ///< by a profile's symbol index
    static QPixmap ButtonPixmap(int n);
    static QPixmap SliderPixmap(int n);
    /// Pictures with files of their own; most are the same in all skins.
    static QPixmap CommonPixmap(int n);

    /// Holds the icons of the channel types; ends with "/".
    static QString ChannelsFolder();
};
