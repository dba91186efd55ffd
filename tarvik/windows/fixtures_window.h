#pragma once

#include "tarvik/windows/desk_window.h"

/// What the mouse does in the view of the fixtures. With None it selects and moves them.
enum class DrawMode { None, Pen, Line, Rectangle, Circle, Pick, Fill };

/// The window with the groups and their fixtures, as the rest of the desk speaks to it. What it has to tell comes to
/// all windows: ViewsOutdated with View::Selection, PatchChanging, PatchChanged and ColorPicked.
class CFixturesWindow : public CDeskWindow {
public:
    /// Selects the cells that the effect is bound to; in "General" when the current group doesn't have them.
    virtual void SelectGroup(const CEffect &effect) = 0;
    virtual void AssignIDs() = 0;  // of the selected fixtures
    /// A dialog holds fixtures of the show: the show must stay.
    virtual bool HasOpenDialog() const = 0;

    virtual void SetDrawMode(DrawMode mode) = 0;
    virtual void SetDrawColor(const HeadColor &rgb) = 0;  // red, green and blue, however the fixtures mix
    /// Lays a picture over the one selected matrix.
    virtual void ImportImage(const QString &file) = 0;
};
