/*
 * Builds the frame that preset controls have in common: a header with the drag handle and a menu
 * button, and an empty body that derived classes fill. The constructor takes display mode and size
 * from the show's record, and the setters write them back before they call UpdateDisplay. That
 * calls the pure virtual ShowParts, so this constructor can't run it and the derived ones must,
 * once their parts exist. Dropping, highlighting and the signal of a drop come from the base
 * class.
 */
#include "tarvik/windows/presets/preset_ctrl.h"

#include <QActionGroup>
#include <QBoxLayout>
#include <QMenu>
#include <QPainter>
#include <QToolButton>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kSmallHeight = 164;
constexpr int kHeaderHeight = 22;
constexpr int kMenuButtonWidth = 34;
constexpr QSize kHeaderIcon(16, 16);

// Asked at the moment of the action, not when the control is built, so a control that exists
// already follows the lock as it is now.
bool MayArrange() {
    return GetMainWnd().Lock().CheckLock(kLockPresetPlaces);
}

}  // namespace

CPresetCtrl::CPresetCtrl(const Setup &setup, const QString &handleText, QWidget *parent)
    : CPresetSlot(parent),
      setup(setup),
      header(new QHBoxLayout),
      body(new QVBoxLayout(this)),
      handle(new CToolBarDragDrop(0, handleText, this)),
      menu(new QMenu(this)) {
    setObjectName(setup.title);
    setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Expanding);
    if (const PresetConfig *config = Config()) {
        // displayMode is later used as an index into the three displayActions, so a stored number
        // outside 0 to 2, such as 7, must not get through.
        const bool isKnown = config->displayType >= CursorDisplay && config->displayType <= DefaultDisplay;
        displayMode = isKnown ? DisplayMode(config->displayType) : DefaultDisplay;
        // A negative size means that the user hasn't chosen yet. With -1 the setup decides; 0
        // gives Big and 1 gives Small, whatever startsSmall says.
        const bool isSmall = config->displaySize < 0 ? setup.startsSmall : config->displaySize > 0;
        sizeMode = isSmall ? Small : Big;
    }

    body->setContentsMargins(1, 1, 1, 1);
    body->setSpacing(0);
    body->addLayout(header);
    header->addWidget(handle, 1);
    handle->setFixedHeight(kHeaderHeight);
    connect(handle, &CToolBarDragDrop::startDrag, this, &CPresetCtrl::startDrag);

    menuButton = AddHeaderButton(CSkinManager::Picture(Icon16::Minus), Translate(Text::Minimize));
    // AddHeaderButton has put the button before the handle. Taking it out and adding it again
    // moves it to the right end; it stays a child of this control all the while.
    header->removeWidget(menuButton);
    header->addWidget(menuButton);
    // Replaces the square width from AddHeaderButton, since this button shows a menu arrow beside
    // its icon.
    menuButton->setFixedWidth(kMenuButtonWidth);
    // Only the arrow opens the menu; a click on the rest of the button gives clicked and so
    // minimises.
    menuButton->setPopupMode(QToolButton::MenuButtonPopup);
    menuButton->setMenu(menu);
    connect(menuButton, &QToolButton::clicked, this, [this] {
        if (MayArrange()) {
            emit minimize();
        }
    });
    CreateMenu();
}

PresetConfig *CPresetCtrl::Config() const {
    return GetShow()->Content().allFixturesGroup->GetPresetConfig(setup.profile, setup.channelType, setup.index);
}

// --- Header and menu

void CPresetCtrl::AddToHeader(QWidget *widget) {
    // The handle moves one place to the right with each insertion, so widgets stand from left to
    // right in the order in which they were added.
    header->insertWidget(header->indexOf(handle), widget);
}

