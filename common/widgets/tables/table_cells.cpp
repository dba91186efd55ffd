/*
 * Widgets for table cells: one holds a check box at the left, the other paints a mark and flips it
 * with each press.
 */
#include "common/widgets/tables/table_cells.h"

#include <QHBoxLayout>
#include <QPainter>

CTableCheckBox::CTableCheckBox(QCheckBox *checkBox, QWidget *parent) : QWidget(parent), checkBox(checkBox) {
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(3, 0, 0, 0);
    layout->addWidget(checkBox);
    layout->addStretch();
}

void CMarkCheckBox::SetChecked(bool on) {
    isChecked = on;
    update();
}

void CMarkCheckBox::mousePressEvent(QMouseEvent *) {
    SetChecked(!isChecked);
    emit checked(isChecked);
}

void CMarkCheckBox::paintEvent(QPaintEvent *) {
    // Centres the 16 pixels: a width of 50 puts them at 17.
    QPainter(this).drawPixmap((width() - 16) / 2, 1, Mark(isChecked));
}
