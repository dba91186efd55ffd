/*
 * Lets widgets that know only general roles take on the desk's current skin. Each question names a
 * role; constant tables or plain branches turn it into the desk's own name for a colour, picture,
 * size or sheet, and CSkinManager answers for the skin that is current at that moment. No colour
 * or picture is kept here, so after CSkinManager::Load() the same question gets the new skin's
 * answer. The one object from GetSkinTheme() also remembers the main window, so that keyboard
 * focus can be given back to it.
 */
#include "tarvik/widgets/skin_theme.h"

#include <QWidget>

#include "common/widgets/icon_sheet.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// Color() uses the role's number as the index, so the rows must stand in the order of Col, without
// gaps. Roles may share a colour: Panel and UniverseBack both take SkinColor::Panel.
constexpr std::pair<Col, SkinColor> kColors[] = {
    {Col::Panel, SkinColor::Panel},
    {Col::Text, SkinColor::Text},
    {Col::Frame, SkinColor::Frame},
    {Col::UniverseBack, SkinColor::Panel},
    {Col::UniverseCellTop, SkinColor::ButtonTop},
    {Col::UniverseCellBottom, SkinColor::ButtonBottom},
    {Col::UniversePressed, SkinColor::Selected},
    {Col::UniverseCurrent, SkinColor::Current},
    {Col::UniverseText, SkinColor::Text},
    {Col::UniverseFrame, SkinColor::Frame},
    {Col::ToolBarTop, SkinColor::PanelLight},
    {Col::ToolBarBottom, SkinColor::PanelDark},
    {Col::PopUp, SkinColor::ButtonBottom},
    {Col::SeparatorDark, SkinColor::ButtonBottom},
    {Col::SeparatorLight, SkinColor::ButtonTop},
    {Col::ButtonHover, SkinColor::ButtonTop},
    {Col::ButtonCheckedFrame, SkinColor::Text},
    {Col::TabBar, SkinColor::TabStrip},
    {Col::TabNear, SkinColor::Tab},
    {Col::TabFar, SkinColor::TabFar},
    {Col::TabCurrentNear, SkinColor::CurrentTab},
    {Col::TabCurrentFar, SkinColor::CurrentTabFar},
    {Col::TabLine, SkinColor::TabOutline},
    {Col::TabText, SkinColor::TabText},
    {Col::TabCurrentText, SkinColor::CurrentTabText},
    {Col::GridFill, SkinColor::Grid},
    {Col::GridLines, SkinColor::GridLines},
    {Col::GridAxes, SkinColor::GridAxes},
    {Col::PathPoint, SkinColor::SelectedLight},
    {Col::ControlPoint, SkinColor::Selected},
    {Col::RulerBack, SkinColor::OddLine},
    {Col::RulerLowerTop, SkinColor::ButtonTop},
    {Col::RulerLowerBottom, SkinColor::ButtonBottom},
    {Col::RulerTicks, SkinColor::Text},
    {Col::RulerLines, SkinColor::Frame},
    {Col::Marker, SkinColor::Marker},
    {Col::MarkerSelected, SkinColor::SelectedMarker},
    {Col::SelectedPeg, SkinColor::Current},
    {Col::SelectedEntry, SkinColor::Current},
    {Col::CellFrame, SkinColor::Frame},
    {Col::MeterFrame, SkinColor::Current},
    {Col::SmallMeterFrame, SkinColor::Outline},
    {Col::GroupRow, SkinColor::ButtonBottom},
    {Col::TriggerStrip, SkinColor::PanelDark},
    {Col::TriggerStripFrame, SkinColor::ThinFrame},
};
// Color() reads only the second half of a pair. A row in the wrong place would quietly colour
// another role, so the order is checked at compile time.
static_assert(HasEachRoleInOrder(kColors));

