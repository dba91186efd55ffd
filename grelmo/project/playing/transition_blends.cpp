/*
 * Draws one frame of a transition between two pictures. DrawBlend calls the family's function,
 * which tells its kinds apart by a table or by the number itself and paints `from` and `to` in
 * layers. Opacity is a state that the helpers share: Draw sets it, while Reveal and Stretch use
 * what was set last. Discs are cut in the frame's scratch image, which the next CutDiscs
 * overwrites, so a result has to be drawn before that.
 */
#include "grelmo/project/playing/transition_blends.h"

#include <algorithm>

#include "grelmo/project/output/frames.h"

namespace {

// --- What the families share

void Draw(const BlendFrame &frame, const QImage &image, float opacity = 1) {
    frame.painter.setOpacity(opacity);
    frame.painter.drawImage(0, 0, image);
}

/// Shows a part of an image where it lies.
void Reveal(const BlendFrame &frame, const QImage &image, const QRect &rect) {
    // To QPainter an empty source is the whole image.
    const QRect inside = rect.isEmpty() ? QRect() : rect & image.rect();
    if (!inside.isEmpty()) {
        frame.painter.drawImage(inside.topLeft(), image, inside);
    }
}

void Stretch(const BlendFrame &frame, const QRect &rect) {
    if (!rect.isEmpty()) {
        frame.painter.drawImage(rect, frame.to);
    }
}

QRect Transposed(const QRect &rect, bool transpose) {
    return transpose ? QRect(rect.y(), rect.x(), rect.height(), rect.width()) : rect;
}

int Part(float share, int length) {
    return int(share * float(length));
}

/// Pictures that are too small for the number get cells of one pixel.
int CellSide(int length, int number) {
    // The division leaves a rest: 100 in 8 makes cells of 12 and 4 pixels over, so callers have to
    // go on past the number to reach the edge.
    return std::max(1, length / number);
}

/// How far the first and the second half of the transition have come.
float FirstHalf(const BlendFrame &frame) {
    return std::min(1.f, 2 * frame.progress);
}

float SecondHalf(const BlendFrame &frame) {
    return std::max(0.f, 2 * frame.progress - 1);
}

/// Two parts with each multiplication.
QRgb ScalePixel(QRgb pixel, int alpha) {
    constexpr uint kEveryOther = 0x00ff00ff;
    // 255 becomes 256, so that full alpha leaves the pixel as it is after the shift by 8. A part
    // times 256 still fits in 16 bits and can't spill into its neighbour.
    const uint factor = uint(alpha + alpha / 128);  // 0 to 256
    return ((pixel & kEveryOther) * factor >> 8 & kEveryOther) | ((pixel >> 8 & kEveryOther) * factor & ~kEveryOther);
}

/// Discs of one diameter on a grid.
struct Discs {
    QPoint first;  // its top left corner
    int diameter;
    int step = 1, columns = 1, rows = 1;
};

Discs DiscGrid(const BlendFrame &frame) {
    const int step = CellSide(std::max(frame.to.width(), frame.to.height()), frame.number);
    // One column and row more than fit whole, for the rest at the edge: 100 x 50 with a step of 12
    // gets 9 x 5 discs. The caller sets the diameter.
    return {{}, 0, step, frame.to.width() / step + 1, frame.to.height() / step + 1};
}

/// The source within the discs, transparent around them. Within a shape, its black is transparent too.
const QImage &CutDiscs(const BlendFrame &frame, const Discs &discs, const QImage &source) {
    QImage &cut = frame.scratch;
    FitImage(cut, source.size());
    cut.fill(0);
    if (discs.diameter <= 0) {
        return cut;
    }
    QPainter painter(&cut);
    // The outline adds a pixel, so a diameter of 2 * radius covers the middle and a radius on
    // either side. White has all bits set, so the & below keeps the source's pixels unchanged.
    painter.setPen(Qt::white);
    painter.setBrush(Qt::white);
    for (int column = 0; column < discs.columns; ++column) {
        for (int row = 0; row < discs.rows; ++row) {
            painter.drawEllipse(QRect(discs.first + QPoint(column, row) * discs.step, QSize(1, 1) * discs.diameter));
        }
    }
    painter.end();

    auto *pixels = reinterpret_cast<QRgb *>(cut.bits());
    const auto *from = reinterpret_cast<const QRgb *>(source.constBits());
    // Both images are read as one run of pixels, so the source needs the same size and four bytes
    // for each pixel.
    const qsizetype count = qsizetype(cut.width()) * cut.height();
    // A null mask has another size and ends up here, as does one that doesn't fit the pictures.
    if (frame.shapeMask.size() != cut.size()) {
        std::transform(pixels, pixels + count, from, pixels, std::bit_and<>());
        return cut;
    }
    const auto *shape = reinterpret_cast<const QRgb *>(frame.shapeMask.constBits());
    for (qsizetype i = 0; i < count; ++i) {
        const QRgb pixel = ScalePixel(pixels[i] & from[i], qAlpha(shape[i]));
        pixels[i] = (pixel & RGB_MASK) == 0 ? 0 : pixel;
    }
    return cut;
}

/// For the kinds in which `from` shrinks on top of `to`.
void DrawNewBehind(const BlendFrame &frame) {
    Draw(frame, frame.from);
    Draw(frame, frame.to);
}

// --- Fade

void CrossFade(const BlendFrame &frame) {
    Draw(frame, frame.from);
    Draw(frame, frame.to, frame.progress);
}

void FadeThroughBlack(const BlendFrame &frame) {
    if (frame.progress <= 0.5f) {
        Draw(frame, frame.from);
        // At 0.25 black lies over `from` at half strength and at 0.5 it is closed, so the second
        // half can do without `from`.
        frame.painter.setOpacity(FirstHalf(frame));
    }
    frame.painter.fillRect(frame.from.rect(), Qt::black);
    if (frame.progress > 0.5f) {
        Draw(frame, frame.to, SecondHalf(frame));
    }
}

void FadeChecks(const BlendFrame &frame) {
    const int side = CellSide(frame.to.width(), frame.number);
    Draw(frame, frame.from);
    for (int half = 0; half < (frame.progress > 0.5f ? 2 : 1); ++half) {
        frame.painter.setOpacity(half == 0 ? FirstHalf(frame) : SecondHalf(frame));
        for (int row = 0; row * side < frame.to.height(); ++row) {
            // The first half takes the cells whose row and column add up to an even number, the
            // second half the others. At 0.75 the first ones are drawn at full opacity and the
            // others at 0.5.
            for (int x = (row + half) % 2 * side; x < frame.to.width(); x += 2 * side) {
                Reveal(frame, frame.to, {x, row * side, side, side});
            }
        }
    }
}

void FadeDiscs(const BlendFrame &frame) {
    Discs discs = DiscGrid(frame);
    // A step of 1 gives 0: such pictures get no discs and show `from` alone until the second half.
    discs.diameter = discs.step / 2 * 2;
    Draw(frame, frame.from);
    Draw(frame, CutDiscs(frame, discs, frame.to), FirstHalf(frame));
    if (frame.progress > 0.5f) {
        Draw(frame, frame.to, SecondHalf(frame));
    }
}

void BlendFade(const BlendFrame &frame) {
    constexpr void (*kKinds[])(const BlendFrame &) = {CrossFade, FadeThroughBlack, FadeChecks, FadeDiscs};
    kKinds[frame.kind](frame);
}

// --- Move, scale, rotate

void BlendMove(const BlendFrame &frame) {
    constexpr QPoint kComesFrom[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
    const QPoint side = kComesFrom[frame.kind];
    const float rest = 1 - frame.progress;
    Draw(frame, frame.from);
    // Kind 0 at 0.25 in a width of 100 begins at 75, so it comes in from the right.
    frame.painter.drawImage(side.x() * Part(rest, frame.to.width()), side.y() * Part(rest, frame.to.height()),
                            frame.to);
}

/// Where a picture that grows lies along one axis.
enum class Grows { Not, FromStart, FromMiddle, FromEnd };

std::pair<int, int> StartAndLength(Grows grows, float share, int length) {
    const int part = Part(share, length), rest = Part(1 - share, length);
    switch (grows) {
        case Grows::FromStart:
            return {0, part};
        case Grows::FromMiddle:
            return {length / 2 - part / 2, part};
        case Grows::FromEnd:
            // The length is taken from the rest so that the picture reaches the end in spite of
            // rounding: 5 at a share of 0.5 gives start 2 and length 3, where `part` would be 2
            // and leave a gap.
            return {rest, length - rest};
        default:
            return {0, length};
    }
}

void BlendScale(const BlendFrame &frame) {
    constexpr int kShrinks = 1;
    constexpr std::pair<Grows, Grows> kKinds[] = {
        {Grows::FromMiddle, Grows::FromMiddle}, {Grows::FromMiddle, Grows::FromMiddle},
        {Grows::FromMiddle, Grows::Not},        {Grows::Not, Grows::FromMiddle},
        {Grows::FromEnd, Grows::Not},           {Grows::FromStart, Grows::Not},
        {Grows::Not, Grows::FromStart},         {Grows::Not, Grows::FromEnd}};
    const float share = frame.kind == kShrinks ? 1 - frame.progress : frame.progress;
    const auto [x, width] = StartAndLength(kKinds[frame.kind].first, share, frame.to.width());
    const auto [y, height] = StartAndLength(kKinds[frame.kind].second, share, frame.to.height());
    if (frame.kind == kShrinks) {
        DrawNewBehind(frame);
        // `from` isn't scaled but cut: what is left of it stays in its place.
        Reveal(frame, frame.from, {x, y, width, height});
    } else {
        Draw(frame, frame.from);
        Stretch(frame, {x, y, width, height});
    }
}

void BlendRotate(const BlendFrame &frame) {
    const bool aroundMiddle = frame.kind < 2, clockwise = frame.kind % 2 == 0;
    const int width = frame.to.width(), height = frame.to.height();
    Draw(frame, frame.from);
    if (aroundMiddle) {
        // Moved before it is turned, so the turn goes around the middle and Stretch can centre its
        // rectangle on 0. The painter stays moved and turned afterwards, which would also hit
        // whatever is drawn later.
        frame.painter.translate(QPoint(width / 2, height / 2));
    }
    frame.painter.rotate(frame.progress * (clockwise ? 360 : -360));
    if (aroundMiddle) {
        const QSize size(Part(frame.progress, width), Part(frame.progress, height));
        Stretch(frame, {QPoint(size.width() / -2, size.height() / -2), size});
    } else {
        // Here the turn goes around the top left corner, while the picture slides in from above
        // and left of it.
        frame.painter.drawImage(Part(frame.progress - 1, width), Part(frame.progress - 1, height), frame.to);
    }
}

// --- Lines: the odd kinds are the even ones with x and y exchanged

void RevealBands(const BlendFrame &frame, QSize size, bool transpose) {
    const int band = CellSide(size.height(), 2 * frame.number);
    const int hidden = Part(1 - frame.progress, size.width());
    // What is left behind the bands makes two more, of which the last takes all.
    const int last = 2 * frame.number + 1;
    for (int i = 0; i <= last && i * band < size.height(); ++i) {
        // The picture itself doesn't move: at 0.25 in a width of 100, even bands show columns 0 to
        // 24 and odd ones 75 to 99. The last band may reach past the picture, where Reveal cuts
        // it.
        const QRect rect(i % 2 == 0 ? -hidden : hidden, i * band, size.width(), i == last ? size.height() : band);
        Reveal(frame, frame.to, Transposed(rect, transpose));
    }
}

void RevealChecks(const BlendFrame &frame, QSize size, bool transpose) {
    const int side = CellSide(size.width(), frame.number);
    const int shown = Part(2 * frame.progress, side);
    for (int row = 0; row * side < size.height(); ++row) {
        // A check grows to two sides and so covers its neighbour too. Odd rows begin one side
        // before the picture to fill their first cell: with a side of 10 at 0.75, a check 15 wide
        // from -10 shows 5 columns.
        for (int x = row % 2 * -side; x < size.width(); x += 2 * side) {
            Reveal(frame, frame.to, Transposed({x, row * side, shown, side}, transpose));
        }
    }
}

void BlendLines(const BlendFrame &frame) {
    const bool transpose = frame.kind % 2 == 1;
    // Bands and checks are worked out in the exchanged size, and Transposed turns their rectangles
    // back.
    const QSize size = transpose ? frame.to.size().transposed() : frame.to.size();
    Draw(frame, frame.from);
    (frame.kind < 2 ? RevealBands : RevealChecks)(frame, size, transpose);
}

// --- Circles

void BlendCircles(const BlendFrame &frame) {
    const bool onGrid = frame.kind >= 2, shrinks = frame.kind % 2 == 1;
    const int width = frame.to.width(), height = frame.to.height();
    Discs discs = onGrid ? DiscGrid(frame) : Discs{};
    const QPoint middle = onGrid ? QPoint(discs.step / 2, discs.step / 2) : QPoint((width - 1) / 2, (height - 1) / 2);
    // The radius goes up to the whole step or longer side, though the corners are only about 0.71
    // of that away, so the picture is covered before the end.
    const int radius =
        Part(shrinks ? 1 - frame.progress : frame.progress, onGrid ? discs.step : std::max(width, height));
    discs.first = middle - QPoint(radius, radius);
    discs.diameter = 2 * radius;
    if (shrinks) {
        DrawNewBehind(frame);
    } else {
        Draw(frame, frame.from);
    }
    Draw(frame, CutDiscs(frame, discs, shrinks ? frame.from : frame.to));
}

}  // namespace

void DrawBlend(TransitionFamily family, const BlendFrame &frame) {
    constexpr void (*kFamilies[])(const BlendFrame &) = {BlendFade,   BlendMove,  BlendScale,
                                                         BlendRotate, BlendLines, BlendCircles};
    // The families index their tables by kind without a test of their own, so KindCount has to
    // match the tables' lengths.
    if (frame.kind >= 0 && frame.kind < KindCount(family)) {
        kFamilies[int(family)](frame);
    } else {
        DrawNewBehind(frame);
    }
}
