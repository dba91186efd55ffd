#pragma once

#include <QTableWidget>
#include <functional>

#include "common/devices/device_record.h"

/// The interfaces that were found: which of them to keep open, what their ports do, whether there is a newer firmware.
/// Modes and universes are written into the records at once.
class CDeviceTable : public QTableWidget {
    Q_OBJECT

public:
    /// The picture of an interface by its kind.
    CDeviceTable(int universeCount, std::function<QIcon(int kind)> picture, QWidget *parent = nullptr);

    void Fill(const QList<DeviceRef> &records, const std::function<bool(const QString &serial)> &isKept);
    void ShowHeaders();  ///< in the current language

    const QList<DeviceRef> &Records() const { return records; }
    bool IsKept(int row) const;

signals:
    /// The user pressed "Update" in the row of an interface.
    void updateWanted(const DeviceRef &record);
    void keptChanged();

private:
    enum Column { Kept, Kind, Model, Serial, Firmware, Update, ModeA, UniverseA, ModeB, UniverseB, kColumns };

    QTableWidgetItem *SetCell(int row, int column, const QString &text, bool editable = false);
    void FitColumns();
    void FillRow(int row, bool isKept);
    void FillUpdateCell(int row);
    void FillPorts(int row);
    void ShowUniverse(int row, int port);
    void FollowPortA(int row);
    void OnModeChosen(int port, int mode);
    void OnUniverseChosen(int port, int universe);
    void OnCellClicked(int row, int column);

    const std::function<QIcon(int kind)> picture;
    QList<DeviceRef> records;
};
