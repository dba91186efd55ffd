#pragma once

#include <QString>

class QWidget;

/// An empty path when the user cancels.
QString AskProjectToOpen(QWidget *parent);
