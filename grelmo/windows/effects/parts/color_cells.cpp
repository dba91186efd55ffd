/*
 * Joins a set of colour cells and a picker in both directions: the selected cell's colour goes to
 * the picker, and a picked colour goes to that cell and through its pointer into the effect.
 */
#include "grelmo/windows/effects/parts/color_cells.h"

#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_picker.h"

ColorCells::ColorCells(const std::vector<QColor *> &colors, int count, bool vertical,
                       const std::function<void(int)> &changed, QWidget *parent)
    : chooser(new CColorChooser(int(colors.size()), count, vertical, false, parent)), picker(new CColorPicker(parent)) {
    for (size_t cell = 0; cell < colors.size(); ++cell) {
        chooser->SetColor(int(cell), *colors[cell]);
    }
    // There must be at least one colour, as the first one fills the picker.
    picker->SetColor(*colors.front());
    QObject::connect(chooser, &CColorChooser::selColorChanged, picker,
                     [shown = picker](const QColor &color) { shown->SetColor(color); });
    // The lambda holds copies of the pointers, so it outlives this object, but not the colours.
    QObject::connect(picker, &CColorPicker::colorChanged, chooser,
                     [cells = chooser, colors, changed](const QColor &color) {
                         const int cell = cells->Selected();
                         cells->SetColor(cell, color);
                         *colors[size_t(cell)] = color;
                         changed(cell);
                     });
}
