#pragma once

#include <QIcon>
#include <functional>

#include "common/widgets/popup_menu.h"
#include "common/windows/timeline/time_line_look.h"

class QToolBar;

// What the menus and the floating windows of a time line have in common.

void AddCheck(QMenu &menu, const QString &text, bool isChecked, const std::function<void()> &action,
              const QIcon &icon = {});

/// For small icons; it follows the skin.
QToolBar *NewSmallToolBar(const TimeLineLook &look, QWidget *parent);
