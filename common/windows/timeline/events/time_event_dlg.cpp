#include "common/windows/timeline/events/time_event_dlg.h"

#include <QKeyEvent>
#include <QVBoxLayout>

#include "common/windows/timeline/bars/small_parts.h"

namespace {

constexpr QSize kSmallest(450, 200);

}  // namespace

// It keeps its title bar: there is no other way to move a window.
CTimeEventDlg::CTimeEventDlg(TimeLineHost &host, QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint), host(host) {
    setMinimumSize(kSmallest);
    (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
}

void CTimeEventDlg::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape) {
        reject();
    } else {
        PassKeyOn(host, *event);
    }
}

void CTimeEventDlg::keyReleaseEvent(QKeyEvent *event) {
    PassKeyOn(host, *event);
}
