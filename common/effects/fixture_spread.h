#pragma once

#include <QtCore/QtGlobal>

// How one movement is spread over a row of fixtures.

/// A frame from before the first or after the last one, as its place in the cycle.
int WrapFrame(qint64 frame, int frameCount);

/// The frame that fixture `index` shows at `frame` when each one lags `shift` frames behind the one before it.
int GetLaggingFrame(int frame, int index, int shift, int frameCount);

/// The value of fixture `index` when `count` fixtures lie `step` apart and symmetrically around a value; 0 to 255.
quint8 GetFannedLevel(int centre, int step, int index, int count);
