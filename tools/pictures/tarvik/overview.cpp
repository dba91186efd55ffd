/*
 * Lays finished pictures out on large pages for looking them over. DrawOverviews reads the files
 * that the drawing functions have written, so they must exist before it runs, and it passes them
 * to one of three helpers: whole sheets, all files of a folder, or the single icons of a strip.
 * The helpers for sheets and strips repeat their content on the ground colour of each skin, while
 * the one for folders uses a single ground.
 */
#include "tools/pictures/tarvik/overview.h"

#include <QDirIterator>
#include <QFileInfo>
#include <QImage>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/strip.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// In the order of the skins: skin 1 takes entry 0.
const char *const kGrounds[] = {"#C8C8C8", "#464646", "#1E1E1E", "#232323"};

// The page has four equal quarters, skins 1 and 2 above, 3 and 4 below, and each quarter shows the
// whole strip.
void DrawOverview(const Strip &strip, const QString &pictures, const QString &path) {
    const int zoom = strip.width <= 16 ? 3 : strip.width <= 32 ? 2 : 1;
    // A zoomed icon stands beside its original, so it needs one more width. At 16 pixels: 16 * (3
    // + 1) + 12 = 76 wide and 16 * 3 + 20 = 68 high, which gives 900 / 76 = 11 columns.
    const int cellWidth = strip.width * (zoom + (zoom > 1 ? 1 : 0)) + 12;
    const int cellHeight = strip.height * zoom + 20;
    const int columns = qMax(1, 900 / cellWidth);
    // Rounds up: 19 icons in 15 columns take 2 rows.
    const int rows = (int(strip.icons.size()) + columns - 1) / columns;
    CPaper paper(columns * cellWidth * 2, rows * cellHeight * 2);
    for (int skin = 1; skin <= 4; ++skin) {
        const QImage sheet(QString("%1embedded/Images/Skin%2/%3.png").arg(pictures).arg(skin).arg(strip.file));
        const QPoint corner((skin - 1) % 2 * columns * cellWidth, (skin - 1) / 2 * rows * cellHeight);
        paper.painter.fillRect(QRect(corner, QSize(columns * cellWidth, rows * cellHeight)),
                               QColor(kGrounds[skin - 1]));
        for (int i = 0; i < int(strip.icons.size()); ++i) {
            // The icon's own number finds the tile in the sheet, while i finds the cell on the
            // page. Gaps in the numbering therefore leave no empty cells.
            const int n = strip.icons[i].index;
            const QImage icon = sheet.copy(n % strip.columns * strip.width, n / strip.columns * strip.height,
                                           strip.width, strip.height);
            const QPoint at = corner + QPoint(i % columns * cellWidth + 4, i / columns * cellHeight + 2);
            paper.painter.drawImage(at, icon);
            if (zoom > 1) {
                // Without smoothing each pixel becomes a hard block, so single pixels can be
                // judged.
                paper.painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
                paper.painter.drawImage(QRect(at + QPoint(strip.width + 2, 0), icon.size() * zoom), icon);
            }
            paper.painter.setPen(SkinInks(skin).dim);
            paper.painter.drawText(at + QPoint(0, strip.height * zoom + 13), QString::number(n));
        }
    }
    paper.Save(path);
}

/// Whole sheets on the grounds of the four skins.
void DrawSheet(const QString &name, const QString &pictures, const QString &path) {
    // Skin 2 sets the height of every row because its "Sliders" sheet is the tallest, 208 against
    // 192. A lower sheet leaves a stripe of ground below it.
    const QSize size = QImage(pictures + "embedded/Images/Skin2/" + name + ".png").size();
    CPaper paper(size.width(), size.height() * 4);
    for (int skin = 1; skin <= 4; ++skin) {
        const QPoint corner(0, (skin - 1) * size.height());
        paper.painter.fillRect(QRect(corner, size), QColor(kGrounds[skin - 1]));
        paper.painter.drawImage(corner,
                                QImage(QString("%1embedded/Images/Skin%2/%3.png").arg(pictures).arg(skin).arg(name)));
    }
    paper.Save(path);
}

/// All pictures of a folder and those below, with their names.
void DrawFolder(const QString &source, const QColor &ground, const QString &path) {
    QStringList files;
    for (QDirIterator all(source, {"*.png", "*.gif"}, QDir::Files, QDirIterator::Subdirectories); all.hasNext();) {
        files.append(all.next());
    }
    // The iterator promises no order. Sorting by the full path keeps the files of a subfolder
    // together.
    files.sort();
    constexpr int kCell = 110;
    constexpr int kColumns = 14;
    CPaper paper(kColumns * kCell, (files.size() + kColumns - 1) / kColumns * kCell);
    // Larger than the page on purpose, as the painter clips it; it is high enough for 181 rows of
    // 110.
    paper.painter.fillRect(0, 0, 5000, 20000, ground);
    paper.painter.setPen(ground.lightness() > 128 ? Qt::black : Qt::white);
    for (int i = 0; i < files.size(); ++i) {
        const QPoint at(i % kColumns * kCell, i / kColumns * kCell);
        QImage picture(files[i]);
        // Only shrinks, so small pictures keep their true pixels. One of 192 x 92 becomes 96 x 46,
        // and the name still fits below.
        if (picture.width() > 96 || picture.height() > 92) {
            picture = picture.scaled(96, 92, Qt::KeepAspectRatio, Qt::SmoothTransformation);
        }
        paper.painter.drawImage(at + QPoint(2, 2), picture);
        paper.painter.drawText(at + QPoint(2, kCell - 4), QFileInfo(files[i]).baseName().left(14));
    }
    paper.Save(path);
}

}  // namespace

void DrawOverviews(const QString &pictures, const QString &folder) {
    for (const char *sheet : {"Buttons", "Sliders", "Directions", "Fixtures"}) {
        DrawSheet(sheet, pictures, folder + "sheet_" + sheet + ".png");
    }
    // One light and one dark ground are enough here; the index is the skin less one.
    DrawFolder(pictures + "embedded/Images/Skin1/Channels", kGrounds[0], folder + "channels_1.png");
    DrawFolder(pictures + "embedded/Images/Skin3/Channels", kGrounds[2], folder + "channels_3.png");
    DrawFolder(pictures + "embedded/Images/Common", "#505050", folder + "common.png");
    for (const char *own : {"Presets", "Gobos", "Patterns", "Effects", "3D"}) {
        DrawFolder(pictures + "beside/System/" + own, "#505050", folder + "system_" + own + ".png");
    }
    for (const Strip &strip : ReadStrips(kIconTable)) {
        DrawOverview(strip, pictures, folder + "overview_" + strip.file + ".png");
    }
}
