/*
 * A scrolling row of equally long cards that shows many items with few widgets. Positions are
 * distances from the start of the list, which lies at the bottom if it is vertical; ViewStart,
 * DistanceOf and Band convert between them and the viewport. Refresh takes the new count and sets
 * the scroll range, then PlaceCards gives the pooled widgets to the visible items. A drag begins
 * in mouseMoveEvent and blocks there, so dropEvent can tell by dragged whether the drop comes from
 * this list.
 */
#include "common/windows/profiles/card_list.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDrag>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

namespace {

constexpr int kGuardMs = 500;
constexpr int kMargin = 8;  // at both ends, to drop something there
constexpr int kDropMarkWidth = 4;
constexpr QSize kLargestDragPicture(48, 48);

}  // namespace

// For half a second after its clock starts a card refuses presses. The clock starts when the card
// is created and again when the list has grown.
bool CCard::TakesPresses() const {
    return age.elapsed() >= kGuardMs;
}

void DragWithPicture(QWidget *source, const QString &format, const QByteArray &data, const QPixmap &picture) {
    auto mime = std::make_unique<QMimeData>();
    mime->setData(format, data);
    auto *drag = new QDrag(source);  // Qt deletes it after the drop
    drag->setMimeData(mime.release());
    if (!picture.isNull()) {
        // Scales to fit the square and keeps the proportions: 96 by 48 becomes 48 by 24.
        drag->setPixmap(picture.scaled(kLargestDragPicture, Qt::KeepAspectRatio, Qt::SmoothTransformation));
        drag->setHotSpot(drag->pixmap().rect().center());
    }
    // Returns only when the drag is over, on which mouseMoveEvent relies.
    drag->exec(Qt::MoveAction);
}

CCardList::CCardList(Qt::Orientation orientation, int length, const QString &format, QWidget *parent)
    : QAbstractScrollArea(parent), isVertical(orientation == Qt::Vertical), cardLength(length), dragFormat(format) {
    setAcceptDrops(true);
    Bar().setSingleStep(cardLength / 2);
}

// --- Where things lie

QScrollBar &CCardList::Bar() const {
    return isVertical ? *verticalScrollBar() : *horizontalScrollBar();
}

int CCardList::ViewLength() const {
    return isVertical ? viewport()->height() : viewport()->width();
}

int CCardList::ViewStart() const {
    // A vertical list starts at the bottom, so the bar's maximum means distance 0.
    return isVertical ? Bar().maximum() - Bar().value() : Bar().value();
}

int CCardList::DistanceOf(const QPoint &point) const {
    return ViewStart() + (isVertical ? ViewLength() - 1 - point.y() : point.x());
}

QRect CCardList::Band(int from, int length) const {
    const int start = from - ViewStart();
    // In a view 200 high that isn't scrolled, a band from 8 with length 40 has its top at 200 - 8
    // - 40 = 152.
    return isVertical ? QRect(0, ViewLength() - start - length, viewport()->width(), length)
                      : QRect(start, 0, length, viewport()->height());
}

/// The cards part where something is about to be dropped.
QRect CCardList::CardRect(int card) const {
    const bool makesWay = dropPlace >= 0 && card >= dropPlace;
    // With cards of 40 and a drop at place 2, card 1 stays at 48 while card 2 moves from 88 to 92.
    return Band(kMargin + card * cardLength + (makesWay ? kDropMarkWidth : 0), cardLength);
}

/// Behind the card under the point.
int CCardList::PlaceAt(const QPoint &point) const {
    // With cards of 40, distances below 8 give place 0, those from 8 to 47 place 1, and 48 gives
    // place 2. Points beyond the last card are cut to count.
    return std::clamp((DistanceOf(point) - kMargin + cardLength) / cardLength, 0, count);
}

void CCardList::Refresh() {
    // The count must be new before setRange, which may scroll and so place cards by it.
    const int former = std::exchange(count, CardCount());
    Bar().setPageStep(ViewLength());
    Bar().setRange(0, std::max(0, 2 * kMargin + count * cardLength - ViewLength()));
    PlaceCards(true);
    for (CCard *card : pool) {
        // Comes after PlaceCards so that widgets just added are included.
        if (count > former) {
            card->age.start();
        }
    }
}

void CCardList::PlaceCards(bool reload) {
    // With cards of 40, a view of 200 and a start of 100, the cards 2 to 7 are in reach, provided
    // there are that many.
    const int first = std::max(0, (ViewStart() - kMargin) / cardLength);
    const int end = std::min(count, (ViewStart() + ViewLength()) / cardLength + 1);
    while (int(pool.size()) < end - first) {
        pool.push_back(NewCard());
        pool.back()->setParent(viewport());
        pool.back()->age.start();
    }
    const int widgets = int(pool.size());
    for (int index = first; index < first + widgets; ++index) {
        // Consecutive indices, as many as there are widgets, meet each widget once. With six
        // widgets, going from cards 2 to 7 on to 3 to 8 gives only the widget of card 2 a new
        // item, card 8; the others keep theirs.
        CCard &card = *pool[size_t(index % widgets)];
        const int shown = index < end ? index : -1;
        if (card.index != shown && card.isAncestorOf(QApplication::focusWidget())) {
            // Done before card.index changes, so that whatever reacts to the loss of focus still
            // finds the former index.
            setFocus();  // what is being typed belongs to the former item
        }
        const bool isOther = std::exchange(card.index, shown) != shown;
        if (shown >= 0) {
            card.setGeometry(CardRect(shown));
            // A card that only moves isn't loaded again, so scrolling doesn't overwrite an entry
            // in it.
            if (reload || isOther) {
                card.Load();
                card.update();
            }
        }
        card.setVisible(shown >= 0);
    }
    viewport()->update();
}

