#include "tarvik/widgets/picture_cache.h"

#include <QCoreApplication>
#include <QDir>
#include <QPainter>
#include <QPixmapCache>

#include "common/profiles/profile_preset.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kRoomKB = 128 * 1024;
constexpr char kUndefined[] = "System/Presets/Undef.png";

QString FullPath(const QString &path) {
    return QDir(QCoreApplication::applicationDirPath()).filePath(path);
}

QString ActiveKey(const QString &path) {
    return QString::number(CSkinManager::Skin()) + FullPath(path);
}

void Keep(const QString &key, const QPixmap &picture) {
    static const bool roomMade = [] {
        QPixmapCache::setCacheLimit(kRoomKB);
        return true;
    }();
    Q_UNUSED(roomMade)
    QPixmapCache::insert(key, picture);
}

QPixmap GetPresetFile(const QString &path) {
    const QPixmap picture = GetFilePicture(path);
    if (!picture.isNull()) {
        return picture;
    }
    const QPixmap undefined = GetFilePicture(kUndefined);
    if (!undefined.isNull()) {
        // So that painting doesn't look for the missing file each time.
        Keep(FullPath(path), undefined);
    }
    return undefined;
}

/// What lies over the picture of a gobo or prism that moves.
QString MarkOf(const CProfilePreset &preset) {
    switch (preset.function) {
        case 1:
            return preset.effectRotation == 0 ? "CW" : preset.effectRotation == 1 ? "CCW" : "Rotary";
        case 2:
            return "Index";
        case 3:
            return "Shake";
        default:
            return {};
    }
}

}  // namespace

QPixmap GetFilePicture(const QString &path) {
    const QString key = FullPath(path);
    QPixmap picture;
    if (!QPixmapCache::find(key, &picture) && !path.isEmpty() && picture.load(key)) {
        Keep(key, picture);
    }
    return picture;
}

QPixmap GetActivePicture(const QString &path) {
    const QString key = ActiveKey(path);
    QPixmap picture;
    if (QPixmapCache::find(key, &picture)) {
        return picture;
    }
    picture = GetFilePicture(path);
    if (picture.isNull()) {
        return picture;
    }
    QPainter painter(&picture);
    // Transparent parts stay so.
    painter.setCompositionMode(QPainter::CompositionMode_SourceAtop);
    painter.setOpacity(0.5);
    painter.fillRect(picture.rect(), CSkinManager::Color(SkinColor::Selected));
    painter.end();
    Keep(key, picture);
    return picture;
}

void ForgetPicture(const QString &path) {
    QPixmapCache::remove(FullPath(path));
    QPixmapCache::remove(ActiveKey(path));
}

QPixmap GetPresetPixmap(const CProfilePreset &preset, int size) {
    const bool color = preset.type == PresetType::Color || preset.type == PresetType::HalfColor;
    const bool moves = (preset.type == PresetType::Gobo || preset.type == PresetType::Prism) && preset.function > 0;
    if (!color && !moves) {
        return GetPresetFile(preset.picture);
    }
    const QRect area(0, 0, size, size);
    QPixmap pixmap(area.size());
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    if (color) {
        const int colors = preset.type == PresetType::Color ? 1 : preset.effectType;
        DrawColorPreset(painter, area, CSkinManager::Color(SkinColor::ThinFrame), colors, preset.colors, false);
        return pixmap;
    }
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(area, GetPresetFile(preset.picture));
    const QString mark = MarkOf(preset);
    if (!mark.isEmpty()) {
        painter.drawPixmap(area, GetFilePicture(CSkinManager::ChannelsFolder() + mark + ".png"));
    }
    return pixmap;
}
