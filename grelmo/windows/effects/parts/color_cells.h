#pragma once

#include <QObject>
#include <functional>

class CColorChooser;
class CColorPicker;
class QColor;
class QWidget;

/// A chooser of an effect's colours, and a picker that edits the chosen one. The owner lays the two out.
struct ColorCells {
    /// `colors` point into the effect. `changed` follows each new colour, with the number of its cell.
    ColorCells(const std::vector<QColor *> &colors, int count, bool vertical, const std::function<void(int)> &changed,
               QWidget *parent);

    CColorChooser *const chooser;
    CColorPicker *const picker;
};

template <class Colors>
std::vector<QColor *> PointersTo(Colors &colors) {
    std::vector<QColor *> pointers;
    for (QColor &color : colors) {
        pointers.push_back(&color);
    }
    return pointers;
}
