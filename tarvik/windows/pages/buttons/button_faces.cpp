#include "tarvik/windows/pages/buttons/button_faces.h"

#include <QtWidgets/qdrawutil.h>
#include <QFontMetrics>
#include <QPainter>
#include <QPixmapCache>

#include "common/base/nth.h"
#include "common/effects/pan_tilt_shape.h"
#include "common/profiles/channel_types.h"
#include "common/profiles/preset_types.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/text_lines.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/slider_track.h"
#include "tarvik/windows/effect_kinds.h"

namespace {

constexpr int kIconStep = 17;
constexpr QSize kKindIcon(24, 24);

constexpr Icon16 kJumpIcons[] = {Icon16::JumpStop, Icon16::JumpPause, Icon16::JumpNext,
                                 Icon16::JumpToScene};  // by Jump
constexpr Icon24 kShapeIcons[] = {Icon24::RandomShape,    Icon24::LinesShape,
                                  Icon24::CircleShape,    Icon24::StarShape,
                                  Icon24::CrossShape,     Icon24::FlowerShape,
                                  Icon24::VortexShape,    Icon24::UprightEightShape,
                                  Icon24::LyingEightShape};  // by type of a pan/tilt shape

const QColor kNightText(255, 140, 140);  // where pure red is too dark

const QFont &ButtonFont() {
    static const QFont font(QStringLiteral("Arial"), 9);
    return font;
}

const QFont &MarkFont() {
    static const QFont font(QStringLiteral("Arial"), 8);
    return font;
}

/// The skin's colour for texts, or a dark or bright one where it would be lost on this ground. Users give buttons any
/// colour.
QColor ReadableColor(const QColor &wanted, const QColor &ground) {
    const QColor color = ReadableOn(ground, wanted);
    return CSkinManager::Skin() == 3 && color == Qt::white ? kNightText : color;
}

/// What the user chose; the night skin keeps bright buttons from blinding him. One without a colour shows the
/// page.
QColor GroundColor(const ButtonLook &look) {
    if (!look.color.isValid()) {
        return CSkinManager::Color(SkinColor::Panel);
    }
    return CSkinManager::Skin() == 3 ? look.color.darker(300) : look.color;
}

/// The shape of an icon in one colour.
QPixmap InColor(const QPixmap &icon, const QColor &color) {
    const QString key = QString::number(icon.cacheKey()) + color.name();
    QPixmap shape;
    if (!QPixmapCache::find(key, &shape)) {
        shape = icon;
        QPainter painter(&shape);
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(shape.rect(), color);
        painter.end();
        QPixmapCache::insert(key, shape);
    }
    return shape;
}

QString TimeText(int ms) {
    ms = std::max(ms, 0);
    return QString::asprintf("%.2d:%.2d:%.2d", ms / 60000, ms / 1000 % 60, ms / 10 % 100);
}

/// One row high: the name stands between the icons, not below them.
bool IsFlat(const PageButton &button) {
    return button.rect.height() == CPageButtons::kCellHeight;
}

SkinPicture KindIcon(const CEffect *effect) {
    if (!effect) {
        return {};
    }
    if (effect->Type() == EffectType::MatrixMedia) {
        return Nth(Icon24::Picture, static_cast<const CMatrixMediaEffect *>(effect)->kind);
    }
    if (effect->Type() == EffectType::PanTilt) {
        const int type = int(static_cast<const CPanTiltEffect *>(effect)->shape.type);
        return type >= 0 && type < int(std::size(kShapeIcons)) ? kShapeIcons[type] : SkinPicture();
    }
    const EffectKind *kind = FindEffectKind(effect->Type());
    return kind ? SkinPicture(kind->icon) : SkinPicture();
}

QPixmap PresetPicture(const CPresetEffect &effect) {
    if (effect.presets.size() > 1 || effect.channels.size() > 1) {
        return CSkinManager::Picture(CommonPicture::MultiPresets);
    }
    if (!effect.presets.empty()) {
        return GetFilePicture(GetPresetTypeIcon(effect.presets[0].kind, effect.presets[0].effectType));
    }
    if (effect.channels.empty()) {
        return {};
    }
    return GetFilePicture(GetChannelTypeIcon(effect.channels[0].type, CSkinManager::ChannelsFolder(), kDeskProfiles));
}

}  // namespace

