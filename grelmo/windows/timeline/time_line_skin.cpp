/*
 * Gives the shared time line widgets the look of the mapper. Colour and picture roles are
 * translated through two tables into those of the skin, which is asked anew at each call, so
 * nothing is cached here. PaintBlock sorts the blocks by kind: scenes become a box with a preview,
 * transitions a shape that shows their neighbours, and the rest a box coloured by its place in the
 * line. A selected block swaps its own colour for the common one before it is painted.
 */
#include "grelmo/windows/timeline/time_line_skin.h"

#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme.h"
#include "grelmo/project/scenes/matrix_scene.h"
#include "grelmo/project/timeline/time_blocks.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kBarHeight = 88, kZoomArrowStep = 1;
constexpr int kMargin = 4, kPreviewSize = 24, kNarrowestLabel = 19;
constexpr int kNarrowestFramed = 3;  // a thinner block would be all frame

constexpr QRgb kStandAloneColors[] = {qRgb(138, 168, 228), qRgb(186, 166, 225), qRgb(240, 158, 159),
                                      qRgb(216, 171, 192), qRgb(154, 191, 180), qRgb(189, 205, 159),
                                      qRgb(247, 182, 131)};

// A new role needs a row at the position of its enum value. Two roles may share one skin colour,
// as the selected media block and the current block do.
constexpr std::pair<LineCol, SkinColor> kColors[] = {
    {LineCol::Ground, SkinColor::TimeLine},
    {LineCol::MusicLine, SkinColor::MusicLine},
    {LineCol::VideoLine, SkinColor::VideoLine},
    {LineCol::StandAloneLine, SkinColor::StandAloneLine},
    {LineCol::OddLine, SkinColor::OddLine},
    {LineCol::EvenLine, SkinColor::EvenLine},
    {LineCol::DropPlace, SkinColor::DropLine},
    {LineCol::MusicBlock, SkinColor::MusicBlock},
    {LineCol::VideoBlock, SkinColor::VideoBlock},
    {LineCol::SelectedMediaBlock, SkinColor::SelectedBlock},
    {LineCol::BlockFrame, SkinColor::BlockOutline},
    {LineCol::MediaText, SkinColor::MediaBlockText},
    {LineCol::Wave, SkinColor::Wave},
    {LineCol::LoopSeam, SkinColor::LoopLine},
    {LineCol::CurrentBlock, SkinColor::SelectedBlock},
    {LineCol::RubberBand, SkinColor::SelectionFrame},
};
// Color() takes the row by the role's number without comparing the role. A missing or swapped row
// would give a wrong colour or read past the end, so it has to stop the build here.
static_assert(HasEachRoleInOrder(kColors));

