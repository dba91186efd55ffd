/*
 * Draws the text once into a picture of its own and then moves that picture across the effect's
 * image. PrepareText has to run after a change of text, font, colours, mode or size; it renders
 * one line, or words one below the other, and takes the period from the result. Play and Step move
 * the position, which ShowScrolled turns into a corner for ShowText. Small fonts are drawn as
 * pixel fonts, larger ones by QPainter.
 */
#include "grelmo/effects/pictures/text_effect.h"

#include <QtGui/QFontMetrics>

#include "common/effects/pixel_font.h"
#include "grelmo/effects/effect_colors.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

constexpr int kDefaultPoints = 12;
constexpr int kMostPoints = 100;
constexpr int kHeaviestWeight = 99;
constexpr int kLargestOffset = 100;
constexpr char kDefaultFamily[] = "Arial";

bool IsPixelFont(const QFont &font) {
    return font.pointSize() <= kLargestPixelFont;
}

QImage FilledImage(const QSize &size, const QColor &color) {
    // The limit keeps a long text from asking for a huge picture; what lies beyond it is cut off.
    QImage image(size.boundedTo({kLongestSide, kLongestSide}), kImageFormat);
    image.fill(PixelOf(color));
    return image;
}

}  // namespace

CTextEffect::CTextEffect() : C2DEffect(EffectType::Text), font(QLatin1String(kDefaultFamily), kDefaultPoints) {}

/// Its words, as large as they fit, however small the effect's own letters are.
EffectIcon CTextEffect::Icon() const {
    constexpr int kSide = 100, kLargest = 40, kSmallest = 10;
    const QRect square(0, 0, kSide, kSide);
    const int wrapped = Qt::AlignCenter | Qt::TextWordWrap;
    QImage picture = FilledImage(square.size(), backColor);
    QPainter painter(&picture);
    QFont letters(font.family());
    // Tries 40, 38 and so on down to 10 pixels and keeps the first size at which the wrapped words
    // fit. If none does, the painter is left with the smallest, and the words run over the edge.
    for (int pixels = kLargest; pixels >= kSmallest; pixels -= 2) {
        letters.setPixelSize(pixels);
        painter.setFont(letters);
        if (square.contains(painter.boundingRect(square, wrapped, text))) {
            break;
        }
    }
    painter.setPen(QColor(PixelOf(textColor)));
    painter.drawText(square, wrapped, text);
    return EffectIcon(picture);
}

void CTextEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    PrepareText(true);
}

QSize CTextEffect::MeasureText(const QString &line) const {
    if (IsPixelFont(font)) {
        return {GetPixelTextWidth(line, font.pointSize()), std::max(font.pointSize(), kSmallestPixelFont)};
    }
    return QFontMetrics(font).boundingRect(QRect(), Qt::AlignLeft | Qt::AlignVCenter, line).size();
}

QImage CTextEffect::RenderText(const QString &line, int leastHeight, Qt::Alignment alignment) const {
    // At least as wide as the area, so that RenderWords can centre a word in it: a word of 30
    // pixels in an area of 50 gives a picture of 50.
    QImage picture = FilledImage(MeasureText(line).expandedTo({width, leastHeight}), backColor);
    if (IsPixelFont(font)) {
        DrawPixelText(picture, line, font.pointSize(), PixelOf(textColor));
    } else if (!picture.isNull()) {
        QPainter painter(&picture);
        painter.setFont(font);
        painter.setPen(QColor(PixelOf(textColor)));
        painter.drawText(picture.rect(), int(alignment | Qt::AlignVCenter), line);
    }
    return picture;
}

