/*
 * Converts colours between RGB and HSV, derives and mixes white, dims levels and places points on
 * a colour wheel. Both HSV forms share `FromHsv` and `ToHsv`, which work in plain integers; the
 * public functions scale the hue and bring their input into range first. No function keeps any
 * state, so the results depend on the arguments alone.
 */
#include "common/base/color_math.h"

#include <algorithm>
#include <cmath>

namespace {

// Whole numbers all the way: the results are exact, and the same on every machine.

/// Hue in degrees (0 to 360), saturation and value from 0 to 255.
ColorTriple FromHsv(int hue, int saturation, int value) {
    // The level of a component that has gone `part` of the 60 steps from the weakest to the strongest.
    const auto level = [saturation, value](int part) {
        // Everything stands over one denominator and is divided once, so only one fraction is
        // dropped. With saturation and value 255, part 30 gives 1950750 / 15300 = 127, so hue 30
        // becomes 255, 127, 0.
        return (255 * 60 * value - saturation * value * (60 - part)) / (255 * 60);
    };
    const int weakest = level(0);
    if (hue <= 60) {
        return {value, level(hue), weakest};
    }
    if (hue < 120) {
        return {level(120 - hue), value, weakest};
    }
    if (hue < 180) {
        return {weakest, value, level(hue - 120)};
    }
    if (hue < 240) {
        return {weakest, level(240 - hue), value};
    }
    if (hue <= 300) {
        return {level(hue - 240), weakest, value};
    }
    // Hue 360 ends here with level(0), the weakest, and so gives the same red as hue 0.
    return {value, weakest, level(360 - hue)};
}

/// The hue is scaled so that a full turn has `turn` steps.
ColorTriple ToHsv(int red, int green, int blue, int turn) {
    const int strongest = std::max({red, green, blue});
    const int range = strongest - std::min({red, green, blue});
    // A grey has no hue. Returning here also keeps both divisions below from dividing by zero,
    // since a range above 0 means that the strongest is above 0, too.
    if (range == 0) {
        return {0, 0, strongest};
    }
    int sixths = 0;  // of a turn, times the range
    if (strongest == red) {
        // Between magenta and red the difference is negative; a full turn is added to keep the hue
        // from 0 up. For 255, 0, 255 that is -255 + 1530 = 1275, and 1275 * 360 / 1530 = 300
        // degrees.
        sixths = green - blue + (green < blue ? 6 * range : 0);
    } else if (strongest == green) {
        sixths = blue - red + 2 * range;
    } else {
        sixths = red - green + 4 * range;
    }
    return {sixths * turn / (6 * range), range * 255 / strongest, strongest};
}

quint8 ToByte(int value) {
    return static_cast<quint8>(std::clamp(value, 0, 255));
}

}  // namespace

bool operator==(const Rgbw &a, const Rgbw &b) {
    return a.red == b.red && a.green == b.green && a.blue == b.blue && a.white == b.white;
}

bool operator==(const ColorTriple &a, const ColorTriple &b) {
    return a.first == b.first && a.second == b.second && a.third == b.third;
}

void HsvToRgb(quint8 &hueToRed, quint8 &saturationToGreen, quint8 &valueToBlue) {
    // All three bytes are read before the first is overwritten. The dropped fractions mean that a
    // hue may not survive a round trip: 300 degrees is byte 212, which comes back as 299.
    const ColorTriple rgb = FromHsv(hueToRed * 360 / 255, saturationToGreen, valueToBlue);
    hueToRed = ToByte(rgb.first);
    saturationToGreen = ToByte(rgb.second);
    valueToBlue = ToByte(rgb.third);
}

void RgbToHsv(quint8 &redToHue, quint8 &greenToSaturation, quint8 &blueToValue) {
    const ColorTriple hsv = ToHsv(redToHue, greenToSaturation, blueToValue, 255);
    redToHue = ToByte(hsv.first);
    greenToSaturation = ToByte(hsv.second);
    blueToValue = ToByte(hsv.third);
}

ColorTriple HsvToRgbDegrees(const ColorTriple &hsv) {
    // The remainder of a negative number is negative in C++, hence the second turn: -30 becomes
    // 330.
    const int hue = (hsv.first % 360 + 360) % 360;
    return FromHsv(hue, std::clamp(hsv.second, 0, 255), std::clamp(hsv.third, 0, 255));
}

ColorTriple RgbToHsvDegrees(const ColorTriple &rgb) {
    return ToHsv(ToByte(rgb.first), ToByte(rgb.second), ToByte(rgb.third), 360);
}

void InvertRgb(quint8 &red, quint8 &green, quint8 &blue) {
    // The operator works on an int, so the cast takes the low byte back: 255 minus the component.
    red = static_cast<quint8>(~red);
    green = static_cast<quint8>(~green);
    blue = static_cast<quint8>(~blue);
}

