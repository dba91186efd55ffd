#pragma once

#include <functional>

#include "common/widgets/popup_menu.h"
#include "common/windows/timeline/time_line_look.h"

class QToolBar;

// What the menus and the floating windows of a time line have in common.

/// Without an icon, which would take the place of the tick.
void AddCheck(QMenu &menu, const QString &text, bool isChecked, const std::function<void()> &action);

/// For small icons; it follows the skin.
QToolBar *NewSmallToolBar(const TimeLineLook &look, QWidget *parent);
