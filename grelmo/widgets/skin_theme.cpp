/*
 * Answers the shared widgets' questions about their look by turning their roles into the mapper's
 * own names. Colours, pictures and metrics each have a table whose row is the role's number, so a
 * lookup is a plain index without a search. Colours and pictures then come from CSkinManager,
 * whose Load must have run before a picture is asked for. One static theme serves the whole
 * program and also holds the main window that gets the focus back.
 */
#include "grelmo/widgets/skin_theme.h"

#include <QWidget>

#include "common/widgets/icon_sheet.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

// Pairs such as ToolBarTop and ToolBarBottom share a colour, so a gradient between them comes out
// flat. ButtonHover has a row only to keep the order, since Color answers that role without
// reading it.
constexpr std::pair<Col, SkinColor> kColors[] = {
    {Col::Panel, SkinColor::Dialog},
    {Col::Text, SkinColor::Text},
    {Col::Frame, SkinColor::Outline},
    {Col::UniverseBack, SkinColor::Selector},
    {Col::UniverseCellTop, SkinColor::SelectorCell},
    {Col::UniverseCellBottom, SkinColor::SelectorCell},
    {Col::UniversePressed, SkinColor::Selected},
    {Col::UniverseCurrent, SkinColor::Selected},
    {Col::UniverseText, SkinColor::Text},
    {Col::UniverseFrame, SkinColor::SelectorFrame},
    {Col::ToolBarTop, SkinColor::Dialog},
    {Col::ToolBarBottom, SkinColor::Dialog},
    {Col::PopUp, SkinColor::Dialog},
    {Col::SeparatorDark, SkinColor::Frame},
    {Col::SeparatorLight, SkinColor::Hover},
    {Col::ButtonHover, SkinColor::Dialog},
    {Col::ButtonCheckedFrame, SkinColor::Text},
    {Col::TabBar, SkinColor::TabBar},
    {Col::TabNear, SkinColor::Tab},
    {Col::TabFar, SkinColor::Tab},
    {Col::TabCurrentNear, SkinColor::CurrentTab},
    {Col::TabCurrentFar, SkinColor::CurrentTab},
    {Col::TabLine, SkinColor::TabOutline},
    {Col::TabText, SkinColor::TabText},
    {Col::TabCurrentText, SkinColor::CurrentTabText},
    {Col::GridFill, SkinColor::Grid},
    {Col::GridLines, SkinColor::GridLines},
    {Col::GridAxes, SkinColor::Panel},
    {Col::PathPoint, SkinColor::TopScene},
    {Col::ControlPoint, SkinColor::Queued},
    {Col::RulerBack, SkinColor::OddLine},
    {Col::RulerLowerTop, SkinColor::Dialog},
    {Col::RulerLowerBottom, SkinColor::Dialog},
    {Col::RulerTicks, SkinColor::Text},
    {Col::RulerLines, SkinColor::Outline},
    {Col::Marker, SkinColor::Marker},
    {Col::MarkerSelected, SkinColor::SelectedMarker},
    {Col::SelectedPeg, SkinColor::Text},
    {Col::SelectedEntry, SkinColor::Selected},
    {Col::CellFrame, SkinColor::FieldOutline},
    {Col::MeterFrame, SkinColor::Outline},
    {Col::SmallMeterFrame, SkinColor::Outline},
    {Col::GroupRow, SkinColor::Dialog},
    {Col::TriggerStrip, SkinColor::Frame},
    {Col::TriggerStripFrame, SkinColor::Hover},
};
// Color takes the role's number as the row, so a row that is missing or misplaced would shift the
// colours of other roles. A new role needs its row at the same place as in Col.
static_assert(HasEachRoleInOrder(kColors));

