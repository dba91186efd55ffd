#include "tarvik/widgets/skin_theme.h"

#include <QWidget>

#include "tarvik/widgets/skin_manager.h"

namespace {

/// By role, the number in the skin.
constexpr int kColors[int(Col::Count)] = {
    3,  8,  12,                      // panel, text, frame
    3,  6,  7,  25, 15, 8,  12,      // universe cells
    4,  5,  7,  7,  6,               // tool bars, pop-ups, separators
    6,  8,                           // tool buttons
    46, 44, 48, 45, 49, 47, 50, 51,  // tabs
    54, 55, 12, 26, 25,              // shape grid
    32, 6,  7,  8,  12, 40, 41,      // time ruler
    15, 15, 12,                      // chosen things, colour cells
    15, 14, 7,                       // level meters, rows that head a group
    5,  13,                          // summary of triggers
};

/// Where a skin wants another colour for a role.
struct Exception {
    int skin;
    Col role;
    int number;
};
constexpr Exception kExceptions[] = {
    {1, Col::TabCurrentText, 50},      // the light skin's current tab is nearly white, and so would be its name
    {2, Col::ButtonCheckedFrame, 15},  // the touch skin marks a checked button in the colour of what is chosen
    {3, Col::GridFill, 3},             // large bright squares are nothing for the night
    {3, Col::GridLines, 4},
};

/// By skin.
constexpr ToolBarPaint kToolBarPaints[] = {kGradientToolBar, kFlatToolBar, kFramedToolBar, kGradientToolBar};

using Accessor = QPixmap (*)(int);

struct PictureSource {
    Accessor picture;
    int number;
};

constexpr PictureSource kPictures[int(Pic::Count)] = {
    {CSkinManager::Icon16, 40},                                    // plus, minus
    {CSkinManager::Icon16, 41},       {CSkinManager::Icon32, 20},  // Ok, Cancel, Apply, Ok and close
    {CSkinManager::Icon32, 21},       {CSkinManager::Icon32, 22},
    {CSkinManager::Icon32, 20},       {CSkinManager::Icon16, 43},   // expand
    {CSkinManager::Icon16, 45},       {CSkinManager::Icon16, 44},   // pages
    {CSkinManager::Icon16, 45},       {CSkinManager::Icon16, 120},  // tabs
    {CSkinManager::Icon16, 121},      {CSkinManager::Icon16, 61},   // DMX, save
    {CSkinManager::Icon16, 3},        {CSkinManager::Icon32, 82},   // ends of step sliders
    {CSkinManager::Icon32, 83},       {CSkinManager::Icon32, 80},
    {CSkinManager::Icon32, 81},       {CSkinManager::SliderPixmap, 27},  // their groove and handle
    {CSkinManager::SliderPixmap, 28}, {CSkinManager::SliderPixmap, 29},
    {CSkinManager::SliderPixmap, 30}, {CSkinManager::SliderPixmap, 39},  // time ruler
    {CSkinManager::SliderPixmap, 40}, {CSkinManager::SliderPixmap, 41},
    {CSkinManager::SliderPixmap, 42}, {CSkinManager::SliderPixmap, 43},
    {CSkinManager::SliderPixmap, 44}, {CSkinManager::SliderPixmap, 45},
    {CSkinManager::SliderPixmap, 46}, {CSkinManager::SliderPixmap, 47},
    {CSkinManager::CommonPixmap, 6},  // point cursors, dragged tab
    {CSkinManager::CommonPixmap, 7},  {CSkinManager::CommonPixmap, 8},
    {CSkinManager::CommonPixmap, 11},                                    // level bars
    {CSkinManager::CommonPixmap, 12}, {CSkinManager::CommonPixmap, 20},  // colour wheels
    {CSkinManager::CommonPixmap, 21}, {CSkinManager::Icon52, 2},         // help
    {CSkinManager::Icon64, 0},        {CSkinManager::Icon64, 1},         // kinds of trigger, large and small
    {CSkinManager::Icon64, 2},        {CSkinManager::Icon64, 6},
    {CSkinManager::Icon64, 7},        {CSkinManager::Icon16, 90},
    {CSkinManager::Icon16, 62},       {CSkinManager::Icon16, 112},
    {CSkinManager::Icon16, 91},       {CSkinManager::Icon16, 93},
    {CSkinManager::Icon16, 94},       {CSkinManager::Icon32, 29},  // calendar
    {CSkinManager::Icon32, 39},       {CSkinManager::Icon32, 20},
    {CSkinManager::Icon32, 13},       {CSkinManager::Icon32, 14},
    {CSkinManager::Icon32, 110},      {CSkinManager::Icon32, 111},
};

}  // namespace

QColor CSkinTheme::Color(Col role) const {
    for (const Exception &exception : kExceptions) {
        if (exception.skin == CSkinManager::Skin() && exception.role == role) {
            return CSkinManager::Color(exception.number);
        }
    }
    return role < Col::Count ? CSkinManager::Color(kColors[int(role)]) : QColor();
}

QPixmap CSkinTheme::Picture(Pic role, int size) const {
    if (role >= Pic::Count) {
        return {};
    }
    const PictureSource &source = kPictures[int(role)];
    const QPixmap picture = source.picture(source.number);
    const double ratio = picture.devicePixelRatio();
    const QSize wanted = QSize(size, size) * ratio;
    if (size <= 0 || picture.isNull() || picture.size() == wanted) {
        return picture;
    }
    QPixmap scaled = picture.scaled(wanted, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(ratio);
    return scaled;
}

int CSkinTheme::Metric(Met role) const {
    switch (role) {
        case Met::SplitterHandle:
            return CSkinManager::SplitterHandle();
        case Met::MediumMargin:
            return CSkinManager::MediumMargin();
        case Met::SmallMargin:
            return CSkinManager::SmallMargin();
        case Met::ToolBarPaint:
            return kToolBarPaints[CSkinManager::Skin() - 1];
        case Met::DarkDisabledIcons:
            return CSkinManager::Skin() == 2;
        case Met::DialogMargin:
            return 4;
        case Met::DialogButtonWidth:
        case Met::DialogButtonHeight:
            return 24;
        case Met::DialogButtonSpacing:
            return 6;
        default:
            return 0;
    }
}

QString CSkinTheme::StyleSheet(Sheet role) const {
    return CSkinManager::StyleSheet(role == Sheet::NumberHighlighted ? 10 : 9);
}

void CSkinTheme::ReturnFocus() {
    if (mainWindow) {
        mainWindow->setFocus();
    }
}

void CSkinTheme::SetMainWindow(QWidget *window) {
    mainWindow = window;
}

CSkinTheme &GetSkinTheme() {
    static CSkinTheme theme;
    return theme;
}