/// Where a skin wants another colour for a role.
struct Exception {
    // Counted from 1, like CSkinManager::Skin().
    int skin;
    Col role;
    SkinColor color;
};
// Searched before kColors, and the first match wins. The entries hold colour names, which are then
// looked up in the same skin; no colour is borrowed from another one.
constexpr Exception kExceptions[] = {
    {1, Col::TabCurrentText,
     SkinColor::TabText},  // the light skin's current tab is nearly white, and so would be its name
    {2, Col::ButtonCheckedFrame,
     SkinColor::Current},  // the touch skin marks a checked button in the colour of what is chosen
    {4, Col::UniverseCurrent, SkinColor::SelectedLight},  // a frame around a dark cell
};

/// By skin.
constexpr ToolBarPaint kToolBarPaints[] = {kGradientToolBar, kFlatToolBar, kFramedToolBar, kGradientToolBar};

// Indexed by role like kColors. The icon and piece names become a SkinPicture by its implicit
// constructors: Icon16::Plus turns into the set Of16 and the place of Plus in it. Roles that look
// alike still need rows of their own, as Ok, OkClose and CalendarDates do with Icon32::Ok.
constexpr std::pair<Pic, SkinPicture> kPictures[] = {
    {Pic::Plus, Icon16::Plus},
    {Pic::Minus, Icon16::Minus},
    {Pic::Ok, Icon32::Ok},
    {Pic::Cancel, Icon32::Cancel},
    {Pic::Apply, Icon32::Apply},
    {Pic::OkClose, Icon32::Ok},
    {Pic::ExpandDown, Icon16::Down},
    {Pic::ExpandRight, Icon16::Right},
    {Pic::PageLeft, Icon16::Left},
    {Pic::PageRight, Icon16::Right},
    {Pic::NewTab, Icon16::NewTab},
    {Pic::CloseTab, Icon16::CloseTab},
    {Pic::Universe, Icon16::Universe},
    {Pic::Save, Icon16::Save},
    {Pic::StepLeft, Icon32::Minus},
    {Pic::StepLeftHeld, Icon32::MinusHeld},
    {Pic::StepRight, Icon32::Plus},
    {Pic::StepRightHeld, Icon32::PlusHeld},
    {Pic::GrooveLeft, SliderPiece::GrooveLeft},
    {Pic::GrooveMiddle, SliderPiece::GrooveBody},
    {Pic::GrooveRight, SliderPiece::GrooveRight},
    {Pic::GrooveHandle, SliderPiece::GrooveHandle},
    {Pic::RulerThumbLeft, SliderPiece::ThumbLeft},
    {Pic::RulerThumbMiddle, SliderPiece::ThumbMiddle},
    {Pic::RulerThumbRight, SliderPiece::ThumbRight},
    {Pic::RulerTrack, SliderPiece::RulerTrack},
    {Pic::RulerCursor, SliderPiece::RulerCursor},
    {Pic::Marker, SliderPiece::Marker},
    {Pic::MarkerSelected, SliderPiece::MarkerSelected},
    {Pic::PauseMarker, SliderPiece::PauseMarker},
    {Pic::PauseMarkerSelected, SliderPiece::PauseMarkerSelected},
    {Pic::PointCursor, CommonPicture::PointCursor},
    {Pic::PointCursorSelected, CommonPicture::PointCursorSelected},
    {Pic::DraggedTab, CommonPicture::DraggedTab},
    {Pic::LevelBar, CommonPicture::SoundLevel},
    {Pic::LevelBarSmall, CommonPicture::SoundLevelSmall},
    {Pic::ColorWheel, CommonPicture::ColorWheel},
    {Pic::ColorWheelSmall, CommonPicture::ColorWheelSmall},
    {Pic::Help, Icon52::Help},
    {Pic::Refresh, Icon32::Refresh},
    {Pic::Add, Icon32::Add},
    {Pic::Remove, Icon32::Remove},
    {Pic::Edit, Icon32::Edit},
    {Pic::On, Icon48::On},
    {Pic::Off, Icon48::Off},
    {Pic::MidiPlug, Icon64::Midi},
    {Pic::Dmx, Icon64::Dmx},
    {Pic::SerialPlug, Icon64::Serial},
    {Pic::Keyboard, Icon64::Keyboard},
    {Pic::Device, Icon64::Device},
    {Pic::KeyTrigger, Icon16::KeyTrigger},
    {Pic::MidiTrigger, Icon16::Midi},
    {Pic::DmxTrigger, Icon16::DmxTrigger},
    {Pic::ButtonTrigger, Icon16::ButtonTrigger},
    {Pic::RemoteTrigger, Icon16::RemoteTrigger},
    {Pic::ContactTrigger, Icon16::ContactTrigger},
    {Pic::Warning, Icon32::Warning},
    {Pic::Calendar, Icon32::Calendar},
    {Pic::CalendarDates, Icon32::Ok},
    {Pic::CalendarStart, Icon32::Play},
    {Pic::CalendarEnd, Icon32::Stop},
    {Pic::CalendarMonths, Icon32::Months},
    {Pic::CalendarDays, Icon32::Days},
};
// Guards the lookup in Picture(), which doesn't compare the role in the row with the one asked
// for.
static_assert(HasEachRoleInOrder(kPictures));

}  // namespace