int RgbToWhite(int red, int green, int blue, int mode) {
    const ColorTriple hsv = ToHsv(ToByte(red), ToByte(green), ToByte(blue), 255);
    constexpr int kFull = 255 * 255;
    // Runs from 0 to 255 * 255. Grey 128 has saturation 0 and gives 32640, which becomes 128 in
    // the linear mode, 1 in `UpperHalf` and 12 in `Steep`.
    const int whiteness = (255 - hsv.second) * hsv.third;
    if (mode == static_cast<int>(WhiteMode::UpperHalf)) {
        return std::max(0, (2 * whiteness - kFull) / 255);
    }
    if (mode == static_cast<int>(WhiteMode::Steep)) {
        // The exponent runs from -6 to 0. At -6 the result is 0.63, which the cast drops to 0, so
        // black and saturated colours get no white here either.
        return static_cast<int>(std::exp(6.0 * whiteness / kFull - 6.0) * 255);
    }
    return whiteness / 255;
}

Rgbw RgbwDisplayColor(const Rgbw &color) {
    const auto lit = [&color](int component) {
        // Three quarters of the sum of the larger value and the mean of both. This can exceed 255:
        // a component of 255 gives 286 without white and 382 with full white.
        return (std::max<int>(component, color.white) + (component + color.white) / 2) * 3 / 4;
    };
    int red = lit(color.red);
    int green = lit(color.green);
    int blue = lit(color.blue);
    const int strongest = std::max({red, green, blue});
    // All three shrink by the same ratio, which keeps their proportions where cutting each at 255
    // would not. Full red with full white gives 382, 286, 286 and ends as 255, 190, 190.
    if (strongest > 255) {
        red = red * 255 / strongest;
        green = green * 255 / strongest;
        blue = blue * 255 / strongest;
    }
    return {ToByte(red), ToByte(green), ToByte(blue), 0};
}

Rgbw BlendColors(float factor, const Rgbw &a, const Rgbw &b) {
    const double share = std::clamp(static_cast<double>(factor), 0.0, 1.0);
    // Starts from `to`, so the share counts for the first colour. Half of 0 and 255 gives 127.
    const auto blend = [share](int from, int to) { return static_cast<quint8>(to + share * (from - to)); };
    return {blend(a.red, b.red), blend(a.green, b.green), blend(a.blue, b.blue), blend(a.white, b.white)};
}

void DimLevel(quint8 &level, int dimmer) {
    // A level that is off stays off; brightening would otherwise light it.
    if (level == 0) {
        return;
    }
    if (dimmer <= 50) {
        level = ToByte(level * std::max(dimmer, 0) / 50);
    } else {
        // Moves by a share of the room left up to 255: level 100 at dimmer 75 gains 25 * 155 / 50
        // = 77 and becomes 177.
        level = ToByte(level + (std::min(dimmer, 100) - 50) * (255 - level) / 50);
    }
}

void DimColor(quint8 &red, quint8 &green, quint8 &blue, int dimmer) {
    if (dimmer <= 50) {
        for (quint8 *component : {&red, &green, &blue}) {
            DimLevel(*component, dimmer);
        }
        return;
    }
    const int strongest = std::max({red, green, blue});
    // Black has nothing to brighten and would divide by zero below. With one component at 255
    // there is no room left, and raising only the weaker ones would make the colour paler.
    if (strongest == 0 || strongest == 255) {
        return;
    }
    // Each gain is also weighted by component / strongest. At dimmer 100, the colour 200, 100, 0
    // becomes 255, 177, 0.
    const int share = std::min(dimmer, 100) - 50;
    for (quint8 *component : {&red, &green, &blue}) {
        *component = ToByte(*component + share * (255 - *component) * *component / (50 * strongest));
    }
}

int PointDistance(const QPoint &a, const QPoint &b) {
    // The differences are taken as doubles, so that distant points cannot overflow an int.
    return static_cast<int>(std::hypot(double(a.x()) - b.x(), double(a.y()) - b.y()));
}

double PointAngle(const QPoint &point, const QPoint &centre) {
    // The y difference is turned round because y grows downwards: a point straight above the
    // centre gives pi / 2.
    return point == centre ? 0 : std::atan2(double(centre.y()) - point.y(), double(point.x()) - centre.x());
}

QPoint AngleToPoint(double degrees, double saturation, int radius, int margin, const QPoint &centre) {
    const double angle = degrees * M_PI / 180;
    // Radius 100, margin 10 and saturation 255 give 90. The casts below drop fractions towards the
    // centre, so the point never lies further out than this.
    const double distance = (radius - margin) * saturation / 255;
    return {centre.x() + static_cast<int>(distance * std::cos(angle)),
            centre.y() - static_cast<int>(distance * std::sin(angle))};
}