CButtonFaces::CButtonFaces(QPainter &painter, const QRegion &exposed) : painter(painter), exposed(exposed) {
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setFont(ButtonFont());
}

void CButtonFaces::Draw(const PageButton &button, bool blink) {
    part = exposed.intersected(button.rect);
    if (part.isEmpty()) {
        return;
    }
    if (const CEffectScene *effect = button.GetEffect()) {
        DrawEffect(button, *effect);
    } else if (const CScene *scene = button.GetScene()) {
        DrawScene(button, *scene, blink);
    } else if (const CTriggerButtonData *command = button.GetCommand()) {
        DrawCommand(button, *command);
    }
}

// --- Pieces

void CButtonFaces::DrawTile(const QRect &target, ButtonPiece tile) {
    const QPixmap picture = CSkinManager::Picture(tile);
    if (DrawnSize(picture) == target.size()) {
        painter.drawPixmap(target.topLeft(), picture);
    } else if (!picture.isNull()) {
        DrawStretched(target, picture, std::min(10, target.width() / 2));
    }
}

void CButtonFaces::DrawStretched(const QRect &target, const QPixmap &picture, int edge) {
    const QMargins edges(edge, edge, edge, edge);
    qDrawBorderPixmap(&painter, target, edges, picture, picture.rect(), edges * picture.devicePixelRatio());
}

void CButtonFaces::Icon(const QPoint &place, const QPixmap &icon) {
    if (part.intersects(QRect(place, icon.size()))) {
        painter.drawPixmap(place, icon);
    }
}

void CButtonFaces::Icon(QPoint &place, Icon16 icon) {
    Icon(place, Readable(CSkinManager::Picture(icon)));
    place.rx() += kIconStep;
}

QPixmap CButtonFaces::Readable(const QPixmap &icon) const {
    return iconColor.isValid() ? InColor(icon, iconColor) : icon;
}

void CButtonFaces::Text(const QRect &rect, int alignment, const QString &text) {
    if (!part.intersects(rect)) {
        return;
    }
    const QPen pen = painter.pen();
    if (needsEdge) {
        painter.setPen(ReadableOn(pen.color(), Qt::black));
        painter.drawText(rect.translated(1, 1), alignment, text);
        painter.setPen(pen);
    }
    painter.drawText(rect, alignment, text);
}

void CButtonFaces::WrappedText(const QRect &rect, const QString &text) {
    if (!part.intersects(rect)) {
        return;
    }
    const int lines = std::max(rect.height() / painter.fontMetrics().height(), 1);
    const QStringList broken = BreakText(text, painter.font(), QVector<int>(lines, rect.width()));
    Text(rect, Qt::AlignCenter, broken.join('\n'));
}

void CButtonFaces::DrawGround(const PageButton &button, const ButtonLook &look, ButtonPiece idle) {
    const QRect inner = button.rect.adjusted(2, 2, -2, -2);
    needsEdge = false;
    if (look.HasPicture()) {
        const QPixmap picture = GetPhoto(painter, look.picture, inner.size());
        if (!picture.isNull()) {
            painter.drawPixmap(inner, button.active ? GetActivePicture(picture) : picture);
            needsEdge = true;
            return;
        }
    }
    if (!button.active && look.color.isValid()) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(GroundColor(look));
        painter.drawRoundedRect(inner, 8, 8);
    }
    DrawTile(button.rect, button.active ? ButtonPiece::Running : idle);
}

