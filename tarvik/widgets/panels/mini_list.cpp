/*
 * Keeps a list of rows, each with an id, an icon and a title, and makes itself as high as the rows
 * need. Add appends a row; a press that the user lock permits removes one and emits maximize with
 * its id. The owner gets nothing but that id, so ids should tell its controls apart.
 */
#include "tarvik/widgets/panels/mini_list.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/user_lock.h"

namespace {

// Of one row.
constexpr QRect kRow(0, 0, 100, 20);
// These rectangles are relative to the top left corner of a row; painting shifts the origin for
// each row.
constexpr QRect kIcon(2, 2, 16, 16);
constexpr QRect kTitle(22, 0, 58, 20);
constexpr QRect kRestoreMark(80, 2, 16, 16);

}  // namespace

CMiniList::CMiniList(int lockFeature, QWidget *parent) : QWidget(parent), lockFeature(lockFeature) {
    setFixedSize(kRow.size());
}

void CMiniList::Add(int id, const QPixmap &icon, const QString &title) {
    rows.append({id, icon, title});
    RowsChanged();
}

void CMiniList::Clear() {
    rows.clear();
    // A cleared list keeps the height of one row, as it had after construction, whereas
    // RowsChanged multiplies by the number of rows.
    setFixedSize(kRow.size());
    update();
}

void CMiniList::RowsChanged() {
    setFixedHeight(rows.size() * kRow.height());
    update();
}

void CMiniList::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    DrawBox(painter, rect(), CSkinManager::Color(SkinColor::Panel), CSkinManager::Color(SkinColor::Frame));
    for (const Row &row : qAsConst(rows)) {
        DrawFrame(painter, kRow, CSkinManager::Color(SkinColor::Frame));
        painter.drawPixmap(kIcon, row.icon);
        painter.setPen(CSkinManager::Color(SkinColor::Text));
        painter.drawText(kTitle, Qt::AlignLeft | Qt::AlignVCenter,
                         fontMetrics().elidedText(row.title, Qt::ElideRight, kTitle.width()));
        painter.drawPixmap(kRestoreMark, CSkinManager::Picture(Icon16::Plus));
        // Moves the origin down by a row, so that the next pass can use the same rectangles.
        painter.translate(0, kRow.height());
    }
}

void CMiniList::mousePressEvent(QMouseEvent *event) {
    const int row = event->pos().y() / kRow.height();
    // A press at y 45 gives row 2, which must exist. The lock is asked last, so a press beside the
    // rows doesn't reach CheckLock.
    if (!rect().contains(event->pos()) || row >= rows.size() || !CheckLock(lockFeature)) {
        return;
    }
    // The row is gone before the signal, so a receiver may call Add or Clear without upsetting
    // this method.
    const int id = rows.takeAt(row).id;
    RowsChanged();
    emit maximize(id);
}
