/*
 * Renders text into a picture of cells and cuts the frames of an animation out of it. GenerateText
 * picks the kind of movement and passes DrawFrames a function that maps frame and cell to a place
 * in a picture. These functions may ask for places outside, as CTextPicture answers them with the
 * background colour, and that is how text slides in and out. Words that scroll vertically get a
 * picture each.
 */
#include <QtGui/QFontMetrics>
#include <QtGui/QImage>
#include <QtGui/QPainter>
#include <algorithm>

#include "common/effects/pixel_font.h"
#include "tarvik/effects/frames/matrix_generator.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"

namespace {

constexpr int kMaxSide = CColorFrames::kMaxFrames;  // pixels; more than the frames could scroll through
constexpr int kMaxPointSize = 1000;

// Drops the white component, which a QRgb cannot hold; TakeColors puts it back.
QRgb ToPixel(const Rgbw &color) {
    return qRgb(color.red, color.green, color.blue);
}

int GetDifference(QRgb a, QRgb b) {
    return std::abs(qRed(a) - qRed(b)) + std::abs(qGreen(a) - qGreen(b)) + std::abs(qBlue(a) - qBlue(b));
}

/// A text as cells.
class CTextPicture {
public:
    /// At least as large as `least`.
    CTextPicture(const CMatrixTextEffect &effect, const QString &text, const QSize &least) : back(effect.backColor) {
        QFont font = effect.font;
        // A font sized in pixels reports -1 here and so counts as small.
        const int size = std::min(qRound(font.pointSizeF()), kMaxPointSize);
        const bool isSmall = size <= kLargestPixelFont;
        if (!isSmall) {
            font.setPointSize(size);
        }
        // The 10 by 10 rectangle does not limit the text: Qt returns the space that it needs, even
        // if that is larger.
        const QSize needed =
            isSmall
                ? QSize(GetPixelTextWidth(text, size), std::max(size, kSmallestPixelFont))
                : QFontMetrics(font).boundingRect(QRect(0, 0, 10, 10), Qt::AlignLeft | Qt::AlignVCenter, text).size();
        // The upper limit is applied last, so it wins over `least`.
        const QSize extent = needed.expandedTo(least).boundedTo({kMaxSide, kMaxSide});
        width = extent.width();
        height = extent.height();

        // Coarse colours on purpose: soft edges of letters stay quiet on a few large pixels. As many bits for each
        // component, else white edges would be greenish.
        QImage image(extent, QImage::Format_RGB555);
        image.fill(QColor(ToPixel(effect.backColor)));
        const QColor ink(ToPixel(effect.textColor));
        if (isSmall) {
            DrawPixelText(image, text, size, ink);
        } else {
            QPainter painter(&image);
            painter.setFont(font);
            painter.setPen(ink);
            painter.drawText(image.rect(), Qt::AlignLeft | Qt::AlignVCenter, text);
        }
        // Needs width and height, so it comes after both are set.
        TakeColors(image, effect);
    }

    int Width() const { return width; }
    int Height() const { return height; }
    const Rgbw &At(int x, int y) const {
        return x < 0 || y < 0 || x >= width || y >= height ? back : colors[size_t(y) * size_t(width) + size_t(x)];
    }

private:
    void TakeColors(const QImage &image, const CMatrixTextEffect &effect) {
        const QRgb text = ToPixel(effect.textColor), ground = ToPixel(effect.backColor);
        colors.reserve(size_t(width) * size_t(height));
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const QRgb pixel = image.pixel(x, y);
                // The image has no white, so each pixel takes it from the colour it is closer to.
                // Between white text and a black ground, a grey of 132 differs by 369 and 396 and
                // counts as text; a tie goes to the ground.
                const bool isText = GetDifference(pixel, text) < GetDifference(pixel, ground);
                colors.push_back({quint8(qRed(pixel)), quint8(qGreen(pixel)), quint8(qBlue(pixel)),
                                  isText ? effect.textColor.white : effect.backColor.white});
            }
        }
    }

    Rgbw back;
    int width = 0, height = 0;
    std::vector<Rgbw> colors;
};

