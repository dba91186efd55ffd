/*
 * Runs the matrix generator with fixed settings and writes what it makes as PNG files into a
 * folder. For each pattern, and once for the texts, a list of titled rows is generated and then
 * drawn as a strip of frames. The pixel fonts get a sheet of their own, drawn letter by letter
 * without the generator. The exit code is 0 only when the folder and every picture could be
 * written.
 */
#include <QtCore/QDir>
#include <QtGui/QGuiApplication>
#include <QtGui/QPainter>
#include <cstdio>

#include "common/effects/pixel_font.h"
#include "tarvik/effects/frames/matrix_generator.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"

// Draws a sheet for each pattern of the matrix animations: a row of frames for each way to set it.

namespace {

constexpr QSize kMatrix(24, 16);  // cells
constexpr int kCell = 5;          // pixels
constexpr int kGap = 6;
constexpr int kFramesInRow = 16;
constexpr int kTitleHeight = 20;

struct Row {
    QString title;
    CColorFrames frames;
};

// `colors` is walked row by row from the top left and must hold a colour for each of the 24 * 16 =
// 384 cells. Filling 4 of 5 pixels leaves a grid of the background between them. The white part of
// a colour isn't drawn.
void DrawFrame(QPainter &painter, const QPoint &corner, const Rgbw *colors) {
    for (int y = 0; y < kMatrix.height(); ++y) {
        for (int x = 0; x < kMatrix.width(); ++x, ++colors) {
            painter.fillRect(corner.x() + x * kCell, corner.y() + y * kCell, kCell - 1, kCell - 1,
                             QColor(colors->red, colors->green, colors->blue));
        }
    }
}

bool SaveSheet(const QString &path, const std::vector<Row> &rows) {
    // A frame takes 24 * 5 + 6 = 126 by 86 pixels with its gap, so a sheet is 16 * 126 = 2016 wide
    // and each row 106 high.
    const QSize frame = kMatrix * kCell + QSize(kGap, kGap);
    const int rowHeight = frame.height() + kTitleHeight;
    QImage sheet(frame.width() * kFramesInRow, rowHeight * int(rows.size()), QImage::Format_RGB32);
    sheet.fill(QColor(70, 70, 70));
    QPainter painter(&sheet);
    painter.setPen(Qt::white);
    int top = 0;
    for (const Row &row : rows) {
        const int count = row.frames.Count();
        painter.drawText(2, top + kTitleHeight - 4, QStringLiteral("%1: %2 frames").arg(row.title).arg(count));
        // Neighbours from the beginning, then the rest of the way in leaps.
        const int shown = std::min(count, kFramesInRow);
        for (int i = 0; i < shown; ++i) {
            const int half = kFramesInRow / 2;
            // With 40 frames, the first eight places show 0 to 7, then come 8 + 1 * 32 / 8 - 1 =
            // 11, 15 and so on up to 39. The last place thus shows the last frame. Multiplying
            // before dividing spreads the remainder over the leaps.
            const int index = i < half || count <= kFramesInRow ? i : half + (i - half + 1) * (count - half) / half - 1;
            DrawFrame(painter, {i * frame.width(), top + kTitleHeight}, row.frames[index]);
        }
        top += rowHeight;
    }
    return sheet.save(path);
}

struct Setting {
    const char *title;
    bool hasFade, vertical, reverse, comeBack;
    int step;
};

// Each setting gets a new effect and generator, so nothing carries over from one row to the next.
// Colours, number and sizes are the same throughout, which leaves the setting as the only
// difference between rows.
std::vector<Row> DrawPattern(int pattern) {
    constexpr Setting kSettings[] = {{"plain", false, false, false, false, 1},
                                     {"fade", true, false, false, false, 1},
                                     {"vertical", false, true, false, false, 1},
                                     {"reverse", false, false, true, false, 1},
                                     {"vertical, fade, reverse", true, true, true, false, 1},
                                     {"fade, comes back, step 2", true, false, false, true, 2}};
    std::vector<Row> rows;
    for (const Setting &setting : kSettings) {
        CMatrixAnimEffect effect(120);
        effect.pattern = pattern;
        effect.colors = {{0, 0, 40, 0},   {255, 0, 0, 0},   {0, 255, 0, 0},   {255, 200, 0, 0},
                         {0, 80, 255, 0}, {255, 0, 200, 0}, {0, 230, 230, 0}, {255, 255, 255, 0}};
        effect.number = 5;
        effect.size = 4;
        effect.space = 3;
        effect.fadeSize = 2;
        effect.hasFade = setting.hasFade;
        effect.vertical = setting.vertical;
        effect.reverse = setting.reverse;
        effect.comeBack = setting.comeBack;
        effect.step = setting.step;
        CMatrixGenerator generator;
        generator.GeneratePattern(effect, kMatrix);
        rows.push_back({QString::fromLatin1(setting.title), generator.frames});
    }
    return rows;
}

// The first samples vary the size of the letters with direction 0, the later ones the direction.
// The row's title gives both but not the text.
std::vector<Row> DrawTexts() {
    struct Sample {
        const char *text;
        int size, direction;
    } const samples[] = {{"Abc1", 3, 0}, {"Abc1", 4, 0},  {"Abc1", 5, 0},    {"Abc1", 6, 0},
                         {"Abc", 9, 0},  {"Hello", 6, 1}, {"One two", 5, 3}, {"One two", 5, 4}};
    std::vector<Row> rows;
    for (const Sample &sample : samples) {
        CMatrixTextEffect effect(120);
        effect.text = QString::fromLatin1(sample.text);
        effect.font.setPointSize(sample.size);
        effect.direction = sample.direction;
        CMatrixGenerator generator;
        generator.GenerateText(effect, kMatrix);
        rows.push_back(
            {QStringLiteral("%1 points, direction %2").arg(sample.size).arg(sample.direction), generator.frames});
    }
    return rows;
}

/// The letters of a few pixels, enlarged.
bool SaveLetters(const QString &path) {
    const QStringList lines{QStringLiteral("abcdefghijklmnopqrstuvwxyz"), QStringLiteral("ABCDEFGHIJKLMNOPQRSTUVWXYZ"),
                            QStringLiteral("0123456789 &#([-|_)]=+}<>,?;.:/!"),
                            QString::fromUtf8("Vive la f\u00eate d'\u00e9t\u00e9! 12:30, 5/7")};
    // Each size takes 4 * (size + 2) pixels of height. The sheet doesn't grow with the fonts, and
    // what goes beyond its edges is cut off.
    QImage sheet(165, 130, QImage::Format_RGB32);
    sheet.fill(Qt::black);
    int top = 1;
    for (int size = kSmallestPixelFont; size <= kLargestPixelFont; ++size) {
        for (const QString &line : lines) {
            // The image is made to measure for the line and is exactly as high as the font size.
            QImage text(GetPixelTextWidth(line, size), size, QImage::Format_RGB32);
            text.fill(Qt::black);
            DrawPixelText(text, line, size, Qt::white);
            // The painter lives for this statement only, so none is active on the sheet when it is
            // scaled.
            QPainter(&sheet).drawImage(1, top, text);
            top += size + 2;
        }
    }
    // The default scaling doesn't smooth, so each pixel becomes a sharp square of 8 by 8.
    return sheet.scaled(sheet.size() * 8).save(path);
}

}  // namespace

int main(int argc, char **argv) {
    // Has to come before the application object, which picks its platform on creation. With this
    // one no display is needed.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    if (argc != 2) {
        std::fprintf(stderr, "pattern_sheet FOLDER\n");
        return 2;
    }
    const QDir folder(QString::fromLocal8Bit(argv[1]));
    bool saved = folder.mkpath(QStringLiteral("."));
    for (int pattern = 0; pattern < kMatrixPatterns; ++pattern) {
        // `&=` doesn't skip its right side, so the remaining sheets are still drawn after a
        // failure. The number is padded to two digits: pattern03.png.
        saved &= SaveSheet(folder.filePath(QStringLiteral("pattern%1.png").arg(pattern, 2, 10, QLatin1Char('0'))),
                           DrawPattern(pattern));
    }
    saved &= SaveSheet(folder.filePath(QStringLiteral("text.png")), DrawTexts());
    saved &= SaveLetters(folder.filePath(QStringLiteral("letters.png")));
    return saved ? 0 : 1;
}
