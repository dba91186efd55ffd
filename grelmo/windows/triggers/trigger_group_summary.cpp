/*
 * Draws one part of a trigger entry as a small square and takes buttons dragged onto it. The part
 * is fixed at construction and picks both the picture and the drag format that is accepted.
 * SetEntry hands over the entry, paintEvent reads it, through Picture for all parts but the
 * selection, and a drop passes the dragged button's index to buttonDropped.
 */
#include "grelmo/windows/triggers/trigger_group_summary.h"

#include <QDropEvent>
#include <QMimeData>
#include <QPainter>

#include "grelmo/project/scenes/trigger_button_data.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/selection_preview.h"
#include "grelmo/windows/selections/selections_wnd.h"
#include "grelmo/windows/transitions/transitions_wnd.h"

namespace {

constexpr int kSide = 58, kInset = 5;

// In the order of EntryPart, as the part is the index; both fades take transitions. Type has no
// element here: the constructor refuses drops for it, so dragEnterEvent does not index past the
// end.
constexpr const char *kDragFormats[] = {CSelectionsWnd::kDragFormat, CTransitionsWnd::kDragFormat,
                                        CScenesWnd::kDragFormat, CTransitionsWnd::kDragFormat};
constexpr Icon48 kTypeIcons[] = {Icon48::Starts, Icon48::Stops, Icon48::StartsAndStops};

}  // namespace

CTriggerGroupSummary::CTriggerGroupSummary(EntryPart part, QWidget *parent) : QWidget(parent), part(part) {
    setFixedSize(kSide, kSide);
    setAcceptDrops(part != EntryPart::Type);
}

void CTriggerGroupSummary::SetEntry(const CTriggerEntry *shown) {
    // Just the pointer is kept, so set another entry or null before this one ends.
    entry = shown;
    update();
}

QPixmap CTriggerGroupSummary::Picture() const {
    if (part == EntryPart::Type) {
        return CSkinManager::Picture(kTypeIcons[size_t(entry->type)]);
    }
    if (part == EntryPart::Scene) {
        return entry->scene ? ScenePicture(*entry->scene) : QPixmap();
    }
    const CTransition *transition = part == EntryPart::FadeIn ? entry->fadeIn : entry->fadeOut;
    return transition ? TransitionIcon(*transition) : QPixmap();
}

void CTriggerGroupSummary::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(isHovered ? SkinColor::Hover : SkinColor::Panel));
    const QRect room = rect().adjusted(kInset, kInset, -kInset, -kInset);
    bool isFilled = entry;
    if (entry && part == EntryPart::Selection) {
        PaintSelectionPreview(painter, room, entry->selection);
    } else if (entry) {
        const QPixmap picture = Picture();
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(room, picture);
        // A scene or fade that is not set gives a null picture, and the frame is then dashed as
        // for no entry.
        isFilled = !picture.isNull();
    }
    painter.setPen(QPen(CSkinManager::Color(SkinColor::Frame), 1, isFilled ? Qt::SolidLine : Qt::DashLine));
    // One pixel less, since a pen of width 1 draws the right and bottom edges just outside the
    // rectangle.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

void CTriggerGroupSummary::SetHover(bool on) {
    isHovered = on;
    update();
}

void CTriggerGroupSummary::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(QLatin1String(kDragFormats[size_t(part)])));
    SetHover(event->isAccepted());
}

void CTriggerGroupSummary::dragLeaveEvent(QDragLeaveEvent *) {
    SetHover(false);
}

void CTriggerGroupSummary::dropEvent(QDropEvent *event) {
    SetHover(false);
    // The source is null for a drag from another program, and then nothing is handed on.
    if (const auto *panel = dynamic_cast<CButtonPanel *>(event->source())) {
        buttonDropped(panel->Selected());
        event->acceptProposedAction();
    }
}
