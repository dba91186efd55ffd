#pragma once

// How a slider maps its values to pixels. atMin and atMax are the pixels of the track's ends, in either order: a
// vertical slider has its minimum at the larger one. Fractions are dropped.

/// Within the track for every value; the minimum's end when the range is empty.
int ValueToPixel(int value, int minimum, int maximum, int atMin, int atMax);

/// Within the range for every pixel.
int PixelToValue(int pixel, int minimum, int maximum, int atMin, int atMax);
