/*
 * Shows an optional picture and a caption, and reports when the user starts to drag them. The drag
 * itself is left to the receiver of startDrag, which gets the id.
 */
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QMouseEvent>

CToolBarDragDrop::CToolBarDragDrop(int id, const QString &text, QWidget *parent)
    : QWidget(parent), id(id), picture(new QLabel(this)), caption(new QLabel(text, this)) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(4, 0, 0, 0);
    row->setSpacing(4);
    row->addWidget(picture);
    row->addWidget(caption, 1);
    picture->hide();
    setCursor(Qt::OpenHandCursor);
}

void CToolBarDragDrop::SetText(const QString &text) {
    caption->setText(text);
}

void CToolBarDragDrop::SetPixmap(const QPixmap &pixmap) {
    picture->setPixmap(pixmap);
    // Hidden without a pixmap, so that the layout keeps no room for it.
    picture->setVisible(!pixmap.isNull());
}

void CToolBarDragDrop::mousePressEvent(QMouseEvent *event) {
    pressed = event->button() == Qt::LeftButton;
}

void CToolBarDragDrop::mouseMoveEvent(QMouseEvent *event) {
    if (pressed && (event->buttons() & Qt::LeftButton)) {
        // Cleared before the signal, so that one press starts one drag, however many moves follow.
        pressed = false;
        emit startDrag(id);
    }
}
