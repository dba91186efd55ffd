#pragma once

#include <QString>

class QWidget;

/// Asks for the password of a scene or trigger button that isn't unlocked yet. False when it must not run. `isHeld`: it
/// plays only while it is held, and no longer is after the question.
bool UnlockButton(QWidget *parent, const QString &password, bool &unlocked, bool isHeld);