void CButtonFaces::SetTextColor(const PageButton &button, SkinColor skinColor) {
    const QColor text = CSkinManager::Color(skinColor);
    iconColor = QColor();
    if (button.kind == PageButton::Effect && !button.active) {  // its tile is made for the skin's texts
        painter.setPen(CSkinManager::Skin() == 3 ? kNightText : text);
        return;
    }
    const QColor ground = button.active ? CSkinManager::Color(SkinColor::Selected) : GroundColor(*button.Look());
    painter.setPen(ReadableColor(text, ground));
    // Icons are as dark or bright as the skin's common texts.
    const QColor icons = CSkinManager::Color(SkinColor::Text);
    if (ReadableColor(icons, ground) != icons) {
        iconColor = painter.pen().color();
    }
}

/// As wide as the name of the key needs.
void CButtonFaces::DrawKey(const QString &name, QPoint &place) {
    painter.setFont(MarkFont());
    const QRect key(place, QSize(std::max(16, painter.fontMetrics().horizontalAdvance(name) + 4), 16));
    DrawStretched(key, Readable(CSkinManager::Picture(Icon16::KeyTrigger)), 5);
    Text(key, Qt::AlignCenter, name);
    painter.setFont(ButtonFont());
    place.rx() += key.width() + kIconStep - 16;
}

void CButtonFaces::DrawTriggers(const CTriggerSet &set, QPoint &place) {
    const auto mark = [this, &place](Icon16 icon, const QString &text) {
        const QRect square(place, QSize(16, 16));
        Icon(place, icon);
        if (text.isEmpty()) {
            return;
        }
        painter.setFont(MarkFont());
        Text(square, Qt::AlignCenter, text);
        painter.setFont(ButtonFont());
    };
    if (!set.shortCut.isEmpty()) {
        DrawKey(set.shortCut, place);
    }
    if (set.midiIn.kind != CMidiTrigger::None || set.midiOut.kind != CMidiTrigger::None) {
        mark(Icon16::MidiTrigger, {});
    }
    if (set.dmxIn.kind != CDmxTrigger::None) {
        mark(Icon16::DmxTrigger, {});
    }
    if (set.saTrigger[0]) {
        mark(Icon16::ButtonTrigger, QString::number(set.saTrigger[0]));
    }
    if (set.saTrigger[1]) {
        mark(Icon16::RemoteTrigger, {});
    }
    if (set.saTrigger[2]) {
        mark(Icon16::ContactTrigger, {});
    }
}

// --- Scenes and effects

CButtonFaces::Marks CButtonFaces::PlaceFadeMarks(const CScene &scene, const QPoint &start) {
    Marks marks{start, start, start, scene.fadeIn > 0, scene.fadeOut > 0};
    if (scene.customFade) {
        marks.hasFadeIn = scene.fadeInDelay > 0 || scene.customFadeIn > 0;
        marks.hasFadeOut = scene.fadeOutDelay > 0 || scene.customFadeOut > 0;
    }
    const QPoint step(kIconStep, 0);
    if (marks.hasFadeIn) {
        marks.fadeOut += step;
        marks.next += step;
    }
    if (marks.hasFadeOut) {
        marks.next += step;
    }
    return marks;
}

QRect CButtonFaces::FadeMarksRect(const PageButton &button) {
    return {button.BottomRect().topLeft() + QPoint(kIconStep, 0), QSize(2 * kIconStep, 16)};
}

void CButtonFaces::DrawBottom(const PageButton &button, const CScene &scene, bool blink) {
    const QRect bottom = button.BottomRect();
    QPoint place = bottom.topLeft();
    Icon(place, scene.priority == 0 ? Icon16::Htp : Icon16::Ltp);

    Marks marks = PlaceFadeMarks(scene, place);
    place = marks.next;
    // A mark that blinks takes the place of the still one.
    const bool fadesIn = button.active && scene.fadingIn, fadesOut = button.active && scene.fadingOut;
    if (marks.hasFadeIn && (!fadesIn || blink)) {
        Icon(marks.fadeIn, fadesIn ? Icon16::FadingIn : Icon16::FadeIn);
    }
    if (marks.hasFadeOut && (!fadesOut || blink)) {
        Icon(marks.fadeOut, fadesOut ? Icon16::FadingOut : Icon16::FadeOut);
    }
    if (button.kind == PageButton::Scene) {
        Icon(place, kJumpIcons[int(scene.jumpMode)]);
    }
    if (!DrawStates(scene, place)) {
        Icon(place, Icon16::LoopCount);
        Text(QRect(place, bottom.bottomRight()), Qt::AlignLeft | Qt::AlignVCenter,
             scene.loops > 0 ? QString::number(scene.loops) : QStringLiteral("oo"));
    }
    Icon(button.CornerRect().topLeft(), CSkinManager::Picture(ButtonPiece::Corner));
}

