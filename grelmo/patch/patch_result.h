#pragma once

#include "grelmo/patch/custom_patch.h"
#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/patch/strips/strip_patch.h"

// From what the patch dialog edits to matrices, and back. A result is a layout of its own: one flat matrix, or all the
// stages of a volume.

/// Whether every fixture gets an address; `wired` is what WireFixtures gave.
bool IsComplete(const Wiring &wiring, const std::vector<WiredFixture> &wired);

CMatrixLayout MakeGridLayout(const Wiring &wiring, const PixelProfile &profile, bool is3D);
CMatrixLayout MakeCustomLayout(const CCustomPatch &patch, bool is3D);
/// optimize: the matrix is only as large as the area in use.
CMatrixLayout MakeStripLayout(const CStripPatch &patch, bool optimize);
CMatrixLayout MakeVideoLayout(QSize size);
void SetBackground(CMatrixLayout &result, const QString &file);

// Of a matrix of the layout; in a volume any stands for all.
Wiring LoadWiring(const CMatrixLayout &layout, const CMatrix &matrix);
CCustomPatch LoadCustomPatch(const CMatrixLayout &layout, const CMatrix &matrix);
CStripPatch LoadStrips(const CMatrixLayout &layout, const CMatrix &matrix);

/// Those that stay when a result takes the place of this matrix, or of none.
qint64 PixelsBeside(const CMatrixLayout &layout, const CMatrix *matrix);
/// Whether a project with so many other pixels could still be saved and opened with it.
bool HasRoomFor(const CMatrixLayout &result, qint64 otherPixels);
/// The names of the matrices that would share channels with the result, and didn't with the matrix that it replaces.
QStringList MatricesInTheWay(const CMatrixLayout &result, const CMatrixLayout &layout, const CMatrix *replaced);
/// The absolute channel behind all that are patched.
int FirstFreeChannel(const CMatrixLayout &layout);

constexpr int kNewMatrix = -1;
/// Puts a result in the place of a matrix, or to the right of all; a volume replaces everything. What plays is released
/// when sizes change, since its areas were made for the old ones.
void InstallMatrices(CProject &project, CMatrixLayout result, int replaced);
