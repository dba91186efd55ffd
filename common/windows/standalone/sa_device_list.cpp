/*
 * Mirrors the session's interfaces in rows and passes the row that the user picks to Choose.
 * Changes of the session come back through ShowDevices, which reuses the rows and rewrites their
 * text and colours.
 */
#include "common/windows/standalone/sa_device_list.h"

#include "common/widgets/tables/delegates.h"
#include "common/windows/standalone/sa_session.h"

namespace {

const QColor kMissingGround(220, 220, 220);

}  // namespace

CSaDeviceList::CSaDeviceList(CSaSession &shown) : session(shown) {
    setItemDelegate(new CPlainSelectionDelegate(true, this));
    connect(this, &QListWidget::currentRowChanged, this, [this](int row) {
        if (row >= 0) {
            session.devices.Choose(row);
        }
    });
    session.Follow(this, [this] { ShowDevices(); });
}

CSaDeviceList::~CSaDeviceList() {
    // The base class takes down its items after this destructor, and a row change then would run
    // the lambda when session is already gone.
    disconnect(this, &QListWidget::currentRowChanged, this, nullptr);
}

void CSaDeviceList::ShowDevices() {
    const QList<DeviceRef> &records = session.devices.List();
    // Adding, deleting or selecting rows would call Choose, which emits the session's signal and
    // could lead back here in the middle of filling.
    const QSignalBlocker nobodyChose(this);
    while (count() != records.size()) {
        count() < records.size() ? addItem(QString()) : delete item(count() - 1);
    }
    for (int row = 0; row < records.size(); ++row) {
        const bool isMissing = !records[row]->IsOpen() && !records[row]->isVirtual;
        item(row)->setText(SaDeviceText(*records[row], row));
        item(row)->setBackground(isMissing ? QBrush(kMissingGround) : QBrush());
        item(row)->setForeground(isMissing ? QBrush(Qt::black) : QBrush());
    }
    // Without a current interface indexOf gives -1, which clears the selection.
    setCurrentRow(records.indexOf(session.devices.Current()));
}
