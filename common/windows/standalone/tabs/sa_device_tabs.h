#pragma once

#include <QTabWidget>

#include "common/base/texts.h"
#include "common/windows/standalone/sa_host.h"

class CSaDeviceMSTab;
class CSaDeviceOptionsTab;
class CSaSession;

/// The settings of the current interface: ports, clock, options, master and slave, contacts.
class CSaDeviceTabs : public QTabWidget {
public:
    explicit CSaDeviceTabs(CSaSession &session);

    /// Title and picture follow the language and the skin.
    void Add(QWidget *tab, Text title, const std::function<QPixmap()> &picture);

    CSaDeviceOptionsTab *const optionsTab;
    CSaDeviceMSTab *const rolesTab;
};
