#pragma once

#include <QtCore/QByteArray>

#include "common/effects/curve_entry.h"

/// Computes one cycle of a curve. It remembers shape and ratio of the last curve: only after one of them changed is the
/// ratio adjusted, so that the cycle closes without a jump.
class CCurveGenerator {
public:
    /// Percent; what lies outside 0 to 100 counts as 100.
    void SetIntensity(int percent);

    /// Fills the entry's samples; may change its ratio.
    void Generate(CurveEntry &entry);

private:
    int lastShape = 0;
    float lastRatio = 0;
    float intensity = 1;
};

/// What a curve sends to fixture `index` of `count` in a row, one byte for each sample. `fine` is filled for 16-bit
/// channels only.
void GetRowLevels(const CurveEntry &curve, int index, int count, QByteArray &coarse, QByteArray &fine);

/// One of these samples, with both bytes.
int GetRowLevel(const CurveEntry &curve, int index, int count, int sample);
/// All samples for a fixture that runs `lead` samples ahead of the curve.
void GetLeadingLevels(const CurveEntry &curve, qint64 lead, QByteArray &coarse, QByteArray &fine);
