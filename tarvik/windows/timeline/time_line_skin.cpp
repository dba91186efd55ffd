/*
 * Gives the shared time line the look of the desk. Two tables translate the time line's roles for
 * colours and pictures into those of the skin, DeskTraits sets measures and habits, and PaintBlock
 * draws a scene's block in the colour of its button. Color and Picture use a role's number as the
 * index into its table, so the order of the entries matters and is checked when compiling.
 */
#include "tarvik/windows/timeline/time_line_skin.h"

#include "common/widgets/frame.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/timeline/scene_time_block.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kBarHeight = 70, kZoomArrowStep = 5;
// The label loses the margin on both sides, so a block must be at least 27 wide to show its text:
// 27 - 2 * 4 = 19.
constexpr int kLabelMargin = 4, kNarrowestLabel = 19;
constexpr int kNarrowestFramed = 3;  // a thinner block would be all frame

// A new role needs its entry at the same position as in LineCol. Roles may share a colour of the
// skin, as StandAloneLine and OddLine do, or CurrentBlock and RubberBand.
constexpr std::pair<LineCol, SkinColor> kColors[] = {
    {LineCol::Ground, SkinColor::TimeLine},
    {LineCol::MusicLine, SkinColor::MusicLine},
    {LineCol::VideoLine, SkinColor::VideoLine},
    {LineCol::StandAloneLine, SkinColor::OddLine},
    {LineCol::OddLine, SkinColor::OddLine},
    {LineCol::EvenLine, SkinColor::EvenLine},
    {LineCol::DropPlace, SkinColor::DropRectangle},
    {LineCol::MusicBlock, SkinColor::MusicBlock},
    {LineCol::VideoBlock, SkinColor::VideoBlock},
    {LineCol::SelectedMediaBlock, SkinColor::SelectedMediaBlock},
    {LineCol::BlockFrame, SkinColor::BlockFrame},
    {LineCol::MediaText, SkinColor::MediaBlockText},
    {LineCol::Wave, SkinColor::Wave},
    {LineCol::LoopSeam, SkinColor::LoopSeam},
    {LineCol::CurrentBlock, SkinColor::Current},
    {LineCol::RubberBand, SkinColor::Current},
};
// Without this check two swapped entries would still compile and show wrong colours, and a missing
// one at the end would let Color read behind the table.
static_assert(HasEachRoleInOrder(kColors));

// In the order of LinePic. The roles for beats and loops have an empty entry here, which can't be
// left out, because all the roles after them would then get the picture of their neighbour.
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
    {LinePic::Add, Icon24::Add},
    {LinePic::Remove, Icon24::Remove},
    {LinePic::Color, Icon24::Color},
    {LinePic::LockMarkers, Icon24::LockMarkers},
    {LinePic::MoveWithMarkers, Icon24::MoveWithMarkers},
    {LinePic::Go, Icon24::GoToMarker},
    {LinePic::Triggers, Icon24::Triggers},
    {LinePic::PauseMarker, Icon24::PauseMarker},
    {LinePic::Rename, Icon24::Rename},
    {LinePic::BeatsOff, {}},
    {LinePic::BeatsOn, {}},
    {LinePic::LoopOff, {}},
    {LinePic::LoopOn, {}},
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
    {LinePic::SmallDock, Icon16::Padlock},
    {LinePic::SmallClose, Icon16::Close},
    {LinePic::SoundSwitch, Icon32::SoundSwitch},
    {LinePic::ScreenSwitch, Icon32::ScreenSwitch},
    {LinePic::WaveSwitch, Icon32::WaveSwitch},
    {LinePic::FilmHoles, CommonPicture::FilmHoles},
    {LinePic::LoopingBlock, Icon16::LoopingBlock},
    {LinePic::RubberBand, CommonPicture::RubberBand},
    {LinePic::OnTop, Icon16::Pin},
    {LinePic::SoundOn, Icon16::SoundOn},
    {LinePic::SoundOff, Icon16::SoundOff},
    {LinePic::Maximize, Icon16::Maximize},
    {LinePic::Stretch, Icon16::Stretch},
    {LinePic::Adjust, Icon16::Adjust},
    {LinePic::Center, Icon16::Center},
};
static_assert(HasEachRoleInOrder(kPictures));

TimeLineLook::Traits DeskTraits() {
    // The braces initialize the traits that aren't set below, so they don't hold random values.
    TimeLineLook::Traits traits{};
    traits.barHeight = kBarHeight;
    traits.zoomArrowStep = kZoomArrowStep;
    traits.lineDragFormat = "vn-timeline";
    traits.menuAddsBelow = traits.markerLockHoldsTimes = true;
    return traits;
}

}  // namespace

CTimeLineSkin::CTimeLineSkin() : TimeLineLook(DeskTraits()) {}

// Looks up the skin at each call and keeps no colour, so a change of the skin's colours shows with
// the next painting.
QColor CTimeLineSkin::Color(LineCol role) const {
    return CSkinManager::Color(kColors[int(role)].second);
}

QPixmap CTimeLineSkin::Picture(LinePic role) const {
    return CSkinManager::Picture(kPictures[int(role)].second);
}

QString CTimeLineSkin::ToolBarSheet() const {
    return CSkinManager::StyleSheet(SkinSheet::ToolBar);
}

// Paints from the back to the front: ground, picture, label, frame. Each step may cover the one
// before, so the order has to stay.
void CTimeLineSkin::PaintBlock(QPainter &painter, const CTimeLine &, const CTimeBlock &block, const QRect &rect,
                               bool isSelected) const {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    // Red marks a block of another kind or an empty one. The scene is read without a check of its
    // own, so this relies on IsEmpty being true for a block that has no scene.
    QColor color = sceneBlock && !block.IsEmpty() ? sceneBlock->scene->button.color : QColor(Qt::red);
    if (!color.isValid()) {
        color = CSkinManager::Color(SkinColor::Panel);  // as its button on the page
    }
    // A selected block gets its picture without the scene's colour beneath it.
    if (!isSelected) {
        painter.fillRect(rect, color);
    }
    // Drawn into the whole rectangle, so the picture is stretched to the length of the block.
    painter.drawPixmap(rect, CSkinManager::Picture(isSelected ? CommonPicture::BlockSelected : CommonPicture::Block));
    const QRect label = rect.adjusted(kLabelMargin, 0, -kLabelMargin, 0);
    if (label.width() >= kNarrowestLabel) {
        // The text colour is chosen against what lies behind it: the current colour when selected,
        // otherwise the block's own, including the red and the panel's colour from above. A
        // scene's button may have any colour, so one fixed text colour could become unreadable.
        const QColor ground = isSelected ? CSkinManager::Color(SkinColor::Current) : color;  // about the picture's
        painter.setPen(ReadableOn(ground, CSkinManager::Color(SkinColor::SceneBlockText)));
        painter.drawText(label, Qt::AlignLeft | Qt::AlignVCenter, block.label);
    }
    // Comes after the label so that text can't run over the frame.
    if (rect.width() >= kNarrowestFramed) {
        DrawFrame(painter, rect, Color(LineCol::BlockFrame));
    }
}
