/*
 * Records painted texts and filled shapes through a paint engine that draws nothing. Painter state
 * arrives in updateState and is kept there; the drawing calls that follow use it to turn their
 * coordinates into those of the device before they add to the lists of the recorder. Text is cut
 * into pieces by Qt and put together again here, which relies on the order of painting.
 */
#include "tests/common/support/paint_recorder.h"

#include <QFontMetricsF>
#include <QPainterPath>
#include <cmath>

class CPaintRecorder::Engine : public QPaintEngine {
public:
    // Claiming all features keeps QPainter from emulating any, so coordinates come untransformed
    // and the engine has to apply the transform itself.
    explicit Engine(CPaintRecorder &recorder) : QPaintEngine(AllFeatures), recorder(recorder) {}

    bool begin(QPaintDevice *) override { return true; }
    bool end() override { return true; }
    Type type() const override { return User; }
    void drawPixmap(const QRectF &, const QPixmap &, const QRectF &) override {}
    using QPaintEngine::drawPolygon;
    void drawPolygon(const QPointF *points, int count, PolygonDrawMode) override {
        AddShape(QPolygonF(QVector<QPointF>(points, points + count)).boundingRect());
    }
    void drawPath(const QPainterPath &path) override { AddShape(path.boundingRect()); }
    void drawImage(const QRectF &, const QImage &, const QRectF &, Qt::ImageConversionFlags) override {}

    void updateState(const QPaintEngineState &state) override {
        const DirtyFlags dirty = state.state();
        if (dirty & DirtyTransform) {
            transform = state.transform();
        }
        if (dirty & DirtyPen) {
            color = state.pen().color();
        }
        if (dirty & DirtyBrush) {
            fill = state.brush();
        }
        if (dirty & (DirtyClipRegion | DirtyClipPath)) {
            // Mapped at once, since a later change of the transform must not move a clip that is
            // already set. Only the bounding rectangle is kept, so a round clip counts as its
            // square.
            const QRectF next = state.transform().mapRect(
                dirty & DirtyClipRegion ? QRectF(state.clipRegion().boundingRect()) : state.clipPath().boundingRect());
            const bool narrows = state.clipOperation() == Qt::IntersectClip && clips;
            // Intersecting needs a clip that is in force; without one, the new area is taken
            // whole. From 0 to 100 and then 50 to 200 leaves 50 to 100.
            clip = narrows ? clip & next : next;
            clips = state.clipOperation() != Qt::NoClip;
        } else if (dirty & DirtyClipEnabled) {
            clips = state.isClipEnabled();
        }
    }

    void drawTextItem(const QPointF &place, const QTextItem &item) override {
        const QString text = item.text();
        if (text.trimmed().isEmpty() || color.alpha() == 0) {
            return;
        }
        const QFontMetricsF metrics(item.font(), paintDevice());
        QRectF room = systemClip().boundingRect();
        if (clips) {
            room &= clip;
        }
        // Letters may be as high as they are, but the layout knows better how long they are.
        const QRectF letters = metrics.tightBoundingRect(text).translated(place);
        // Height comes from the letters, width from the layout.
        const QRectF ink = transform.mapRect(QRectF(place.x(), letters.top(), item.width(), letters.height()));
        const QRectF line = transform.mapRect(
            QRectF(place.x(), place.y() - item.ascent(), item.width(), item.ascent() + item.descent()));
        // A line is painted in pieces, where its font changes and beside an underlined letter.
        auto &texts = recorder.texts;
        // Only the text painted last can go on. If it ends at 40, a piece that begins at 41 joins
        // it and one at 42 starts a new text. The bottoms may differ by less than 4, as fonts of
        // different size do. The room stays that of the first piece.
        if (!texts.empty() && std::abs(texts.back().line.right() - line.left()) < 1.5 &&
            std::abs(texts.back().line.bottom() - line.bottom()) < 4 && texts.back().color == color) {
            DrawnText &last = texts.back();
            last.text += text;
            last.ink |= ink;
            last.line |= line;
            return;
        }
        texts.push_back({text, ink, room, line, color});
    }

private:
    void AddShape(const QRectF &area) {
        // Outlines, gradients and patterns are left out. A circle is recorded as the rectangle
        // around it.
        if (fill.style() == Qt::SolidPattern) {
            recorder.shapes.push_back({transform.mapRect(area), fill.color()});
        }
    }

    CPaintRecorder &recorder;
    QTransform transform;
    QColor color = Qt::black;
    QBrush fill;
    QRectF clip;
    bool clips = false;
};

CPaintRecorder::CPaintRecorder(QSize size) : size(size), engine(std::make_unique<Engine>(*this)) {}

// Stands here because the unique_ptr can delete an Engine only where that class is complete.
CPaintRecorder::~CPaintRecorder() = default;

QPaintEngine *CPaintRecorder::paintEngine() const {
    return engine.get();
}

int CPaintRecorder::metric(PaintDeviceMetric metric) const {
    constexpr int kDotsPerInch = 96;
    switch (metric) {
        case PdmWidth:
            return size.width();
        case PdmHeight:
            return size.height();
        case PdmWidthMM:
            // An inch has 25.4 mm, written as 254 / 10 to stay with integers: 960 pixels give 254
            // mm.
            return size.width() * 254 / (10 * kDotsPerInch);
        case PdmHeightMM:
            return size.height() * 254 / (10 * kDotsPerInch);
        case PdmNumColors:
            return 1 << 24;
        case PdmDepth:
            return 32;
        case PdmDevicePixelRatio:
            return 1;
        case PdmDevicePixelRatioScaled:
            return int(devicePixelRatioFScale());
        default:
            return kDotsPerInch;
    }
}
