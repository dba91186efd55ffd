#pragma once

#include "common/effects/picture_area.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"

/// A picture, an animated picture or a recorded sequence of pictures on a matrix.
class CMatrixMediaEffect : public CMatrixColorEffect {
public:
    enum Kind { Picture = 0, Animation = 1, Sequence = 2 };

    /// So long a sequence can be: ten minutes with 25 pictures in a second.
    static constexpr int kMostPictures = 15000;

    explicit CMatrixMediaEffect(int frameTime = 0);

    int kind = Picture;
    QString file;
    PictureArea part;
    QVector<QImage> pictures;  // of a sequence

    /// Starts a new sequence of pictures of this size, kept at no more than 100 pixels a side.
    void SetImageSize(int width, int height);
    void AddFrame(const QImage &picture);
    QImage GetMatrixImage(const QImage &source) const;  // fitted to the matrix

    QString Name() const override;
    bool LacksFile() const override { return file.isEmpty() && pictures.isEmpty(); }
    void ReadXml(CEffectsFile &xml) override;
    void WriteXml(CEffectsFile &xml) const override;

private:
    QSize frameSize{100, 100};
};
