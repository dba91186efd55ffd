/*
 * Reads the skin's pictures once and hands out pictures, colours and style sheets by name. Load
 * fills the shared array `pictures`, then sets the application's style, palette, font and theme.
 * Picture only looks into that array, so before Load it finds no tiles. Common pictures and style
 * sheets are found by the number of their enum value, so those tables must keep the order of their
 * enums.
 */
#include "grelmo/widgets/skin_manager.h"

#include <QApplication>
#include <QVector>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/program/program_palette.h"
#include "common/widgets/program/program_style.h"
#include "grelmo/effects/effect.h"
#include "grelmo/widgets/skin_theme.h"

namespace {

// The windows are laid out in pixels, so their font must not grow with the resolution of the screen.
constexpr int kFontPixels = 12;

// A picture file, the set it fills and the size of one tile in it. A SkinPicture's index counts
// the tiles as CutTiles returns them.
struct StripFile {
    SkinPicture::Set set;
    const char *name;
    int width;
    int height;
};

// The rows may stand in any order, since each names its set. Sliders and Common have none, as
// ReadPictures fills them in other ways. Picture(EffectIcon) also compares these file names with
// the icon's sheet, so a renamed file must be renamed there too.
constexpr StripFile kStrips[] = {
    {SkinPicture::Of16, "Icons_16x16.png", 16, 16},        {SkinPicture::Of24, "Icons_24x24.png", 24, 24},
    {SkinPicture::Of32, "Icons_32x32.png", 32, 32},        {SkinPicture::Of48, "Icons_48x48.png", 48, 48},
    {SkinPicture::Of52, "Icons_52x52.png", 52, 52},        {SkinPicture::Of60, "Icons_60x30.png", 60, 30},
    {SkinPicture::Of64x32, "Icons_64x32.png", 64, 32},     {SkinPicture::Of64, "Icons_64x64.png", 64, 64},
    {SkinPicture::Of76, "Icons_76x76.png", 76, 76},        {SkinPicture::Of128, "Icons_128x64.png", 128, 64},
    {SkinPicture::Effects, "Effects.png", 120, 120},       {SkinPicture::Directions, "Directions.png", 150, 150},
    {SkinPicture::Transitions, "Transitions.png", 48, 48}, {SkinPicture::Objects, "Objects.png", 100, 100},
    {SkinPicture::Faces, "Directions3D.png", 100, 100},    {SkinPicture::DeviceKeys, "SaButtons.png", 50, 50},
    {SkinPicture::Navigation, "Navigation.png", 100, 100}, {SkinPicture::Shaders, "ShaderEffects.png", 48, 48},
};

/// In the order of CommonPicture.
constexpr const char *kCommonFiles[] = {
    "Common/Logo",
    "Common/Warning",
    "Common/video",
    "Common/SoundLevel",
    "Common/SoundLevelSmall",
    "Common/DragTab",
    "Common/Cursor",
    "Common/CursorSel",
    "Common/ColorPicker",
    "Common/Button",
    "Common/ButtonSel",
    "Common/ButtonDisable",
    "Common/OLSA",
    "Common/OMBRA",
    "Common/Digits",
    "Common/SwitchOn",
    "Common/SwitchOff",
    "Skin1/Misc/SelectRect",
    "Common/Channels/Micro",
    "Common/BPM",
    "Common/RGB",
    "Common/RGBW",
    "Common/DragStep",
};
// DraggedStep is number 22, so there must be 23 files. This notices a missing or surplus name but
// not two that are swapped, and a new last picture must be named here.
static_assert(std::size(kCommonFiles) == size_t(CommonPicture::DraggedStep) + 1);

/// In the order of SkinSheet.
constexpr const char *kSheets[] = {
    "QLabel { color: rgb(255, 255, 255); }",
    "QToolBar { background: rgb(60, 60, 60) }",
    "QDialog { background: qlineargradient(x1:0, y1:0, x2:0, y2:1, stop:0 rgb(75, 75, 75), stop:1 rgb(50, 50, 50)) }",
    "QToolBar { border: 1px rgb(25, 25, 25); background: rgb(50, 50, 50) }",
    "QToolBar { border: 1px solid red; background: rgb(255, 100, 100) }",
    "QToolBar { border: 1px solid rgb(20, 20, 20); background: rgb(70, 70, 70) }",
    "QHeaderView::section { color: rgb(255, 255, 255); background: rgb(60, 60, 60); border: 1px solid rgb(35, 35, 35) "
    "}",
    "QSplitter { background: rgb(50, 50, 50) }",
    "QLineEdit { background: rgb(70, 70, 70) }",
    "QLineEdit { background: rgb(35, 35, 35) }",
    "QListWidget { background: rgb(35, 35, 35) }",
};
static_assert(std::size(kSheets) == size_t(SkinSheet::List) + 1);

// Indexed by SkinPicture::Set, then by the picture's index. The place of None stays empty, which
// makes its picture null.
std::array<QVector<QPixmap>, SkinPicture::Count> pictures;

void ReadPictures() {
    const QString images = QStringLiteral(":/Grelmo/Images/");
    for (const StripFile &strip : kStrips) {
        const char *folder = strip.set == SkinPicture::Shaders ? "Common/" : "Skin1/";
        pictures[strip.set] = CutTiles(images + folder + strip.name, strip.width, strip.height);
    }
    // These pieces differ in size, so they are cut by rectangles instead of in equal tiles.
    pictures[SkinPicture::Sliders] =
        CutPieces(images + "Skin1/Sliders.png", QVector<QRect>(std::begin(kSliderPieces), std::end(kSliderPieces)));
    // A file that can't be read still adds a null pixmap, so the pictures after it keep their
    // numbers.
    for (const char *file : kCommonFiles) {
        pictures[SkinPicture::Common].append(QPixmap(images + file + ".png"));
    }
    // Pictures must not outlive the application.
    qAddPostRoutine([] { pictures = {}; });
}

}  // namespace

