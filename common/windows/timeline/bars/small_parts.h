#pragma once

#include <QIcon>
#include <functional>

#include "common/windows/timeline/time_line_look.h"

class QAction;
class QKeyEvent;
class QMenu;
class QToolBar;
class QWidget;
class TimeLineHost;

// What the menus and the floating windows of a time line have in common.

/// Deletes itself when it closes.
QMenu &NewPopUpMenu(QWidget *parent);
void PopUp(QMenu &menu, const QPoint &mouse);
void AddCheck(QMenu &menu, const QString &text, bool isChecked, const std::function<void()> &action,
              const QIcon &icon = {});

/// For small icons; it follows the skin.
QToolBar *NewSmallToolBar(const TimeLineLook &look, QWidget *parent);

/// The keys of the show work in whichever window has the keyboard.
void PassKeyOn(TimeLineHost &host, QKeyEvent &event);
