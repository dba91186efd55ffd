#pragma once

#include <QToolButton>

/// The size of the drawing tools beside the colour presets.
inline void SetupToolButton(QToolButton &button, const QIcon &icon, const QString &toolTip) {
    button.setIcon(icon);
    button.setFixedSize(24, 24);
    button.setIconSize(QSize(20, 20));
    button.setToolTip(toolTip);
}