QToolButton *CPresetCtrl::AddHeaderButton(const QPixmap &icon, const QString &toolTip) {
    auto *button = new QToolButton(this);
    button->setAutoRaise(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setFixedSize(kHeaderHeight, kHeaderHeight);
    button->setIconSize(kHeaderIcon);
    button->setIcon(icon);
    button->setToolTip(toolTip);
    AddToHeader(button);
    return button;
}

void CPresetCtrl::AddFineButton() {
    if (setup.has16Bit) {
        // The tip is taken from fineAction, which CreateMenu has made under the same condition, so
        // it isn't null here.
        fineButton = AddHeaderButton({}, fineAction->text());
        connect(fineButton, &QToolButton::clicked, this, &CPresetCtrl::OnShow16Bit);
    }
}

QAction *CPresetCtrl::AddMenuSwitch(const QString &text) {
    auto *action = new QAction(text, menu);
    action->setCheckable(true);
    // While mergeAction is still null, Qt appends the entry, so CreateMenu gets its entries in the
    // order of its calls. Switches that derived classes add afterwards land just above the merge
    // entry.
    menu->insertAction(mergeAction, action);
    return action;
}

void CPresetCtrl::CreateMenu() {
    if (setup.has16Bit) {
        fineAction = AddMenuSwitch(QStringLiteral("16 Bit"));
        connect(fineAction, &QAction::triggered, this, &CPresetCtrl::OnShow16Bit);
        menu->addSeparator();
    }

    // In the order of DisplayMode, whose value is the index.
    constexpr Text kDisplayTexts[] = {Text::CursorDisplay, Text::PresetDisplay, Text::DefaultDisplay};
    // An action group is exclusive by default: ticking one display unticks the other two.
    auto *displays = new QActionGroup(menu);
    for (const DisplayMode mode : {CursorDisplay, PresetDisplay, DefaultDisplay}) {
        displayActions[mode] = displays->addAction(AddMenuSwitch(Translate(kDisplayTexts[mode])));
        // triggered comes only when an entry is activated, not from setChecked, so the ticks that
        // UpdateMenu sets don't change the display.
        connect(displayActions[mode], &QAction::triggered, this, [this, mode] {
            if (MayArrange()) {
                SetDisplayMode(mode);
                GetDesk().state.showChanges.Add();
            }
        });
    }
    menu->addSeparator();

    sizeAction = AddMenuSwitch(Translate(Text::BigSize));
    connect(sizeAction, &QAction::triggered, this, [this] {
        if (MayArrange()) {
            SetSizeMode(IsSmall() ? Big : Small);
            emit sizeModeChanged();
        }
    });

    mergeAction = AddMenuSwitch(Translate(Text::MergeCommonChannels));
    // The channel is used without a test because UpdateMenu hides this entry when there is none.
    // It asks for the opposite of the present setting: a common channel is to be split, a separate
    // one merged.
    connect(mergeAction, &QAction::triggered, this,
            [this] { emit mergeChannels(setup.channel->type, !setup.channel->common); });
    connect(menu, &QMenu::aboutToShow, this, &CPresetCtrl::UpdateMenu);
}

/// An entry that the lock refused has ticked itself all the same.
void CPresetCtrl::UpdateMenu() {
    if (fineAction) {
        fineAction->setChecked(isFineShown);
    }
    // The group unticks the other displays by itself.
    displayActions[displayMode]->setChecked(true);
    sizeAction->setChecked(!IsSmall());
    // Merging makes sense only where the profile has more than one channel of this type.
    mergeAction->setVisible(setup.profile && setup.channel && setup.profile->HasSeveralOfType(setup.channel->type));
    mergeAction->setChecked(setup.channel && setup.channel->common);
}

void CPresetCtrl::FixInPlace() {
    menuButton->hide();
    handle->unsetCursor();
    setAcceptDrops(false);
}

// --- Display

void CPresetCtrl::OnShow16Bit() {
    // Not part of the record, so a new control starts without its fine part.
    isFineShown = !isFineShown;
    UpdateDisplay();
}

void CPresetCtrl::SetSizeMode(SizeMode mode) {
    sizeMode = mode;
    // Going to Small switches the fine part off for good: a later change back to Big doesn't bring
    // it back.
    isFineShown = isFineShown && mode == Big;
    if (PresetConfig *config = Config()) {
        config->displaySize = mode;
    }
    UpdateDisplay();
}

void CPresetCtrl::SetDisplayMode(DisplayMode mode) {
    displayMode = mode;
    if (PresetConfig *config = Config()) {
        config->displayType = mode;
    }
    UpdateDisplay();
}

void CPresetCtrl::UpdateDisplay() {
    if (fineButton) {
        fineButton->setIcon(CSkinManager::Picture(isFineShown ? Icon16::FineShown : Icon16::FineHidden));
        fineButton->setVisible(displayMode != PresetDisplay);
    }
    ShowParts();
    // Both size hints depend on what has just changed, and the surrounding layout asks for them
    // again only after this.
    updateGeometry();
}

QSize CPresetCtrl::Needed(int height) const {
    // Takes the larger value in each direction. If the body needs 120 x 200, the wanted width is 0
    // and the height 164, the result is 120 x 200.
    return body->minimumSize().expandedTo({WantedWidth(), height});
}

QSize CPresetCtrl::sizeHint() const {
    // 328 for a big control against 164 for a small one, so two small ones stacked ask for as much
    // height as a big one, unless their parts need more.
    return Needed(IsSmall() ? kSmallHeight : 2 * kSmallHeight);
}

/// In a low pane a big control shrinks before anything is cut off.
QSize CPresetCtrl::minimumSizeHint() const {
    return Needed(kSmallHeight);
}

void CPresetCtrl::paintEvent(QPaintEvent *) {
    const SkinColor bottom = setup.isMaster ? SkinColor::MasterControl : SkinColor::Panel;
    QLinearGradient ground(0, 0, 0, height() - 1);
    ground.setColorAt(0, CSkinManager::Color(SkinColor::PanelLight));
    // Under a dragged control both ends get the same colour, so the ground turns flat and a master
    // loses its tint until the drag leaves.
    ground.setColorAt(1, CSkinManager::Color(IsHighlighted() ? SkinColor::PanelLight : bottom));
    QPainter painter(this);
    DrawBox(painter, rect(), ground, CSkinManager::Color(SkinColor::Frame));
}
