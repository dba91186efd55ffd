#include "sorvane/pages/controls/link_indicator.h"

#include <QPainter>

#include "sorvane/link/net/session.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

int Side() {
    return BarHeight() * 3 / 5;
}

Icon IconOf(const CSession &session) {
    const bool isLost = session.IsOffline();
    if (!session.IsViaRelay()) {
        return isLost ? Icon::LanLost : Icon::LanGreen;
    }
    if (session.IsPunching()) {
        return isLost ? Icon::InternetLost : Icon::InternetGreen;
    }
    return isLost ? Icon::ForwardedLost : Icon::ForwardedGreen;
}

}  // namespace

CLinkIndicator::CLinkIndicator(const CSession &session, QWidget *parent) : QWidget(parent), session(session) {
    loading.setScaledSize(QSize(Side(), Side()) * devicePixelRatioF());
    connect(&loading, &QMovie::frameChanged, this, qOverload<>(&QWidget::update));
    connect(&session, &CSession::statusChanged, this, &CLinkIndicator::Refresh);
}

void CLinkIndicator::Refresh() {
    session.IsLoading() && isVisible() ? loading.start() : loading.stop();
    update();
}

void CLinkIndicator::showEvent(QShowEvent *) {
    Refresh();
}

void CLinkIndicator::hideEvent(QHideEvent *) {
    loading.stop();
}

void CLinkIndicator::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QRect area = CentredSquare(rect(), Side());
    if (session.IsLoading()) {
        painter.drawPixmap(area, loading.currentPixmap());
    } else {
        Draw(painter, area, Picture(IconOf(session)));
    }
}

}  // namespace sorvane
