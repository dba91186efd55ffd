#pragma once

#include <QStringList>
#include <functional>

class QMenu;
class QObject;
class QWidget;

// Menu commands that are the same in desk and mapper.

void ShowLocalAddresses(QWidget *parent, const QString &title);
/// The remote controller of the program folder, as a process of its own.
void StartSorvane(QWidget *parent);
/// An entry for each path. `open` is called from the event loop, so it may fill the menu anew.
void FillRecentMenu(QMenu &menu, const QStringList &paths, QObject *receiver,
                    const std::function<void(const QString &path)> &open);
