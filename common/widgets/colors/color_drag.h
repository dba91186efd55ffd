#pragma once

#include <QColor>
#include <QMimeData>
#include <memory>

class QWidget;

/// A colour as the preset lists take it when it is dropped on them. The format is the program's name for presets.
std::unique_ptr<QMimeData> ColorDragData(const QString &format, const QColor &color);

/// Drags a colour out of a widget; returns when it was dropped.
void DragColor(QWidget *source, const QString &format, const QColor &color);
