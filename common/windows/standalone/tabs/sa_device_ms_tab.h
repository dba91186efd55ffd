#pragma once

#include <QWidget>
#include <array>

#include "common/devices/device_record.h"

class CSaSession;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QRadioButton;

/// Whether the current interface is master or slave, and how all of them keep in step.
class CSaDeviceMSTab : public QWidget {
public:
    explicit CSaDeviceMSTab(CSaSession &session);

    /// Beside the role, row 0 and column 2 is free for a program's own button.
    QGridLayout *const grid;

private:
    void ShowRoles();

    CSaSession &session;
    QComboBox *const role;
    const std::array<QRadioButton *, 3> syncs;  ///< by CSaDevices::Sync
    QCheckBox *const noRelease, *const ethernet;
    /// The one that was just made a slave offers "No Release" in any mode, until another is chosen.
    const CSaConfig *newSlave = nullptr;
};
