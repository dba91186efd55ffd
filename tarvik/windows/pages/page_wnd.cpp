/*
 * Shows either the buttons of the current page or those of the effects, and turns mouse events
 * into playing, editing, menus and dragging. LayoutButtons places the buttons as soon as the width
 * is known; Tick later repaints just the parts that changed. A press remembers its button in
 * `selected`, on which the following moves and the release act, so a slider follows the mouse and
 * a held scene ends when let go. Buttons are copied before acting on them, because an action can
 * lay them out again.
 */
#include "tarvik/windows/pages/page_wnd.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QWindow>

#include "common/triggers/trigger_match.h"
#include "common/widgets/program/steady_clicks.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/live/live_opt_wnd.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/buttons/button_faces.h"
#include "tarvik/windows/pages/buttons/button_password.h"
#include "tarvik/windows/pages/buttons/command_buttons.h"

namespace {

// The marks of running fades show for 4 of 10 ticks.
constexpr int kBlinkTicks = 10, kShownTicks = 4;
// Nobody reads a time 40 times a second. The buttons take turns, so that no tick paints them all.
constexpr int kTimeTicks = 4;

// These are the numbers saved with a page and its options dialogue uses them as positions in its
// box, so the order is fixed.
enum DisplayMode { kStretch, kKeepProportions, kCentre };

bool MayPlay() {
    return GetMainWnd().Lock().CheckLock(kLockPlayButtons);
}

}  // namespace

CPageWnd::CPageWnd(CCommandButtons &commands, QWidget *parent) : QWidget(parent), commands(commands) {
    FollowHand(*this);  // some buttons have a slider
    // Qt then doesn't clear the background, so every paint has to fill its whole area; DrawGround
    // does so first.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setMinimumWidth(CPageButtons::kCellWidth + 20);
    setAcceptDrops(true);
}

// --- What it shows

void CPageWnd::ShowPage() {
    showsEffects = false;
    LayoutButtons();
}

void CPageWnd::ShowEffects() {
    showsEffects = true;
    LayoutButtons();
}

int CPageWnd::ColumnCount() const {
    // At least one, even in a window narrower than a cell: painting divides by this number.
    return std::max(width() / CPageButtons::kCellWidth, 1);
}

/// Before it is shown nobody knows how many columns there are for new buttons. A maximised window gets its width when
/// it comes onto the screen.
bool CPageWnd::HasWidth() const {
    return isVisible() && (!window()->isMaximized() || window()->windowHandle()->isExposed());
}

void CPageWnd::LayoutButtons() {
    // Without a width the layout is put off. The show event or the next paint tries again.
    waitsForWidth = !HasWidth();
    if (waitsForWidth) {
        return;
    }
    // Gives the button that is new in this layout, or null. It points into the list of buttons, so
    // the queued call below takes a copy of its place.
    const PageButton *added = buttons.Layout(showsEffects, ColumnCount());
    // The scroll area learns from this minimum how far it has to scroll; the width never asks for
    // more than the buttons or one cell need.
    setMinimumSize(buttons.Size().expandedTo({CPageButtons::kCellWidth + 20, 0}));
    update();
    if (added) {
        const auto show = [this, place = added->rect] { emit buttonAdded(place); };
        QMetaObject::invokeMethod(this, show, Qt::QueuedConnection);  // the page has yet to grow
    }
}

// For a button whose size has just been changed. Others are moved out of its way first, then
// everything is placed anew.
void CPageWnd::MakeRoom(const PageButton &button) {
    buttons.MakeRoom(button, ColumnCount());
    LayoutButtons();
}

void CPageWnd::MakeRoomForResized() {
    for (const PageButton &button : buttons.All()) {
        const ButtonLook *look = button.Look();
        // The rectangle is still that of the last layout, so a difference shows that the size in
        // the look was changed since. The caller has to lay the page out afterwards.
        if (look &&
            GetButtonSize(look->size, CPageButtons::kCellWidth, CPageButtons::kCellHeight) != button.rect.size()) {
            buttons.MakeRoom(button, ColumnCount());
        }
    }
}

void CPageWnd::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    LayoutButtons();
}

void CPageWnd::ShowClosing() {
    copies.ShowClosing();
    // The buttons and the selection refer to objects of the show that is going, so none of them
    // may be kept for a later event.
    buttons.Clear();
    selected.reset();
    sliderDragged = false;
}

void CPageWnd::SelectionChanged() {
    copies.SelectionChanged();
    PlayingChanged();
}

// --- What moves

