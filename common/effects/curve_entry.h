#pragma once

#include <QtCore/QtGlobal>
#include <array>

class CVNFile;

constexpr int kCurveSamples = 200;

/// One cycle of a curve, 0 to 65535.
using CurveSamples = std::array<int, kCurveSamples>;

enum class CurveShape { Sine, Square, Triangle, Swell, Steps, RampUp, RampDown };  // any other value: all samples 0

/// The periodic curve of one channel kind: how it runs and which channel it drives.
struct CurveEntry {
    int shape = 0;        // a CurveShape; files may hold other numbers
    int phi = 0;          // delay from fixture to fixture, percent of the cycle
    int spread = 0;       // levels between the first and the last fixture
    int direction = 0;    // 1 to 8: how the delay runs over a matrix
    int amplitude = 255;  // 0 to 255
    int phase = 0;
    int offset = 127;  // 0 to 255, the centre or base level
    int fade = 40;
    float ratio = 5;      // frequency; the generator adjusts it so that the cycle closes
    bool fine = false;    // the channel has a fine channel
    bool active = false;  // only active entries drive channels
    int channelType = 0;
    quint8 channelNumber = 0;  // which channel of that type in the profile, from 0
    CurveSamples samples{};    // not stored

    /// Reads the attributes of the current element. `previous` gives what the element leaves out of ratio, activity and
    /// channel; null for the defaults.
    void Read(CVNFile &file, const CurveEntry *previous);
    void Write(CVNFile &file, bool withDirection) const;
};
