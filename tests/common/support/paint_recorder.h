#pragma once

#include <QColor>
#include <QPaintDevice>
#include <QPaintEngine>
#include <QRectF>
#include <vector>

/// A text as it was painted, in pixels of the widget.
struct DrawnText {
    QString text;
    QRectF ink;   // where its letters are
    QRectF room;  // beyond this nothing of them is seen
    QRectF line;  // with the height of the font
    QColor color;
};

/// A shape that was filled with one colour.
struct DrawnShape {
    QRectF area;
    QColor color;
};

/// Takes what a widget paints and keeps its texts and shapes. So a test sees every text that a user sees, whoever draws
/// it, and how much of it.
class CPaintRecorder : public QPaintDevice {
public:
    explicit CPaintRecorder(QSize size);
    ~CPaintRecorder() override;

    QPaintEngine *paintEngine() const override;

    std::vector<DrawnText> texts;
    std::vector<DrawnShape> shapes;

protected:
    int metric(PaintDeviceMetric metric) const override;

private:
    class Engine;
    const QSize size;
    const std::unique_ptr<Engine> engine;
};
