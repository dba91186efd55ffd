#pragma once

#include <QtGui/QImage>
#include <array>
#include <vector>

#include "grelmo/project/forward.h"

/// One image for each matrix, of its size and in its order.
using MatrixImages = std::vector<QImage>;

/// The pictures that the matrices show in this tick. Views only read the first two lists.
struct Frames {
    /// Gives every matrix its images: black ones where it is new or has another size.
    void Fit(const CMatrixLayout &layout);
    /// At the start of each tick.
    void Clear();
    /// From now until the next Clear, what goes out differs from what the views show: whoever paints, paints both.
    void UseOutputImages();
    /// What goes out, but for the master dimmer.
    const MatrixImages &Output() const { return useOutputImages ? outputImages : frameImages; }

    MatrixImages frameImages;      // what the views show
    MatrixImages outputImages;     // the same with the scenes' intensities, where the views don't show these
    MatrixImages highlightImages;  // the views' own marks
    bool useOutputImages = false;  // in this tick; else they aren't painted at all
};

/// Makes the target the source at `percent`, as opaque as it is. A target of the right size is used again.
void DimImage(const QImage &source, int percent, QImage &target);
/// Makes the target a copy that shares nothing with the source, so that painting on either allocates nothing.
void CopyImage(const QImage &source, QImage &target);
/// Gives a scratch image this size, unless it has it. What it shows is open.
void FitImage(QImage &image, QSize size);

constexpr int kFullIntensity = 100;  // percent

/// What each level becomes at `percent`.
using DimTable = std::array<quint8, 256>;
DimTable MakeDimTable(int percent);
