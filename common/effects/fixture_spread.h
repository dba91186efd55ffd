#pragma once

#include <QtCore/QtGlobal>

// How one movement is spread over a row of fixtures.

/// The frame that fixture `index` shows at `frame` when each one lags `shift` frames behind the one before it.
int GetLaggingFrame(int frame, int index, int shift, int frameCount);

/// The value of fixture `index` when `count` fixtures lie `step` apart and symmetrically around a value; 0 to 255.
quint8 GetFannedLevel(int centre, int step, int index, int count);
