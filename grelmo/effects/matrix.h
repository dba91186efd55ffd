#pragma once

#include <QtCore/QSize>
#include <QtCore/QString>
#include <memory>
#include <vector>

#include "grelmo/project/forward.h"

struct CellGeometry;

/// One patched pixel. A fixture of several beams has an entry for each, all with its own address.
struct PatchEntry {
    int universe = 0, address = 0;  // of the fixture's first channel, from 0
    float x = 0, y = 0;             // pixels; in a 3D project y counts from the bottom
    // Within the universe, -1 for none; set by CMatrix::UpdateChannelMap.
    int redChannel = -1, greenChannel = -1, blueChannel = -1, dimmerChannel = -1;
};

/// How a matrix got its patch.
enum class PatchKind {
    Grid,    // by its wiring way
    Custom,  // fixture by fixture
    Strips,  // drawn freely
};

/// What a profile offers for each pixel.
enum class ColorKind { None, Rgb, Dimmer, RgbAndDimmer };

/// What is sent of each pixel.
enum class OutputKind {
    None,
    Rgb,
    Dimmer,  // the mean of the three
};

/// One surface of pixels, with the fixtures that show them. Its images are the project's (Frames).
class CMatrix {
public:
    static constexpr int kEveryCell = -1;

    CMatrix() = default;
    /// The size is counted in fixtures where ApplyProfileSize says so.
    CMatrix(const QString &name, PatchKind kind, QSize size, std::shared_ptr<const CProfile> profile,
            bool is3D = false);

    QSize Size() const { return {width, height}; }
    /// Of one fixture; 0 without a profile.
    int GetChannelCount() const;
    /// Absolute channels; 0 without a profile. With an empty patch the first is kAllChannels.
    int GetFirstChannel() const;
    int GetLastChannel() const;

    void AppendPatchEntry(const PatchEntry &entry) { patch.push_back(entry); }

    /// Takes the fixture's grid of beams from the profile. Except in 3D and for strips, it also turns `width` and
    /// `height` from fixtures into pixels, so it is called once for each size that was set.
    void ApplyProfileSize(bool is3D);
    /// Finds the channels of every entry in the profile, and what can be sent. In 3D a matrix shows one beam of its
    /// fixtures: `cellIndex` is the matrix's index. In 2D it is kEveryCell.
    void UpdateChannelMap(int cellIndex);

    float GetViewWidth(const CellGeometry &cells) const;
    float GetViewHeight(const CellGeometry &cells) const;
    void CenterInView(const CellGeometry &cells);

    QString name = QStringLiteral("Matrix");
    PatchKind patchKind = PatchKind::Grid;
    int width = 0, height = 0;               // pixels
    float viewOffsetX = 0, viewOffsetY = 0;  // of the top left corner; view units, y upwards
    OutputKind outputKind = OutputKind::None;
    /// Null for a video matrix. The stages of a 3D project share one.
    std::shared_ptr<const CProfile> profile;
    std::vector<PatchEntry> patch;

    // A grid, see wiring.h.
    int firstAddress = 0, lastAddress = 511;
    int wiringWay = 0;
    bool jumpUniverse = false;

    // Custom matrices and strips, for their editors.
    bool hasBackground = false;
    QString backgroundFile;
    float backgroundAlpha = 0.5f;
    int editColumns = 0, editRows = 0;  // 0: as many as it needs
    int editOffsetX = 0, editOffsetY = 0;
    std::vector<int> stripIndexes;  // the last patch entry of each strip

    // From the profile.
    int cellsPerFixture = 1, cellWidth = 1, cellHeight = 1;
    ColorKind colorKind = ColorKind::None;
    std::vector<int> dimmerOffsets;
};

/// "RGB.op1": red, green and blue. For a new project, and for matrices whose profile can't be read.
std::shared_ptr<CProfile> CreateRgbProfile();
