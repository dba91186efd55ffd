#pragma once

#include <QFont>
#include <QImage>
#include <QPainterPath>
#include <QStaticText>
#include <array>
#include <map>

/// Paints the cells of fixture symbols by the thousand: outlines and digits are made once and then stamped. It lives
/// for one paint event; all sizes are pixels of the painter.
class CCellPainter {
public:
    struct Line {
        QColor color;
        int width = 1;
    };

    explicit CCellPainter(QPainter &painter) : painter(painter) {}
    Q_DISABLE_COPY(CCellPainter)

    /// `cell` is a square. A transparent fill leaves what is there.
    void PaintCell(int shape, const QRect &cell, const QColor &fill, const Line &line);
    /// In a size that suits the cell.
    void PaintNumber(int shape, const QRect &cell, int number, const QColor &color);

    QPainter &painter;

private:
    struct Stamp {
        QPainterPath path;
        QImage outline;
    };
    struct Digits {
        QFont font;
        std::array<QStaticText, 10> texts;
    };

    const Stamp &GetStamp(int shape, int edge, const Line &line);
    const Digits &GetDigits(int pixelSize);

    std::map<std::tuple<int, int, QRgb, int>, Stamp> stamps;
    std::map<int, Digits> digits;
};