void CSkinManager::Load() {
    // Common is the last set to be read and gets an entry for each file, so it is filled once
    // ReadPictures has run.
    if (!pictures[SkinPicture::Common].isEmpty()) {
        return;
    }
    ReadPictures();
    // The application takes ownership of the style.
    QApplication::setStyle(new CProgramStyle);
    QPalette palette = MakeProgramPalette(Color(SkinColor::Panel), Color(SkinColor::Text), Color(SkinColor::Frame),
                                          Color(SkinColor::Selected));
    palette.setColor(QPalette::HighlightedText, Color(SkinColor::Outline));
    QApplication::setPalette(palette);
    QFont font = QApplication::font();
    font.setPixelSize(kFontPixels);
    QApplication::setFont(font);
    SetTheme(&GetSkinTheme());
}

// The first value in the name's row is used. A number outside the table falls back to row 0; a
// negative one turns huge as size_t and is caught too.
QColor CSkinManager::Color(SkinColor name) {
    return QColor(kSkinColorValues[size_t(name) < std::size(kSkinColorValues) ? size_t(name) : 0][0]);
}

QString CSkinManager::StyleSheet(SkinSheet name) {
    return QString::fromLatin1(kSheets[size_t(name)]);
}

// value() gives a null pixmap for an index beyond the set, where operator[] would not be allowed.
QPixmap CSkinManager::Picture(SkinPicture name) {
    return pictures[name.set].value(name.index);
}

// An icon whose sheet is one of the strips comes from the tiles already cut, and a number beyond
// the strip gives a null pixmap. The icon's own image is used only if no strip has that name.
QPixmap CSkinManager::Picture(const EffectIcon &icon) {
    for (const StripFile &strip : kStrips) {
        if (icon.sheet == QLatin1String(strip.name)) {
            return pictures[strip.set].value(icon.number);
        }
    }
    return QPixmap::fromImage(icon.image);
}

QString CSkinManager::ChannelsFolder() {
    return QStringLiteral(":/Grelmo/Images/Common/Channels/");
}

void ApplyMapperLook(QWidget *mainWindow) {
    CSkinManager::Load();
    GetSkinTheme().mainWindow = mainWindow;
}
