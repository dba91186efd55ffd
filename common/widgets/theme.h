#pragma once

#include <QColor>
#include <QObject>
#include <QPixmap>
#include <QString>

/// What a colour is for. Gradients have a role for each end.
enum class Col {
    Panel,
    Text,
    Frame,
    UniverseBack,
    UniverseCellTop,
    UniverseCellBottom,
    UniversePressed,
    UniverseCurrent,
    UniverseText,
    UniverseFrame,
    ToolBarTop,
    ToolBarBottom,
    PopUp,
    SeparatorDark,
    SeparatorLight,
    ButtonHover,  ///< transparent in a theme without hover
    ButtonCheckedFrame,
    TabBar,
    TabNear,
    TabFar,
    TabCurrentNear,
    TabCurrentFar,
    TabLine,
    TabText,
    TabCurrentText,
    GridFill,
    GridLines,
    GridAxes,
    PathPoint,
    ControlPoint,
    RulerBack,
    RulerLowerTop,
    RulerLowerBottom,
    RulerTicks,
    RulerLines,
    Marker,
    MarkerSelected,
    SelectedPeg,
    SelectedEntry,
    CellFrame,
    MeterFrame,
    SmallMeterFrame,
    GroupRow,
    TriggerStrip,
    TriggerStripFrame,
    Count
};

/// What a picture is for.
enum class Pic {
    Plus,
    Minus,
    Ok,
    Cancel,
    Apply,
    OkClose,
    ExpandDown,
    ExpandRight,
    PageLeft,
    PageRight,
    NewTab,
    CloseTab,
    Universe,
    Save,
    StepLeft,
    StepLeftHeld,
    StepRight,
    StepRightHeld,
    GrooveLeft,
    GrooveMiddle,
    GrooveRight,
    GrooveHandle,
    RulerThumbLeft,
    RulerThumbMiddle,
    RulerThumbRight,
    RulerTrack,
    RulerCursor,
    Marker,
    MarkerSelected,
    PauseMarker,
    PauseMarkerSelected,
    PointCursor,
    PointCursorSelected,
    DraggedTab,
    LevelBar,
    LevelBarSmall,
    ColorWheel,
    ColorWheelSmall,
    Help,
    Refresh,
    Add,  ///< this and the next two: for a tool bar above a list
    Remove,
    Edit,
    On,
    Off,
    MidiPlug,
    Dmx,
    SerialPlug,
    Keyboard,
    Device,
    KeyTrigger,
    MidiTrigger,
    DmxTrigger,
    ButtonTrigger,
    RemoteTrigger,
    ContactTrigger,
    Warning,
    Calendar,
    CalendarDates,
    CalendarStart,
    CalendarEnd,
    CalendarMonths,
    CalendarDays,
    Count
};

/// Sizes in pixels, and a few ways of painting, that differ between skins and programs.
enum class Met {
    SplitterHandle,
    MediumMargin,
    SmallMargin,
    ToolBarSpacing,     ///< around and between the items of a tool bar
    ToolBarPaint,       ///< a ToolBarPaint
    DarkDisabledIcons,  ///< 1: disabled icons are painted darker
    DialogMargin,       ///< around what a small dialog shows
    DialogButtonWidth,  ///< of the pictures Ok, Cancel ...
    DialogButtonHeight,
    DialogButtonSpacing,
    FilledUniverse,  ///< 1: the current universe's cell is filled, otherwise its number and frame are coloured
    Count
};

enum ToolBarPaint { kFlatToolBar, kGradientToolBar, kFramedToolBar };

enum class Sheet { NumberHighlighted, NumberIdle, Count };

/// For a theme's tables of {role, what stands for it}, which are read by the role's number.
template <class Role, class Value, size_t count>
constexpr bool HasEachRoleInOrder(const std::pair<Role, Value> (&rows)[count]) {
    for (size_t i = 0; i < count; ++i) {
        if (rows[i].first != Role(i)) {
            return false;
        }
    }
    return count == size_t(Role::Count);
}

/// The look of a program, by role: the widgets that several programs share ask it when they paint, so that a new skin
/// or language shows with the next repaint. GUI thread only.
class CTheme : public QObject {
    Q_OBJECT

public:
    virtual QColor Color(Col role) const = 0;
    /// Scaled to a square of that size; 0 leaves the picture as it was drawn. May be null: the widget then paints
    /// without it.
    virtual QPixmap Picture(Pic role, int size = 0) const = 0;
    virtual int Metric(Met role) const = 0;
    virtual QString StyleSheet(Sheet role) const = 0;
    /// Gives the keyboard back to the main window, once a drag or an entry is over.
    virtual void ReturnFocus() {}

    /// Call it after another skin or language has been chosen. All windows repaint.
    void AnnounceChange();

signals:
    /// Another skin or language: set again what a widget keeps of them. Repainting comes by itself.
    void changed();
};

/// The program's theme. A plain grey one without pictures stands in until SetTheme is called.
CTheme &Theme();
/// The caller keeps the theme and sets null before it ends.
void SetTheme(CTheme *theme);
