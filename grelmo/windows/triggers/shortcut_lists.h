#pragma once

class QWidget;

/// Runs the dialog that lists the mapper's keys and all triggers of the project and the time line.
void ShowShortcuts(QWidget *parent);
