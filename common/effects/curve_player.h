#pragma once

#include <QtCore/QByteArray>

/// Runs through the cycle of a curve effect for its preview.
class CCurvePlayer {
public:
    /// The cycle uses so many of the kCurveSamples samples.
    void SetCycle(int lengthMs, int points);
    void Rewind() { time = 0; }
    void Tick(int ms);

    int Sample() const;       // that is being left
    int Next() const;         // that comes, 0 after the last one
    double Fraction() const;  // of the way between them
    /// For the line that runs along the curve.
    int Cursor() const;

    /// Sample, next and fraction, worked out once for many channels.
    struct Place {
        int sample, next;
        double fraction;

        /// Between two samples of a channel, both bytes; fine may be empty.
        int Level(const QByteArray &coarse, const QByteArray &fine) const;
    };
    Place Here() const { return {Sample(), Next(), Fraction()}; }
    int Level(const QByteArray &coarse, const QByteArray &fine) const { return Here().Level(coarse, fine); }

    /// As other editors of the effect keep the place: a sample, and the time since.
    void SetPosition(int sample, int ms);
    int Offset() const;

private:
    double PointMs() const { return double(length) / points; }

    int length = 10000;  // ms
    int points = 200;
    double time = 0;  // ms of the cycle
};
