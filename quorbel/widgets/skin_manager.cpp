/*
 * Cuts the picture sheets into tiles once, at construction, and hands them out by enum value
 * through static functions that read the one living instance. The enum values are the indices, so
 * their order must match the order of the tiles. The virtual functions serve the shared widgets,
 * which reach the same object as their theme.
 */
#include "quorbel/widgets/skin_manager.h"

#include "common/widgets/icon_sheet.h"

namespace {

constexpr int kFaces = 5;
constexpr int kWheelMargin = 10;
constexpr QColor kStripColor{240, 240, 240}, kTextColor{60, 60, 60}, kFrameColor{160, 160, 160};

// Set just while a manager lives. The lookups by enum dereference it, so they must not run before
// or after that.
const CSkinManager *skin = nullptr;

QString PathOf(const char *name) {
    return QStringLiteral(":/Quorbel/Images/%1.png").arg(QLatin1String(name));
}

QVector<QRect> ButtonPlaces() {
    QVector<QRect> places;
    // The first face of each size, in the order of ButtonSize; the other faces follow to the
    // right, one width apart.
    for (const QRect &first : {QRect(0, 0, 160, 40), QRect(0, 40, 160, 80), QRect(0, 120, 200, 100)}) {
        for (int face = 0; face < kFaces; ++face) {
            places << first.translated(face * first.width(), 0);
        }
    }
    // The fifth large face would begin at x = 800, but lies one row lower.
    places.last().moveTo(600, 220);  // its row is full
    return places;
}

}  // namespace

CSkinManager::CSkinManager()
    : icons32(CutTiles(PathOf("Icons_32x32"), 32, 32)),
      icons48(CutTiles(PathOf("Icons_48x48"), 48, 48)),
      sliderPieces(
          CutPieces(PathOf("Sliders"), {{96, 0, 60, 20}, {96, 20, 60, 20}, {96, 40, 60, 20}, {96, 60, 60, 30}})),
      buttonPieces(CutPieces(PathOf("Buttons"), ButtonPlaces())),
      colorWheel(PathOf("ColorPicker/ColorPickerWide")) {
    skin = this;
    SetTheme(this);
}

CSkinManager::~CSkinManager() {
    SetTheme(nullptr);
    skin = nullptr;
}

QPixmap CSkinManager::Picture(Icon32 icon) {
    return skin->icons32.value(int(icon));
}

QPixmap CSkinManager::Picture(Icon48 icon) {
    return skin->icons48.value(int(icon));
}

QPixmap CSkinManager::Picture(SliderPiece piece) {
    return skin->sliderPieces.value(int(piece));
}

QPixmap CSkinManager::Picture(Face face, ButtonSize size) {
    // Selected and Large, both 2, give 2 * 5 + 2 = 12, the piece at (400, 120).
    return skin->buttonPieces.value(int(size) * kFaces + int(face));
}

QPixmap CSkinManager::Picture(const char *name) {
    return QPixmap(PathOf(name));
}

QColor CSkinManager::Color(Col role) const {
    return role == Col::Panel ? kStripColor : role == Col::Frame ? kFrameColor : kTextColor;
}

QPixmap CSkinManager::Picture(Pic role, int size) const {
    return role == Pic::ColorWheel ? ScaledToSquare(colorWheel, size) : QPixmap();
}

int CSkinManager::Metric(Met role) const {
    return role == Met::MediumMargin ? kWheelMargin : 0;
}
