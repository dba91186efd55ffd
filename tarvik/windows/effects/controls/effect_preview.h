#pragma once

#include <QImage>
#include <QWidget>

#include "tarvik/model/forward.h"

class CTrichroEffectManager;

/// Shows the colours that an edited effect has now: a square for each cell of its matrix, or for each of its fixtures
/// in a row. Its owner calls update() as the frames move on.
class CEffectPreview : public QWidget {
    Q_OBJECT

public:
    /// Both have to outlive it.
    CEffectPreview(const CEffectRuntime &runtime, const CTrichroEffectManager &player, QWidget *parent = nullptr);

    /// Where the cells are drawn. They are square as long as each can have a pixel.
    QRect Area() const;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QSize Cells() const;
    void DrawCells();

    const CEffectRuntime &runtime;
    const CTrichroEffectManager &player;
    QImage canvas;  // a pixel for each cell
};