QImage CTextEffect::RenderWords() const {
    QStringList words = text.split(QLatin1Char(' '));
    if (mode == TextMode::Down) {
        // When the words move down, the lower end of the picture comes into view first, so the
        // first word has to be at the bottom.
        std::reverse(words.begin(), words.end());
    }
    // The letters of the pixel fonts fill their whole height.
    const int gap = IsPixelFont(font) ? 1 : 0;
    std::vector<QImage> lines;
    // Makes up for the gap that the loop adds before the first line: three lines of 8 with a gap
    // of 1 give -1 + 3 * 9 = 26.
    int total = -gap;
    for (int i = 0; i < words.size() && total < kLongestSide; ++i) {
        total += gap + lines.emplace_back(RenderText(words[i], 1, Qt::AlignHCenter)).height();
    }
    QImage picture = FilledImage({width, total}, backColor);
    QPainter painter(&picture);
    int top = 0;
    for (const QImage &line : lines) {
        painter.drawImage(0, top, line);
        top += line.height() + gap;
    }
    return picture;
}

void CTextEffect::PrepareText(bool force) {
    if (image.isNull()) {
        return;
    }
    textImage = IsVertical() ? RenderWords() : RenderText(text, height, Qt::AlignLeft);
    // The way from just outside one edge until the text has left at the other: a text of 50 pixels
    // in an area of 20 takes 70 positions.
    period = IsVertical() ? textImage.height() + height : textImage.width() + width;
    Restart(force);
    if (IsScrolling()) {
        ShowScrolled();
    } else {
        // Measures the text again, because textImage is never narrower than the area unless it was
        // cut. A text of 30 in an area of 50 starts at 10; one that is too long starts at the left
        // edge, so that its beginning can be read.
        ShowText({std::max(width - MeasureText(text).width(), 0) / 2, offset});
    }
}

void CTextEffect::ShowText(const QPoint &corner) {
    // Play and Step can come here although PrepareText turned back for want of an image.
    if (image.isNull()) {
        return;
    }
    // The text picture may cover only a part, and the rest would still show the position before.
    image.fill(PixelOf(backColor));
    QPainter(&image).drawImage(corner, textImage);
}

void CTextEffect::ShowScrolled() {
    // Right and Down run the same way backwards. With an area of 20 and a text of 50, Left starts
    // at x = 20, just outside, and ends at -49 with one column left; Right starts at -49 and ends
    // at 20.
    const int moved = mode == TextMode::Left || mode == TextMode::Up ? position : period - 1 - position;
    ShowText(IsVertical() ? QPoint(offset, height - moved) : QPoint(width - moved, offset));
}

void CTextEffect::Play(int elapsedMs) {
    if (IsScrolling() && Advance(1, elapsedMs)) {
        CatchUp();
        ShowScrolled();
    }
}

void CTextEffect::Step() {
    if (IsScrolling()) {
        StepForward();
        ShowScrolled();
    }
}

void CTextEffect::Load(CProjectXml &file) {
    C2DEffect::Load(file);
    file.ReadString("VNEText", text);
    QString family = QLatin1String(kDefaultFamily);
    int points = kDefaultPoints;
    // With -1 QFont chooses its normal weight, which serves projects that store none.
    int weight = -1;
    bool italic = false;
    file.ReadString("VNEFontFamily", family);
    file.ReadClamped("VNEFontPointSize", points, kSmallestPixelFont, kMostPoints);
    file.ReadClamped("VNEFontWeight", weight, -1, kHeaviestWeight);
    file.ReadBool("VNEFontItalic", italic);
    font = QFont(family, points, weight, italic);
    file.ReadClamped("VNEOffset", offset, -kLargestOffset, kLargestOffset);
    file.ReadClamped("VNDirection", mode, INT_MIN, INT_MAX);
    file.ReadColor("VNETextClr", textColor);
    file.ReadColor("VNEBackClr", backColor);
    // Opens the font's file now and not in the tick that starts the scene.
    MeasureText(text);
}

void CTextEffect::Save(CProjectXml &file) const {
    C2DEffect::Save(file);
    file.WriteString("VNEText", text);
    file.WriteString("VNEFontFamily", font.family());
    file.WriteInt("VNEFontPointSize", font.pointSize());
    file.WriteInt("VNEFontWeight", font.weight());
    file.WriteBool("VNEFontItalic", font.italic());
    file.WriteInt("VNEOffset", offset);
    file.WriteInt("VNDirection", int(mode));
    file.WriteColor("VNETextClr", textColor);
    file.WriteColor("VNEBackClr", backColor);
}
