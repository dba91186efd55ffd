#include "tarvik/widgets/skin_manager.h"

#include <QCoreApplication>
#include <QVector>

#include "common/widgets/icon_sheet.h"
#include "tarvik/widgets/program_look.h"
#include "tarvik/widgets/skin_colors.h"
#include "tarvik/widgets/skin_pieces.h"
#include "tarvik/widgets/skin_sheets.h"
#include "tarvik/widgets/skin_theme.h"

namespace {

enum Strip { k16, k24, k32, k48, k49, k52, k64, k96, k128, kOptions, kDirections, kFixtures, kStrips };

struct StripFile {
    const char *name;
    int width;
    int height;
};

constexpr StripFile kFiles[kStrips] = {{"Icons_16x16", 16, 16}, {"Icons_24x24", 24, 24},  {"Icons_32x32", 32, 32},
                                       {"Icons_48x48", 48, 48}, {"Icons_49x49", 49, 49},  {"Icons_52x52", 52, 52},
                                       {"Icons_64x64", 64, 64}, {"Icons_96x96", 96, 96},  {"Icons_128x64", 128, 64},
                                       {"Options", 64, 48},     {"Directions", 100, 100}, {"Fixtures", 200, 200}};

struct Pictures {
    QVector<QPixmap> strips[kStrips];
    QVector<QPixmap> buttons;
    QVector<QPixmap> sliders;
    QVector<QPixmap> common;
};

int current = 1;
Pictures pictures;

QString SkinFolder() {
    return QStringLiteral(":/Tarvik/Images/Skin%1/").arg(current);
}

QPixmap Tile(Strip strip, int n) {
    return pictures.strips[strip].value(n);
}

}  // namespace

void CSkinManager::Load(int skin) {
    current = skin >= 1 && skin <= 4 ? skin : 1;
    static const bool cleared = [] {
        // Pictures must not outlive the application.
        qAddPostRoutine([] { pictures = Pictures(); });
        return true;
    }();
    Q_UNUSED(cleared)

    for (int i = 0; i < kStrips; i++) {
        const StripFile &file = kFiles[i];
        pictures.strips[i] = CutTiles(SkinFolder() + file.name + ".png", file.width, file.height);
    }
    pictures.buttons = CutPieces(SkinFolder() + "Buttons.png", ButtonPieces());
    pictures.sliders = CutPieces(SkinFolder() + "Sliders.png", SliderPieces(current == 2));
    pictures.common.clear();
    for (const QString &path : CommonPictures(SkinFolder())) {
        pictures.common.append(QPixmap(path));
    }
    ApplyProgramLook(current);
    GetSkinTheme().AnnounceChange();
}

int CSkinManager::Skin() {
    return current;
}

QColor CSkinManager::Color(int n) {
    return GetSkinColor(current, n);
}

QString CSkinManager::StyleSheet(int n) {
    return GetSkinSheet(current, n);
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

QPixmap CSkinManager::Icon16(int n) {
    return Tile(k16, n);
}

QPixmap CSkinManager::Icon24(int n) {
    return Tile(k24, n);
}

QPixmap CSkinManager::Icon32(int n) {
    return Tile(k32, n);
}

QPixmap CSkinManager::Icon48(int n) {
    return Tile(k48, n);
}

QPixmap CSkinManager::Icon49(int n) {
    return Tile(k49, n);
}

QPixmap CSkinManager::Icon52(int n) {
    return Tile(k52, n);
}

QPixmap CSkinManager::Icon64(int n) {
    return Tile(k64, n);
}

QPixmap CSkinManager::Icon96(int n) {
    return Tile(k96, n);
}

QPixmap CSkinManager::Icon128(int n) {
    return Tile(k128, n);
}

QPixmap CSkinManager::OptionsIcon(int n) {
    return Tile(kOptions, n);
}

QPixmap CSkinManager::DirectionPixmap(int n) {
    return Tile(kDirections, n);
}

QPixmap CSkinManager::FixtureSymbol(int n) {
    return Tile(kFixtures, n);
}

QPixmap CSkinManager::ButtonPixmap(int n) {
    return pictures.buttons.value(n);
}

QPixmap CSkinManager::SliderPixmap(int n) {
    return pictures.sliders.value(n);
}

QPixmap CSkinManager::CommonPixmap(int n) {
    return pictures.common.value(n);
}

QString CSkinManager::ChannelsFolder() {
    return SkinFolder() + "Channels/";
}
