#include "sorvane/pages/controls/long_press.h"

#include <QMenu>
#include <QMouseEvent>

#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

constexpr int kHoldMs = 1000;

}  // namespace

CLongPress::CLongPress(QWidget &widget) : widget(widget) {
    timer.setSingleShot(true);
    connect(&timer, &QTimer::timeout, this, &CLongPress::edit);
}

void CLongPress::Press(const QMouseEvent &event) {
    if (event.button() != Qt::RightButton) {
        return timer.start(kHoldMs);
    }
    auto *menu = new QMenu(&widget);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->setFont(BoldFont(14));
    menu->addAction(Picture(Icon::Edit), tr("Edit"), this, &CLongPress::edit);
    menu->popup(event.globalPos());
}

bool CLongPress::Cancel() {
    const bool wasWaiting = timer.isActive();
    timer.stop();
    return wasWaiting;
}

}  // namespace sorvane
