/*
 * Answers a time line's questions about its look, by role for colours and pictures, and paints its
 * blocks itself through const overrides of TimeLineLook.
 */
#pragma once

#include "common/windows/timeline/time_line_look.h"

/// Time lines in the mapper's colours and pictures.
class CTimeLineSkin : public TimeLineLook {
public:
    CTimeLineSkin();

    QColor Color(LineCol role) const override;
    QPixmap Picture(LinePic role) const override;
    QString ToolBarSheet() const override;
    void PaintBlock(QPainter &painter, const CTimeLine &line, const CTimeBlock &block, const QRect &rect,
                    bool isSelected) const override;
};
