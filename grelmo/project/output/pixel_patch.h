#pragma once

#include "grelmo/project/output/frames.h"
#include "grelmo/project/output/universe_store.h"

/// The way from pixels to channels, as flat tables. Whatever lies outside its picture or its universe is left out when
/// they are made, so that a frame is written without a test.
class CPixelPatch {
public:
    /// After any change of the matrices' sizes, patches or output kinds.
    void Build(const CMatrixLayout &layout);
    /// masterDimmer: percent. Channels that no pixel names keep their level.
    void Render(const MatrixImages &images, int masterDimmer, LevelBank &levels) const;

    const UsedUniverses &Used() const { return used; }
    /// Whether Render writes this absolute channel.
    bool CarriesPixel(int channel) const { return pixelChannels[size_t(channel)]; }

private:
    struct RgbPoint {
        int pixel, red, green, blue;
    };
    enum class Part { Red, Green, Blue, Mean };
    /// One channel: of a dimmer, or of a fixture whose other colours lie beyond the universe.
    struct SinglePoint {
        int pixel, channel;
        Part part;
    };
    struct Table {
        QSize size;
        std::vector<RgbPoint> rgb;
        std::vector<SinglePoint> singles;
    };

    static Table MakeTable(const CMatrix &matrix, bool fromBottom);
    template <class Dim>
    static void Write(const Table &table, const QRgb *pixels, quint8 *levels, Dim dim);

    std::vector<Table> tables;
    UsedUniverses used{};
    std::vector<bool> pixelChannels = std::vector<bool>(kAllChannels);
};