/// getColor(frame, x, y)
template <class GetColor>
void DrawFrames(CColorFrames &frames, qint64 count, const QSize &cells, bool reversed, GetColor getColor) {
    if (!frames.Allocate(count, cells.width() * cells.height(), false)) {
        return;
    }
    // Goes by the frames really there, not by `count`. When reversed, k still runs forward and
    // only the place where the frame is stored changes.
    for (int k = 0; k < frames.Count(); ++k) {
        Rgbw *color = frames[reversed ? frames.Count() - 1 - k : k];
        for (int y = 0; y < cells.height(); ++y) {
            for (int x = 0; x < cells.width(); ++x) {
                *color++ = getColor(k, x, y);
            }
        }
    }
}

/// Word below word.
void ScrollWords(const CMatrixTextEffect &effect, const QSize &cells, bool reversed, CColorFrames &frames) {
    std::vector<CTextPicture> words;
    int lineHeight = 1;
    // Two spaces in a row yield an empty word, which leaves a blank line.
    for (const QString &word : effect.text.split(QLatin1Char(' '))) {
        if (words.size() * size_t(lineHeight) > size_t(CColorFrames::kMaxFrames)) {
            break;  // too long anyway
        }
        words.emplace_back(effect, word, QSize(cells.width(), 1));
        // All words share the height of the tallest; it starts at 1 because it is a divisor below.
        lineHeight = std::max(lineHeight, words.back().Height());
    }
    if (reversed) {
        // Reversed frames would show the last word first, so the order of the words is turned
        // round as well.
        std::reverse(words.begin(), words.end());
    }
    const qint64 count = qint64(words.size()) * lineHeight + cells.height();
    DrawFrames(frames, count, cells, reversed, [&](int k, int x, int y) {
        // Frame 0 is all background and the words move up a row a frame. With 16 rows and two
        // words of height 8 there are 32 frames; in frame 16 the first word is at the top, in
        // frame 31 only the last row of the second one is left.
        const int line = k + y - cells.height();
        const size_t word = size_t(std::max(line, 0) / lineHeight);
        return line < 0 || word >= words.size() ? effect.backColor
                                                : words[word].At(x - effect.horizontalOffset, line % lineHeight);
    });
}

}  // namespace

int CMatrixGenerator::GenerateText(const CMatrixTextEffect &effect, const QSize &cells) {
    if (cells.isEmpty()) {
        return 0;
    }
    const int direction = effect.direction;
    if (direction == 3 || direction == 4) {
        ScrollWords(effect, cells, direction == 4, frames);
        return frames.Count();
    }
    const CTextPicture text(effect, effect.text, cells);
    const int top = effect.verticalOffset;
    if (direction == 1 || direction == 2) {
        // Starts with the picture just beyond the right side. A text 30 wide on 10 columns takes
        // 40 frames: frame 10 shows its columns 0 to 9, frame 39 its last one at the left.
        DrawFrames(frames, text.Width() + cells.width(), cells, direction == 2,
                   [&](int k, int x, int y) { return text.At(x + k - cells.width(), y + top); });
    } else {
        DrawFrames(frames, 1, cells, false,
                   [&](int, int x, int y) { return text.At(x - effect.horizontalOffset, y + top); });
    }
    return frames.Count();
}

// Finds the rows that a capital H really fills and returns the row to start from so that these are
// centred in `rows`. For a picture 20 high with the letter in rows 4 to 15 and 10 rows to show,
// that is (4 + 16 - 10) / 2 = 5. A picture that fits gives 0.
int CMatrixGenerator::OffsetOfCapitals(const CMatrixTextEffect &effect, int rows) {
    const CTextPicture letter(effect, QStringLiteral("H"), {1, 1});
    const auto isBlank = [&letter](int y) {
        for (int x = 0; x < letter.Width(); ++x) {
            // Place (-1, -1) lies outside the picture and so yields the plain background colour.
            if (!(letter.At(x, y) == letter.At(-1, -1))) {
                return false;
            }
        }
        return true;
    };
    int top = 0, bottom = letter.Height();
    while (top < bottom && isBlank(top)) {
        ++top;
    }
    while (top < bottom && isBlank(bottom - 1)) {
        --bottom;
    }
    return letter.Height() > rows ? std::max((top + bottom - rows) / 2, 0) : 0;
}