void CPageWnd::Tick() {
    // A hidden window keeps its playingChanged mark and catches up at the first tick after it is
    // shown.
    if (!isVisible()) {
        return;
    }
    // However often playing changed since the last tick, the buttons are compared once.
    if (playingChanged) {
        playingChanged = false;
        ShowPlaying();
    }
    // True only when the marks appear or vanish: at ticks 10, 20 and so on, and at 4, 14 and so
    // on. Between these the picture stays the same and needs no paint. The left side does the
    // counting and is evaluated first.
    const bool blinks = ++ticks % kBlinkTicks == 0 || ticks % kBlinkTicks == kShownTicks;
    for (PageButton &button : buttons.All()) {
        const CScene *scene = button.GetScene();
        if (!scene) {
            continue;
        }
        // The button keeps what was last painted, so a scene paused or darkened from anywhere is
        // noticed here without a message.
        if (button.paused != scene->paused || button.dark != scene->blackOut) {
            button.paused = scene->paused;
            button.dark = scene->blackOut;
            update(button.BottomRect());
        }
        if (button.kind != PageButton::Scene || !button.active || !scene->button.displayInfos) {
            continue;
        }
        // With 4 ticks, button 0 is painted at ticks 4 and 8, button 1 at 3 and 7, and so on; each
        // time is renewed every fourth tick.
        if ((ticks + button.index) % kTimeTicks == 0) {
            update(button.TimeRect());
        }
        if (blinks) {
            update(CButtonFaces::FadeMarksRect(button));
        }
    }
}

void CPageWnd::RedrawSliders() {
    for (const PageButton &button : buttons.All()) {
        if (button.SliderEffect()) {
            update(button.SliderRect());
        }
    }
}

void CPageWnd::ShowPlaying() {
    for (PageButton &button : buttons.All()) {
        const bool isRunning = button.IsRunning();
        if (isRunning != button.active) {
            button.active = isRunning;
            update(button.rect);
        }
    }
}

void CPageWnd::DrawGround(QPainter &painter) const {
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::Panel));
    const ShowContent &content = GetShow()->Content();
    const CPage &page = *content.currentPage;
    const bool hasPicture = showsEffects ? content.effectsPictureOn : page.drawPicture;
    const int mode = showsEffects ? content.effectsPictureMode : page.displayMode;
    // A centred picture is drawn at its own size, so no limit is given for it. The others needn't
    // be larger than the screen.
    const QSize most = mode == kCentre ? QSize() : screen()->size();
    const QString file = showsEffects ? content.effectsPicturePath : page.picture;
    const QPixmap picture = hasPicture ? GetPhoto(painter, file, most, Qt::KeepAspectRatioByExpanding) : QPixmap();
    if (picture.isNull()) {
        return;
    }
    QRect target = rect();
    if (mode != kStretch) {
        // Keeping the proportions, a picture of 800 by 400 in a window of 400 by 400 becomes 400
        // by 200, and its top edge lies 100 above the middle.
        const QSize size = mode == kCentre ? picture.size() : picture.size().scaled(target.size(), Qt::KeepAspectRatio);
        target = QRect(target.center() - QPoint(size.width() / 2, size.height() / 2), size);
    }
    painter.drawPixmap(target, picture);
}

void CPageWnd::paintEvent(QPaintEvent *event) {
    if (waitsForWidth) {
        // A paint means that the window is on the screen by now. The layout is queued because it
        // resizes and repaints, which mustn't happen inside a paint event.
        QMetaObject::invokeMethod(this, &CPageWnd::LayoutButtons, Qt::QueuedConnection);
    }
    QPainter painter(this);
    CButtonFaces faces(painter, event->region());
    DrawGround(painter);
    if (drag.IsOver()) {
        // While something is dragged over the page, the free cells are shown. Cells count along
        // the rows: with 4 columns, cell 5 lies in column 1 of row 1.
        const int columns = ColumnCount(), rows = height() / CPageButtons::kCellHeight;
        for (int cell = 0; cell < columns * rows; ++cell) {
            const QPoint corner(cell % columns * CPageButtons::kCellWidth, cell / columns * CPageButtons::kCellHeight);
            painter.drawPixmap(corner, CSkinManager::Picture(ButtonPiece::EmptyCell));
        }
    }
    for (const PageButton &button : buttons.All()) {
        // The marks are on for remainders 0 to 3, which are the same bounds at which Tick asks for
        // a repaint.
        faces.Draw(button, ticks % kBlinkTicks < kShownTicks);
    }
    // Drawn last, so that it lies on top of the buttons.
    if (drag.Mark().isValid()) {
        faces.DrawTile(drag.Mark(), ButtonPiece::DropMark);
    }
}

// --- The mouse

