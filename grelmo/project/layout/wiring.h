#pragma once

#include <QtCore/QPointF>
#include <vector>

#include "grelmo/project/forward.h"

struct PatchEntry;

// The patch of a regular matrix isn't stored: it follows from its size and from the way in which its cable runs.

/// An XY way is a sum of these; 0 runs row by row from the top left corner.
enum WiringWay { kFromBottom = 1, kFromRight = 2, kSnake = 4, kByColumns = 8, kWiringWays = 16 };
/// How the cable runs through the stages at each place. Any other number is taken as kZForward.
enum ZWay { kZForward = 8, kZBackward = 9, kZSnakeForward = 12, kZSnakeBackward = 13 };

/// The addresses that fixtures get one after the other. Each fixture lies between the first and the last address of
/// one universe; only in the first universe may the run begin later.
class CAddressSequence {
public:
    CAddressSequence(int startChannel, int firstAddress, int lastAddress, int channels);

    /// Absolute; may lie beyond the last universe.
    int Channel() const { return channel; }
    void Next();
    /// Goes to the next universe unless so many fixtures fit into this one.
    void MakeRoom(int fixtures);

private:
    int channel;
    int firstAddress, lastAddress, channels;
};

struct Wiring {
    int columns = 1, rows = 1, stages = 1;
    int startChannel = 0;  // absolute
    int firstAddress = 0, lastAddress = 511;
    int channels = 3;  // of one fixture
    int xyWay = 0, zWay = kZForward;
    bool jumpUniverse = false;  // no run through the stages is split between two universes
};

struct WiredFixture {
    int channel;  // absolute
    int x, y, z;  // y counts from the top
};

/// The fixtures in the order of the cable. Those that would pass the last universe are left out.
std::vector<WiredFixture> WireFixtures(const Wiring &wiring);

/// channel: absolute.
PatchEntry EntryAt(int channel, QPointF position);
/// An entry for each beam of a fixture of a flat matrix; the cell counts fixtures.
void AppendFixture(CMatrix &matrix, int channel, QPoint cell);

/// Patches a grid matrix of a 2D project from its size in pixels, its profile, its address range and its way.
void PatchMatrix(CMatrix &matrix, int startChannel);
/// Patches all matrices of a 3D project from the first one's size, profile and address range and the layout's ways.
/// Matrix z * cells + c holds beam c of the fixtures of stage z.
void Patch3DMatrices(CMatrixLayout &layout, int startChannel);
