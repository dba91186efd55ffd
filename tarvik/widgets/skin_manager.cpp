/*
 * Holds the current skin's number and its pictures, and answers lookups from them. Load() cuts the
 * images of one skin folder into sets, one vector per SkinPicture::Set, and a SkinPicture names
 * the set and the place in it. Colours and style sheets are not stored here but looked up by the
 * number on each call. Before the first Load() the number is 1 and all pictures are null.
 */
#include "tarvik/widgets/skin_manager.h"

#include <QCoreApplication>
#include <QVector>

#include "common/widgets/icon_sheet.h"
#include "tarvik/widgets/program_look.h"
#include "tarvik/widgets/skin_pieces.h"
#include "tarvik/widgets/skin_theme.h"

namespace {

struct StripFile {
    SkinPicture::Set set;
    const char *name;
    int width;
    int height;
};

constexpr StripFile kFiles[] = {
    {SkinPicture::Of16, "Icons_16x16", 16, 16},        {SkinPicture::Of24, "Icons_24x24", 24, 24},
    {SkinPicture::Of32, "Icons_32x32", 32, 32},        {SkinPicture::Of48, "Icons_48x48", 48, 48},
    {SkinPicture::Of49, "Icons_49x49", 49, 49},        {SkinPicture::Of52, "Icons_52x52", 52, 52},
    {SkinPicture::Of64, "Icons_64x64", 64, 64},        {SkinPicture::Of96, "Icons_96x96", 96, 96},
    {SkinPicture::Of128, "Icons_128x64", 128, 64},     {SkinPicture::Options, "Options", 64, 48},
    {SkinPicture::Directions, "Directions", 100, 100},
};
constexpr int kFixtureSymbolSize = 200;

struct Pictures {
    QVector<QPixmap> sets[SkinPicture::Count];
    QVector<QPixmap> fixtures;
};

// Stays within 1 to 4; CSkinTheme subtracts 1 and uses it as an array index.
int current = 1;
Pictures pictures;

QString SkinFolder() {
    return QStringLiteral(":/Tarvik/Images/Skin%1/").arg(current);
}

}  // namespace

void CSkinManager::Load(int skin) {
    // Comes first, since SkinFolder() and the slider layout below depend on it. 7, for example,
    // becomes 1.
    current = skin >= 1 && skin <= 4 ? skin : 1;
    // Static, so that the routine is registered once however often Load() runs.
    static const bool cleared = [] {
        // Pictures must not outlive the application.
        qAddPostRoutine([] { pictures = Pictures(); });
        return true;
    }();
    Q_UNUSED(cleared)

    pictures = Pictures();
    for (const StripFile &file : kFiles) {
        pictures.sets[file.set] = CutTiles(SkinFolder() + file.name + ".png", file.width, file.height);
    }
    pictures.fixtures = CutTiles(SkinFolder() + "Fixtures.png", kFixtureSymbolSize, kFixtureSymbolSize);
    pictures.sets[SkinPicture::Buttons] = CutPieces(SkinFolder() + "Buttons.png", ButtonPieces());
    pictures.sets[SkinPicture::Sliders] = CutPieces(SkinFolder() + "Sliders.png", SliderPieces(current == 2));
    // These are appended, so the sets must have been emptied above, or the former skin's pictures
    // would keep the low indices. A file that can't be read still adds a null pixmap, which keeps
    // the later indices right.
    for (const QString &path : CommonPictures(SkinFolder())) {
        pictures.sets[SkinPicture::Common].append(QPixmap(path));
    }
    ApplyProgramLook(current);
    // Last, so that whoever hears of it finds the new pictures and palette.
    GetSkinTheme().AnnounceChange();
}

int CSkinManager::Skin() {
    return current;
}

QColor CSkinManager::Color(SkinColor name) {
    return GetSkinColor(current, name);
}

QString CSkinManager::StyleSheet(SkinSheet name) {
    return GetSkinSheet(current, name);
}

int CSkinManager::SplitterHandle() {
    return current == 2 ? 10 : 6;
}

int CSkinManager::MediumMargin() {
    return current == 2 ? 8 : 5;
}

int CSkinManager::SmallMargin() {
    return current == 2 ? 5 : 3;
}

QPixmap CSkinManager::Picture(SkinPicture name) {
    // value() gives a null pixmap for an index outside the set, and for the set None, which is
    // never filled.
    return pictures.sets[name.set].value(name.index);
}

QPixmap CSkinManager::FixtureSymbol(int symbol) {
    return pictures.fixtures.value(symbol);
}

QString CSkinManager::ChannelsFolder() {
    return SkinFolder() + "Channels/";
}
