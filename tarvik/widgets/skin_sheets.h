#pragma once

#include <QString>

/// "NoDmx": while edited levels don't reach the DMX output.
enum class SkinSheet {
    Caption,
    DialogLightTop,
    DialogLightBottom,
    ToolBar,
    ToolBarNoDmx,
    ToolBarLight,
    Header,
    HeaderNoDmx,
    Splitter,
    LineEdit,
    LineEditActive,
    List,
};

/// Widgets need a style sheet where Qt's own parts have to take the skin's colours.
QString GetSkinSheet(int skin, SkinSheet name);
