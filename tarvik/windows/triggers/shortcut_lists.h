#pragma once

class QWidget;

/// Runs the dialog that lists the desk's fixed keys and all triggers of the settings and of the show.
void ShowShortcuts(QWidget *parent);
