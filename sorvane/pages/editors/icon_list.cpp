#include "sorvane/pages/editors/icon_list.h"

#include <QMouseEvent>
#include <QPainter>

#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

constexpr int kColumns = 4, kRows = kIconsPerSet / kColumns;

}  // namespace

CIconList::CIconList(QWidget *parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CIconList::ShowIconSet(int set) {
    shownSet = set;
    update();
}

void CIconList::SetSelection(const IconRef &icon) {
    selection = icon;
    ShowIconSet(icon.set);
}

QRect CIconList::CellRect(int index) const {
    return {index % kColumns * width() / kColumns, index / kColumns * height() / kRows, width() / kColumns,
            height() / kRows};
}

void CIconList::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int index = 0; index < kIconsPerSet; ++index) {
        const IconRef icon{shownSet, index};
        const QRect cell = CellRect(index);
        Draw(painter, CentredSquare(cell, cell.height() * 2 / 3),
             icon == selection ? Tinted(Picture(icon), kOnColor) : Picture(icon));
    }
}

void CIconList::mousePressEvent(QMouseEvent *event) {
    for (int index = 0; index < kIconsPerSet; ++index) {
        if (CellRect(index).contains(event->pos())) {
            SetSelection({shownSet, index});
            return emit selChanged();
        }
    }
}

}  // namespace sorvane
