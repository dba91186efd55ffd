#pragma once

#include "common/windows/options/devices/interfaces_page.h"

class QCheckBox;
struct DeskEngine;

/// The desk's page of the interfaces: it also has wireless ones, and can take their buttons as triggers.
class CDevicePage : public CInterfacesPage {
public:
    explicit CDevicePage(const DeskEngine &engine);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;

private:
    QCheckBox *takesTriggers;
};
