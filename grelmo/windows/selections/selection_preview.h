#pragma once

#include <QPixmap>

class CMatrixScene;
class CMatrixSelection;

/// What stands for the scene on buttons; may be null.
QPixmap ScenePicture(const CMatrixScene &scene);

/// All matrices, small and black, with the picture on each area of the selection. Without one the areas are white.
void PaintSelectionPreview(QPainter &painter, const QRect &room, const CMatrixSelection &selection,
                           const QPixmap &picture = {});

/// Its button, with that preview. The rectangle includes the gap to the next button.
void PaintSelectionButton(QPainter &painter, const QRect &rect, const CMatrixSelection &selection,
                          const QPixmap &picture);
