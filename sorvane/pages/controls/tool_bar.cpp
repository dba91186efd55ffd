#include "sorvane/pages/controls/tool_bar.h"

#include <QPainter>

#include "sorvane/pages/controls/link_indicator.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

CToolBar::CToolBar(int count, const CSession *session, QWidget *parent)
    : QWidget(parent), placeCount(session ? count + 1 : count) {
    setFixedHeight(BarHeight());
    if (session) {
        places.insert(new CLinkIndicator(*session, this), count);
    }
}

CButton *CToolBar::AddButton(int place, Icon icon, const QString &name) {
    auto *button = new CButton(icon, BarHeight() * 3 / 5, name, this);
    MoveButton(button, place);
    return button;
}

void CToolBar::MoveButton(CButton *button, int place) {
    places.insert(button, place);
    PlaceAll();
}

void CToolBar::SetTitle(const QString &text) {
    title = text;
    update();
}

void CToolBar::PlaceAll() {
    const int placeWidth = width() / placeCount, gap = Fitted(5);
    for (auto entry = places.begin(); entry != places.end(); ++entry) {
        entry.key()->setFixedSize(QSize(placeWidth - 2 * gap, height() - 2 * gap).expandedTo({0, 0}));
        entry.key()->move(entry.value() * width() / placeCount + gap, gap);
    }
}

void CToolBar::resizeEvent(QResizeEvent *) {
    PlaceAll();
}

void CToolBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), kBarColor);
    painter.setPen(Qt::white);
    painter.setFont(BoldFont(18));
    painter.drawText(rect().adjusted(Margin(), 0, 0, 0), Qt::AlignVCenter, title);
}

}  // namespace sorvane
