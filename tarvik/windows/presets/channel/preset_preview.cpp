/*
 * Shows a preset's picture centred on top of an optional colour, and works out the colour of a
 * dimmer at a level. The setters repaint only on a change.
 */
#include "tarvik/windows/presets/channel/preset_preview.h"

#include <QPainter>

#include "common/profiles/profile_channel.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kHeight = 32;

}  // namespace

QColor GetDimmerColor(const CProfileChannel &channel, int level) {
    // A straight mix for levels from 0 to 255: between 0 and 200, level 51 gives 40.
    const auto mix = [level](int from, int to) { return (from * (255 - level) + to * level) / 255; };
    const QColor &from = channel.colorMin, &to = channel.colorMax;
    return {mix(from.red(), to.red()), mix(from.green(), to.green()), mix(from.blue(), to.blue())};
}

CPresetPreview::CPresetPreview(int pictureSize, QWidget *parent) : QWidget(parent), pictureSize(pictureSize) {
    setFixedHeight(kHeight);
}

void CPresetPreview::SetPreset(const CProfilePreset *newPreset) {
    if (preset != newPreset) {
        preset = newPreset;
        // The preset is read only here, so it has to be valid during the call but not afterwards.
        picture = preset ? GetPresetPixmap(*preset, pictureSize) : QPixmap();
        update();
    }
}

void CPresetPreview::SetColor(const QColor &newColor) {
    if (color != newColor) {
        color = newColor;
        update();
    }
}

void CPresetPreview::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // Drawn first, so that the picture lies on top of the colour.
    if (color.isValid()) {
        DrawBox(painter, rect(), color, CSkinManager::Color(SkinColor::Frame));
    }
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap((width() - pictureSize) / 2, (height() - pictureSize) / 2, pictureSize, pictureSize, picture);
}

void CPresetPreview::mousePressEvent(QMouseEvent *) {
    emit pressed();
}
