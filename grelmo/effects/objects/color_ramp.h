/*
 * Turns a position into a colour by mixing linearly between stops that the caller appends in
 * rising order; ColorAt relies on that order, which AddStop does not check.
 */
#pragma once

#include <QtGui/QVector3D>
#include <algorithm>
#include <vector>

/// Colours at rising positions, and the mixtures between them.
class CColorRamp {
public:
    void Clear() { stops.clear(); }
    void AddStop(float position, const QVector3D &color) { stops.push_back({position, color}); }

    /// Outside the stops the nearest one; black without any.
    QVector3D ColorAt(float position) const {
        const auto after =
            std::find_if(stops.begin(), stops.end(), [=](auto &stop) { return stop.position > position; });
        if (after == stops.begin() || after == stops.end()) {
            return stops.empty() ? QVector3D() : after == stops.end() ? stops.back().color : after->color;
        }
        const Stop &before = *(after - 1);
        // `before` lies at or below the position and `after` strictly above, so the divisor is
        // positive. Between stops at 0 and 0.5, position 0.125 gives a share of 0.25.
        const float share = (position - before.position) / (after->position - before.position);
        return before.color + (after->color - before.color) * share;
    }

private:
    struct Stop {
        float position;
        QVector3D color;
    };

    std::vector<Stop> stops;
};
