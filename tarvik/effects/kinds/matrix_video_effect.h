#pragma once

#include <functional>

#include "common/effects/picture_area.h"
#include "common/media/video_manager.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"

/// A video on a matrix. It has no precomputed frames: the step that plays it asks for the current picture.
class CMatrixVideoEffect : public CMatrixColorEffect {
public:
    explicit CMatrixVideoEffect(int frameTime = 0);
    CMatrixVideoEffect(const CMatrixVideoEffect &other);  // has nothing open

    QString file;
    int videoLength = 0;  // ms
    bool loops = true;
    PictureArea part;
    CAvVideoManager video;
    std::function<void()> onFinished;  // the video ended and doesn't loop; not copied

    /// For each cell the place of its fixture among the writers of the playing step, -1 for none. The step fills it,
    /// and whoever takes a fixture out of the step empties it; empty in every copy.
    std::vector<int> cellWriters;

    Rgbw ColorOf(QRgb pixel) const;  // with intensity and saturation
    QImage GetFrameImage();          // fitted to the matrix; null without a frame

    QString Name() const override;
    bool LacksFile() const override { return file.isEmpty(); }
    void ReadXml(CEffectsFile &xml) override;
    void WriteXml(CEffectsFile &xml) const override;

private:
    void Connect();
};