/// Why it stands still or is dark, though it plays. False when it does neither.
bool CButtonFaces::DrawStates(const CScene &scene, QPoint place) {
    if (scene.blackOut) {
        DrawState(place, Icon16::DarkScene);
    }
    if (scene.paused) {
        DrawState(place, Icon16::PausedScene);
    }
    return scene.blackOut || scene.paused;
}

/// On a dark plate: red and amber would be lost on the colour of what plays.
void CButtonFaces::DrawState(QPoint &place, Icon16 icon) {
    painter.fillRect(QRect(place, QSize(16, 16)), Qt::black);
    Icon(place, CSkinManager::Picture(icon));
    place.rx() += kIconStep;
}

/// The time stands beside the first line, triggers before the second one.
void CButtonFaces::DrawSceneName(const PageButton &button, const QString &name, const QPoint &secondLine) {
    QRect first = button.TitleRect().adjusted(2, 0, 0, 0);
    first.setRight(button.TimeRect().left() - 1);
    const QRect second(secondLine, QPoint(button.CornerRect().left() + 3, secondLine.y() + 15));
    if (!part.intersects(first) && !part.intersects(second)) {
        return;
    }
    const QStringList lines = BreakText(name, painter.font(), {first.width(), second.width()});
    Text(first, Qt::AlignLeft | Qt::AlignVCenter, lines.value(0));
    Text(second, Qt::AlignLeft | Qt::AlignVCenter, lines.value(1));
}

void CButtonFaces::DrawScene(const PageButton &button, const CScene &scene, bool blink) {
    DrawGround(button, scene.button, ButtonPiece::SceneCover);
    if (!scene.button.displayInfos) {
        DrawStates(scene, button.BottomRect().topLeft());
        return;
    }
    SetTextColor(button, SkinColor::Text);
    const bool isSmall = scene.button.size == 0;
    const bool isNarrow = button.rect.width() == CPageButtons::kCellWidth;  // the marks reach below the time
    QPoint place = button.rect.topLeft() + QPoint(6, isNarrow ? 21 : 6);
    if (scene.beatMode != BeatMode::None) {
        Icon(place, Icon16::Beat);
    }
    DrawTriggers(scene.triggers[CScene::StartTrigger], place);

    if (isSmall) {
        DrawSceneName(button, scene.name, place + QPoint(2, 0));
    } else {
        WrappedText(button.rect.adjusted(8, isNarrow ? 38 : 22, -8, -22), scene.name);
    }
    const int ms = !button.active    ? scene.TotalLength()
                   : scene.fadingIn  ? scene.fadeInElapsed
                   : scene.fadingOut ? scene.fadeOutElapsed
                                     : scene.displayTime;
    Text(button.TimeRect(), Qt::AlignRight | Qt::AlignVCenter, TimeText(ms));
    DrawBottom(button, scene, blink);
}

