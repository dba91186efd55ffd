#include "sorvane/pages/controls/pictures.h"

#include <QGuiApplication>
#include <QImageReader>
#include <QPainter>
#include <QPixmapCache>

#include "common/widgets/icon_sheet.h"

namespace sorvane {
namespace {

constexpr char kFolder[] = ":/Sorvane/Images/";
constexpr int kIconSide = 200, kLibrarySide = 190;

struct Sheets {
    QVector<QPixmap> icons = CutTiles(QString(kFolder) + "Icons200x200.png", kIconSide, kIconSide, 1);
    QVector<QPixmap> library = CutTiles(QString(kFolder) + "Icons.png", kLibrarySide, kLibrarySide, 1);
    QHash<QByteArray, QPixmap> files;
};

Sheets &TheSheets() {
    static std::unique_ptr<Sheets> sheets;
    if (!sheets) {
        sheets = std::make_unique<Sheets>();
        qAddPostRoutine([] { sheets.reset(); });  // pixmaps must go before the application
    }
    return *sheets;
}

template <class Make>
QPixmap Kept(const QPixmap &source, const QString &how, Make make) {
    const QString key = QString::number(source.cacheKey()) + how;
    QPixmap copy;
    if (!source.isNull() && !QPixmapCache::find(key, &copy)) {
        copy = make();
        QPixmapCache::insert(key, copy);
    }
    return copy;
}

}  // namespace

QPixmap Picture(Icon icon) {
    return TheSheets().icons.value(int(icon));
}

QPixmap Picture(const IconRef &icon) {
    constexpr const char *kDefaults[kDefaultIcons] = {"Scene.png", "Trigger.png", "Zone.png"};
    if (icon.set > 0) {
        return TheSheets().library.value(icon.set * kIconsPerSet + icon.index);
    }
    return icon.index < kDefaultIcons ? Picture(kDefaults[icon.index])
                                      : TheSheets().library.value(icon.index - kDefaultIcons);
}

QPixmap Picture(const char *file) {
    QPixmap &picture = TheSheets().files[file];
    if (picture.isNull()) {
        picture.load(QString(kFolder) + file);
    }
    return picture;
}

QPixmap Scaled(const QPixmap &picture, const QSize &size) {
    return Kept(picture, QStringLiteral(" %1x%2").arg(size.width()).arg(size.height()), [&] {
        const double ratio = qGuiApp->devicePixelRatio();
        QPixmap copy = picture.scaled(size * ratio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        copy.setDevicePixelRatio(ratio);
        return copy;
    });
}

QPixmap Tinted(const QPixmap &picture, const QColor &color) {
    return Kept(picture, color.name(), [&] {
        QPixmap copy = picture;
        QPainter painter(&copy);
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(copy.rect(), color);
        painter.end();
        return copy;
    });
}

void Draw(QPainter &painter, const QRect &area, const QPixmap &picture) {
    painter.drawPixmap(area.topLeft(), Scaled(picture, area.size()));
}

QRect CentredSquare(const QRect &area, int side) {
    return {area.left() + (area.width() - side) / 2, area.top() + (area.height() - side) / 2, side, side};
}

QPixmap LoadCovering(const QString &path, const QSize &size) {
    QImageReader reader(path);
    reader.setAutoTransform(true);
    const QSize pixels = size * qGuiApp->devicePixelRatio();
    const int side = std::max(pixels.width(), pixels.height());
    if (reader.size().isValid()) {  // a photo is decoded much faster at a small size
        reader.setScaledSize(reader.size().scaled(side, side, Qt::KeepAspectRatioByExpanding));
    }
    const QImage read = reader.read();
    if (read.isNull()) {
        return {};
    }
    const QImage image = read.scaled(pixels, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    QRect middle(QPoint(), pixels);
    middle.moveCenter(image.rect().center());
    return QPixmap::fromImage(image.copy(middle));
}

}  // namespace sorvane
