#include "tarvik/widgets/skin_sheets.h"

#include "tarvik/widgets/skin_colors.h"

namespace {

struct SheetTexts {
    const char *light;  // skin 1
    const char *dark;   // skins 2 and 4
    const char *night;  // skin 3; null for the dark one
};

/// In the order of SkinSheet.
constexpr SheetTexts kSheets[] = {
    // captions of the first start
    {"QLabel { color: rgb(50, 50, 50); }", "QLabel { color: rgb(255, 255, 255); }", nullptr},
    // dialog backgrounds, lighter above or below: made from the skin's colours
    {nullptr, nullptr, nullptr},
    {nullptr, nullptr, nullptr},
    // tool bar; the same while edited levels don't reach the DMX output; a lighter one
    {"QToolBar { border: 1px rgb(110, 110, 110); background: rgb(200, 200, 200) }",
     "QToolBar { border: 1px rgb(25, 25, 25); background: rgb(50, 50, 50) }", nullptr},
    {"QToolBar { border: 1px red; background: %1 }", nullptr, nullptr},
    {"QToolBar { border: 1px solid rgb(110, 110, 110); background: rgb(220, 220, 220) }",
     "QToolBar { border: 1px solid rgb(20, 20, 20); background: rgb(70, 70, 70) }", nullptr},
    // table header; the same while edited levels don't reach the DMX output
    {"QHeaderView::section { background: rgb(200, 200, 200) }", "QHeaderView::section { background: rgb(70, 70, 70) }",
     nullptr},
    {"QHeaderView::section { background: %1 }", nullptr, nullptr},
    // splitter
    {"QSplitter { background: rgb(180, 180, 180) }", "QSplitter { background: rgb(50, 50, 50) }", nullptr},
    // line edit; the one that is being changed
    {"QLineEdit { background: rgb(220, 220, 220) }", "QLineEdit { background: rgb(70, 70, 70) }",
     "QLineEdit { background: rgb(60, 60, 60) }"},
    {"QLineEdit { background: white }", "QLineEdit { background: rgb(35, 35, 35) }",
     "QLineEdit { background: rgb(30, 30, 30) }"},
    // list
    {"QListWidget { background: white }", "QListWidget { background: rgb(35, 35, 35) }", nullptr},
};

QString DialogSheet(const QColor &top, const QColor &bottom) {
    return QStringLiteral("QDialog { background: qlineargradient(x1: 0, y1: 0, x2: 0, y2: 1, stop: 0 %1, stop: 1 %2) }")
        .arg(top.name(), bottom.name());
}

}  // namespace

QString GetSkinSheet(int skin, SkinSheet name) {
    const QColor light = GetSkinColor(skin, SkinColor::PanelLight), dark = GetSkinColor(skin, SkinColor::Panel);
    if (name == SkinSheet::DialogLightTop) {
        return DialogSheet(light, dark);
    }
    if (name == SkinSheet::DialogLightBottom) {
        return DialogSheet(dark, light);
    }
    const SheetTexts &sheet = kSheets[int(name)];
    if (name == SkinSheet::ToolBarNoDmx || name == SkinSheet::HeaderNoDmx) {
        return QString::fromLatin1(sheet.light).arg(GetSkinColor(skin, SkinColor::Alarm).name());
    }
    return QString::fromLatin1(skin == 1 ? sheet.light : skin == 3 && sheet.night ? sheet.night : sheet.dark);
}