// In skin 2 ButtonCheckedFrame matches an exception and gives that skin's Current; in skin 1 it
// matches none and gives Text from kColors.
QColor CSkinTheme::Color(Col role) const {
    for (const Exception &exception : kExceptions) {
        if (exception.skin == CSkinManager::Skin() && exception.role == role) {
            return CSkinManager::Color(exception.color);
        }
    }
    // Count and above have no row, so they give an invalid QColor instead of a read past the
    // table.
    return role < Col::Count ? CSkinManager::Color(kColors[int(role)].second) : QColor();
}

QPixmap CSkinTheme::Picture(Pic role, int size) const {
    if (role >= Pic::Count) {
        return {};
    }
    // Pic::Ok, for example, leads to Icon32::Ok, whose 32 by 32 tile then goes to ScaledToSquare()
    // with the wanted size.
    return ScaledToSquare(CSkinManager::Picture(kPictures[int(role)].second), size);
}

// One int serves for pixels, for a way of painting and for yes or no, so its meaning depends on
// the role. An unknown role gives 0, which can't be told from a real 0.
int CSkinTheme::Metric(Met role) const {
    switch (role) {
        case Met::SplitterHandle:
            return CSkinManager::SplitterHandle();
        case Met::MediumMargin:
            return CSkinManager::MediumMargin();
        case Met::SmallMargin:
            return CSkinManager::SmallMargin();
        case Met::ToolBarPaint:
            // Skins count from 1 and the array from 0: skin 3 reads entry 2, the framed bar.
            // Load() keeps the number within 1 to 4, so the index stays within the four entries.
            return kToolBarPaints[CSkinManager::Skin() - 1];
        case Met::DarkDisabledIcons:
            // 0 in the light skin, 1 in the other three.
            return CSkinManager::Skin() != 1;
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
    // Every role but NumberHighlighted gets the sheet of a plain line edit.
    return CSkinManager::StyleSheet(role == Sheet::NumberHighlighted ? SkinSheet::LineEditActive : SkinSheet::LineEdit);
}

// Does nothing while no main window is set.
void CSkinTheme::ReturnFocus() {
    if (mainWindow) {
        mainWindow->setFocus();
    }
}

// Null is allowed and turns ReturnFocus() off.
void CSkinTheme::SetMainWindow(QWidget *window) {
    mainWindow = window;
}

CSkinTheme &GetSkinTheme() {
    // Built on the first call and then shared, so AnnounceChange() in Load() acts on the same
    // object that other callers get.
    static CSkinTheme theme;
    return theme;
}