void CPageWnd::mousePressEvent(QMouseEvent *event) {
    // Forgets the button of an earlier press, so a release after a click on empty space does
    // nothing.
    selected.reset();
    if (options && options->isVisible() && !GetOptions()->liveOptionsWindow.onTop) {
        options->close();
    }
    const bool hasMenu = event->button() == Qt::RightButton && !GetOptions()->windowParams.livePanel;
    const PageButton *hit = buttons.At(event->pos());
    if (!hit || !hit->Look()) {
        if (hasMenu) {
            menu.OpenForPage(event->globalPos());
        }
        return;
    }
    // A copy, since `hit` points into the list that a new layout replaces.
    const PageButton button = *hit;
    selected = button;
    // An open options panel follows the click to the scene just pressed.
    if (options && options->isVisible() && button.GetScene()) {
        options->SetScene(*button.GetScene());
    }
    TriggerEditing &triggers = GetMainWnd().Triggers();
    // If this takes the click for editing a trigger, nothing is played or opened by it, whether
    // the edit is accepted or not.
    if (triggers.EditTriggerOnAlt(*button.Triggers())) {
        if (triggers.TriggerEditAccepted()) {
            Redraw(button);
        }
    } else if (event->button() == Qt::RightButton) {
        // A slider moves under either button.
        const bool isPreset = button.GetEffect() && button.GetEffect()->IsPresetEffect();
        // A right click on a preset could move its slider and start it, so it needs the same leave
        // as playing.
        if (isPreset && !MayPlay()) {
            return;
        }
        // A slider moved this way also starts its effect if that isn't running, whereas the left
        // button moves the slider alone.
        if (button.SliderEffect() && button.SliderRect().contains(event->pos())) {
            sliderDragged = DragSlider(button, event->x());
            if (!button.IsRunning()) {
                Start(button);
            }
        } else if (hasMenu) {
            menu.Open(button, event->globalPos());
        }
    } else if (event->modifiers() & Qt::ControlModifier) {
        selected.reset();  // the release has nothing to stop
        emit editWanted(button);
    } else if (event->modifiers() & Qt::ShiftModifier) {
        drag.Start(button, event->pos());
        selected.reset();  // as above, and its number may be another one now
    } else if (event->button() == Qt::LeftButton && MayPlay()) {
        Press(button, event->pos());
    }
}

void CPageWnd::Press(const PageButton &button, const QPoint &point) {
    // The order matters: commands have no scene to fall back on, and the slider and the options
    // corner lie inside the button, so they are tested before the rest of it starts or stops
    // playing.
    if (button.GetCommand()) {
        PressCommand(button, point);
    } else if (button.SliderEffect() && button.SliderRect().contains(point)) {
        sliderDragged = DragSlider(button, point.x());
    } else if (button.HasOptions() && button.CornerRect().contains(point)) {
        ShowOptions(*button.GetScene(), point);
    } else if (button.IsRunning() && !button.GetScene()->triggers[CScene::StartTrigger].autoRelease) {
        Stop(button);
    } else {
        Start(button);  // one that is held ends with the release
    }
    PlayingChanged();
}

void CPageWnd::ShowOptions(CScene &scene, const QPoint &point) {
    // The panel is made at the first use and kept. Its place and height are set just then, so
    // later it reappears where the user left it.
    if (!options) {
        options = new CLiveOptWnd(scene, this);
        connect(options, &CLiveOptWnd::edit, this, &CPageWnd::EditSceneOfOptions);
        options->move(mapToGlobal(point));
        options->resize(options->width(), GetOptions()->liveOptionsWindow.height);
    }
    options->SetScene(scene);
    options->show();
    options->raise();
}

void CPageWnd::EditSceneOfOptions() {
    const auto &all = buttons.All();
    const auto found = std::find_if(all.begin(), all.end(), [this](const PageButton &button) {
        return button.GetScene() && button.GetScene() == options->Scene();
    });
    // The panel may still show a scene that has no button on the page now shown; then there is
    // nothing to edit.
    if (found != all.end()) {
        emit editWanted(PageButton(*found));
    }
}

void CPageWnd::PressCommand(const PageButton &button, const QPoint &point) {
    CTriggerButtonData &command = *button.GetCommand();
    // Only the start and stop mode has a separate stop area. A press anywhere else on the button
    // counts as on.
    const bool stops = command.mode == CTriggerButtonData::StartStop && button.StopRect().contains(point);
    commands.Press(*button.GetPage(), command, !stops);
}

