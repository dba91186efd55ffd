/*
 * Draws a framed box whose single vertical layout starts with a title and a separator; AddLayout
 * appends the caller's rows below them. The box paints its background and frame itself, in the
 * colours of the theme.
 */
#include "tarvik/widgets/panels/custom_group_box.h"

#include <QLabel>
#include <QPainter>
#include <QVBoxLayout>

#include "common/widgets/bars/custom_separator.h"
#include "common/widgets/theme.h"

// Created with this as parent, contentLayout becomes the layout of the box, and the widgets added
// to it become children of the box.
CCustomGroupBox::CCustomGroupBox(const QString &title, QWidget *parent)
    : QWidget(parent), titleLabel(new QLabel(title)), contentLayout(new QVBoxLayout(this)) {
    titleLabel->setFixedHeight(22);
    titleLabel->setAlignment(Qt::AlignCenter);
    contentLayout->setContentsMargins(0, 0, 0, 0);
    contentLayout->setSpacing(0);
    contentLayout->addWidget(titleLabel);
    contentLayout->addWidget(new CCustomSeparator(true, 2, 2));
}

void CCustomGroupBox::SetTitle(const QString &title) {
    titleLabel->setText(title);
}

void CCustomGroupBox::AddLayout(QBoxLayout *layout, bool centred) {
    if (centred) {
        // Equal stretches above and below centre the rows. If several centred layouts are added,
        // their stretches share the free height between them.
        contentLayout->addStretch();
    }
    contentLayout->addLayout(layout);
    if (centred) {
        contentLayout->addStretch();
    }
}

void CCustomGroupBox::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::ToolBarTop));
    painter.setPen(Theme().Color(Col::Frame));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
