#include "common/widgets/colors/color_drag.h"

#include <QDataStream>
#include <QDrag>
#include <QPixmap>

namespace {

constexpr int kPictureSize = 48;
constexpr qint32 kColorPreset = 1;

QPixmap ColorPicture(const QColor &color) {
    QPixmap picture(kPictureSize, kPictureSize);
    picture.fill(color);
    return picture;
}

}  // namespace

std::unique_ptr<QMimeData> ColorDragData(const QString &format, const QColor &color) {
    QByteArray data;
    QDataStream stream(&data, QIODevice::WriteOnly);
    // Path of a picture and a parameter, which colours don't have; then up to four colours.
    stream << ColorPicture(color) << kColorPreset << QStringLiteral("Color") << QString() << qint32(0)
           << quint32(color.rgb()) << quint32(0) << quint32(0) << quint32(0);
    auto mime = std::make_unique<QMimeData>();
    mime->setData(format, data);
    return mime;
}

void DragColor(QWidget *source, const QString &format, const QColor &color) {
    auto *drag = new QDrag(source);  // Qt deletes it after the drop
    drag->setMimeData(ColorDragData(format, color).release());
    drag->setPixmap(ColorPicture(color));
    drag->setHotSpot(QPoint(kPictureSize / 2, kPictureSize / 2));
    drag->exec(Qt::MoveAction);
}
