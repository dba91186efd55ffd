#pragma once

#include <QSize>

#include "common/widgets/theme.h"

class QAbstractButton;

/// Puts a picture of the theme on a button, and the new one after every change of skin.
void ShowIcon(QAbstractButton *button, Pic role, const QSize &size);
