/*
 * Makes pictures for the desk out of skin colours and files. A preset takes one of three ways:
 * colours are drawn as a swatch, moving gobos and prisms are painted as their file's picture with
 * a mark on top, and the rest hand out the file's picture as it is. GetFittedPicture() keeps its
 * results in Qt's application-wide pixmap cache.
 */
#include "tarvik/widgets/picture_cache.h"

#include <QPainter>
#include <QPixmapCache>

#include "common/profiles/profile_preset.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr char kUndefined[] = "System/Presets/Undef.png";

QPixmap GetPresetFile(const QString &path) {
    return GetFilePicture(path, kUndefined);
}

/// What lies over the picture of a gobo or prism that moves.
QString MarkOf(const CProfilePreset &preset) {
    // The text is a file name without its ending: rotation 1 leads to CCW.png in the skin's
    // channels folder. Empty means no mark.
    switch (preset.function) {
        case CProfilePreset::Rotary:
            return preset.effectRotation == 0 ? "CW" : preset.effectRotation == 1 ? "CCW" : "Rotary";
        case CProfilePreset::Indexed:
            return "Index";
        case CProfilePreset::Shaking:
            return "Shake";
        default:
            return {};
    }
}

}  // namespace

QPixmap GetActivePicture(const QPixmap &picture) {
    return GetVeiledPicture(picture, CSkinManager::Color(SkinColor::Selected));
}

QPixmap GetFittedPicture(const QPixmap &picture, const QSize &size) {
    // cacheKey() changes with the contents of a pixmap, so an altered picture is not given its old
    // scaled copy.
    const QString key = QStringLiteral("fitted %1 %2 %3").arg(picture.cacheKey()).arg(size.width()).arg(size.height());
    QPixmap fitted;
    // A null picture comes back null and is not cached. Qt may drop an entry at any time; the
    // picture is then scaled again.
    if (!picture.isNull() && !QPixmapCache::find(key, &fitted)) {
        fitted = picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        QPixmapCache::insert(key, fitted);
    }
    return fitted;
}

QPixmap GetPresetPixmap(const CProfilePreset &preset, int size) {
    const bool color = preset.type == PresetType::Color || preset.type == PresetType::HalfColor;
    const bool moves = (preset.type == PresetType::Gobo || preset.type == PresetType::Prism) && preset.function > 0;
    if (!color && !moves) {
        return GetPresetFile(preset.picture);
    }
    const QRect area(0, 0, size, size);
    QPixmap pixmap(area.size());
    // A new pixmap holds undefined pixels, which would show wherever the swatch or the picture
    // leaves a gap.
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
