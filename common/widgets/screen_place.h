#pragma once

#include <QRect>

/// Whether a stored window place lies on one screen as a whole; one that straddles two doesn't.
bool IsRectOnScreen(const QRect &place);
