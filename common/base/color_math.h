#pragma once

#include <QPoint>
#include <QtGlobal>

/// One colour of a fixture with a white channel, and the four bytes that settings and shows store for it.
struct Rgbw {
    quint8 red = 0;
    quint8 green = 0;
    quint8 blue = 0;
    quint8 white = 0;
};
bool operator==(const Rgbw &a, const Rgbw &b);
inline bool operator!=(const Rgbw &a, const Rgbw &b) {
    return !(a == b);
}

/// Three whole numbers of one colour: red, green and blue from 0 to 255, or hue in degrees (0 to 359) with
/// saturation and value from 0 to 255.
struct ColorTriple {
    int first = 0;
    int second = 0;
    int third = 0;
};
bool operator==(const ColorTriple &a, const ColorTriple &b);
inline bool operator!=(const ColorTriple &a, const ColorTriple &b) {
    return !(a == b);
}

// Colours convert in two forms that are never mixed. The byte form changes three bytes in place and scales the hue
// from 0..360 degrees to 0..255, as DMX channels carry it. The degree form is for pickers. Fractions are dropped.

void HsvToRgb(quint8 &hueToRed, quint8 &saturationToGreen, quint8 &valueToBlue);
void RgbToHsv(quint8 &redToHue, quint8 &greenToSaturation, quint8 &blueToValue);

ColorTriple HsvToRgbDegrees(const ColorTriple &hsv);
ColorTriple RgbToHsvDegrees(const ColorTriple &rgb);

/// Turns red, green and blue into cyan, magenta and yellow, and back.
void InvertRgb(quint8 &red, quint8 &green, quint8 &blue);

/// How much white a colour gets by itself.
enum class WhiteMode { Linear = 1, UpperHalf = 2, Steep = 3 };

/// The white level (0 to 255) that belongs to a colour: 0 for a saturated or black one, 255 for full white.
/// Settings store the mode as a number; any that is not 2 or 3 is linear.
int RgbToWhite(int red, int green, int blue, int mode);
inline int RgbToWhite(int red, int green, int blue, WhiteMode mode) {
    return RgbToWhite(red, green, blue, static_cast<int>(mode));
}

/// The colour that a screen shows for red, green and blue light with white light added; its white is 0.
Rgbw RgbwDisplayColor(const Rgbw &color);

/// The mixture of two colours: factor 1 gives a, 0 gives b.
Rgbw BlendColors(float factor, const Rgbw &a, const Rgbw &b);

// A dimmer from 0 to 100 leaves levels as they are at 50, darkens below and brightens towards 255 above.

void DimLevel(quint8 &level, int dimmer);
/// Keeps the hue roughly: weak components brighten less than the strongest one.
void DimColor(quint8 &red, quint8 &green, quint8 &blue, int dimmer);

// Points on a colour wheel. Angles are counted counter-clockwise from the right, on a screen whose y axis points down.

/// The whole part of the distance.
int PointDistance(const QPoint &a, const QPoint &b);
/// Radians from -pi to pi; 0 when the point is the centre.
double PointAngle(const QPoint &point, const QPoint &centre);
/// The point at (radius - margin) * saturation / 255 from the centre.
QPoint AngleToPoint(double degrees, double saturation, int radius, int margin, const QPoint &centre);