// The rows draw on picture sets of several sizes, so the row decides how large a role's picture
// is. Picture() relies on the order just as Color() does.
constexpr std::pair<LinePic, SkinPicture> kPictures[] = {
    {LinePic::Play, Icon24::Play},
    {LinePic::PlayTimeCode, Icon24::PlayTimeCode},
    {LinePic::Stop, Icon24::Stop},
    {LinePic::Pause, Icon24::Pause},
    {LinePic::Record, Icon24::Record},
    {LinePic::Open, Icon24::Open},
    {LinePic::Import, Icon24::Import},
    {LinePic::Previous, Icon24::Previous},
    {LinePic::Next, Icon24::Next},
    {LinePic::Undo, Icon24::Undo},
    {LinePic::Redo, Icon24::Redo},
    {LinePic::Unlocked, Icon24::Unlocked},
    {LinePic::Locked, Icon24::Locked},
    {LinePic::LiveRecord, Icon24::LiveRecord},
    {LinePic::Options, Icon24::Options},
    {LinePic::Add, Icon24::AddMarker},
    {LinePic::Remove, Icon24::RemoveMarker},
    {LinePic::Color, Icon32::Palette},
    {LinePic::LockMarkers, Icon24::LockMarkers},
    {LinePic::MoveWithMarkers, Icon24::MoveWithMarkers},
    {LinePic::Go, Icon24::GoToMarker},
    {LinePic::Triggers, Icon24::Triggers},
    {LinePic::PauseMarker, Icon24::PauseMarker},
    {LinePic::Rename, Icon24::Rename},
    {LinePic::BeatsOff, Icon32::Beat},
    {LinePic::BeatsOn, Icon32::BeatOn},
    {LinePic::LoopOff, Icon32::LoopOff},
    {LinePic::LoopOn, Icon32::LoopOn},
    {LinePic::SmallAdd, Icon16::Add},
    {LinePic::SmallRemove, Icon16::Remove},
    {LinePic::SmallRename, Icon16::Rename},
    {LinePic::SmallCopy, Icon16::Copy},
    {LinePic::SmallPaste, Icon16::Paste},
    {LinePic::SmallSize, Icon16::Size},
    {LinePic::SmallUpdate, Icon16::Refresh},
    {LinePic::SmallColor, Icon16::Color},
    {LinePic::SmallDefault, Icon16::Tick},
    {LinePic::SmallPlay, Icon16::Play},
    {LinePic::SmallStop, Icon16::Stop},
    {LinePic::SmallPause, Icon16::Pause},
    {LinePic::SmallRecord, Icon16::Record},
    {LinePic::SmallDock, Icon16::Float},
    {LinePic::SmallClose, Icon16::Close},
    {LinePic::SoundSwitch, Icon32::SoundSwitch},
    {LinePic::ScreenSwitch, Icon32::ScreenSwitch},
    {LinePic::WaveSwitch, Icon32::WaveSwitch},
    {LinePic::FilmHoles, CommonPicture::FilmHoles},
    {LinePic::LoopingBlock, Icon16::Loop},
    {LinePic::RubberBand, CommonPicture::RubberBand},
    {LinePic::OnTop, Icon16::OnTop},
    {LinePic::SoundOn, Icon16::SoundOn},
    {LinePic::SoundOff, Icon16::SoundOff},
    {LinePic::Maximize, Icon16::Maximize},
    {LinePic::Stretch, Icon16::Stretch},
    {LinePic::Adjust, Icon16::Adjust},
    {LinePic::Center, Icon16::Center},
};
static_assert(HasEachRoleInOrder(kPictures));

TimeLineLook::Traits MapperTraits() {
    // The braces give each trait that isn't set below its default value.
    TimeLineLook::Traits traits{};
    traits.barHeight = kBarHeight;
    traits.zoomArrowStep = kZoomArrowStep;
    traits.lineDragFormat = "ol-timeline";
    traits.mediaButtons = traits.redoKey = true;
    return traits;
}

void PaintBox(QPainter &painter, const QRect &rect, const QColor &ground, const QString &text) {
    painter.fillRect(rect, ground);
    // The text starts after margin, preview and another margin, 32 pixels in, and stops 4 before
    // the right edge. With 19 as the least width, a box of 55 pixels gets a label and one of 54
    // doesn't. The room for the preview is kept even where none is painted, as in stand-alone
    // blocks.
    const QRect label = rect.adjusted(2 * kMargin + kPreviewSize, 0, -kMargin, 0);
    if (label.width() >= kNarrowestLabel) {
        // The ground may be any colour a scene was given, so the skin's text colour is fitted to
        // it.
        painter.setPen(ReadableOn(ground, CSkinManager::Color(SkinColor::BlockText)));
        painter.drawText(label, Qt::AlignLeft | Qt::AlignVCenter, text);
    }
    // Drawn last, so that neither ground nor text covers it.
    if (rect.width() >= kNarrowestFramed) {
        DrawFrame(painter, rect, CSkinManager::Color(SkinColor::BlockOutline));
    }
}

