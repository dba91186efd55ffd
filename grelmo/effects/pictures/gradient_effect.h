#pragma once

#include <QtGui/QGradient>

#include "grelmo/effects/effect.h"

struct ColorPeg {
    QColor color;
    double position = 0;  ///< 0 to 1
    bool fade = true;     ///< into the next peg; else it holds its colour up to there
};

// The numbers that project files store.
enum class GradientShape { Linear, Radial, Conical };
/// Where it runs. A moving gradient without a direction gives the whole picture one colour after the other.
enum class GradientDirection { None, Left, UpLeft, Up, UpRight, Right, DownRight, Down, DownLeft };

/// A gradient between pegs that stands or scrolls.
class CGradientEffect : public CEffect {
public:
    CGradientEffect() : CEffect(EffectType::Gradient) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// After every change of the settings; paints the picture.
    void Setup(bool restart);

    std::vector<ColorPeg> pegs;  ///< by position
    int length = 10000;          ///< ms of one cycle
    bool moving = true;
    GradientShape shape = GradientShape::Linear;
    GradientDirection direction = GradientDirection::Right;

private:
    /// Where it stands in its cycle; a copy starts at the beginning.
    struct Progress {
        Progress() = default;
        Progress(const Progress &) {}
        Progress &operator=(const Progress &) = default;

        int cycleMs = 0;
        // Without a direction
        size_t peg = 0;
        int segmentMs = 0;
        std::vector<int> durations;  ///< of the way to each peg from the one before it
    };

    int Period() const;
    void SplitLength();
    void Render(int elapsedMs);
    QRgb CycleColor(int elapsedMs);
    void CollectStops(double edge);
    void ScrollStops();
    void FillWithStops(bool reversed);

    Progress progress;
    QGradientStops stops;
};
