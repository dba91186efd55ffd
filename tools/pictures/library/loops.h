#pragma once

#include <QPainter>
#include <functional>
#include <vector>

/// Draws one moment into a square from -1 to 1; the time runs from 0 to 1 and starts again.
using Moment = std::function<void(QPainter &, double)>;

struct Loop {
    QString folder;  // of the desk's library
    QString name;
    Moment draw;
};

/// Short animations for matrices.
std::vector<Loop> LibraryLoops();

/// As a GIF, on black.
void SaveLoop(const QString &path, const Moment &draw);
