#pragma once

#include <QtGui/QFont>

#include "tarvik/effects/kinds/matrix_color_effect.h"

/// A text on a matrix, still or scrolling.
class CMatrixTextEffect : public CMatrixColorEffect {
public:
    explicit CMatrixTextEffect(int frameTime = 0);
    CMatrixTextEffect(const CMatrixTextEffect &other);  // never blends its frames

    QString text;
    QFont font{QStringLiteral("Arial"), 8};
    int horizontalOffset = 0, verticalOffset = 0;
    int direction = 0;  // 0 still, 1 and 2 sideways, 3 and 4 up and down
    Rgbw textColor{255, 255, 255, 0};
    Rgbw backColor;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