void CCardList::ScrollToCard(int card) {
    const int earliest = 2 * kMargin + (card + 1) * cardLength - ViewLength();
    // Scrolls no further than needed. With cards of 40 and a view of 200, card 9 needs a start of
    // at least 216; card 6 is content with any from 96 to 240, so a start of 100 stays.
    const int start = std::min(std::max(ViewStart(), earliest), card * cardLength);
    Bar().setValue(isVertical ? Bar().maximum() - start : start);
}

void CCardList::resizeEvent(QResizeEvent *) {
    Refresh();
}

void CCardList::scrollContentsBy(int, int) {
    PlaceCards(false);
}

void CCardList::paintEvent(QPaintEvent *event) {
    QPainter painter(viewport());
    painter.fillRect(event->rect(), palette().base());
    if (dropPlace >= 0) {
        const int from = dropPlace == 0 ? 0 : kMargin + dropPlace * cardLength;
        // The cards lie above the viewport and hide most of the mark: between two cards only the
        // gap of 4 pixels shows. At place 0 it fills the margin as well, and behind the last card
        // the rest of the view.
        painter.fillRect(Band(from, dropPlace == count ? ViewLength() : kMargin + kDropMarkWidth), DropColor());
    }
}

// --- Keys and mouse

/// Return ends the entry in a card, not the dialog.
void CCardList::keyPressEvent(QKeyEvent *event) {
    const bool isEntering = !hasFocus() && !qobject_cast<QAbstractButton *>(focusWidget());
    if (isEntering && (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)) {
        setFocus();
    } else {
        QAbstractScrollArea::keyPressEvent(event);
    }
}

void CCardList::mousePressEvent(QMouseEvent *event) {
    const int card = PlaceAt(event->pos()) - 1;
    // PlaceAt cuts to the last card, so the rectangle has to confirm that the point really lies on
    // it.
    const int hit = card >= 0 && CardRect(card).contains(event->pos()) ? card : -1;
    pressed = event->button() == Qt::LeftButton ? hit : -1;
    OnPressed(hit, *event);
}

void CCardList::mouseMoveEvent(QMouseEvent *event) {
    // The list may have become shorter since the press.
    if (pressed < 0 || pressed >= count || !event->buttons().testFlag(Qt::LeftButton)) {
        return;
    }
    // Clearing pressed keeps further moves from starting a second drag, while dragged stays set
    // until the blocking call below returns.
    dragged = std::exchange(pressed, -1);
    dragsWithCtrl = event->modifiers().testFlag(Qt::ControlModifier);
    DragWithPicture(this, dragFormat, {}, DragPicture(dragged));
    dragged = -1;
}

void CCardList::MarkDrop(int place) {
    if (std::exchange(dropPlace, place) != place) {
        // Only positions change, so the cards aren't loaded again.
        PlaceCards(false);
    }
}

void CCardList::dragEnterEvent(QDragEnterEvent *event) {
    dragMoveEvent(event);
}

void CCardList::dragMoveEvent(QDragMoveEvent *event) {
    const bool fits = event->mimeData()->hasFormat(dragFormat);
    MarkDrop(fits ? PlaceAt(event->pos()) : -1);
    event->setDropAction(Qt::MoveAction);
    event->setAccepted(fits);
}

void CCardList::dragLeaveEvent(QDragLeaveEvent *) {
    MarkDrop(-1);
}

void CCardList::dropEvent(QDropEvent *event) {
    // Closes the gap first, because CardRect counts it in and would otherwise test shifted cards
    // below.
    MarkDrop(-1);
    event->setDropAction(Qt::MoveAction);
    event->setAccepted(event->mimeData()->hasFormat(dragFormat));
    if (!event->isAccepted()) {
        return;
    }
    // Takes the focus from a card in which something is being typed, before the items change.
    setFocus();
    const int place = PlaceAt(event->pos());
    const bool withCtrl = event->keyboardModifiers().testFlag(Qt::ControlModifier);
    if (dragged >= 0) {
        // For the list's own cards the state of Ctrl at the start of the drag counts, not that at
        // the drop.
        OnDragged(dragged, place, dragsWithCtrl);
    } else if (!withCtrl || CardRect(place - 1).contains(event->pos())) {  // it changes the card that it meets
        OnDropped(*event->mimeData(), place, withCtrl);
    }
}
