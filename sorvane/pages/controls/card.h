#pragma once

#include <QRect>

class QWidget;

namespace sorvane {

/// Paints a widget that covers others: dims what lies behind it, and draws the card on which its controls stand.
void PaintCard(QWidget &cover, const QRect &card);

}  // namespace sorvane