// Each row may draw on a different set, as every icon enum here converts to SkinPicture. Roles may
// share a picture: ColorWheel and ColorWheelSmall differ only in the size that is asked for.
constexpr std::pair<Pic, SkinPicture> kPictures[] = {
    {Pic::Plus, Icon32::Plus},
    {Pic::Minus, Icon32::Minus},
    {Pic::Ok, Icon60::Ok},
    {Pic::Cancel, Icon60::Cancel},
    {Pic::Apply, Icon60::OkClose},
    {Pic::OkClose, Icon60::OkClose},
    {Pic::ExpandDown, Icon16::Down},
    {Pic::ExpandRight, Icon16::Right},
    {Pic::PageLeft, Icon16::Left},
    {Pic::PageRight, Icon16::Right},
    {Pic::NewTab, Icon16::NewTab},
    {Pic::CloseTab, Icon16::CloseTab},
    {Pic::Universe, Icon16::Universe},
    {Pic::Save, Icon16::Save},
    {Pic::StepLeft, Icon32::StepLeft},
    {Pic::StepLeftHeld, Icon32::StepLeftHeld},
    {Pic::StepRight, Icon32::StepRight},
    {Pic::StepRightHeld, Icon32::StepRightHeld},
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
    {Pic::ColorWheelSmall, CommonPicture::ColorWheel},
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
    {Pic::CalendarMonths, Icon32::Calendar},
    {Pic::CalendarDays, Icon32::Calendar},
};
static_assert(HasEachRoleInOrder(kPictures));

// The values are plain ints, so a choice like kFlatToolBar stands beside lengths. The dialog
// button's 60 by 30 equals the tile size of the Icon60 strip, which holds Ok, Cancel and OkClose;
// change them together.
constexpr std::pair<Met, int> kMetrics[] = {
    {Met::SplitterHandle, 6},
    {Met::MediumMargin, 5},
    {Met::SmallMargin, 3},
    {Met::ToolBarSpacing, 2},
    {Met::ToolBarPaint, kFlatToolBar},
    {Met::DarkDisabledIcons, 1},
    {Met::DialogMargin, 8},
    {Met::DialogButtonWidth, 60},
    {Met::DialogButtonHeight, 30},
    {Met::DialogButtonSpacing, 6},
    {Met::FilledUniverse, 1},
};
static_assert(HasEachRoleInOrder(kMetrics));

}  // namespace

// A hovered button gets no fill of its own: what lies behind it shows through.
QColor CSkinTheme::Color(Col role) const {
    return role == Col::ButtonHover ? QColor(Qt::transparent) : CSkinManager::Color(kColors[int(role)].second);
}

QPixmap CSkinTheme::Picture(Pic role, int size) const {
    constexpr int kSmall = 16;
    // Small signs come from the 16 pixel icons instead of a shrunken 32 pixel one. Plus at size 12
    // is Unfold scaled to 12, while at 24 it is Icon32::Plus. A size of 0 or less skips this
    // branch and takes the picture from the table.
    if (size > 0 && size <= kSmall && (role == Pic::Plus || role == Pic::Minus)) {
        return ScaledToSquare(CSkinManager::Picture(role == Pic::Plus ? Icon16::Unfold : Icon16::Fold), size);
    }
    return ScaledToSquare(CSkinManager::Picture(kPictures[int(role)].second), size);
}

int CSkinTheme::Metric(Met role) const {
    return kMetrics[int(role)].second;
}

// Every role except NumberHighlighted gets the normal line edit's sheet, so a role added to Sheet
// would get it too without any notice.
QString CSkinTheme::StyleSheet(Sheet role) const {
    return CSkinManager::StyleSheet(role == Sheet::NumberHighlighted ? SkinSheet::LineEditActive : SkinSheet::LineEdit);
}

void CSkinTheme::ReturnFocus() {
    // The QPointer is null until ApplyMapperLook sets it, and again once the window is destroyed.
    // The focus then stays where it is.
    if (mainWindow) {
        mainWindow->setFocus();
    }
}

// Made at the first call and kept until the program ends, so the pointer that Load passes to
// SetTheme stays valid while windows are open. ApplyMapperLook sets mainWindow on this same
// object.
CSkinTheme &GetSkinTheme() {
    static CSkinTheme theme;
    return theme;
}
