#pragma once

#include <QColor>
#include <QPixmap>
#include <QString>

#include "grelmo/widgets/color_names.h"
#include "grelmo/widgets/skin_pictures.h"

class QWidget;
struct EffectIcon;

enum class SkinSheet {
    WhiteLabel,
    LightToolBar,  // of the time line and the stand-alone window
    Dialog,
    ToolBar,  // and the titles of most docks
    WarningToolBar,
    FramedToolBar,
    TableHeader,
    Splitter,
    LineEdit,
    LineEditActive,
    List,
};

/// The mapper's one look. Windows ask for colours and pictures by name. GUI thread only.
///
/// Widgets that other programs share ask Theme() instead, which reads from here.
class CSkinManager {
public:
    CSkinManager() = delete;

    /// Reads the pictures and gives the application its style, palette, font and theme. Before the first window; more
    /// calls do nothing.
    static void Load();

    static QColor Color(SkinColor name);
    static QString StyleSheet(SkinSheet name);

    /// Picture(Icon16::Play), Picture(SliderPiece::RoundHandle). Null for none.
    static QPixmap Picture(SkinPicture name);
    static QPixmap Picture(const EffectIcon &icon);

    /// Holds the icons of the channel types; ends with "/".
    static QString ChannelsFolder();
};

/// Loads the skin. The main window gets the keyboard back after drags and entries.
void ApplyMapperLook(QWidget *mainWindow);
