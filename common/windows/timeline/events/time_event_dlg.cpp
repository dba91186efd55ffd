#include "common/windows/timeline/events/time_event_dlg.h"

#include <QVBoxLayout>

#include "common/widgets/program/floating_keys.h"

namespace {

constexpr QSize kSmallest(450, 200);

}  // namespace

// It keeps its title bar: there is no other way to move a window.
CTimeEventDlg::CTimeEventDlg(QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint) {
    PassKeysToParent(*this);
    setMinimumSize(kSmallest);
    (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
}