void PaintPreview(QPainter &painter, const QRect &rect, const CMatrixScene *scene) {
    // In a box 29 pixels wide the preview fills columns 4 to 27 and leaves the last one to the
    // frame; at 28 it would touch the edge, so it is left out.
    if (rect.width() <= kMargin + kPreviewSize) {
        return;
    }
    const QRect place(rect.left() + kMargin, rect.top() + (rect.height() - kPreviewSize) / 2, kPreviewSize,
                      kPreviewSize);
    // Shows as a black square where there is no scene, and through transparent parts of a preview.
    painter.fillRect(place, Qt::black);
    if (scene) {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(place, CSkinManager::Picture(scene->preview));
    }
}

/// It is high where a scene touches it: a ramp up, a ramp down, or a notch between two.
void PaintTransition(QPainter &painter, const QRect &rect, const CTransitionTimeBlock &block, const QColor &fill) {
    const bool before = block.sceneBefore, after = block.sceneAfter;
    QPolygon outline;
    // The base comes first, then the top from left to right. Only a scene before adds the top left
    // corner, for a ramp down; only one after adds the top right, for a ramp up. Both add the two
    // corners with the centre between them, for the notch. With neither, both corners make a full
    // rectangle.
    outline << rect.bottomRight() << rect.bottomLeft();
    if (before || !after) {
        outline << rect.topLeft();
    }
    if (before && after) {
        outline << rect.center();
    }
    if (after || !before) {
        outline << rect.topRight();
    }
    // In a very narrow block the outline would hide the fill, so it is drawn in the fill's colour.
    painter.setPen(rect.width() >= kNarrowestFramed ? CSkinManager::Color(SkinColor::BlockOutline) : fill);
    painter.setBrush(fill);
    painter.drawPolygon(outline);
    // Otherwise shapes painted later with the same painter would be filled too.
    painter.setBrush(Qt::NoBrush);
}

QColor StandAloneColor(const CTimeLine &line, const CTimeBlock &block) {
    const auto at =
        std::find_if(line.blocks.begin(), line.blocks.end(), [&block](const auto &own) { return own.get() == &block; });
    // The colour follows the position: with seven colours, the blocks at 0 and 7 look alike.
    // Inserting or removing a block therefore changes the colours of those after it.
    return kStandAloneColors[size_t(at - line.blocks.begin()) % std::size(kStandAloneColors)];
}

}  // namespace

CTimeLineSkin::CTimeLineSkin() : TimeLineLook(MapperTraits()) {}

QColor CTimeLineSkin::Color(LineCol role) const {
    return CSkinManager::Color(kColors[int(role)].second);
}

QPixmap CTimeLineSkin::Picture(LinePic role) const {
    return CSkinManager::Picture(kPictures[int(role)].second);
}

QString CTimeLineSkin::ToolBarSheet() const {
    return CSkinManager::StyleSheet(SkinSheet::ToolBar);
}

void CTimeLineSkin::PaintBlock(QPainter &painter, const CTimeLine &line, const CTimeBlock &block, const QRect &rect,
                               bool isSelected) const {
    const auto unlessSelected = [&](const QColor &own) { return isSelected ? Color(LineCol::CurrentBlock) : own; };
    if (const CSceneTimeBlock *scene = CSceneTimeBlock::From(block)) {
        // Red marks a block that has no scene; the selection colour takes precedence over it.
        PaintBox(painter, rect, unlessSelected(scene->scene ? scene->scene->look.color : Qt::red), block.label);
        // Has to follow PaintBox, which fills the whole rectangle.
        PaintPreview(painter, rect, scene->scene);
    } else if (const CTransitionTimeBlock *transition = CTransitionTimeBlock::From(block)) {
        // Red again stands for an empty block, here one without a transition.
        const QColor own = block.IsEmpty() ? Qt::red : CSkinManager::Color(SkinColor::TransitionBlock);
        PaintTransition(painter, rect, *transition, unlessSelected(own));
    } else {
        PaintBox(painter, rect, unlessSelected(StandAloneColor(line, block)), block.label);
    }
}
