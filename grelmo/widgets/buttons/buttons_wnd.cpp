/*
 * Draws a grid of picture buttons and turns mouse positions into indexes. ButtonRect is the one
 * source of the layout: size, painting and hit test all go through it, so they agree. A release
 * selects and emits selChanged, while a right press may offer removal. The wrapper widgets place
 * such a grid at the top of a column or in a scroll area, and size themselves after it.
 */
#include "grelmo/widgets/buttons/buttons_wnd.h"

#include <QBoxLayout>
#include <QMouseEvent>
#include <QScrollArea>
#include <QToolTip>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/widgets/skin_manager.h"

OLButtonsWnd::OLButtonsWnd(const ButtonGridLook &look, QWidget *parent) : QWidget(parent), look(look) {
    // Without tracking, move events would come only while a mouse button is down, and the tool
    // tips need them before that.
    setMouseTracking(true);
}

void OLButtonsWnd::AddButton(const QPixmap &picture, const QString &toolTip) {
    buttons.push_back({picture, toolTip});
    update();
}

void OLButtonsWnd::Clear() {
    buttons.clear();
    update();
}

void OLButtonsWnd::SetGrid(int rows, int newColumns) {
    columns = std::max(1, newColumns);
    // The last cell gives the size; the + 1 is there because QRect::right() is left + width - 1.
    // With buttons of 60x30, spacing 10 and margin 10, 2 rows of 4 end with index 7 at (220, 50).
    // Its right is 279 and its bottom 79, so the grid becomes 290x90.
    const QRect last = ButtonRect(std::max(1, rows) * columns - 1);
    setFixedSize(last.right() + 1 + look.margin, last.bottom() + 1 + look.margin);
    update();
}

QRect OLButtonsWnd::ButtonRect(int index) const {
    return {QPoint(look.margin + index % columns * (look.button.width() + look.spacing),
                   look.margin + index / columns * (look.button.height() + look.spacing)),
            look.button};
}

// A point in the spacing or the margin hits no button and gives -1, which Choose ignores, so a
// click there keeps the selection.
int OLButtonsWnd::ButtonAt(const QPoint &point) const {
    for (int index = 0; index < Count(); ++index) {
        if (ButtonRect(index).contains(point)) {
            return index;
        }
    }
    return -1;
}

void OLButtonsWnd::SetSelected(int index) {
    selected = index;
    update();
}

void OLButtonsWnd::Choose(int index) {
    if (index >= 0) {
        SetSelected(index);
        emit selChanged(index);
    }
}

QColor OLButtonsWnd::Ground() const {
    return CSkinManager::Color(SkinColor::Panel);
}

void OLButtonsWnd::PaintButton(QPainter &painter, int index, const QPixmap &picture) const {
    DrawBox(painter, ButtonRect(index), CSkinManager::Color(index == selected ? SkinColor::Hover : SkinColor::Dialog),
            CSkinManager::Color(SkinColor::Outline));
    // Takes the inset off all four sides and scales the picture to what is left: with an inset of
    // 5, a 60x60 button shows it at 50x50.
    painter.drawPixmap(ButtonRect(index) - (QMargins() + look.inset), picture);
}

void OLButtonsWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(event->rect(), Ground());
    for (int index = 0; index < Count(); ++index) {
        if (ButtonRect(index).intersects(event->rect())) {
            PaintButton(painter, index, buttons[size_t(index)].picture);
        }
    }
}

void OLButtonsWnd::mouseMoveEvent(QMouseEvent *event) {
    const int index = ButtonAt(event->pos());
    QToolTip::showText(event->globalPos(), index < 0 ? QString() : buttons[size_t(index)].toolTip, this);
}

void OLButtonsWnd::mousePressEvent(QMouseEvent *event) {
    const int index = ButtonAt(event->pos());
    // firstRemovable starts at the largest int, so there is no menu until SetFirstRemovable is
    // called. With keepsLast, the button at Count() - 1 has none either.
    if (event->button() != Qt::RightButton || index < 0 || index < firstRemovable ||
        (keepsLast && index == Count() - 1)) {
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(CSkinManager::Picture(Icon16::Remove), Translate(Text::Remove), this,
                    [this, index] { Remove(index); });
    PopUpBeside(*menu, event->globalPos());
}

// Where the button is released counts, not where it was pressed.
void OLButtonsWnd::mouseReleaseEvent(QMouseEvent *event) {
    Choose(ButtonAt(event->pos()));
}

// The index dates from when the menu was opened, so it is checked against the present count. The
// selection moves to 0 without selChanged, and before removed is emitted, so receivers of that
// already read the new state.
void OLButtonsWnd::Remove(int index) {
    if (index < Count()) {
        buttons.erase(buttons.begin() + index);
        SetSelected(0);
        emit removed(index);
    }
}

CWidgetButtonsWnd::CWidgetButtonsWnd(const ButtonGridLook &look, bool scrolls, QWidget *parent)
    : QWidget(parent), buttons(new OLButtonsWnd(look, this)) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    if (!scrolls) {
        column->addWidget(buttons);
        // Takes up the height that is left, which keeps the grid at the top.
        column->addStretch();
        return;
    }
    auto *area = new QScrollArea(this);
    area->setWidget(buttons);
    area->setAlignment(Qt::AlignCenter);
    area->setFrameShape(QFrame::NoFrame);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Lets the ground painted by paintEvent show through around the grid.
    area->viewport()->setAutoFillBackground(false);
    column->addWidget(area);
}

void CWidgetButtonsWnd::SetGrid(int rows, int columns, bool fixedWidth, bool fixedHeight) {
    constexpr int kBorder = 2;
    buttons->SetGrid(rows, columns);
    if (fixedWidth) {
        // The grid has its new size already, since setFixedSize resizes at once: a grid 290 wide
        // makes this widget 292 wide.
        setFixedWidth(buttons->width() + kBorder);
    }
    if (fixedHeight) {
        setFixedHeight(buttons->height() + kBorder);
    }
}

void CWidgetButtonsWnd::paintEvent(QPaintEvent *) {
    QPainter(this).fillRect(rect(), CSkinManager::Color(SkinColor::Panel));
}