void CPageWnd::Start(const PageButton &button) {
    CShow &show = *GetShow();
    CScene &scene = *button.GetScene();
    const bool isHeld = scene.triggers[CScene::StartTrigger].autoRelease;
    if (CEffectScene *effect = button.GetEffect()) {
        // A held effect is only allowed to start, not to stop; its end is left to LetGo.
        if (isHeld) {
            show.effectPlayback.SwitchEffectScene(*effect, true, false);
        } else {
            show.effectPlayback.StartEffectScene(effect);
        }
    } else {
        // Once answered rightly, the scene stays unlocked and doesn't ask at the next start. A
        // wrong answer leaves it locked and starts nothing.
        if (!scene.password.isEmpty() && !scene.unlocked) {
            scene.unlocked = AskButtonPassword(this, scene.password);
            if (!scene.unlocked || isHeld) {  // after the question it is held no longer
                return;
            }
        }
        if (isHeld) {
            button.GetPage()->ToggleScene(scene, true, false);
        } else {
            button.GetPage()->StartScene(&scene);
        }
    }
    TakeFromLevels(scene.triggers[CScene::StartTrigger]);
    GetDesk().state.showChanges.AddPassing();  // what plays is saved with the show
}

void CPageWnd::Stop(const PageButton &button) {
    if (CEffectScene *effect = button.GetEffect()) {
        GetShow()->effectPlayback.StopEffectScene(*effect, false);
    } else {
        // The scene fades out and its trigger is disarmed along with it.
        button.GetPage()->StopScene(*button.GetScene(), StopFlag::Fade | StopFlag::Disarm);
    }
}

/// Of a held one. What another scene has released meanwhile fades on.
void CPageWnd::LetGo(const PageButton &button) {
    if (CEffectScene *effect = button.GetEffect()) {
        // May stop but not start, the counterpart of Start for a held button.
        GetShow()->effectPlayback.SwitchEffectScene(*effect, false, true);
    } else {
        button.GetPage()->ToggleScene(*button.GetScene(), false, true);
    }
}

bool CPageWnd::DragSlider(const PageButton &button, int x) {
    CPresetEffect *effect = button.SliderEffect();
    if (!effect) {
        return false;
    }
    const QRect range = button.SliderRange();
    // Beside the range the ends are taken, inside it the share in whole percent. With the left
    // edge at 10 and a width of 200, x = 60 gives 50 * 100 / 200 = 25. The last point inside gives
    // 99, and the next one to the right 100.
    effect->value = x < range.left() ? 0 : x > range.right() ? 100 : (x - range.left()) * 100 / range.width();
    // Rendered after the value is set, so the new one goes out; whether the effect is running is
    // passed along.
    GetShow()->effectSteps.RenderPresetEffect(*button.GetEffect(), button.IsRunning());
    Redraw(button);
    return true;
}

void CPageWnd::mouseMoveEvent(QMouseEvent *event) {
    // Follows the mouse even outside the slider, where DragSlider holds the value at 0 or 100.
    if (sliderDragged && selected) {
        DragSlider(*selected, event->x());
    }
}

void CPageWnd::mouseReleaseEvent(QMouseEvent *) {
    sliderDragged = false;
    // Editing, dragging and clicks on empty space leave nothing selected, so their release changes
    // nothing.
    if (!selected) {
        return;
    }
    CTriggerButtonData *command = selected->GetCommand();
    const CScene *scene = selected->GetScene();
    // A command that isn't running, perhaps because its press was refused, gets no release.
    if (command && command->mode == CTriggerButtonData::AutoRelease && selected->IsRunning()) {
        commands.Press(*selected->GetPage(), *command, false);
    } else if (scene && scene->triggers[CScene::StartTrigger].autoRelease) {
        LetGo(*selected);
    }
    PlayingChanged();
}

// --- Dragging buttons

void CPageWnd::dragEnterEvent(QDragEnterEvent *event) {
    // The drag decides whether it can take what is brought; a refusal here keeps further moves
    // from this window.
    event->setAccepted(drag.Move(*event));
}

void CPageWnd::dragMoveEvent(QDragMoveEvent *event) {
    event->setDropAction(Qt::MoveAction);
    event->setAccepted(drag.Move(*event));
}

void CPageWnd::dragLeaveEvent(QDragLeaveEvent *) {
    drag.Leave();
}

void CPageWnd::dropEvent(QDropEvent *event) {
    // A refused drop changes nothing, so the show isn't marked and the source hears that it wasn't
    // taken.
    if (!drag.Drop(*event)) {
        event->ignore();
        return;
    }
    GetDesk().state.showChanges.Add();
    // The buttons have new places in the show, but their rectangles are still the old ones until
    // this.
    LayoutButtons();
    event->setDropAction(Qt::MoveAction);
    event->accept();
}
