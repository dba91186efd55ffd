#pragma once

#include <QSize>

#include "common/base/texts.h"
#include "common/widgets/theme.h"

class QAbstractButton;

/// Puts a picture of the theme on a button, and the new one after every change of skin. It also offers a tool tip,
/// where all buttons with that picture do the same.
void ShowIcon(QAbstractButton *button, Pic role, const QSize &size);

/// A tool tip in the current language, until the widget is given another.
void OfferTip(QWidget *widget, Text text);
