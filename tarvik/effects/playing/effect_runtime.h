#pragma once

#include <QtCore/QByteArray>
#include <QtGui/QImage>
#include <functional>
#include <utility>

#include "common/effects/curve_generator.h"
#include "common/effects/pan_tilt_shape.h"
#include "tarvik/effects/effect.h"
#include "tarvik/effects/frames/color_generator.h"
#include "tarvik/effects/frames/matrix_generator.h"

// The cells of a computed effect: one byte for each frame.

struct ColorCell {
    CFixture *fixture = nullptr;
    int head = -1;
    QByteArray rawRed, rawGreen, rawBlue, rawWhite;  // as generated
    QByteArray red, green, blue, white;              // after ApplyLevels: what is played
};

struct PanTiltCell {
    CFixture *fixture = nullptr;
    int head = -1;
    QByteArray pan, tilt, panFine, tiltFine;
};

/// Turns an effect into frames, all at once: when an editor changes it and when an effect scene is started. It owns the
/// effect that is attached. The frames are played by a CTrichroEffectManager, or become the steps of a scene. Those of
/// a curve effect are stored in the effect itself.
class CEffectRuntime {
public:
    CEffectRuntime();
    ~CEffectRuntime();
    Q_DISABLE_COPY(CEffectRuntime)

    CMatrixGenerator matrixGenerator;
    CPanTiltShapeGenerator shapeGenerator;

    void SetEffect(std::unique_ptr<CEffect> effect);  // replaces the attached one; null changes nothing
    void RebuildCells();                              // after the fixtures of the attached effect changed
    void Clear(bool deleteEffect);
    std::unique_ptr<CEffect> TakeEffect();  // hands the effect back and clears the cells

    void Generate();      // long for pictures on a large matrix; CEffectWorker does it on another thread
    void ApplyLevels();   // enough after intensity, saturation or white mode changed
    void RefreshCurve();  // enough after the intensity of a curve effect changed

    /// Takes the frames out of a runtime that computed a copy of this effect. False when the fixtures changed
    /// meanwhile.
    bool TakeComputed(CEffectRuntime &computed);
    std::pair<std::vector<ColorCell>, std::vector<PanTiltCell>> TakeCells() {
        return {std::move(colorCells), std::move(panTiltCells)};
    }

    CEffect *Effect() const { return effect.get(); }
    int FrameCount() const { return frameCount; }
    int CellCount() const { return cellCount; }  // of a curve or preset effect: its fixtures
    int Rows() const { return rows; }
    int Columns() const { return columns; }

    // Only those of the attached effect's kind are filled.
    const std::vector<ColorCell> &ColorCells() const { return colorCells; }
    const std::vector<PanTiltCell> &PanTiltCells() const { return panTiltCells; }

private:
    void BuildCurveOutputs();
    void ComputeLevels();
    void Resize(int frames);
    void SetLength(int frameTime, int frames);
    void TakeFrames(const CColorFrames &frames);
    void TakePictures(int count, int frameTime, const std::function<QImage(int)> &getPicture);

    void GenerateRgb();
    void GenerateGradient();
    void GenerateCurve();
    void GeneratePanTilt();
    void GenerateAnimation();
    void GenerateText();
    void GenerateGif();
    void GenerateMedia();
    void GenerateVideo();

    std::unique_ptr<CEffect> effect;
    int frameCount = 0, cellCount = 0, rows = 0, columns = 0;
    int whiteMode = 0;  // the option, as it was when the cells were built or the levels applied
    CColorGenerator colorGenerator;
    CCurveGenerator curveGenerator;
    std::vector<ColorCell> colorCells;
    std::vector<PanTiltCell> panTiltCells;
};