void CButtonFaces::DrawEffect(const PageButton &button, const CEffectScene &scene) {
    needsEdge = false;
    painter.setPen(Qt::NoPen);
    painter.setBrush(CSkinManager::Color(SkinColor::Panel));
    painter.drawRoundedRect(button.rect.adjusted(2, 2, -2, -2), 8, 8);
    DrawTile(button.rect, button.active ? ButtonPiece::Running : ButtonPiece::Effect);

    SetTextColor(button, SkinColor::EffectText);
    const QRect title = button.TitleRect();
    // A slider takes the lower half.
    const QRect name = !IsFlat(button)          ? button.rect.adjusted(8, 30, -8, -24)
                       : scene.IsPresetEffect() ? title.adjusted(scene.button.size > 0 ? 28 : 20, 0, -2, 0)
                                                : title.adjusted(28, 0, -2, 14);
    if (scene.IsPresetEffect()) {
        WrappedText(name, scene.name);
        DrawPreset(button, *static_cast<const CPresetEffect *>(scene.FirstEffect()));
        return;
    }
    DrawBottom(button, scene, false);
    WrappedText(name, scene.name);
    const QPoint corner = title.topLeft() + QPoint(2, 2);
    const SkinPicture icon = KindIcon(scene.FirstEffect());
    if (icon) {
        Icon(corner, CSkinManager::Picture(icon));
        return;
    }
    painter.setPen(QColor(100, 100, 100));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(QRect(corner, kKindIcon));
}

void CButtonFaces::DrawPreset(const PageButton &button, const CPresetEffect &effect) {
    const QPixmap picture = PresetPicture(effect);
    const int side = button.Look()->size == 0 ? 16 : 24;
    if (!picture.isNull()) {
        painter.drawPixmap(QRect(button.TitleRect().topLeft() + QPoint(2, 2), QSize(side, side)), picture);
    }
    if (button.SliderEffect()) {
        DrawSlider(button, effect);
    }
}

void CButtonFaces::DrawSlider(const PageButton &button, const CPresetEffect &effect) {
    const QRect track = button.SliderRect(), range = button.SliderRange();
    DrawSliderTrack(painter, QRect(track.topLeft(), QSize(track.width(), 24)), Qt::Horizontal, SliderPiece::ButtonLeft);

    const int knob = range.left() + range.width() * effect.value / 100;
    if (CSkinManager::Skin() == 2) {
        if (effect.value > 0) {
            painter.fillRect(QRect(QPoint(range.left() - 14, range.top() + 8), QPoint(knob, range.top() + 14)),
                             QColor(85, 110, 255));
        }
        Icon(QPoint(knob - 19, range.top()), CSkinManager::Picture(SliderPiece::ButtonKnob));
        return;
    }
    Icon(QPoint(knob - 12, range.top()), CSkinManager::Picture(SliderPiece::ButtonKnob));
    QRect free(range.topLeft(), QSize(range.width(), 24));
    if (free.center().x() < knob) {
        free.setRight(knob - 12);
    } else {
        free.setLeft(knob + 12);
    }
    // Over the track, which is as dark as the light skin's texts.
    needsEdge = CSkinManager::Skin() != 1;
    painter.setPen(needsEdge ? CSkinManager::Color(SkinColor::EffectText) : QColor(Qt::black));
    Text(free, Qt::AlignCenter,
         effect.inPercent ? QStringLiteral("%1 %").arg(effect.value) : QString::number(effect.value));
}

// --- Trigger buttons

void CButtonFaces::DrawCommand(const PageButton &button, const CTriggerButtonData &command) {
    DrawGround(button, command.button, ButtonPiece::TriggerCover);
    if (!command.button.displayInfos) {
        return;
    }
    SetTextColor(button, SkinColor::TriggerText);
    const QRect rect = button.rect;
    WrappedText(IsFlat(button) ? rect.adjusted(36, 4, -36, -20) : rect.adjusted(8, 34, -8, -24), command.name);
    Icon(rect.topLeft() + QPoint(8, 8), Readable(CSkinManager::Picture(Icon24::TriggerButton)));
    if (command.mode == CTriggerButtonData::StartStop) {
        Icon(rect.topRight() + QPoint(-31, 8), Readable(CSkinManager::Picture(Icon24::StopCorner)));
    }
    QPoint place = rect.bottomLeft() + QPoint(6, -21);
    if (command.timeTrigger.hasStart) {
        Icon(place, Icon16::Clock);
    }
    DrawTriggers(command.triggers, place);
}
