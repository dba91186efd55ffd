/*
 * Shows the project's trigger buttons in a grid and turns clicks on them into playing, editing,
 * dragging or a menu. The base panel gets count, place, colour and name through the overrides,
 * which read the current project's list by index. Playing goes to the player, which also tells
 * PaintButton whether a button flashes. Adding, renaming and removing end with SetModified.
 */
#include "grelmo/windows/triggers/triggers_wnd.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/readable_color.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/panels/editor_parts.h"
#include "grelmo/windows/triggers/trigger_button_player.h"

namespace {

constexpr QSize kCell(140, 60);
constexpr int kRadius = 4, kFrameLightness = 150;

OwnedList<CTriggerButtonData> &Buttons() {
    return GetProject()->content.triggerButtons;
}

}  // namespace

CTriggersWnd::CTriggersWnd(CTriggerButtonPlayer &player, QWidget *parent)
    : CButtonPanel(kCell, QStringLiteral("ol-triggerbut"), parent), player(player) {}

// Zero without a project, because Buttons() dereferences the project.
int CTriggersWnd::Count() const {
    return GetProject() ? Buttons().Count() : 0;
}

GridButton &CTriggersWnd::PlaceOf(int index) const {
    return Buttons().At(index)->look;
}

QColor CTriggersWnd::ColorOf(int index) const {
    return Buttons().At(index)->look.color;
}

QString CTriggersWnd::NameOf(int index) const {
    return Buttons().At(index)->name;
}

// Needs a valid selection, since the entry at Selected() is dereferenced.
CTriggerButtonData &CTriggersWnd::SelectedButton() const {
    return *Buttons().At(Selected());
}

void CTriggersWnd::PaintButton(QPainter &painter, int index, const QRect &rect) const {
    const CTriggerButtonData &button = *Buttons().At(index);
    const ButtonLook &look = button.look;
    const bool flashes = player.IsFlashing(index);
    const QColor color = flashes ? CSkinManager::Color(SkinColor::TopScene) : look.color;
    const QPixmap picture = look.HasPicture() ? GetPhoto(painter, look.picture, BodyOf(rect).size()) : QPixmap();
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    // A button without a picture, or whose picture comes back null, gets a plain body in its
    // colour.
    if (picture.isNull()) {
        painter.setPen(QPen(color.lighter(kFrameLightness), 2));
        painter.setBrush(color);
        painter.drawRoundedRect(BodyOf(rect), kRadius, kRadius);
    } else {
        painter.drawPixmap(BodyOf(rect), flashes ? GetVeiledPicture(picture, color) : picture);
    }
    // The text has to stand out from what lies under it: the current colour on a plain or veiled
    // body, black on a picture shown as it is.
    painter.setPen(
        ReadableOn(picture.isNull() || flashes ? color : QColor(Qt::black), CSkinManager::Color(SkinColor::Text)));
    painter.drawText(BodyOf(rect), Qt::AlignCenter | Qt::TextWordWrap, button.name);
}

bool CTriggersWnd::AddTriggerButton() {
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return false;
    }
    // The number is the count plus one, so after three buttons comes "Trigger #4". It is no
    // identity: after a removal the same name can come up again. The first entry covers the whole
    // selection, so a new button is not empty.
    Buttons()
        .Append(std::make_unique<CTriggerButtonData>(QStringLiteral("Trigger #%1").arg(Count() + 1)))
        ->AddEntry(GetProject()->choices.WholeSelection());
    ShowAdded();
    GetMainWnd().SetModified();
    return true;
}

void CTriggersWnd::EditTriggerButton(int index) {
    if (GetMainWnd().Lock().CheckLock(kLockEditButtons) && Buttons().IsValid(index)) {
        editTrigger(index);
    }
}

void CTriggersWnd::RenameTriggerButton() {
    const QString name = AskText(this, Translate(Text::Rename), Translate(Text::Name) + " :", SelectedButton().name);
    // The selection may have changed while the box was open, so it is looked at again. An empty
    // answer changes nothing.
    if (!name.isEmpty() && Selected() >= 0) {
        SelectedButton().name = name;
        update();
        GetMainWnd().SetModified();
    }
}

void CTriggersWnd::RemoveTriggerButton() {
    if (!AskToRemove(this, NameThings({}, {SelectedButton().name})) || Selected() < 0) {
        return;
    }
    // The player keeps plain pointers to the buttons that flash, so it must let go before the
    // project removes this one. The selection is cleared afterwards, as the old index would now
    // mean the next button or none.
    player.ForgetButton(&SelectedButton());
    GetProject()->editing.RemoveTriggerButton(Selected());
    Select(-1);
    Relayout();
    GetMainWnd().SetModified();
}

void CTriggersWnd::Pressed(const QMouseEvent &event) {
    // The order decides when several apply: the trigger editor on Alt, then the right button, then
    // Ctrl or the editing mode, then Shift, and last the plain click that plays.
    if (Selected() < 0 || EditButtonTriggerOnAlt(SelectedButton().triggers, SelectedButton().timeTrigger)) {
        return;
    }
    if (event.button() == Qt::RightButton) {
        ShowButtonMenu(event.globalPos());
    } else if (isEditing || event.modifiers().testFlag(Qt::ControlModifier)) {
        EditTriggerButton(Selected());
    } else if (event.modifiers().testFlag(Qt::ShiftModifier)) {
        StartDrag(event.pos());
    } else {
        player.ActivateTriggerButton(Selected(), true);
    }
}

void CTriggersWnd::ShowButtonMenu(const QPoint &globalPos) {
    QMenu &menu = *NewPopupMenu(this);
    // Edit asks for no lock here because EditTriggerButton does. The commands look up the selected
    // button when they run, not when the menu is built.
    menu.addAction(CSkinManager::Picture(Icon16::Edit), Translate(Text::Edit), this,
                   [this] { EditTriggerButton(Selected()); });
    AddCommand(menu, Icon24::Triggers, Translate(Text::Triggers), kLockEditButtons,
               [this] { EditButtonTrigger(SelectedButton().triggers, SelectedButton().timeTrigger, this); });
    AddSizeMenu(menu);
    // Renaming and removing are left out while clicks open buttons in the editor.
    if (!isEditing) {
        AddCommand(menu, Icon16::Rename, Translate(Text::Rename), kLockEditButtons, [this] { RenameTriggerButton(); });
        AddCommand(menu, Icon16::Remove, Translate(Text::Remove), kLockAddButtons, [this] { RemoveTriggerButton(); });
    }
    PopUpBeside(menu, globalPos);
}
