#pragma once

#include <QString>

class QWidget;

/// Asks for the password of a scene or trigger button. True when the right one was given.
bool AskButtonPassword(QWidget *parent, const QString &password);
