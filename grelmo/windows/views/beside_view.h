#pragma once

#include <QRect>

class QWidget;

/// For the window of an editor whose work is seen in the matrix view: where the user has left it, else beside the view,
/// or below it. While it is open the view shows the matrices in the part that it leaves free.
void PlaceBesideView(QWidget &editor, const QRect &lastPlace);

/// The largest part of the view to one side of what covers it. Null when nothing does, or hardly anything is left.
QRect PartBeside(const QRect &view, const QRect &cover);
